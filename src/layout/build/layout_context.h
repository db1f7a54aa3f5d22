#pragma once
// What the builder of a view sees of the layout text that it is built from. The generator calls a builder for
// each view that the text names; while it does, the context is that view's properties: those of its own
// header and those that the bodies around it assign.

#include "foundation/ident/object_id.h"
#include "foundation/text/string.h"

#include <optional>

namespace Velmar {

class CContext;
class CExpressionScope;
class CPicture;
class CStateIcon;
struct UlmValue;

enum class LayoutPlacement { Unset, Column, Row, OffScreen };
enum class LayoutAlign { Unset, Start, End, Center, Fill, Proportional };

// How much room is left on each side; the general values hold where a side has none of its own.
struct LayoutSides {
    std::optional<double> all, x, y, left, top, right, bottom;

    double GetLeft(double fallback = 0) const { return left.value_or(x.value_or(all.value_or(fallback))); }
    double GetTop(double fallback = 0) const { return top.value_or(y.value_or(all.value_or(fallback))); }
    double GetRight(double fallback = 0) const { return right.value_or(x.value_or(all.value_or(fallback))); }
    double GetBottom(double fallback = 0) const
    {
        return bottom.value_or(y.value_or(all.value_or(fallback)));
    }
};

// Where the layout puts the view, and how large it is. What isn't set, the layout finds out.
struct LayoutGeometry {
    LayoutPlacement placement = LayoutPlacement::Unset;
    LayoutAlign horizontal = LayoutAlign::Unset;
    LayoutAlign vertical = LayoutAlign::Unset;
    LayoutAlign childHorizontal = LayoutAlign::Unset;
    LayoutAlign childVertical = LayoutAlign::Unset;

    std::optional<double> width, height;
    std::optional<double> left, top, right, bottom;
    std::optional<double> leftOffset, topOffset;
    LayoutSides margin;   // between the view's edges and its subviews
    LayoutSides outset;   // by which the view reaches into the margins of the view around it
    LayoutSides cushion;  // between the laid-out box and the view's frame
    std::optional<double> spacing, inset, topInset;
};

// Values that a layout text has under names. One that is set counts for all who read it later: the text that
// follows, the computing of the layout, and builders.
class CLayoutProperties {
public:
    // The fallback is for a property that isn't there. One that falls back to another is read so:
    //     context.GetDouble("slider_value", context.GetDouble("number_value"))
    bool HasProperty(const char* name) const;
    int32_t GetInteger(const char* name, int32_t fallback = 0) const;
    bool GetFlag(const char* name, bool fallback = false) const;
    double GetDouble(const char* name, double fallback = 0) const;  // also of a text: '0.25'
    CString GetString(const char* name, const CString& fallback = {}) const;
    CStateIcon GetIcon(const char* name) const;  // empty when there is none
    CPicture GetPicture(const char* name) const;
    CObjID GetItemId(const char* name, CObjID fallback = {}) const;
    CObjID GetCommandId(const char* name, CObjID fallback = {}) const;
    CObjID GetMenuId(const char* name, CObjID fallback = {}) const;

    void SetInteger(const char* name, int32_t value);

private:
    friend class CUlmGenerator;

    const UlmValue* FindProperty(const char* name) const;
    template <class Identify>
    CObjID GetIdentifier(const char* name, CObjID fallback, Identify identify) const;
    template <class Image, class FromName, class FromId>
    Image GetImage(const char* name, FromName fromName, FromId fromId) const;

    CExpressionScope* m_scope = nullptr;  // a view's only while its builder is called
};

// What the views of a layout are to show: the caller hands it over, and their builders ask for it.
class CLayoutClient {
public:
    virtual ~CLayoutClient() = default;
};

class CLayoutContext : public CLayoutProperties {
public:
    CLayoutContext() = default;
    CLayoutContext(const CLayoutContext&) = delete;
    CLayoutContext& operator=(const CLayoutContext&) = delete;

    // A builder may fix a size before the layout is computed, and reads the result when it builds the view.
    // What isn't in here, such as "label_width", it sets as a property.
    LayoutGeometry geometry;

    // What the text assigns outside of all views, and the constants that it may use.
    CLayoutProperties layout;

    // Null when the caller has handed over none of this class.
    template <class Client>
    Client* GetClient() const
    {
        return dynamic_cast<Client*>(m_client);
    }

    // The window that default sizes are measured in. There is one whenever a builder is asked for them.
    CContext& GetMeasuringContext() const { return *m_measuringContext; }

private:
    friend class CUlmGenerator;

    CLayoutClient* m_client = nullptr;
    CContext* m_measuringContext = nullptr;
};

}  // namespace Velmar
