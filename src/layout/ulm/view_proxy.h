#pragma once
// What stands for a view while its layout is computed: the numbers that the layout language gives it, in
// whole interface units. Every header of the text makes one; when the whole tree is there, the solver
// measures it from the leaves up and places it from the root down.

#include "layout/ulm/scope.h"

#include <memory>
#include <vector>

namespace Velmar {

class CView;
class CViewProxy;

// Values of "horizontal", "vertical" and their defaults for the subviews.
enum UlmAlign : int32_t {
    kUlmAlign_Unset = 0,
    kUlmAlign_Fill = 1,
    kUlmAlign_Center = 2,
    kUlmAlign_Proportional = 3,
    kUlmAlign_Start = 4,  // left or top
    kUlmAlign_End = 5,    // right or bottom
};

enum UlmPlacement : int32_t {
    kUlmPlace_Column = 0,
    kUlmPlace_Row = 1,
    kUlmPlace_OffScreen = 2,  // one over the other, each in the whole area
};

// Who wants the views of a layout text.
class CGenerator {
public:
    virtual ~CGenerator() = default;

    // When a header has been read. The properties are the view's own, and what is set there counts.
    virtual void BeginView(const std::string& className, CExpressionScope& properties) = 0;
    // When the view's geometry is final and its parent has been built: that is the given one, or null.
    virtual CView* EmitView(const std::string& className, CExpressionScope& properties, CView* parent) = 0;
};

// Texts may name absurd sizes: sums of them must fit.
using UlmLength = int64_t;

struct UlmSides {
    UlmLength left = 0, top = 0, right = 0, bottom = 0;
};

class CViewProxy {
public:
    // With the arguments of its header, whose parent scopes are the bodies around the view.
    CViewProxy(CGenerator& generator, std::string_view className, const CExpressionScope& header,
               const CViewProxy* parent);

    // Builds the view and its subviews, and gives it.
    CView* Emit(CGenerator& generator, CView* parent);

    std::vector<std::unique_ptr<CViewProxy>> children;

    UlmLength left = 0, top = 0, width = 0, height = 0;
    UlmLength maxHeight = 0;  // none unless it is positive
    UlmLength inset = 0;      // from the left, for views that aren't aligned
    UlmLength topInset = 0;   // down to the line that the views of a row share
    UlmLength labelWidth = 0;
    bool hasLabelWidth = false;  // a label and a control behind it: labels of a column get one width
    UlmSides margin;
    UlmSides outset;
    UlmLength spacing = 0;
    UlmLength leftOffset = 0, topOffset = 0;
    int32_t horizontal = kUlmAlign_Unset, vertical = kUlmAlign_Unset;
    int32_t childHorizontal = kUlmAlign_Unset, childVertical = kUlmAlign_Unset;
    int32_t placement = kUlmPlace_Column;
    bool isReversed = false;

private:
    void ReadProperties(const CExpressionScope& header);

    std::string m_className;
    CExpressionScope m_properties;
};

}  // namespace Velmar
