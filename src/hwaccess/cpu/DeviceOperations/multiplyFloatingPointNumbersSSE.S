// double multiplyFloatingPointNumbersSSE(double a, double b)
#include "hwaccess/cpu/AssemblyRoutine.inc"

ROUTINE multiplyFloatingPointNumbersSSE
    mulsd xmm0, xmm1
    ret
END_ROUTINE multiplyFloatingPointNumbersSSE
