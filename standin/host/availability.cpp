/*
 * Decides from a plug-in's property list whether it suits a document, first by the picture's mode
 * and then by its size, and words the reason if not.
 */
#include "standin/host/availability.h"

#include "standin/host/modes.h"

#include <algorithm>

namespace StandIn {

namespace {

// The condition is "true" or "in (LUMNO_ImageMode, RGBMode, ...)".
bool IsEnabledFor(std::string_view condition, const ModeInfo& mode)
{
    if (condition == "true")
        return true;
    // Splits at blanks, brackets and commas: "in (LUMNO_ImageMode, RGBMode)" gives "in",
    // "LUMNO_ImageMode" and "RGBMode". Separators in a row give a length of 0 and add no word.
    std::vector<std::string_view> words;
    while (!condition.empty()) {
        const size_t length = std::min(condition.find_first_of(" (,)"), condition.size());
        if (length)
            words.push_back(condition.substr(0, length));
        // The last word may have no separator after it, and a view must not be shortened by more
        // than its size.
        condition.remove_prefix(std::min(length + 1, condition.size()));
    }
    if (words.size() < 2 || words[0] != "in" || words[1] != "LUMNO_ImageMode")
        throw std::runtime_error("the property list has a condition that this host doesn't know");
    return std::ranges::find(words, mode.enabled) != words.end();
}

// Without a condition the host offers a plug-in for 8-bit pictures alone.
bool SupportsMode(const Json& properties, const ModeInfo& mode)
{
    if (properties.Has("EnableInfo"))
        return IsEnabledFor(properties["EnableInfo"].Text(), mode);
    return mode.depth <= 8 && properties["SupportedModes"][mode.name].Flag();
}

}  // namespace

std::string WhyUnavailable(const Json& properties, const Document& document)
{
    // Without properties there is nothing to judge by, so no objection is made.
    if (properties.IsNull())
        return {};
    const ModeInfo& mode = InfoOf(document.mode);
    const std::string name = properties["ComponentName"].Text();
    if (!SupportsMode(properties, mode))
        return name + " isn't available for " + std::to_string(mode.depth) + "-bit " + std::string(mode.name);
    const bool isFormat = properties.Has("FormatMaxSize");
    const Json::List& sizes = properties[isFormat ? "FormatMaxSize" : "PlugInMaxSize"].Items();
    // The limits are width, then height, and a picture of just that size passes. A list of another
    // length sets no limit.
    if (sizes.size() == 2 &&
        (document.picture.width > sizes[0].Integer() || document.picture.height > sizes[1].Integer()))
        return name + " takes pictures of up to " + std::to_string(sizes[0].Integer()) + " x " +
               std::to_string(sizes[1].Integer()) + " pixels";
    return {};
}

}  // namespace StandIn
