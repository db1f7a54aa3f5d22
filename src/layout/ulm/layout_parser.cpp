#include "layout/ulm/layout_parser.h"

#include "layout/ulm/statements.h"

namespace Velmar {

namespace {

using Attempt = CExpressionParser::Attempt;

std::string_view WithoutByteOrderMark(std::string_view text)
{
    constexpr std::string_view kMark = "\xEF\xBB\xBF";
    return text.starts_with(kMark) ? text.substr(kMark.size()) : text;
}

}  // namespace

CLayoutParser::CLayoutParser(std::string_view text, CGenerator& generator, CExpressionScope& scope)
    : m_parser(WithoutByteOrderMark(text), scope.GetListener())
    , m_generator(generator)
    , m_scope(scope)
{
}

std::unique_ptr<CViewProxy> CLayoutParser::ParseLayout()
{
    Attempt attempt(m_parser);
    Views views;
    ParseViewList(m_scope, nullptr, views);
    if (!m_parser.IsAtEnd())
        m_parser.FailOfSyntax();
    attempt.Keep(UlmToken::Layout);
    if (views.size() != 1)
        m_parser.Fail("Warning! (viewProxyList.list->size() == 1)");
    return std::move(views.front());
}

void CLayoutParser::ParseViewList(CExpressionScope& scope, const CViewProxy* parent, Views& views)
{
    const CExpressionParser::Level level(m_parser);
    Attempt attempt(m_parser);
    for (;;) {
        if (ParseStatement(m_parser, scope))
            continue;
        auto view = ParseView(scope, parent);
        if (!view) {
            attempt.Keep(UlmToken::ViewList);
            return;
        }
        views.push_back(std::move(view));
    }
}

std::unique_ptr<CViewProxy> CLayoutParser::ParseView(CExpressionScope& scope, const CViewProxy* parent)
{
    Attempt attempt(m_parser);
    const auto className = m_parser.ReadIdentifier();
    if (!className || !m_parser.Accept("("))
        return nullptr;
    std::unique_ptr<CViewProxy> view;
    {
        CExpressionScope header(&scope);
        if (!m_parser.ParseArguments(header))
            return nullptr;
        attempt.Report(UlmToken::ViewHeader);
        view = std::make_unique<CViewProxy>(m_generator, *className, header, parent);
    }
    if (!m_parser.Accept(";")) {
        Attempt bodyAttempt(m_parser);
        if (!m_parser.Accept("{"))
            return nullptr;
        CExpressionScope body(&scope);
        ParseViewList(body, view.get(), view->children);
        if (!m_parser.Accept("}"))
            return nullptr;
        bodyAttempt.Keep(UlmToken::ViewBody);
    }
    attempt.Keep(UlmToken::View, UlmToken::ListedView);
    return view;
}

}  // namespace Velmar
