/*
 * Picks the case in which a filter gets the document, by walking through the document's possible
 * cases in order and taking the first that the filter's properties don't rule out.
 */
#include "standin/host/filter_case.h"

namespace StandIn {

namespace {

// The host's order of preference. A layer can always pass for a floating selection.
std::vector<CaseNumber> CasesFor(const Document& document)
{
    const bool hasSelection = !document.selection.samples.empty();
    if (document.floatsAt)
        return {kCase_Floating};
    if (!document.HasTransparency())
        return {hasSelection ? kCase_FlatSelection : kCase_Flat};
    // An unprotected layer with a selection gives 5, 7 and 3. Protected transparency takes away
    // the 5, in which the filter could change it.
    std::vector<CaseNumber> cases = {hasSelection ? kCase_LayerSelection : kCase_Layer,
                                     hasSelection ? kCase_ProtectedLayerSelection : kCase_ProtectedLayer,
                                     kCase_Floating};
    if (document.protectsTransparency)
        cases.erase(cases.begin());
    return cases;
}

}  // namespace

std::optional<FilterCase> ChooseFilterCase(const Json& properties, const Document& document)
{
    const std::vector<CaseNumber> cases = CasesFor(document);
    const Json& described = properties["FilterCaseInfo"];
    // A filter that describes no cases gets the first one, with the defaults of FilterCase.
    if (described.IsNull())
        return FilterCase{.number = cases.front()};
    for (const CaseNumber number : cases) {
        // The list starts with case 1, so case 4 is found at entry 3.
        const Json& info = described[static_cast<size_t>(number - 1)];
        if (info["InputHandling"].Text() != "InCantFilter")
            return FilterCase{
                .number = number,
                .inputHandling = info["InputHandling"].Text(),
                .outputHandling = info["OutputHandling"].Text(),
                .worksWithBlankData = info["WorksWithBlankData"].Flag(),
                .copiesSource = !info["DontCopySourceToDestination"].Flag(),
            };
    }
    return {};
}

}  // namespace StandIn
