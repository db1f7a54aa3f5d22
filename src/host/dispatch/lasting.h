#pragma once

#include <utility>

namespace Project {

// An object that isn't destroyed with the module: the host's suites may be gone by then.
template <typename T>
union Lasting {
    template <typename... Arguments>
    constexpr explicit Lasting(Arguments&&... arguments)
        : object(std::forward<Arguments>(arguments)...)
    {
    }
    ~Lasting() {}

    T object;
};

}  // namespace Project
