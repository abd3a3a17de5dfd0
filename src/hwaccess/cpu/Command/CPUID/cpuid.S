// void cpuid(Registers* block)
#include "hwaccess/cpu/AssemblyRoutine.inc"

ROUTINE cpuid
    push rax
    push rbx
    push rcx
    push rdx
    mov eax, [rdi]
    mov ebx, [rdi + 4]
    mov ecx, [rdi + 8]
    mov edx, [rdi + 12]
    cpuid
    mov [rdi], eax
    mov [rdi + 4], ebx
    mov [rdi + 8], ecx
    mov [rdi + 12], edx
    pop rdx
    pop rcx
    pop rbx
    pop rax
    ret
END_ROUTINE cpuid
