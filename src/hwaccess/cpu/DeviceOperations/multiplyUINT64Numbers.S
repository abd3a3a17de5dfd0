// void multiplyUINT64Numbers(UINT64 block[3]): the block holds the operands and, behind them, the result
#include "hwaccess/cpu/AssemblyRoutine.inc"

ROUTINE multiplyUINT64Numbers
    push rax
    push rdx
    mov rax, [rdi]
    mul qword ptr [rdi + 8]
    mov [rdi + 16], rax
    pop rdx
    pop rax
    ret
END_ROUTINE multiplyUINT64Numbers
