#pragma once
// Layout texts name the class of each view. For each class there is a builder, a global object that registers
// itself under the class's name when the module is loaded:
//
//     template <>
//     class CPaneBuilder<CStaticText> : public CPaneBuilder<CPane> {
//     public:
//         explicit CPaneBuilder(const char* className = "CStaticText") : CPaneBuilder<CPane>(className) {}
//         void FindDefaultSize(CLayoutContext& context) override;
//         CPane* Build(CView& parent, const CLayoutContext& context) override;
//     };
//     static CPaneBuilder<CStaticText> s_builder;
//
// It derives from the builder of the view's base class, so that it can leave the rest to that. Those of panes
// and windows are in pane_builder.h and window_builder.h.

#include "layout/build/layout_context.h"

#include <map>
#include <memory>
#include <string_view>

namespace Velmar {

class CExecutable;
class CPane;
class CView;
class CWindow;

class CViewBuilderBase {
public:
    // A later builder of the same name takes the place of the earlier one.
    explicit CViewBuilderBase(const char* className);
    virtual ~CViewBuilderBase() = default;
    CViewBuilderBase(const CViewBuilderBase&) = delete;
    CViewBuilderBase& operator=(const CViewBuilderBase&) = delete;

    // The named numbers that layout texts use with this class.
    virtual void DefineConstants(CLayoutProperties&) {}
};

// Those of all classes that layout texts may name.
const std::map<std::string_view, CViewBuilderBase*>& GetViewBuilders();
// Null when no class of exactly that name is known.
CViewBuilderBase* FindViewBuilder(const char* className);

class CPaneBuilderBase : public CViewBuilderBase {
public:
    using CViewBuilderBase::CViewBuilderBase;

    // Fills in what the layout text leaves open of the context's geometry: the room that a label or a field
    // needs.
    virtual void FindDefaultSize(CLayoutContext&) {}
    // The parent owns the new pane. Null when there is none to build.
    virtual CPane* Build(CView& parent, const CLayoutContext& context) = 0;
};

class CWindowBuilderBase : public CViewBuilderBase {
public:
    using CViewBuilderBase::CViewBuilderBase;

    // Null when the layout can only be built into a window that exists.
    virtual std::unique_ptr<CWindow> CreateWindow(CExecutable* owner, const CLayoutContext& context) = 0;
    // Tells a window that exists what it has to know before its native window is made.
    virtual void PrepareWindow(CWindow&, const CLayoutContext&) {}
    // The title, the place, and the size that the layout has found.
    virtual void ApplyWindowProperties(CWindow& window, const CLayoutContext& context);
};

template <class View>
class CPaneBuilder;

template <class Window>
class CWindowBuilder;

}  // namespace Velmar
