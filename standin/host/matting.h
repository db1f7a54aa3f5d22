#pragma once
// A layer's pixels for filters that don't understand transparency: what is transparent gets colours that do
// no harm. Afterwards the layer's own colours are worked out again.

#include "standin/host/document.h"

#include <string_view>

namespace StandIn {

// The ways as the property list names them, "InWhiteMat" and so on; the document has transparency.
void PrepareInput(std::string_view handling, const Document& document, Picture& layer);

// Whether the area shows nothing at all.
bool IsBlank(const Document& document);

// The prepared layer shows what the filter left alone: that comes back exactly as it was.
void RestoreLayer(std::string_view handling, const Document& document, const Picture& prepared,
                  Picture& layer);

}  // namespace StandIn
