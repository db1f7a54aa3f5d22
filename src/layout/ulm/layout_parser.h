#pragma once
// Reads a layout text, such as this one:
//
//     CDialog(placement: place_row, margin: 4, view_id: 'Project/Dialog') {
//         text_font = kFont_UIMedium;
//         CStaticText(text: 'Amount', horizontal: align_fill);
//         CPushButton(default_button: true);
//     }
//
// A view has a header with its own properties, and either a semicolon or a body with its subviews. What a
// body assigns holds for all views in it; the header's arguments hold for the view alone. Two statements
// assign several names at once:
//
//     step(10, 5, &first, &second, &third);                 gives 10, 15 and 20
//     align_centers(2, height1, height2, &top1, &top2);     tops that put both on one centre line
//
// Errors are logic errors without a position.

#include "layout/ulm/expression_parser.h"
#include "layout/ulm/view_proxy.h"

namespace Velmar {

class CLayoutParser {
public:
    CLayoutParser(std::string_view text, CGenerator& generator);

    // The text's only root view with all its subviews. Top-level assignments go to the scope.
    std::unique_ptr<CViewProxy> ParseLayout(CExpressionScope& scope);

private:
    using Views = std::vector<std::unique_ptr<CViewProxy>>;

    void ParseViewList(CExpressionScope& scope, const CViewProxy* parent, Views& views);
    bool ParseStepStatement(CExpressionScope& scope);
    bool ParseAlignStatement(CExpressionScope& scope);
    bool ParseAssignment(CExpressionScope& scope);
    std::unique_ptr<CViewProxy> ParseView(CExpressionScope& scope, const CViewProxy* parent);
    bool ParseArguments(CExpressionScope& header);
    std::optional<UlmValue> ParseValue(const CExpressionScope& scope, std::string_view terminators);

    // What follows the sums of a statement: , &name ... );
    std::optional<std::vector<std::string_view>> ParseTargets();
    std::vector<int32_t> ParseSums(const CExpressionScope& scope);

    CExpressionParser m_parser;
    CGenerator& m_generator;
};

}  // namespace Velmar
