#pragma once
// A variable of which every thread has its own, for what belongs to a run:
//
//     CThreadVariable<CView*> s_mouseOverView;  // global or a static member; begins as null
//     s_mouseOverView = view;
//     std::exchange(*s_mouseOverView, nullptr);
//
// It takes the place of thread_local, which ends the process when a thread's first touch finds no memory, and
// frees the variables of a thread that ends before it destroys them. Here a thread's variables lie in one
// block. The first touch of any makes it, and throws without memory; no later one fails, not even in a
// destructor. So every call of the host's begins with such a touch. When the thread ends, all are emptied,
// the newest first.

#include "foundation/base/platform.h"

#include <cstddef>
#include <new>
#include <type_traits>
#include <utility>

namespace Velmar {

class CThreadVariableBase {
public:
    CThreadVariableBase(const CThreadVariableBase&) = delete;
    CThreadVariableBase& operator=(const CThreadVariableBase&) = delete;

    // Makes the calling thread's variables unless they are there. False without memory.
    static bool MakeAll();
    static void EndAll();  // with the thread

protected:
    CThreadVariableBase(size_t size, size_t alignment);
    ~CThreadVariableBase() = default;

    void* Find() const;

private:
    virtual void Make(void* place) const = 0;
    virtual void Empty(void* place) const = 0;

    size_t m_place;  // in a thread's block
    const CThreadVariableBase* m_older;
};

template <class T>
class CThreadVariable final : public CThreadVariableBase {
    static_assert(std::is_nothrow_default_constructible_v<T> &&
                  alignof(T) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);

public:
    CThreadVariable()
        : CThreadVariableBase(sizeof(T), alignof(T))
    {
    }

    T& operator*() const { return *static_cast<T*>(Find()); }
    operator T&() const { return **this; }
    T& operator=(T value) const { return **this = std::move(value); }

    // Where the variable is a pointer, to what that points to.
    auto operator->() const
    {
        if constexpr (std::is_pointer_v<T>)
            return **this;
        else
            return &**this;
    }

private:
    void Make(void* place) const override { new (place) T(); }
    // Whoever asks while the old value is being destroyed finds the variable empty.
    void Empty(void* place) const override { std::exchange(*static_cast<T*>(place), T()); }
};

}  // namespace Velmar
