#pragma once

#include "layout/build/view_builder.h"
#include "windows/window/dialog.h"

namespace Velmar {

template <>
class CWindowBuilder<CWindow> : public CWindowBuilderBase {
public:
    explicit CWindowBuilder(const char* className = "CWindow")
        : CWindowBuilderBase(className)
    {
    }
    std::unique_ptr<CWindow> CreateWindow(CExecutable* owner, const CLayoutContext& context) override;
};

template <>
class CWindowBuilder<CDialog> : public CWindowBuilder<CWindow> {
public:
    explicit CWindowBuilder(const char* className = "CDialog")
        : CWindowBuilder<CWindow>(className)
    {
    }
    std::unique_ptr<CWindow> CreateWindow(CExecutable* owner, const CLayoutContext& context) override;
};

}  // namespace Velmar
