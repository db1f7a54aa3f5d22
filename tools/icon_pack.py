#!/usr/bin/env python3
"""Makes the icon packs that the module's pictures come from, or takes them apart:

    icon_pack.py pack FOLDER PACK     from the PNG files of a folder
    icon_pack.py unpack PACK FOLDER   back into such files

PACK is a folder with IconResources.idx, IconsLowRes.dat and IconsHighRes.dat. A picture's file is called after
the icon and its state: Dial.0.png, and Dial.0@2x.png for the double resolution. The states are 0 normal,
2 inactive or disabled, 4 pressed and 6 normal on a dark interface. An icon that has a number is called
Alpha_NUMBER. The file hot_spots.txt may list icons with the x and y of their hot spots."""
import re
import struct
import sys
from pathlib import Path

TITLE = b"Lumeno Icon Resource Index 1.0\n"
DATA_FILES = ["IconsLowRes.dat", "IconsHighRes.dat", "IconsXLowRes.dat", "IconsXHighRes.dat"]
DATA_TAG = b"fdra"
STATES = 8
HEADER = struct.Struct("<34s128s128s128s128s")
# Name; width, height and hot spot of each resolution; offset and size of each resolution's images.
ENTRY = struct.Struct("<48s4i4i4i4i32i32i")


def png_size(data):
    return struct.unpack(">II", data[16:24])


def read_hot_spots(folder):
    path = folder / "hot_spots.txt"
    lines = path.read_text(encoding="utf-8").split("\n") if path.exists() else []
    return {name: (int(x), int(y)) for name, x, y in (line.split() for line in lines if line.strip())}


def pack(folder, target):
    icons = {}
    for path in sorted(folder.glob("*.png")):
        match = re.fullmatch(r"(.+)\.([0-7])(@2x)?\.png", path.name)
        if not match:
            sys.exit(f"{path.name}: no state in the name")
        icons.setdefault(match[1], {})[1 if match[3] else 0, int(match[2])] = path.read_bytes()

    hot_spots = read_hot_spots(folder)
    data = [bytearray(DATA_TAG), bytearray(DATA_TAG)]
    index = bytearray(HEADER.pack(TITLE, *(name.encode() for name in DATA_FILES)))
    for name, images in icons.items():
        sizes = [[0] * 4, [0] * 4]
        spots = [[0] * 4, [0] * 4]
        offsets, lengths = [0] * 4 * STATES, [0] * 4 * STATES
        for (resolution, state), image in images.items():
            for axis in (0, 1):
                sizes[axis][resolution] = png_size(image)[axis]
                spots[axis][resolution] = hot_spots.get(name, (0, 0))[axis] << resolution
            offsets[resolution * STATES + state] = len(data[resolution])
            lengths[resolution * STATES + state] = len(image)
            data[resolution] += image
        if len(name.encode()) > 47:
            sys.exit(f"{name}: longer than 47 bytes")
        index += ENTRY.pack(name.encode(), *sizes[0], *sizes[1], *spots[0], *spots[1], *offsets, *lengths)

    target.mkdir(parents=True, exist_ok=True)
    (target / "IconResources.idx").write_bytes(index)
    for name, content in zip(DATA_FILES, data):
        (target / name).write_bytes(content)


def unpack(source, folder):
    index = (source / "IconResources.idx").read_bytes()
    title, *names = (field.rstrip(b"\0") for field in HEADER.unpack_from(index))
    if title != TITLE:
        sys.exit("IconResources.idx has another title")
    data = [(source / name.decode()).read_bytes() for name in names[:2]]
    folder.mkdir(parents=True, exist_ok=True)
    hot_spots = []
    for entry in ENTRY.iter_unpack(index[HEADER.size:]):
        name = entry[0].rstrip(b"\0").decode()
        spot, offsets, lengths = (entry[9], entry[13]), entry[17:49], entry[49:]
        if spot != (0, 0):
            hot_spots.append(f"{name} {spot[0]} {spot[1]}\n")
        for i, (offset, length) in enumerate(zip(offsets, lengths)):
            if offset and length:
                resolution, state = divmod(i, STATES)
                file = f"{name}.{state}{'@2x' if resolution else ''}.png"
                (folder / file).write_bytes(data[resolution][offset:offset + length])
    if hot_spots:
        (folder / "hot_spots.txt").write_text("".join(hot_spots), encoding="utf-8")


if __name__ == "__main__":
    if len(sys.argv) != 4 or sys.argv[1] not in ("pack", "unpack"):
        sys.exit(__doc__)
    {"pack": pack, "unpack": unpack}[sys.argv[1]](Path(sys.argv[2]), Path(sys.argv[3]))
