// void addUINT64Numbers(UINT64 block[3]): the block holds the operands and, behind them, the result
#include "hwaccess/cpu/AssemblyRoutine.inc"

ROUTINE addUINT64Numbers
    push rax
    mov rax, [rdi]
    add rax, [rdi + 8]
    mov [rdi + 16], rax
    pop rax
    ret
END_ROUTINE addUINT64Numbers
