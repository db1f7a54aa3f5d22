/*
 * Runs a layout text through parsing, computing of sizes and building of views. LayOutText parses
 * the text into a tree and solves it, and Generate then emits that tree. BeginView lets a view's
 * builder fix sizes before the solving, and EmitView lets it build with the results. The geometry
 * travels between the two as properties, which ReadGeometry fetches and WriteGeometry puts back.
 * The functions at the end differ in where the views go and in what they undo when something
 * throws.
 */
#include "layout/build/layout_generator.h"

#include "foundation/error/exception.h"
#include "foundation/run/process.h"
#include "imaging/resources/resource_loader.h"
#include "layout/build/layout_constants.h"
#include "layout/build/layout_properties.h"
#include "layout/build/view_builder.h"
#include "layout/ulm/layout_parser.h"
#include "layout/ulm/mistake.h"
#include "layout/ulm/solver.h"
#include "windows/pane/pane.h"

namespace Velmar {

namespace {

// ---- a view's geometry as its builder sees it, and as the layout language has it ----

LayoutPlacement ToPlacement(int32_t value)
{
    // A value that is none of the three, such as that of a missing property, counts as unset.
    switch (value) {
    case kUlmPlace_Column:
        return LayoutPlacement::Column;
    case kUlmPlace_Row:
        return LayoutPlacement::Row;
    case kUlmPlace_OffScreen:
        return LayoutPlacement::OffScreen;
    default:
        return LayoutPlacement::Unset;
    }
}

// Serves both directions: ReadGeometry searches it by value, WriteGeometry by alignment. Unset has
// no entry, so it is never written.
constexpr struct {
    LayoutAlign align;
    int32_t value;
} kAligns[] = {
    {LayoutAlign::Fill, kUlmAlign_Fill},
    {LayoutAlign::Center, kUlmAlign_Center},
    {LayoutAlign::Proportional, kUlmAlign_Proportional},
    {LayoutAlign::Start, kUlmAlign_Start},
    {LayoutAlign::End, kUlmAlign_End},
};

// Calls the function with the name of each length and its place in the geometry.
template <class Geometry, class Function>
void ForEachLength(Geometry& geometry, Function function)
{
    // The geometry is const when it is written out and mutable when it is read in, so both
    // directions share this list and can't drift apart. The outsets aren't in it, because their
    // two forms of names need handling of their own.
    function("width", geometry.width);
    function("height", geometry.height);
    function("left", geometry.left);
    function("top", geometry.top);
    function("right", geometry.right);
    function("bottom", geometry.bottom);
    function("left_offset", geometry.leftOffset);
    function("top_offset", geometry.topOffset);
    function("margin", geometry.margin.all);
    function("margin_width", geometry.margin.x);
    function("margin_height", geometry.margin.y);
    function("margin_left", geometry.margin.left);
    function("margin_top", geometry.margin.top);
    function("margin_right", geometry.margin.right);
    function("margin_bottom", geometry.margin.bottom);
    function("cushion", geometry.cushion.all);
    function("cushion_x", geometry.cushion.x);
    function("cushion_y", geometry.cushion.y);
    function("cushion_left", geometry.cushion.left);
    function("cushion_top", geometry.cushion.top);
    function("cushion_right", geometry.cushion.right);
    function("cushion_bottom", geometry.cushion.bottom);
    function("spacing", geometry.spacing);
    function("inset", geometry.inset);
    function("top_inset", geometry.topInset);
}

template <class Geometry, class Function>
void ForEachAlign(Geometry& geometry, Function function)
{
    function("horizontal", geometry.horizontal);
    function("vertical", geometry.vertical);
    function("child_horizontal", geometry.childHorizontal);
    function("child_vertical", geometry.childVertical);
}

LayoutGeometry ReadGeometry(const CExpressionScope& properties)
{
    // kUndefined leaves the length empty, so a builder can tell a length that isn't given from one
    // of 0.
    const auto readLength = [&](const char* name, std::optional<double>& length) {
        const int32_t value = properties.GetIntegerValue(name);
        if (value != kUndefined)
            length = value;
    };
    // Outsets have names of two forms.
    const auto readOutset = [&](const char* name, const char* otherName, std::optional<double>& length) {
        // The second read wins where both names are there: with left_outset 4 and outset_left 6,
        // the left side gets 6.
        readLength(otherName, length);
        readLength(name, length);
    };

    LayoutGeometry geometry;
    geometry.placement = ToPlacement(properties.GetIntegerValue("placement"));
    ForEachAlign(geometry, [&](const char* name, LayoutAlign& align) {
        const int32_t value = properties.GetIntegerValue(name);
        // A value that matches no entry leaves the alignment unset.
        for (const auto& entry : kAligns) {
            if (entry.value == value)
                align = entry.align;
        }
    });
    ForEachLength(geometry, readLength);
    readLength("outset", geometry.outset.all);
    readOutset("outset_width", "width_outset", geometry.outset.x);
    readOutset("outset_height", "height_outset", geometry.outset.y);
    readOutset("outset_left", "left_outset", geometry.outset.left);
    readOutset("outset_top", "top_outset", geometry.outset.top);
    readOutset("outset_right", "right_outset", geometry.outset.right);
    readOutset("outset_bottom", "bottom_outset", geometry.outset.bottom);
    return geometry;
}

// An empty length leaves its property as it was, so a builder can't remove one by emptying it.
// Properties take whole numbers, so a fraction that a builder sets is lost.
void WriteGeometry(const LayoutGeometry& geometry, CExpressionScope& properties)
{
    const auto writeLength = [&](const char* name, const std::optional<double>& length) {
        if (length)
            properties.SetIntegerValue(name, TruncateToInt32(*length));
    };

    // Unset is 0 in the enumeration, so Column goes out as 0, Row as 1 and OffScreen as 2. These
    // have to match the kUlmPlace values that ToPlacement reads, so the order of LayoutPlacement
    // matters.
    if (geometry.placement != LayoutPlacement::Unset)
        properties.SetIntegerValue("placement", static_cast<int32_t>(geometry.placement) - 1);
    ForEachAlign(geometry, [&](const char* name, LayoutAlign align) {
        for (const auto& entry : kAligns) {
            if (entry.align == align)
                properties.SetIntegerValue(name, entry.value);
        }
    });
    ForEachLength(geometry, writeLength);

    const auto& outset = geometry.outset;
    // Each side is written with its final value: its own, else that of its axis, else the general
    // one. With 8 for all and 3 for x, left_outset and right_outset become 3, top_outset and
    // bottom_outset 8.
    const auto general = [&](const std::optional<double>& axis) { return axis ? axis : outset.all; };
    writeLength("outset", outset.all);
    writeLength("left_outset", outset.left ? outset.left : general(outset.x));
    writeLength("top_outset", outset.top ? outset.top : general(outset.y));
    writeLength("right_outset", outset.right ? outset.right : general(outset.x));
    writeLength("bottom_outset", outset.bottom ? outset.bottom : general(outset.y));
}

}  // namespace

// Lets the builders make the views of one text.
class CUlmGenerator : public CGenerator {
public:
    // Into a new window.
    explicit CUlmGenerator(CExecutable* owner)
        : m_owner(owner)
    {
    }
    // Into a window that exists.
    explicit CUlmGenerator(CWindow& window)
        : m_window(&window)
    {
    }
    // Into a view of a window.
    CUlmGenerator(CView& parent, CLayoutClient* client)
        : m_parent(&parent)
    {
        // With the parent's context at hand, default sizes can be asked for from the first view
        // on. The other two constructors leave it null until PrepareWindow has a window.
        m_context.m_client = client;
        m_context.m_measuringContext = parent.GetContext();
    }

    std::unique_ptr<CViewProxy> LayOutText(const CString& text)
    {
        // The scope has to be connected first: builders define their constants through it, and
        // SetInteger does nothing without one. The constants must be in place before the parser
        // meets text that uses them.
        m_context.layout.m_scope = &m_scope;
        DefineLayoutConstants(m_scope);
        for (const auto& [className, builder] : GetViewBuilders())
            builder->DefineConstants(m_context.layout);

        auto root = CLayoutParser(text.GetBytes(), *this, m_scope).ParseLayout();
        LayOut(*root);
        return root;
    }

    // Gives the view that was built for the text's root.
    CView* Generate(const CString& text)
    {
        // There is a parent only when building into a view. Without one, EmitView accepts a window
        // as the root but no pane.
        return text.IsEmpty() ? nullptr : LayOutText(text)->Emit(*this, m_parent);
    }

    // The caller owns the window from then on. One that isn't taken dies with the generator.
    std::unique_ptr<CWindow> TakeNewWindow() { return std::move(m_newWindow); }

    // A window is made right here, but a pane is only asked for its default size, and not even
    // that without a measuring context. What the builder has fixed in the geometry gets back into
    // the properties at the end, where the solving can use it.
    void BeginView(const std::string& className, CExpressionScope& properties) override
    {
        const PropertyAccess access(m_context, properties);
        auto* const builder = FindViewBuilder(className.c_str());
        if (auto* windowBuilder = dynamic_cast<CWindowBuilderBase*>(builder))
            PrepareWindow(*windowBuilder);
        else if (auto* paneBuilder = dynamic_cast<CPaneBuilderBase*>(builder);
                 paneBuilder && m_context.m_measuringContext)
            paneBuilder->FindDefaultSize(m_context);
        WriteGeometry(m_context.geometry, properties);
    }

    // The geometry is read again here, so the builder sees the computed sizes. What it changes in
    // them now isn't written back. The result is null for a class without a fitting builder, a
    // window inside a view, a pane without a parent, or a builder that makes nothing.
    CView* EmitView(const std::string& className, CExpressionScope& properties, CView* parent) override
    {
        const PropertyAccess access(m_context, properties);
        auto* const builder = FindViewBuilder(className.c_str());
        if (auto* windowBuilder = dynamic_cast<CWindowBuilderBase*>(builder)) {
            if (!m_window || parent)  // no window lies in another view
                return nullptr;
            windowBuilder->ApplyWindowProperties(*m_window, m_context);
            return m_window;
        }
        auto* const paneBuilder = dynamic_cast<CPaneBuilderBase*>(builder);
        if (!paneBuilder || !parent)
            return nullptr;
        auto* const pane = paneBuilder->Build(*parent, m_context);
        if (pane)
            ApplyLayoutViewTips(m_context, *pane);
        return pane;
    }

private:
    // The context shows a view's properties as long as this lives.
    class PropertyAccess {
    public:
        // The geometry is read anew each time, so nothing of the view before is left in it.
        PropertyAccess(CLayoutContext& context, CExpressionScope& properties)
            : m_context(context)
        {
            context.m_scope = &properties;
            context.geometry = ReadGeometry(properties);
        }
        // Sets null and doesn't restore an earlier scope, so two accesses to one context mustn't
        // overlap.
        ~PropertyAccess() { m_context.m_scope = nullptr; }
        PropertyAccess(const PropertyAccess&) = delete;
        PropertyAccess& operator=(const PropertyAccess&) = delete;

    private:
        CLayoutContext& m_context;
    };

    // The panes of a window are measured in it, so there must be one before the text goes on.
    void PrepareWindow(CWindowBuilderBase& builder)
    {
        // A text that goes into a view is measured with the parent's context, and EmitView turns
        // windows down there, so none is made.
        if (m_parent)
            return;
        // m_newWindow owns a window made here, while one handed in stays with its caller and is
        // prepared only if it has no native window yet. If the builder makes none, the measuring
        // context stays null and panes aren't measured.
        if (!m_window) {
            m_newWindow = builder.CreateWindow(m_owner, m_context);
            if (!m_newWindow)
                return;
            m_window = m_newWindow.get();
            ApplyLayoutViewTips(m_context, *m_window);
        } else if (!m_window->GetHWND()) {
            builder.PrepareWindow(*m_window, m_context);
        }
        m_window->Create();
        m_context.m_measuringContext = m_window;
    }

    CExpressionScope m_scope;  // of the text outside of all views
    CLayoutContext m_context;
    CExecutable* m_owner = nullptr;
    CView* m_parent = nullptr;
    CWindow* m_window = nullptr;
    std::unique_ptr<CWindow> m_newWindow;
};

CString LoadLayoutText(const char* resourceName)
{
    CMemoryBlock bytes;
    LoadResourceByName(GetResourceModule(), bytes, "ULMF", resourceName);
    return CString().AssignUtf8Bytes(bytes.GetData(), bytes.GetSize());
}

CPane* BuildLayoutIntoView(const CString& text, CView& parent, CLayoutClient* client)
{
    // Subviews beyond this count are taken for the ones that this call has added, which holds as
    // long as new ones go to the end.
    const size_t previousCount = parent.CountSubviews();
    try {
        auto* const pane = dynamic_cast<CPane*>(CUlmGenerator(parent, client).Generate(text));
        if (pane && parent.IsInitialized())
            pane->InitializeTree();
        return pane;
    } catch (...) {
        // Works from the last one back: with 2 subviews before and 4 now, it deletes those at 3
        // and 2. The loop ends only because a deleted subview no longer counts in its parent.
        while (parent.CountSubviews() > previousCount)
            delete parent.GetSubview(parent.CountSubviews() - 1);
        throw;
    }
}

std::unique_ptr<CWindow> CreateWindowFromLayout(const CString& text, CExecutable* owner)
{
    CUlmGenerator generator(owner ? owner : CProcess::Current());
    // A window that was made before the text turned out to have no usable root is destroyed with
    // the generator.
    if (!generator.Generate(text))
        return nullptr;
    auto window = generator.TakeNewWindow();
    window->ApplyWindowState();
    window->InitializeTree();
    return window;
}

CPointD MeasureLayout(const CString& text, CView& view, CLayoutClient* client)
{
    // Stops before Emit, so the builders are asked for sizes but not for views. Whatever is thrown
    // on the way, by a builder too, ends in the same result.
    try {
        const auto root = CUlmGenerator(view, client).LayOutText(text);
        return {static_cast<double>(root->width), static_cast<double>(root->height)};
    } catch (...) {
        return {};
    }
}

// A window is filled once, before it opens first. One that doesn't get its views is closed again, so that it
// can be filled another time.
static void FillWindow(CWindow& window, const CString& text, const CString& layoutName)
{
    if (window.IsInitialized())
        return;
    // The native window may be there already when something fails, since BeginView creates it
    // before the panes are read. The error for a missing window is thrown inside the block so that
    // it passes the clean-up, too.
    try {
        if (!CUlmGenerator(window).Generate(text))
            throw CError(CString("$$$/Velmar/Layout/NoWindow=There is no window in the layout ^0.")
                             .Localize()
                             .ReplaceArgument(0, layoutName));
        window.ApplyWindowState();
        window.InitializeTree();
    } catch (CLayoutMistake& mistake) {
        window.CloseNativeWindow();
        // The mistake is caught by reference and thrown on as the same object, so the name reaches
        // the caller.
        mistake.SetLayoutName(layoutName);
        throw;
    } catch (...) {
        window.CloseNativeWindow();
        throw;
    }
}

void CWindow::LoadLayout(const char* resourceName)
{
    // For a window that is filled already this changes nothing, and only Enter has an effect.
    FillWindow(*this, LoadLayoutText(resourceName), resourceName);
    Enter();
}

void CWindow::LoadLayoutFromText(const CString& layout)
{
    FillWindow(*this, layout, "$$$/Velmar/Layout/Text=text");
    Enter();
}

}  // namespace Velmar
