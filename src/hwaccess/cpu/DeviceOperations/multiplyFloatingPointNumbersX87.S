// void multiplyFloatingPointNumbersX87(double block[3]): the block holds the operands and, behind them, the result
#include "hwaccess/cpu/AssemblyRoutine.inc"

ROUTINE multiplyFloatingPointNumbersX87
    fld qword ptr [rdi]
    fmul qword ptr [rdi + 8]
    fstp qword ptr [rdi + 16]
    ret
END_ROUTINE multiplyFloatingPointNumbersX87
