#include "hwaccess/cpu/DeviceOperations/ArchitectureDeviceOperations.h"

namespace {

template <typename T>
struct Operands {
    T first;
    T second;
    T result;
};

}  // namespace

// Written in assembly: the compiler can neither compute a result beforehand nor choose another unit.
extern "C" {
double addFloatingPointNumbersSSE(double a, double b);
double multiplyFloatingPointNumbersSSE(double a, double b);
void addFloatingPointNumbersX87(Operands<double>* operands);
void multiplyFloatingPointNumbersX87(Operands<double>* operands);
void addUINT64Numbers(Operands<UINT64>* operands);
void multiplyUINT64Numbers(Operands<UINT64>* operands);
}

namespace cpu {

namespace {

template <typename T>
EventStatus compute(void (*routine)(Operands<T>*), T a, T b, T& result) {
    Operands<T> operands = {a, b, 0};
    routine(&operands);
    result = operands.result;
    return {};
}

}  // namespace

EventStatus X86_DeviceOperations::performAdditionSSE(double a, double b, double& result) {
    result = addFloatingPointNumbersSSE(a, b);
    return {};
}

EventStatus X86_DeviceOperations::performMultiplicationSSE(double a, double b, double& result) {
    result = multiplyFloatingPointNumbersSSE(a, b);
    return {};
}

EventStatus X86_DeviceOperations::performAdditionX87(double a, double b, double& result) {
    return compute(addFloatingPointNumbersX87, a, b, result);
}

EventStatus X86_DeviceOperations::performMultiplicationX87(double a, double b, double& result) {
    return compute(multiplyFloatingPointNumbersX87, a, b, result);
}

EventStatus X86_DeviceOperations::performAdditionUINT64(UINT64 a, UINT64 b, UINT64& result) {
    return compute(addUINT64Numbers, a, b, result);
}

EventStatus X86_DeviceOperations::performMultiplicationUINT64(UINT64 a, UINT64 b, UINT64& result) {
    return compute(multiplyUINT64Numbers, a, b, result);
}

}  // namespace cpu
