/*
 * Starts each instance in a thread on its own processor, joins them all and then hands the
 * helper's events to the facade.
 */
#include "hwaccess/cpu/tests/ConcurrentExecutionDecoratingTestAlgorithm.h"

#include "foundation/Debugger.h"
#include "hwaccess/cpu/tests/JoinedThreads.h"

namespace cpu {

void ConcurrentExecutionDecoratingTestAlgorithm::run(UI_Facade& facade) {
    JoinedThreads threads(threadOperations);
    for (const auto& [processor, instance] : instances) {
        dbg::info(0) << "ConcurrentExecutionDecoratingTestAlgorithm::run() : running TestAlgorithm instance "
                        "on logical processor "
                     << processor << std::endl;
        // The job holds its own copy of the pointer, while all jobs share the facade.
        threads.launch([&facade, instance = instance] { instance->run(facade); }, processor);
    }
    // An exception from here skips the report below.
    threads.join();
    facade.reportEventStatus(helper->getEventStatus());
}

}  // namespace cpu
