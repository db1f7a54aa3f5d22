#!/usr/bin/env python3
"""Joins the plug-ins' property_list.json files to the list that the host reads:
join_property_list.py RESULT FRAGMENT ...

The host lists the plug-ins in this order: the export, the filters by name, the formats by name."""
import json
import sys
from pathlib import Path

ORDER = {"Export": 0, "Filter": 1, "Format": 2}


def place(entry):
    # "Lens Flare" stands before "HSB/HSL" in the host's own order.
    name = "HA" if entry["Name"] == "Lens Flare..." else entry["Name"]
    return ORDER[entry["Kind"]], name


entries = sorted((json.loads(Path(name).read_text(encoding="utf-8")) for name in sys.argv[2:]), key=place)
text = json.dumps({"PiPLs": entries}, ensure_ascii=False, indent="\t") + "\n"
Path(sys.argv[1]).write_bytes(text.replace("\n", "\r\n").encode())
