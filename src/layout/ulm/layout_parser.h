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
// body assigns holds for all views in it; the header's arguments hold for the view alone.
//
// Errors are exceptions of the kind CLayoutMistake.

#include "layout/ulm/expression_parser.h"
#include "layout/ulm/view_proxy.h"

namespace Velmar {

class CLayoutParser {
public:
    // Top-level assignments go to the scope.
    CLayoutParser(std::string_view text, CGenerator& generator, CExpressionScope& scope);

    // The text's only root view with all its subviews.
    std::unique_ptr<CViewProxy> ParseLayout();

private:
    using Views = std::vector<std::unique_ptr<CViewProxy>>;

    void ParseViewList(CExpressionScope& scope, const CViewProxy* parent, Views& views);
    std::unique_ptr<CViewProxy> ParseView(CExpressionScope& scope, const CViewProxy* parent);

    CExpressionParser m_parser;
    CGenerator& m_generator;
    CExpressionScope& m_scope;
};

}  // namespace Velmar
