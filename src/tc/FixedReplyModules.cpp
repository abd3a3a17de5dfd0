#include "tc/FixedReplyModules.h"

#include "events/Canceled.h"
#include "foundation/Debugger.h"

namespace {

const char VERSION[] = "12.43.1115A (x86_64)";
const char STUB_REPLY[] = "<CorvaneTC_StubModuleDummyResult/>";

}  // namespace

std::string CorvaneTC_CancelTestModule::run(const std::string& xmlCommand) {
    dbg::info(0) << "CorvaneTC_CancelTestModule::run called with xmlCommand=\n" << xmlCommand << std::endl;
    throw Canceled();
}

std::string CorvaneTC_GetDiagVersionModule::run(const std::string& xmlCommand) {
    dbg::info(0) << "CorvaneTC_GetDiagVersionModule::run beginning with xmlCommand=\n"
                 << xmlCommand << std::endl;
    const std::string reply = std::string("<diagVersion>") + VERSION + "</diagVersion>";
    dbg::info(0) << "CorvaneTC_GetDiagVersionModule::run ending, returning:\n" << reply << std::endl;
    return reply;
}

std::string CorvaneTC_StubModule::run(const std::string& xmlCommand) {
    dbg::info(0) << "CorvaneTC_StubModule::run beginning with xmlCommand=\n" << xmlCommand << std::endl;
    dbg::info(0) << "CorvaneTC_StubModule::run ending, returning fixed response: " << STUB_REPLY << "\n"
                 << std::endl;
    return STUB_REPLY;
}
