#pragma once
// Scripting parameters in JSON. Numbers, flags, texts and lists are themselves, everything else an object
// that names its kind:
//
//     {"enum": "PnVs"}, {"unit": "#Prc", "value": 50}, {"file": "map.qxd"}, {"data": "00ff"},
//     {"reference": "Chnl", "name": "Red"}, {"object": "Pnt ", "Hrzn": 0.5, "Vrtc": 0.5}

#include "standin/host/json.h"
#include "standin/host/script.h"

namespace StandIn {

// What can't be a scripting value is a std::invalid_argument. File names become absolute.
Value ValueFromJson(const Json& json);
Script ScriptFromJson(const Json& json);

Json JsonFromScript(const Script& script);

}  // namespace StandIn
