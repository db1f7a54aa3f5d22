#pragma once
// Runs a loop over pixels in the widest vectors that the processor has. The compiler writes the loop twice,
// so it stays plain code, and whole numbers as well as single operations on floating-point ones give the same
// results either way.
//
//     RunVectorKernel([=]() VECTOR_KERNEL {
//         for (int32_t x = 0; x < width; ++x)
//             out[x] = in[x] * factor;
//     });
//
// The kernel captures by value: what it reads by reference can't be told from what it writes.

#define VECTOR_KERNEL __attribute__((always_inline))

template <typename Kernel>
[[gnu::target("avx2"), gnu::noinline]] void RunWideVectorKernel(Kernel kernel)
{
    kernel();
}

template <typename Kernel>
void RunVectorKernel(Kernel kernel)
{
    if (__builtin_cpu_supports("avx2"))
        RunWideVectorKernel(kernel);
    else
        kernel();
}
