#!/usr/bin/env python3
"""Makes a map for the Displace filter: make_displacement_map.py out/waves.qxd [WIDTH HEIGHT] [--packed]

Its two channels are waves: the first moves pixels to the sides, the second up and down. Then
./run filter Displace tests/data/sample.png out/waves.png 'DspF={"file": "out/waves.qxd"}' HrzS=20 VrtS=20"""
import argparse
import itertools
import math
import struct
from pathlib import Path

WAVES = 4  # along each side


def wave(position, length):
    return round(128 + 127 * math.sin(2 * math.pi * WAVES * position / length))


def pack(row):
    """Runs of equal bytes, and everything else as it is."""
    packed = b""
    for value, run in itertools.groupby(row):
        count = len(list(run))
        for start in range(0, count, 128):
            length = min(count - start, 128)
            packed += struct.pack("bB", 1 - length, value)
    return packed


def make_map(width, height, is_packed):
    rows = [bytes([wave(row, height)]) * width for row in range(height)]
    rows += [bytes(wave(column, width) for column in range(width))] * height
    header = struct.pack(">4sH6xHIIHHIIIH", b"QVDM", 1, 2, height, width, 8, 7, 0, 0, 0, is_packed)
    if not is_packed:
        return header + b"".join(rows)
    packed = [pack(row) for row in rows]
    return header + b"".join(struct.pack(">H", len(row)) for row in packed) + b"".join(packed)


if __name__ == "__main__":
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("file", type=Path)
    parser.add_argument("width", type=int, nargs="?", default=320)
    parser.add_argument("height", type=int, nargs="?", default=240)
    parser.add_argument("--packed", action="store_true")
    options = parser.parse_args()
    options.file.parent.mkdir(parents=True, exist_ok=True)
    options.file.write_bytes(make_map(options.width, options.height, options.packed))
