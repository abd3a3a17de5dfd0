// double addFloatingPointNumbersSSE(double a, double b)
#include "hwaccess/cpu/AssemblyRoutine.inc"

ROUTINE addFloatingPointNumbersSSE
    addsd xmm0, xmm1
    ret
END_ROUTINE addFloatingPointNumbersSSE
