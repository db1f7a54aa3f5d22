#!/usr/bin/env python3
"""Joins the plug-ins' property_list.json files to the list that the host reads:
join_property_list.py RESULT FRAGMENT ...

The host lists the plug-ins in this order: the export, the filters by name, the formats by name.

A fragment says what is the plug-in's own, in the host's words, and what all plug-ins repeat is filled in here.
These words are short forms:
  "EntryPoint": "EntryTwirl"                  the exported function, for every platform
  "SupportedModes": ["GrayScale", ...]        the modes that are true
  "FilterCaseInfo": ["InputHandling/OutputHandling FLAGS", ...]    see CASE_FLAGS; one for all seven cases will do
  "Animation": {"Flags": [...], "Description": ..., "Atoms": [{"Name", "MatchID", "Type", "UI", "Range"}, ...]}
  "Event": {"ID", "Name", "Parameters": {KEY: {"Name", "Type"}}}   the filter's scripting event; a parameter
                                              of several types is declared once for each; "Enumerated": true where
                                              the host itself has the type's enumeration
  "Enumerations": {TYPE: {CODE: NAME}}
  "FileType": "BMP ", "ReadTypes": ["BMP "], "WriteTypes": ["BMP "]    types of files
  "FormatFlags": ["CanRead", ...]             the flags that are true
  "FormatMaxChannels": [1, 1, 1, 4]           for the first image modes; none for the others
  "Class": {"ID", "Name", "Properties": {KEY: {"Name", "Type"}}}   the format's scripting class"""
import json
import struct
import sys
from pathlib import Path

ORDER = {"Export": 0, "Filter": 1, "Format": 2}
MODES = ["Bitmap", "GrayScale", "IndexedColor", "RGBColor", "CMYKColor", "HSLColor", "HSBColor", "Multichannel",
         "Duotone", "LABColor"]
CASE_FLAGS = {"W": "WriteOutsideSelection", "M": "FiltersLayerMasks", "B": "WorksWithBlankData",
              "D": "DontCopySourceToDestination"}
ANIMATION_FLAGS = ["Reserved1", "Reserved0", "DontDriveMe", "DoesntNeedDialog", "ParamsPointer", "ParamsHandle",
                   "ParamsMacHandle", "DialogInRender", "ParamsInGlobals", "BGAnimatable", "FGAnimatable",
                   "NotGeometric", "Randomness"]
ATOM_FLAGS = ["AnimateParam", "RestrictBounds", "SpaceIsRelative", "ResDependant"]


FORMAT_FLAGS = ["SavesImageResources", "CanRead", "CanWrite", "CanWriteIfRead", "CanWriteTransparency",
                "CanCreateThumbnail"]
IMAGE_MODES = 16
FORMAT_TRUE = ["SupportsPOSIXIO", "LoadUnload", "ResourceThreadSafe", "SupportsBackgroundSave", "FileProperties"]


def flags(names, true_ones):
    unknown = set(true_ones) - set(names)
    if unknown:
        sys.exit(f"{', '.join(sorted(unknown))}: not among {', '.join(names)}")
    return {name: name in true_ones for name in names}


def filter_case(text):
    handling, _, letters = text.partition(" ")
    source, result = handling.split("/")
    return {"InputHandling": f"In{source}", "OutputHandling": f"Out{result}",
            **flags(CASE_FLAGS.values(), [CASE_FLAGS[letter] for letter in letters])}


def bounds(name, value_range):
    """Doubles, split into their high and low words."""
    words = {}
    for end, value in zip(("min", "max"), value_range):
        high, low = struct.unpack(">II", struct.pack(">d", value))
        words |= {f"{name}_{end}_high": high, f"{name}_{end}_low": low}
    return words


def atom(own):
    ui_range = own.get("Range", [0, 0])
    return {**({"Name": own["Name"]} if "Name" in own else {}), "MatchID": own["MatchID"], "ANIM_DT": own["Type"],
            "ANIM_UI": own["UI"], **bounds("Valid", own.get("ValidRange", ui_range)), **bounds("UI", ui_range),
            "AnimParams": flags(ATOM_FLAGS, ["AnimateParam", *own.get("Flags", [])])}


def animation(own):
    return {"ANIM_FilterInfo": {"MajorVersion": 0, "MinorVersion": 0, "FilterParamsVersion": 0,
                                "Flags": flags(ANIMATION_FLAGS, own["Flags"]), "Descrtiption": own["Description"]},
            "ANIM_ParamAtomList": [atom(each) for each in own["Atoms"]]}


def types_of(parameter):
    return parameter["Type"] if isinstance(parameter["Type"], list) else [parameter["Type"]]


def event(own, enumerations):
    return {"EventName": own["Name"], "ClassID": "Fltr", "EventType": own["ID"], "ReplyType": "null",
            "DirectParamType": "#ImR",
            "DirectParamFlagBits": {"DirectParamOptional": True, "Enumerated": True, "ChangesState": True},
            "Parameters": [{"ParamName": each["Name"], "ParamKeyword": key, "ParamType": type_code,
                            "ParamFlagBits": {"Enumerated": each.get("Enumerated", type_code in enumerations),
                                              "ListOfItems": each.get("ListOfItems", False)}}
                           for key, each in own.get("Parameters", {}).items() for type_code in types_of(each)]}


def script_class(own, enumerations):
    inheritance = {"Name": "$$$/private/AETE/Inheritance=<Inheritance>", "Type": "Fmt "}
    return {"ClassName": own["Name"], "ClassType": own["ID"],
            "Properties": [{"PropertyName": each["Name"], "PropertyKey": key, "PropertyType": each["Type"],
                            "PropertyFlagBits": {"Enumerated": each["Type"] in enumerations}}
                           for key, each in {"c@#^": inheritance, **own["Properties"]}.items()]}


def terminology(class_id, event_id, events, classes, enumerations):
    suite = {"SuitName": "$$$/AETE/Common/Lumeno=Lumeno", "SuitID": "ZQVR", "SuitLevel": 0, "SuitVersion": 0,
             "Events": events, "Classes": classes,
             "Enumerations": [{"EnumID": type_code, "Enumerators": [{"EnumName": name, "EnumKeyword": code}
                                                                    for code, name in codes.items()]}
                              for type_code, codes in enumerations.items()]}
    return {"HasTerminology": {"ClassID": class_id, "EventID": event_id},
            "Terminology": {"MajorVersion": 1, "MinorVersion": 0, "Language": 0, "ScriptCode": 0, "Suits": [suite]}}


def file_types(types, creator="    "):
    return [{"Type": each, "Creator": creator} for each in types]


def complete(own):
    kind, category = own["Kind"], own.get("Category", "**Hidden**")
    entry = {"Name": own["Name"], "ComponentName": own["Name"], "Kind": kind, "Version": 1 if kind == "Format" else 4,
             "SubVersion": 0, "ComponentVersionShortNum": 25, "ComponentVersionMinorRevNum": 7,
             "ComponentVersionDotRevNum": 0, "MonitorScalingAware": True, "NoAboutBox": True}
    if category != "**Hidden**":
        entry["ZStringCategory"] = f"$$$/Filters/Categories/{category}={category}"
    if kind == "Filter":
        entry["FilterLayerSupport"] = True
    if kind == "Format":
        entry |= dict.fromkeys(FORMAT_TRUE, True)
    enumerations = own.pop("Enumerations", {})
    for key, value in own.items():
        if key == "EntryPoint":
            entry |= dict.fromkeys(("CodeEntryPointWin64", "CodeMacARM64", "CodeMacIntel64"), value)
        elif key == "SupportedModes":
            entry[key] = flags(MODES, value)
        elif key == "FilterCaseInfo":
            entry[key] = [filter_case(text) for text in (value * 7 if len(value) == 1 else value)]
        elif key == "Animation":
            entry |= animation(value)
        elif key == "Event":
            entry |= terminology("Fltr", value["ID"], [event(value, enumerations)], [], enumerations)
        elif key == "Class":
            entry |= terminology(value["ID"], "null", [], [script_class(value, enumerations)], enumerations)
        elif key == "FileType":
            entry["FmtFileType"] = file_types([value], "QVLX")[0]
        elif key in ("ReadTypes", "WriteTypes"):
            entry[key] = file_types(value)
        elif key == "FormatFlags":
            entry[key] = flags(FORMAT_FLAGS, value)
        elif key == "FormatMaxChannels":
            entry[key] = value + [0] * (IMAGE_MODES - len(value))
        else:
            entry[key] = value
    return entry


def place(entry):
    # "Lens Flare" stands before "HSB/HSL" in the host's own order.
    name = "HA" if entry["Name"] == "Lens Flare..." else entry["Name"]
    return ORDER[entry["Kind"]], name


def main():
    fragments = (json.loads(Path(name).read_text(encoding="utf-8")) for name in sys.argv[2:])
    entries = sorted(map(complete, fragments), key=place)
    text = json.dumps({"PiPLs": entries}, ensure_ascii=False, indent="\t") + "\n"
    Path(sys.argv[1]).write_bytes(text.replace("\n", "\r\n").encode())


main()
