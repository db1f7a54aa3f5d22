#pragma once
// The forms in which a filter can get a document's selection and transparency.

#include "standin/host/document.h"
#include "standin/host/json.h"

#include <optional>
#include <string>

namespace StandIn {

enum CaseNumber : int16_t {
    kCase_Flat = 1,
    kCase_FlatSelection,
    kCase_Floating,
    kCase_Layer,  // the filter changes the transparency, too
    kCase_LayerSelection,
    kCase_ProtectedLayer,  // it only sees the transparency
    kCase_ProtectedLayerSelection,
};

struct FilterCase {
    CaseNumber number = kCase_Flat;
    std::string inputHandling = "InStraightData";
    std::string outputHandling = "OutStraightData";
    bool worksWithBlankData = true;
    bool copiesSource = true;  // into the destination, before the filter writes there
};

// The first form that the filter accepts, by its entry of the property list; none when it accepts none.
std::optional<FilterCase> ChooseFilterCase(const Json& properties, const Document& document);

}  // namespace StandIn
