/*
 * Tests the algorithms that compare the processor's sums and products with tables of known
 * results. eventsOf() runs an algorithm once and returns the events that it reported. The
 * operations are either the real ones or FaultyOperations, in which a test switches on a fault and
 * so decides which comparison fails.
 */
#include "hwaccess/cpu/tests/ArithmeticTestAlgorithms.h"

#include <gtest/gtest.h>
#include <xmmintrin.h>

#include <cfenv>
#include <cmath>

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/OnScopeExit.h"
#include "hwaccess/cpu/DeviceOperations/ArchitectureDeviceOperations.h"
#include "support/RecordingFacade.h"

namespace {

// Each row holds two operands, their sum and their product, in this order.
typedef std::vector<ArithmeticSumAndProduct<double>> FloatingPointTable;
typedef std::vector<ArithmeticSumAndProduct<UINT64>> Integer64_Table;

// Sound but for one operation of each test.
class FaultyOperations : public cpu::X86_DeviceOperations {
public:
    // Changes the sum after the true addition; the default leaves it alone.
    boost::function<void(double&)> faultOfSSE_Addition = [](double&) {};
    // When set, the x87 and the integer multiplication leave result as it was and still return an
    // empty status, so only the value can show the fault.
    bool multiplicationWritesNothing = false;

    EventStatus performAdditionSSE(double a, double b, double& result) override {
        X86_DeviceOperations::performAdditionSSE(a, b, result);
        faultOfSSE_Addition(result);
        return {};
    }
    EventStatus performMultiplicationX87(double a, double b, double& result) override {
        if (multiplicationWritesNothing) return {};
        return X86_DeviceOperations::performMultiplicationX87(a, b, result);
    }
    EventStatus performMultiplicationUINT64(UINT64 a, UINT64 b, UINT64& result) override {
        if (multiplicationWritesNothing) return {};
        return X86_DeviceOperations::performMultiplicationUINT64(a, b, result);
    }
};

template <typename Algorithm, typename Table>
std::vector<Event> eventsOf(const boost::shared_ptr<cpu::DeviceOperations>& operations, const Table& table) {
    // Facade and algorithm are new in each call, so no earlier failure is carried over.
    RecordingFacade facade;
    Algorithm(operations, table).run(facade);
    return facade.events.getAllEvents();
}

TEST(ArithmeticTestAlgorithmsTest, ASoundProcessorPasses) {
    const auto sound = boost::make_shared<cpu::X86_DeviceOperations>();
    EXPECT_TRUE(
        eventsOf<cpu::FloatingPointALU_TestAlgorithm>(sound, FLOATING_POINT_SUM_AND_PRODUCTS).empty());
    EXPECT_TRUE(eventsOf<cpu::Integer64_BitTestAlgorithm>(sound, INTEGER64_SUM_AND_PRODUCTS).empty());
}

TEST(ArithmeticTestAlgorithmsTest, TheHostsFloatingPointSettingsChangeNoVerdict) {
    // Bits of MXCSR that flush denormal results to zero and read denormal operands as zero.
    constexpr unsigned int DENORMALS_AS_ZERO = 0x8040;
    std::fenv_t before;
    std::fegetenv(&before);
    const OnScopeExit restore([&] { std::fesetenv(&before); });
    std::fesetround(FE_UPWARD);
    // With these traps on, an overflow or an invalid operation raises SIGFPE instead of giving a
    // result.
    feenableexcept(FE_OVERFLOW | FE_INVALID | FE_DIVBYZERO);
    _mm_setcsr(_mm_getcsr() | DENORMALS_AS_ZERO);
    const unsigned int settings = _mm_getcsr();
    asm volatile("pxor %mm0, %mm0");  // takes the x87 registers for MMX

    const auto sound = boost::make_shared<cpu::X86_DeviceOperations>();
    EXPECT_TRUE(
        eventsOf<cpu::FloatingPointALU_TestAlgorithm>(sound, FLOATING_POINT_SUM_AND_PRODUCTS).empty());
    // 5e-324 is the smallest denormal. Read as zero it would equal the true product 1 * 0 and the
    // wrong row would pass. Two events, one each for SSE and x87, show that the host's setting
    // does not reach the comparison.
    const FloatingPointTable wrongByADenormal = {{1, 0, 1, 5e-324}};
    EXPECT_EQ(eventsOf<cpu::FloatingPointALU_TestAlgorithm>(sound, wrongByADenormal).size(), 2u);
    // The whole register is compared, sticky exception flags included, so the algorithm has to put
    // back what it found.
    EXPECT_EQ(_mm_getcsr(), settings);
}

TEST(ArithmeticTestAlgorithmsTest, OneWrongBitIsOneEvent) {
    const auto faulty = boost::make_shared<FaultyOperations>();
    faulty->faultOfSSE_Addition = [](double& result) {
        // Only the first row has the sum 3.75. The next double towards 4 differs in the last bit,
        // which the 17 digits of the event make visible.
        if (result == 3.75) result = std::nextafter(result, 4);
    };
    const FloatingPointTable table = {{1.5, 2.25, 3.75, 3.375}, {1, 2, 3, 2}};
    EXPECT_EQ(
        eventsOf<cpu::FloatingPointALU_TestAlgorithm>(faulty, table),
        (std::vector<Event>{Evt::cpuIncorrectAdditionResult +
                            Msg::operands % "1.5000000000000000e+00" % "2.2500000000000000e+00" +
                            Msg::actualExpected % "3.7500000000000004e+00" % "3.7500000000000000e+00"}));

    // NaN compares unequal to everything, so both rows must report their SSE sum.
    faulty->faultOfSSE_Addition = [](double& result) { result = std::nan(""); };
    EXPECT_EQ(eventsOf<cpu::FloatingPointALU_TestAlgorithm>(faulty, table).size(), 2u);
}

TEST(ArithmeticTestAlgorithmsTest, EveryOperationIsJudged) {
    const auto sound = boost::make_shared<cpu::X86_DeviceOperations>();
    const Event sum =
        Evt::cpuIncorrectAdditionResult + Msg::operands % 1ull % 2ull + Msg::actualExpected % 3ull % 4ull;
    const Event product = Evt::cpuIncorrectMultiplicationResult + Msg::operands % 1ull % 2ull +
                          Msg::actualExpected % 2ull % 5ull;
    EXPECT_EQ(eventsOf<cpu::Integer64_BitTestAlgorithm>(sound, Integer64_Table{{1, 2, 4, 5}}),
              (std::vector<Event>{sum, product}));

    std::vector<UINT64> keys;
    for (const Event& event :
         eventsOf<cpu::FloatingPointALU_TestAlgorithm>(sound, FloatingPointTable{{1, 2, 4, 5}}))
        keys.push_back(event.getKey().getValue());
    const UINT64 sumKey = sum.getKey().getValue();
    const UINT64 productKey = product.getKey().getValue();
    // SSE and x87 each check a sum and then a product.
    EXPECT_EQ(keys, (std::vector<UINT64>{sumKey, productKey, sumKey, productKey}));
}

TEST(ArithmeticTestAlgorithmsTest, AnOperationThatWritesNothingIsJudgedByTheResultBeforeIt) {
    const auto faulty = boost::make_shared<FaultyOperations>();
    faulty->multiplicationWritesNothing = true;
    // A product is written over the sum before it. In the first row the sum left behind is 4,
    // which is also the product, so nothing is reported; in the second it is 3 where 2 is
    // expected.
    EXPECT_EQ(
        eventsOf<cpu::FloatingPointALU_TestAlgorithm>(faulty, FloatingPointTable{{2, 2, 4, 4}, {1, 2, 3, 2}}),
        (std::vector<Event>{Evt::cpuIncorrectMultiplicationResult +
                            Msg::operands % "1.0000000000000000e+00" % "2.0000000000000000e+00" +
                            Msg::actualExpected % "3.0000000000000000e+00" % "2.0000000000000000e+00"}));
    EXPECT_EQ(eventsOf<cpu::Integer64_BitTestAlgorithm>(faulty, Integer64_Table{{2, 2, 4, 4}, {1, 2, 3, 2}}),
              (std::vector<Event>{Evt::cpuIncorrectMultiplicationResult + Msg::operands % 1ull % 2ull +
                                  Msg::actualExpected % 3ull % 2ull}));
}

template <typename Algorithm, typename Table>
void expectLastingFault(const Table& table) {
    const auto operations = boost::make_shared<FaultyOperations>();
    operations->multiplicationWritesNothing = true;
    Algorithm algorithm(operations, table);
    RecordingFacade facade;
    algorithm.run(facade);
    const std::vector<Event> seen = facade.events.getAllEvents();
    EXPECT_EQ(seen.size(), 1u);

    // The multiplication is right from here on, yet the second run of the same algorithm object
    // must report the same event with the old wrong value: a failure is remembered across runs.
    operations->multiplicationWritesNothing = false;
    facade.beginRun();
    algorithm.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(), seen);
}

TEST(ArithmeticTestAlgorithmsTest, ARightResultInTheNextAttemptProvesNothing) {
    expectLastingFault<cpu::FloatingPointALU_TestAlgorithm>(FloatingPointTable{{1, 2, 3, 2}});
    expectLastingFault<cpu::Integer64_BitTestAlgorithm>(Integer64_Table{{1, 2, 3, 2}});
}

}  // namespace
