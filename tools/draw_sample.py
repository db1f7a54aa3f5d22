#!/usr/bin/env python3
"""Draws tests/data/sample.png, the picture that ./run twirls: straight and round shapes in all colours, so
that one sees at a glance what a filter did."""
import math
import struct
import zlib
from pathlib import Path

WIDTH, HEIGHT = 640, 480
FINE = 2  # samples a pixel in each direction, for smooth edges


def mix(a, b, share):
    return tuple(x + (y - x) * share for x, y in zip(a, b))


def inside(x, y, left, top, right, bottom):
    return left <= x < right and top <= y < bottom


def sky(x, y):
    color = mix((70, 130, 220), (250, 220, 190), y / 330)
    from_sun = math.hypot(x - 535, y - 85)
    if from_sun < 42:
        return 255, 225, 90
    color = mix(color, (255, 235, 160), max(0, 1 - from_sun / 160) * 0.6)
    arc = (math.hypot(x - 330, y - 400) - 290) / 8
    rainbow = [(150, 80, 200), (70, 90, 220), (60, 170, 90), (250, 220, 60), (250, 150, 40), (220, 50, 50)]
    return mix(color, rainbow[int(arc)], 0.55) if 0 <= arc < 6 else color


def balloon(x, y):
    """A striped hot-air balloon with its basket, or nothing."""
    across, down = x - 150, y - 115
    if math.hypot(across, down) < 62 or (0 < down < 95 and abs(across) < 62 - down * 0.5 and down > 30):
        stripe = int((across / math.sqrt(max(1, 64 ** 2 - min(down, 40) ** 2)) + 1) * 4)
        return [(215, 45, 50), (250, 245, 235), (40, 90, 180), (250, 200, 50)][stripe % 4]
    if inside(x, y, 134, 222, 166, 246):
        return (150, 95, 50) if (int(x) // 4 + int(y) // 4) % 2 else (120, 70, 35)
    if 95 <= down < 107 and abs(abs(across) - 14) < 1:
        return 70, 50, 40
    return None


def house(x, y):
    if 235 <= y < 300 and abs(x - 430) < (y - 235) * 1.45:
        return (170, 60, 45) if int(y) // 7 % 2 else (195, 80, 60)
    if not inside(x, y, 350, 300, 510, 400):
        return None
    if inside(x, y, 415, 330, 447, 400):
        return 90, 55, 35
    for left in (367, 463):
        if inside(x, y, left, 322, left + 32, 354):
            frame = abs(x - left - 16) < 2 or abs(y - 338) < 2
            return (250, 250, 250) if frame else (110, 175, 215)
    return 240, 215, 165


def ground(x, y):
    far = 300 + 28 * math.sin(x / 70) + 10 * math.sin(x / 23)
    near = 375 + 14 * math.sin(x / 90 + 2)
    if y > near:
        row, down = divmod(y - near, 16)
        flower, across = divmod(x + row * 17, 34)
        if math.hypot(across - 17, down - 8) < 3.2:
            return [(235, 70, 90), (250, 210, 60), (245, 245, 250), (170, 90, 200)][int(flower + row) % 4]
        return mix((90, 170, 70), (45, 110, 50), (y - near) / 110)
    return mix((95, 150, 130), (120, 180, 100), (y - far) / 80) if y > far else None


def color_at(x, y):
    return balloon(x, y) or house(x, y) or ground(x, y) or sky(x, y)


def pixel(column, row):
    samples = [color_at(column + (i + 0.5) / FINE, row + (j + 0.5) / FINE) for i in range(FINE) for j in range(FINE)]
    return bytes(min(255, max(0, round(sum(plane) / len(samples)))) for plane in zip(*samples))


def chunk(kind, data):
    return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))


rows = b""
for row in range(HEIGHT):
    line = b"".join(pixel(column, row) for column in range(WIDTH))
    rows += b"\1" + bytes((sample - before) % 256 for before, sample in zip(b"\0\0\0" + line, line))
header = struct.pack(">IIBBBBB", WIDTH, HEIGHT, 8, 2, 0, 0, 0)
target = Path(__file__).resolve().parent.parent / "tests/data/sample.png"
target.write_bytes(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) + chunk(b"IDAT", zlib.compress(rows, 9)) +
                   chunk(b"IEND", b""))
