#include "hwaccess/cpu/tests/ArithmeticTestAlgorithms.h"

#include <cfenv>

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/OnScopeExit.h"
#include "foundation/Utility.h"

namespace cpu {

namespace {

template <typename T>
struct Step {
    EventStatus (DeviceOperations::*compute)(T, T, T&);
    T ArithmeticSumAndProduct<T>::*expected;
    const Event& mismatch;
};

// Seventeen digits tell any two numbers apart.
std::string asParameter(double value) {
    Utility::TextStream text;
    text.precision(16);
    text << std::scientific << value;
    return text.str();
}

UINT64 asParameter(UINT64 value) {
    return value;
}

/// Judges the results alone: an operation that writes none is judged by the result before it.
template <typename T, std::size_t COUNT>
void runTable(DeviceOperations& operations, std::span<const ArithmeticSumAndProduct<T>> table,
              const Step<T> (&steps)[COUNT], SeenFaults& faults, UI_Facade& facade) {
    if (faults.reportAgain(facade)) return;
    for (const ArithmeticSumAndProduct<T>& row : table) {
        T result = 0;
        for (const Step<T>& step : steps) {
            (operations.*step.compute)(row.firstOperand, row.secondOperand, result);
            const T expected = row.*step.expected;
            if (result == expected) continue;
            faults.report(step.mismatch +
                              Msg::operands % asParameter(row.firstOperand) % asParameter(row.secondOperand) +
                              Msg::actualExpected % asParameter(result) % asParameter(expected),
                          facade);
        }
    }
}

}  // namespace

void FloatingPointALU_TestAlgorithm::run(UI_Facade& facade) {
    typedef ArithmeticSumAndProduct<double> Row;
    static const Step<double> STEPS[] = {
        {&DeviceOperations::performAdditionSSE, &Row::sum, Evt::cpuIncorrectAdditionResult},
        {&DeviceOperations::performMultiplicationSSE, &Row::product, Evt::cpuIncorrectMultiplicationResult},
        {&DeviceOperations::performAdditionX87, &Row::sum, Evt::cpuIncorrectAdditionResult},
        {&DeviceOperations::performMultiplicationX87, &Row::product, Evt::cpuIncorrectMultiplicationResult},
    };
    // The thread has the host's rounding, traps and treatment of denormals. feupdateenv() would raise the
    // overflows of the table again.
    std::fenv_t hostEnvironment;
    std::fegetenv(&hostEnvironment);
    const OnScopeExit restore([&] { std::fesetenv(&hostEnvironment); });
    std::fesetenv(FE_DFL_ENV);
    // Where the host has MMX registers in use, the x87 unit has none free, and each result is no number.
    asm volatile("fninit");
    runTable(*operations, table, STEPS, faults, facade);
}

void Integer64_BitTestAlgorithm::run(UI_Facade& facade) {
    typedef ArithmeticSumAndProduct<UINT64> Row;
    static const Step<UINT64> STEPS[] = {
        {&DeviceOperations::performAdditionUINT64, &Row::sum, Evt::cpuIncorrectAdditionResult},
        {&DeviceOperations::performMultiplicationUINT64, &Row::product,
         Evt::cpuIncorrectMultiplicationResult},
    };
    runTable(*operations, table, STEPS, faults, facade);
}

}  // namespace cpu
