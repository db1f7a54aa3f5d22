#!/usr/bin/env python3
"""Draws the pictures of the interface and packs them: draw_icons.py PACK [FOLDER]

PACK is the folder that tools/icon_pack.py writes to; FOLDER keeps the PNG files. Every picture is drawn in
units, once at one pixel a unit and once at two. To look at them all: draw_icons.py --sheet FILE.png"""
import math
import struct
import sys
import tempfile
import zlib
from pathlib import Path

import icon_pack

SUBLINES = 16  # to a row of pixels; along the row the coverage is exact
CLEAR = (0.0, 0.0, 0.0, 0.0)

BLACK = (0, 0, 0, 1)
WHITE = (1, 1, 1, 1)
HALO = (1, 1, 1, 0.85)  # around thin dark lines, so that they show on everything
LIGHT_INK = (0.34, 0.34, 0.34, 1)  # of the icons on a light interface
DARK_INK = (0.84, 0.84, 0.84, 1)
LIGHT_LINE = (0.6, 0.6, 0.6, 1)  # around tabs
DARK_LINE = (0.15, 0.15, 0.15, 1)


def grey(level):
    return (level / 255, level / 255, level / 255, 1)


# ---- shapes: lists of points, which are filled where they wind around ----

def rect(left, top, right, bottom):
    return [(left, top), (right, top), (right, bottom), (left, bottom)]


def arc(x, y, radius, start, end, steps=24):
    """From one angle to another, in degrees, clockwise from the right."""
    angles = (math.radians(start + (end - start) * i / steps) for i in range(steps + 1))
    return [(x + radius * math.cos(a), y + radius * math.sin(a)) for a in angles]


def circle(x, y, radius):
    return arc(x, y, radius, 0, 360, 48)


def round_rect(left, top, right, bottom, radius):
    return (arc(left + radius, top + radius, radius, 180, 270, 6) +
            arc(right - radius, top + radius, radius, 270, 360, 6) +
            arc(right - radius, bottom - radius, radius, 0, 90, 6) +
            arc(left + radius, bottom - radius, radius, 90, 180, 6))


def curve(a, b, c, d, steps=16):
    """A Bezier curve."""
    weights = (((1 - t) ** 3, 3 * t * (1 - t) ** 2, 3 * t * t * (1 - t), t ** 3)
               for t in (i / steps for i in range(steps + 1)))
    return [tuple(p * a[i] + q * b[i] + r * c[i] + s * d[i] for i in (0, 1)) for p, q, r, s in weights]


def line(points, width, closed=False):
    """What a round pen of this width covers along the points: a list of shapes."""
    ends = list(zip(points, points[1:] + points[:1] if closed else points[1:]))
    shapes = [circle(x, y, width / 2) for x, y in points]
    for (x0, y0), (x1, y1) in ends:
        length = math.hypot(x1 - x0, y1 - y0)
        if length == 0:
            continue
        dx, dy = (y1 - y0) / length * width / 2, (x0 - x1) / length * width / 2
        shapes.append([(x0 + dx, y0 + dy), (x1 + dx, y1 + dy), (x1 - dx, y1 - dy), (x0 - dx, y0 - dy)])
    return shapes


def turn(points, degrees, x, y):
    cosine, sine = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
    return [(x + (px - x) * cosine - (py - y) * sine, y + (px - x) * sine + (py - y) * cosine)
            for px, py in points]


def place(points, x, y, degrees=0):
    """A shape that was made around the origin."""
    return [(px + x, py + y) for px, py in turn(points, degrees, 0, 0)]


# ---- the canvas ----

class Canvas:
    """Pixels with colours that are multiplied by their alpha."""

    def __init__(self, width, height, scale):
        self.width, self.height, self.scale = width * scale, height * scale, scale
        self.rows = [[CLEAR] * self.width for _ in range(self.height)]

    def fill(self, shapes, paint):
        """Paint is a colour, or a function that gives the colour of a height."""
        if shapes and isinstance(shapes[0], tuple):
            shapes = [shapes]
        crossings = {}
        for shape in shapes:
            self._find_crossings(shape, crossings)
        edges = {}  # of each row: where the coverage changes, and by how much
        for subline, found in crossings.items():
            row = edges.setdefault(subline // SUBLINES, {})
            winding = 0
            for x, direction in sorted(found):
                if winding == 0:
                    self._add_edge(row, x, 1 / SUBLINES)
                winding += direction
                if winding == 0:
                    self._add_edge(row, x, -1 / SUBLINES)
        for y, row in edges.items():
            colour = paint((y + 0.5) / self.scale) if callable(paint) else paint
            coverage, last = 0.0, 0
            for x in sorted(row):
                if coverage > 1e-9:
                    self._paint_run(self.rows[y], last, x, colour, coverage)
                coverage += row[x]
                last = x

    def stroke(self, points, width, paint, closed=False):
        self.fill(line(points, width, closed), paint)

    def _find_crossings(self, shape, crossings):
        lines = self.scale * SUBLINES
        for (x0, y0), (x1, y1) in zip(shape, shape[1:] + shape[:1]):
            direction = 1
            if y0 > y1:
                x0, y0, x1, y1, direction = x1, y1, x0, y0, -1
            first = max(0, math.ceil(y0 * lines - 0.5))
            end = min(self.height * SUBLINES, math.ceil(y1 * lines - 0.5))
            for subline in range(first, end):
                x = x0 + (x1 - x0) * ((subline + 0.5) / lines - y0) / (y1 - y0)
                crossings.setdefault(subline, []).append((min(max(x * self.scale, 0), self.width), direction))

    @staticmethod
    def _add_edge(row, x, change):
        pixel = int(x)
        row[pixel] = row.get(pixel, 0) + change * (pixel + 1 - x)
        row[pixel + 1] = row.get(pixel + 1, 0) + change * (x - pixel)

    @staticmethod
    def _paint_run(row, start, end, colour, coverage):
        end = min(end, len(row))
        alpha = colour[3] * min(coverage, 1)
        r, g, b = (channel * alpha for channel in colour[:3])
        if alpha > 0.9999:
            row[start:end] = [(r, g, b, 1.0)] * (end - start)
            return
        rest = 1 - alpha
        row[start:end] = [(r + p[0] * rest, g + p[1] * rest, b + p[2] * rest, alpha + p[3] * rest)
                          for p in row[start:end]]

    def to_png(self):
        lines = []
        above = bytes(self.width * 4)
        for row in self.rows:
            current = bytearray()
            for r, g, b, alpha in row:
                if alpha < 0.002:
                    current += b"\0\0\0\0"
                else:
                    factor = 255 / alpha
                    current += bytes((int(min(r * factor, 255) + 0.5), int(min(g * factor, 255) + 0.5),
                                      int(min(b * factor, 255) + 0.5), int(min(alpha, 1) * 255 + 0.5)))
            lines.append(b"\2" + bytes((a - b) & 255 for a, b in zip(current, above)))
            above = current

        def chunk(kind, data):
            return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

        header = struct.pack(">IIBBBBB", self.width, self.height, 8, 6, 0, 0, 0)
        return (b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) +
                chunk(b"IDAT", zlib.compress(b"".join(lines), 9)) + chunk(b"IEND", b""))


# ---- pointers: 32 x 32 units; the pixel under the hot spot has its middle half a unit further ----

def outlined(canvas, shapes, grow=1.0):
    """White, with a black edge around all shapes together."""
    for shape in shapes:
        canvas.stroke(shape, 2 * grow, BLACK, closed=True)
    canvas.fill(shapes, WHITE)


def dark_lines(canvas, lines, width=1.0):
    for points in lines:
        canvas.stroke(points, width + 2, HALO)
    for points in lines:
        canvas.stroke(points, width, BLACK)


def haloed(canvas, shapes, paint=BLACK):
    canvas.fill([part for shape in shapes for part in line(shape, 2, closed=True)] + shapes, HALO)
    canvas.fill(shapes, paint)


ARROW = [(1.4, 1.6), (12.2, 12.1), (7.4, 12.3), (9.9, 18.2), (7.5, 19.2), (4.9, 13.2), (1.4, 16.4)]
ARROW_HEAD = [(1.4, 1.6), (12.2, 12.1), (6.3, 12.4), (1.4, 16.4)]


def draw_arrow(canvas, shape=None):
    outlined(canvas, [shape or ARROW], 0.9)


def draw_dark_arrow(canvas):
    canvas.stroke(ARROW, 2, WHITE, closed=True)
    canvas.fill(ARROW, BLACK)


def draw_two_arrows(canvas):
    dark_lines(canvas, [place(ARROW + ARROW[:1], 11.5, 7)], 1.2)
    draw_arrow(canvas)


def draw_up_arrow(canvas):
    outlined(canvas, [[(10.5, 2.6), (16, 8.6), (12.3, 8.6), (12.3, 14), (8.7, 14), (8.7, 8.6), (5, 8.6)]], 0.8)


def draw_text_beam(x, top, bottom, degrees=0):
    def draw(canvas):
        lines = [[(x - 3, top), (x - 1, top), (x, top + 1), (x + 1, top), (x + 3, top)],
                 [(x, top + 1), (x, bottom - 1)],
                 [(x - 3, bottom), (x - 1, bottom), (x, bottom - 1), (x + 1, bottom), (x + 3, bottom)]]
        dark_lines(canvas, [turn(points, degrees, x, (top + bottom) / 2) for points in lines])
    return draw


def draw_plain_beam(canvas):
    dark_lines(canvas, [[(2.5, 4.5), (6.5, 4.5)], [(4.5, 4.5), (4.5, 20.5)], [(2.5, 20.5), (6.5, 20.5)]])


def draw_beam_on_line(canvas):
    draw_text_beam(4.5, 4.5, 20.5)(canvas)
    dark_lines(canvas, [[(2.5, 16.5), (6.5, 16.5)]])


def cross(x, y, gap, length):
    """Four lines that leave the middle free."""
    return [place([(gap, 0), (length, 0)], x, y, degrees) for degrees in (0, 90, 180, 270)]


def draw_cross(canvas):
    dark_lines(canvas, cross(16.5, 16.5, 2.5, 8) + [[(16.5, 16.5), (16.5, 16.5)]])


def draw_full_cross(canvas):
    dark_lines(canvas, cross(16.5, 16.5, 0, 10))


def draw_broken_cross(canvas):
    dark_lines(canvas, cross(9.5, 9.5, 3, 8))


def draw_hand(canvas, fingers, palm, thumb):
    shapes = [shape for finger in fingers for shape in line(finger, 2.5)] + line(thumb, 2.6) + [palm]
    canvas.fill([shape for finger in fingers for shape in line(finger, 4.4)] + line(thumb, 4.5) +
                line(palm, 1.9, closed=True) + [palm], BLACK)
    canvas.fill(shapes, WHITE)


def draw_open_hand(canvas):
    draw_hand(canvas, [[(7.3, 5.2), (8.6, 12)], [(10.9, 3.4), (11.2, 12)], [(14.5, 4.2), (14.2, 12)],
                       [(17.9, 7.2), (16.9, 13)]],
              [(7.6, 11), (18, 11.6), (17.6, 15.6), (15.6, 20), (9.4, 20), (6.2, 16.2)],
              [(3.6, 11.4), (7.4, 16)])


def draw_closed_hand(canvas):
    draw_hand(canvas, [[(8, 8.6), (8.2, 12)], [(11.2, 7.8), (11.2, 12)], [(14.4, 8.2), (14.3, 12)],
                       [(17.2, 9.6), (16.9, 13)]],
              [(7.2, 10.5), (18, 11.2), (17.6, 15.4), (15.6, 19.6), (9.4, 19.6), (6.4, 16)],
              [(5.2, 12.6), (7.6, 15.6)])


def draw_pointing_hand(canvas):
    draw_hand(canvas, [[(8.5, 4.2), (8.5, 14)], [(11.8, 11), (11.8, 14)], [(15, 11.8), (15, 15)],
                       [(18, 13), (17.9, 16)]],
              [(7.6, 13), (19, 14.6), (18.6, 18.4), (17, 22.4), (10.4, 22.4), (7.4, 18.6)],
              [(4.4, 14), (8, 18.4)])


def draw_scrub_hand(canvas):
    draw_pointing_hand(canvas)
    arrow = [(0.9, 6.5), (3.9, 3.5), (3.9, 9.5)]
    for shape in (arrow, [(17 - x, y) for x, y in arrow]):
        canvas.stroke(shape, 1.8, HALO, closed=True)
        canvas.fill(shape, BLACK)


def draw_magnifier(sign):
    def draw(canvas):
        canvas.fill(circle(8.5, 8.5, 5.6), (1, 1, 1, 0.6))
        dark_lines(canvas, [[(13.6, 13.6), (18, 18)]], 2.6)
        canvas.fill(line(circle(8.5, 8.5, 5.6)[:-1], 3.4, closed=True), HALO)
        canvas.fill(line(circle(8.5, 8.5, 5.6)[:-1], 1.5, closed=True), BLACK)
        if sign:
            canvas.fill(rect(6, 8, 11, 9), BLACK)
        if sign == "+":
            canvas.fill(rect(8, 6, 9, 11), BLACK)
    return draw


def draw_eyedropper(glass, bulb=BLACK):
    """Its tip is at the bottom left. Without a colour for the glass one looks through."""
    def draw(canvas):
        tube, collar, top = (place(shape, 2.8, 17.2, -45) for shape in (
            [(0, 0), (2.4, -1.5), (11, -1.5), (11, 1.5), (2.4, 1.5)], rect(11, -3.4, 12.8, 3.4),
            round_rect(12.8, -2.2, 19.4, 2.2, 2.1)))
        canvas.fill([part for shape in (tube, collar, top) for part in line(shape, 3, closed=True)], HALO)
        canvas.fill(line(tube, 1.1, closed=True), BLACK)
        if glass:
            canvas.fill(tube, glass)
        canvas.fill([collar, top] + line(top, 1.1, closed=True), BLACK)
        if bulb != BLACK:
            canvas.fill(top, bulb)
    return draw


def draw_double_arrow(degrees):
    def draw(canvas):
        middle = 10.5
        arrow = [(1.5, 10.5), (6.5, 5.5), (6.5, 9.3), (14.5, 9.3), (14.5, 5.5), (19.5, 10.5), (14.5, 15.5),
                 (14.5, 11.7), (6.5, 11.7), (6.5, 15.5)]
        outlined(canvas, [turn(arrow, degrees, middle, middle)], 0.8)
    return draw


def draw_bar_arrows(middle, degrees, bars):
    """Arrows away from one or two bars, to the left and the right unless they are turned."""
    def draw(canvas):
        offset = 0.5 if bars == 1 else 1.5
        shapes = [rect(middle - 0.5 + x, middle - 7, middle + 0.5 + x, middle + 7)
                  for x in ([0] if bars == 1 else [-1, 1])]
        for side in (-1, 1):
            start = middle + side * (offset + 1.5)
            head = start + side * 2
            shapes.append([(start, middle - 0.6), (head, middle - 0.6), (head, middle - 3),
                           (head + side * 3, middle), (head, middle + 3), (head, middle + 0.6),
                           (start, middle + 0.6)])
        haloed(canvas, [turn(shape, degrees, middle, middle) for shape in shapes])
    return draw


def move_cross(x, y, radius):
    """Arrows in all four directions."""
    head, half, stem = radius * 0.36, radius * 0.34, max(radius * 0.08, 0.5)
    arm = [(-stem, -stem), (-stem, head - radius), (-half, head - radius), (0, -radius),
           (half, head - radius), (stem, head - radius)]
    return [point for degrees in (0, 90, 180, 270) for point in place(arm, x, y, degrees)]


def draw_move_cross(middle, radius):
    return lambda canvas: haloed(canvas, [move_cross(middle, middle, radius)])


def arrow_tip(x, y, degrees, size=3):
    return place([(0, -size), (size * 1.3, 0), (0, size)], x, y, degrees)


def draw_turn_arrows(degrees):
    """An arc with a tip at both ends, above the middle unless it is turned."""
    def draw(canvas):
        middle = 7.5
        bow = arc(middle, 10.5, 6, 215, 325)
        shapes = line(bow, 1.5) + [arrow_tip(*bow[-1], 50, 2.6), arrow_tip(*bow[0], 130, 2.6)]
        haloed(canvas, [turn(shape, degrees, middle, middle) for shape in shapes])
    return draw


def draw_angle(canvas):
    bow = arc(2.5, 16.5, 12.5, -38, -7)
    dark_lines(canvas, [[(19.5, 16.5), (2.5, 16.5), (13.5, 2.5)], bow])
    canvas.fill(arrow_tip(*bow[0], -128, 2.4), BLACK)


def draw_busy(frame):
    def draw(canvas):
        for dot in range(8):
            angle = math.radians(45 * dot - 90)
            x, y = 11.5 + 7.5 * math.cos(angle), 11.5 + 7.5 * math.sin(angle)
            age = (frame - dot) % 8
            canvas.fill(circle(x, y, 2.7), HALO)
            canvas.fill(circle(x, y, 1.9), grey(50 + 22 * age))
    return draw


# Small signs beside a pointer that say what it does.

def sign_plus(canvas, x, y):
    haloed(canvas, [rect(x - 3.5, y - 0.75, x + 3.5, y + 0.75), rect(x - 0.75, y - 3.5, x + 0.75, y + 3.5)])


def sign_minus(canvas, x, y):
    haloed(canvas, [rect(x - 3.5, y - 0.75, x + 3.5, y + 0.75)])


def sign_crossed(canvas, x, y):
    dark_lines(canvas, [place([(-4, 0), (4, 0)], x, y, degrees) for degrees in (45, -45)], 1.5)


def sign_target(canvas, x, y):
    dark_lines(canvas, [circle(x, y, 4)], 1.2)
    canvas.fill(circle(x, y, 1.4), BLACK)


def sign_move(canvas, x, y):
    haloed(canvas, [move_cross(x, y, 6.5)])


def sign_crop(canvas, x, y):
    dark_lines(canvas, [[(x - 5, y - 3), (x + 3, y - 3), (x + 3, y + 5)],
                        [(x - 3, y - 5), (x - 3, y + 3), (x + 5, y + 3)]], 1.3)


def sign_scissors(canvas, x, y):
    dark_lines(canvas, [[(x - 1.5, y + 2), (x + 2.6, y - 6)], [(x + 1.5, y + 2), (x - 2.6, y - 6)],
                        circle(x - 2.6, y + 4, 1.8), circle(x + 2.6, y + 4, 1.8)], 1.2)


def sign_bucket(canvas, x, y):
    handle, pail, paint = (place(shape, x + 1.5, y, -40) for shape in (
        arc(0, -3, 3.4, 180, 360), [(-4.2, -3), (4.2, -3), (3.2, 5), (-3.2, 5)],
        [(-4.2, -3), (4.2, -3), (3.9, -0.5), (-3.9, -0.5)]))
    dark_lines(canvas, [handle, pail + pail[:1]], 1.1)
    canvas.fill(pail, WHITE)
    canvas.fill([paint] + line(pail, 1.1, closed=True), BLACK)
    haloed(canvas, [[(x - 5.4, y - 1)] + arc(x - 5.4, y + 4.4, 1.7, -20, 200, 12)])


def sign_eye(canvas, x, y):
    lid = curve((x - 6.5, y), (x - 3, y - 5), (x + 3, y - 5), (x + 6.5, y))
    eye = lid + [(px, 2 * y - py) for px, py in reversed(lid)]
    canvas.stroke(eye, 3, HALO, closed=True)
    canvas.fill(eye, WHITE)
    canvas.stroke(eye, 1.1, BLACK, closed=True)
    canvas.fill(circle(x, y, 2), BLACK)


def with_sign(draw, sign, x=19.5, y=20.5):
    def draw_both(canvas):
        draw(canvas)
        sign(canvas, x, y)
    return draw_both


def draw_arrow_head(canvas):
    draw_arrow(canvas, ARROW_HEAD)


def draw_small_arrow(canvas):
    draw_arrow(canvas, [(1.4 + (x - 1.4) * 0.75, 1.6 + (y - 1.6) * 0.75) for x, y in ARROW])


def draw_small_plus(canvas):
    dark_lines(canvas, cross(5.5, 5.5, 0, 3.5))


POINTERS = {  # number: hot spot, drawing
    26000: ((1, 1), draw_arrow),
    26001: ((1, 1), draw_two_arrows),
    26002: ((4, 12), draw_text_beam(4.5, 4.5, 20.5)),
    26003: ((4, 12), draw_plain_beam),
    26004: ((16, 16), draw_cross),
    26005: ((11, 11), draw_open_hand),
    26006: ((11, 11), draw_closed_hand),
    26007: ((8, 3), draw_pointing_hand),
    26008: ((8, 8), draw_magnifier("+")),
    26009: ((8, 8), draw_magnifier("-")),
    26010: ((8, 8), draw_magnifier("")),
    26011: ((2, 17), draw_eyedropper(WHITE)),
    26012: ((1, 1), draw_dark_arrow),
    26014: ((1, 1), with_sign(draw_arrow, sign_move)),
    26015: ((10, 2), draw_up_arrow),
    26016: ((1, 1), with_sign(draw_dark_arrow, sign_move)),
    26017: ((10, 10), draw_double_arrow(90)),
    26018: ((10, 10), draw_double_arrow(0)),
    26019: ((10, 10), draw_double_arrow(45)),
    26020: ((10, 10), draw_double_arrow(-45)),
    26021: ((9, 9), draw_bar_arrows(9.5, 0, 1)),
    26022: ((9, 9), draw_bar_arrows(9.5, 90, 1)),
    26023: ((8, 8), draw_bar_arrows(8.5, 0, 2)),
    26024: ((8, 8), draw_bar_arrows(8.5, 90, 2)),
    26025: ((1, 1), draw_small_arrow),
    26026: ((1, 1), with_sign(draw_arrow, sign_plus)),
    26027: ((1, 1), with_sign(draw_arrow, sign_minus)),
    26028: ((1, 1), with_sign(draw_arrow, sign_crossed)),
    26029: ((1, 1), draw_arrow_head),
    26030: ((1, 1), with_sign(draw_arrow_head, sign_move)),
    26031: ((1, 1), with_sign(draw_arrow_head, sign_target)),
    26032: ((9, 9), draw_broken_cross),
    26033: ((9, 9), with_sign(draw_broken_cross, sign_plus)),
    26034: ((9, 9), with_sign(draw_broken_cross, sign_minus)),
    26035: ((32, 32), draw_text_beam(27.5, 13.5, 29.5)),
    26036: ((4, 12), draw_beam_on_line),
    26037: ((16, 16), draw_text_beam(16.5, 8.5, 24.5, 90)),
    **{26038 + frame: ((11, 11), draw_busy(frame)) for frame in range(8)},
    26048: ((2, 17), draw_eyedropper(grey(150))),
    26049: ((2, 17), draw_eyedropper(None, WHITE)),
    26050: ((2, 17), with_sign(draw_eyedropper(WHITE), sign_plus, 18.5, 18.5)),
    26051: ((2, 17), with_sign(draw_eyedropper(WHITE), sign_minus, 18.5, 18.5)),
    26052: ((1, 1), with_sign(draw_arrow, sign_crop)),
    26053: ((1, 1), with_sign(draw_arrow, sign_scissors)),
    26054: ((2, 17), draw_eyedropper(BLACK)),
    26055: ((1, 1), with_sign(draw_arrow, sign_target)),
    **{26056 + side: ((7, 7), draw_turn_arrows(-90 * side)) for side in range(4)},
    **{26060 + corner: ((7, 7), draw_turn_arrows(-45 + 90 * corner)) for corner in range(4)},
    26064: ((2, 16), draw_angle),
    26065: ((10, 10), draw_move_cross(10.5, 9.5)),
    26066: ((8, 3), draw_scrub_hand),
    26067: ((1, 1), with_sign(draw_arrow, sign_bucket)),
    26068: ((16, 16), draw_full_cross),
    26069: ((5, 5), with_sign(draw_small_plus, sign_eye, 16.5, 13.5)),
    26070: ((16, 16), draw_move_cross(16.5, 6.5)),
    26071: ((9, 9), with_sign(draw_broken_cross, sign_target)),
    26072: ((16, 16), lambda canvas: None),
}


# ---- icons in one ink, for light and for dark interfaces ----

def draw_zoom(sign):
    def draw(canvas, ink):
        canvas.fill(line(circle(5.5, 5.5, 4.5)[:-1], 1.2, closed=True), ink)
        canvas.stroke([(9.2, 9.2), (12.6, 12.6)], 1.9, ink)
        canvas.fill(rect(3, 5, 8, 6), ink)
        if sign == "+":
            canvas.fill([rect(5, 3, 6, 5), rect(5, 6, 6, 8)], ink)
        elif sign == "<":
            canvas.fill([(2.7, 5.5), (5.2, 3), (5.2, 8)], ink)
    return draw


def draw_signs(*shapes):
    """In the ink: lines with their width, and filled shapes with 0."""
    def draw(canvas, ink):
        for width, points in shapes:
            if width:
                canvas.stroke(points, width, ink)
            else:
                canvas.fill(points, ink)
    return draw


def draw_chevron(x, y, size, degrees=0):
    """It points down unless it is turned."""
    return draw_signs((1.5, place([(-size, -size / 2), (0, size / 2), (size, -size / 2)], x, y, degrees)))


def popup_arrows(end, degrees):
    icons = {}
    for name, width, height, size in (("Lg", 11, 8, 4), ("Md", 9, 7, 3), ("Sm", 7, 6, 2)):
        if degrees % 180:
            width, height = height, width
        icons[f"Popup{end}Arrow{name}"] = (width, height), draw_chevron(width / 2, height / 2, size, degrees)
    return icons


def draw_menu_sign(left, top):
    """A small arrow down, and the lines of a menu."""
    def draw(canvas, ink):
        canvas.fill([(left, top + 1), (left + 5, top + 1), (left + 2.5, top + 4)], ink)
        canvas.fill([rect(left + 6, top + y, left + 12, top + y + 1) for y in (0, 2, 4)], ink)
    return draw


def draw_mountains(size):
    peaks = ((-0.25, 0.6, 1), (0.5, 0.45, 0.65))  # place, half width and height
    return draw_signs((0, [place([((x - half) * size, 0), (x * size, -height * size), ((x + half) * size, 0)],
                                 9, 6 + size / 2) for x, half, height in peaks]))


def draw_eye(canvas, ink):
    lid = curve((1, 6), (4.5, 0), (11.5, 0), (15, 6))
    canvas.stroke(lid + [(x, 12 - y) for x, y in reversed(lid)], 1.2, ink, closed=True)
    canvas.fill(circle(8, 6, 2.3), ink)


def draw_cycle(canvas, ink):
    for start in (200, 20):
        bow = arc(6, 6, 4, start, start + 115)
        canvas.stroke(bow, 1.3, ink)
        canvas.fill(arrow_tip(*bow[-1], start + 205, 2.3), ink)


def scroll_bar_icons(name, ground, first, last, radius):
    """The pieces of a scroll bar that lies; first and last name its ends."""
    def thumb(left, right):
        return lambda canvas, ink: canvas.fill(round_rect(left, 2, right, 12, radius), ink[:3] + (0.45,))
    return {
        f"{name}_{ground}": ((8, 14), lambda canvas, ink: canvas.fill(rect(0, 0, 8, 14), ink[:3] + (0.12,))),
        f"{name}_Thumb{first}": ((6, 14), thumb(0.5, 20)),
        f"{name}_ThumbMid": ((8, 14), thumb(-12, 20)),
        f"{name}_Thumb{last}": ((6, 14), thumb(-12, 5.5)),
    }


def scroll_bar_buttons(name, first, last, degrees):
    return {f"{name}_Btn{end}": ((14, 14), draw_chevron(7, 7, 3, degrees + turned))
            for end, turned in ((first, 180), (last, 0))}


def upright(icons):
    """The same with their columns as rows."""
    def turned(draw):
        def draw_turned(canvas, ink):
            lying = Canvas(canvas.height // canvas.scale, canvas.width // canvas.scale, canvas.scale)
            draw(lying, ink)
            canvas.rows = [list(column) for column in zip(*lying.rows)]
        return draw_turned
    return {name: ((height, width), turned(draw)) for name, ((width, height), draw) in icons.items()}


def draw_tab_piece(is_front, has_edge):
    def draw(canvas, ink):
        ground = round_rect(-20, 0.5, 5.5 if has_edge else 30, 30, 3)
        canvas.fill(ground, ink[:3] + (0.05 if is_front else 0.2,))
        canvas.stroke(ground, 1, ink[:3] + (0.5,), closed=True)
    return draw


GRIP = (8, 14), draw_signs(*((1, [(x, 5), (x, 9)]) for x in (1.5, 4, 6.5)))
TRIANGLE = [(-2.5, -4), (3.5, 0), (-2.5, 4)]  # to the right

ICONS = {  # name: size, drawing
    "ZoomMinus": ((14, 14), draw_zoom("-")),
    "ZoomPlus": ((14, 14), draw_zoom("+")),
    "ZoomBack": ((14, 14), draw_zoom("<")),  # to the zoom before
    "Minus": ((9, 9), draw_signs((0, rect(1, 4, 8, 5)))),
    "Plus": ((9, 9), draw_signs((0, [rect(1, 4, 8, 5), rect(4, 1, 5, 4), rect(4, 5, 5, 8)]))),
    "ZoomInMtn": ((18, 12), draw_mountains(10)),
    "ZoomOutMtn": ((18, 12), draw_mountains(6)),
    "FlyoutX": ((9, 9), draw_signs((1.5, [(1.5, 1.5), (7.5, 7.5)]), (1.5, [(1.5, 7.5), (7.5, 1.5)]))),
    "FolderClose": ((16, 14), draw_signs(
        (1.2, [(1.5, 12.5), (1.5, 1.5), (6, 1.5), (7.5, 3.5), (14.5, 3.5), (14.5, 12.5), (1.5, 12.5)]))),
    "FolderOpen": ((16, 14), draw_signs(
        (1.2, [(1.5, 12.5), (1.5, 1.5), (6, 1.5), (7.5, 3.5), (12.5, 3.5), (12.5, 6)]),
        (1.2, [(1.5, 12.5), (4, 6.5), (15, 6.5), (12.5, 12.5), (1.5, 12.5)]))),
    "Eye": ((16, 12), draw_eye),
    "New": ((14, 16), draw_signs(
        (1.2, [(2.5, 1.5), (8.5, 1.5), (11.5, 4.5), (11.5, 14.5), (2.5, 14.5), (2.5, 1.5)]),
        (1.2, [(8.5, 1.5), (8.5, 4.5), (11.5, 4.5)]))),
    "Trash": ((14, 16), draw_signs(
        (1.2, [(3, 4.5), (3.7, 14.5), (10.3, 14.5), (11, 4.5)]), (1.2, [(1.5, 3.5), (12.5, 3.5)]),
        (1.2, [(5, 3), (5, 1.5), (9, 1.5), (9, 3)]), (1, [(5.7, 6.5), (5.9, 12.5)]),
        (1, [(8.3, 6.5), (8.1, 12.5)]))),
    "Tb2Cycle": ((12, 12), draw_cycle),
    "DialHub": ((9, 9), draw_signs((0, circle(4.5, 4.5, 3)))),
    "UpDnPopupArrows": ((9, 12), draw_signs((1.5, [(1.5, 4.5), (4.5, 1.5), (7.5, 4.5)]),
                                            (1.5, [(1.5, 7.5), (4.5, 10.5), (7.5, 7.5)]))),
    **popup_arrows("Dn", 0),
    **popup_arrows("Lf", 90),
    **popup_arrows("Up", 180),
    **popup_arrows("Rt", 270),
    "DiscloseChevronDown": ((15, 14), draw_chevron(7.5, 7, 4)),
    "DiscloseChevronUp": ((15, 14), draw_chevron(7.5, 7, 4, 180)),
    "DiscloseRight": ((11, 11), draw_signs((0, place(TRIANGLE, 5.5, 5.5)))),
    "DiscloseDown": ((11, 11), draw_signs((0, place(TRIANGLE, 5.5, 5.5, 90)))),
    "QUIBFlyout": ((18, 13), draw_menu_sign(3, 4)),
    "IconTabFlyout": ((14, 7), draw_menu_sign(1, 1)),
    "Tb2OptionFlyout": ((13, 11), draw_menu_sign(0, 3)),

    **scroll_bar_icons("BSB1H", "Track", "Left", "Right", 5),
    **scroll_bar_buttons("BSB1H", "Left", "Right", -90),
    "BSB1H_Grip": GRIP,
    **upright(scroll_bar_icons("BSB1V", "Track", "Top", "Bottom", 5)),
    **scroll_bar_buttons("BSB1V", "Up", "Down", 0),
    **upright({"BSB1V_Grip": GRIP}),
    **scroll_bar_icons("SBH", "Background", "Left", "Right", 1),
    **scroll_bar_buttons("SBH", "Left", "Right", -90),
    **upright(scroll_bar_icons("SBV", "Background", "Top", "Bottom", 1)),
    **scroll_bar_buttons("SBV", "Up", "Down", 0),

    "QuibTabBackCont": ((8, 18), draw_tab_piece(False, False)),
    "QuibTabBackEdge": ((6, 18), draw_tab_piece(False, True)),
    "QuibTabFrontCont": ((8, 18), draw_tab_piece(True, False)),
    "QuibTabFrontEdge": ((6, 18), draw_tab_piece(True, True)),
    "QuibTabDivider": ((3, 18), draw_signs((0, rect(1, 3, 2, 15)))),
    "QuibTabFlyoutD": ((11, 11), draw_signs((0, place(TRIANGLE, 5.5, 5.5, 90)))),
    "QuibTabFlyoutL": ((11, 11), draw_signs((0, place(TRIANGLE, 5.5, 5.5, 180)))),
}


# ---- pieces that larger things are put together from ----

def thumb(width, height, point, degrees, is_pressed):
    """A slider's thumb, whose point shows up unless it is turned."""
    def draw(canvas):
        half = width / 2
        body = round_rect(0.5, 0.5, width - 0.5, height - 0.5, 1.5)
        if point:
            body = ([(0.5, half), (half, 0.7), (width - 0.5, half)] +
                    arc(width - 2, height - 2, 1.5, 0, 90, 6) + arc(2, height - 2, 1.5, 90, 180, 6))
        if degrees % 180:  # a turned canvas is as wide as this one is high
            body = [(x + (height - width) / 2, y + (width - height) / 2) for x, y in body]
        body = turn(body, degrees, canvas.width / canvas.scale / 2, canvas.height / canvas.scale / 2)
        canvas.fill(body, grey(205 if is_pressed else 240))
        canvas.stroke(body, 1, grey(110), closed=True)
    return draw


def groove(left, top, right, bottom):
    """A part of a sunken line, with edges on the sides that have a 1. Its inside shows what fills it."""
    def draw(canvas):
        width, height = canvas.width / canvas.scale, canvas.height / canvas.scale
        canvas.fill(rect(left, top, width - right, height - bottom), (0, 0, 0, 0.15))
        canvas.fill([rect(0, 0, left, height), rect(0, 0, width, top), rect(width - right, 0, width, height),
                     rect(0, height - bottom, width, height)], (0, 0, 0, 0.4))
    return draw


# The outline of a tab from the bottom left corner to the bottom right one. The left piece is 17 units wide,
# the right one 28, the one between them as wide as it takes.
def tab_edge(piece, height):
    if piece == "Left":
        return [(0.5, height + 1)] + arc(4.5, 4.5, 4, 180, 270, 8) + [(18, 0.5)]
    if piece == "Right":
        return [(-1, 0.5), (8, 0.5)] + curve((8, 0.5), (16, 0.5), (17, height - 0.5), (27, height - 0.5))
    return [(-1, 0.5), (9, 0.5)]


def tab_line(piece, height):
    return lambda canvas, ink: canvas.stroke(tab_edge(piece, height), 1, ink)


def tab_ground(piece, height):
    edge = tab_edge(piece, height)
    return lambda canvas: canvas.fill(edge + [(edge[-1][0], height), (edge[0][0], height)], WHITE)


# The ground of the menu button at the end of a tab bar.
FLYOUT_EDGE = curve((0, 14.5), (9, 14.5), (10, 0.5), (18, 0.5)) + [(38, 0.5)]


def shade(top, bottom):
    """From one grey to another, from the top down."""
    def draw(canvas):
        height = canvas.height / canvas.scale
        canvas.fill(rect(0, 0, canvas.width, canvas.height),
                    lambda y: grey(top + (bottom - top) * y / height))
    return draw


def tab_box(alpha):
    def draw(canvas):
        canvas.fill(round_rect(0.5, 0.5, 21.5, 21.5, 3), (0, 0, 0, alpha))
        canvas.fill(line(round_rect(0.5, 0.5, 21.5, 21.5, 3), 1, closed=True), (0, 0, 0, 0.3))
    return draw


def draw_dial(canvas):
    canvas.fill(line(circle(8.5, 8.5, 5.5)[:-1], 3.2, closed=True), HALO)
    canvas.fill(line(circle(8.5, 8.5, 5.5)[:-1], 1.4, closed=True), BLACK)
    dark_lines(canvas, [[(8.5, 8.5), (8.5, 8.5)]], 1.6)


# ---- the picture of the about box: 400 x 350 units, with texts below the landscape ----

SKY = [(0, (0.09, 0.13, 0.30)), (60, (0.28, 0.27, 0.52)), (105, (0.78, 0.43, 0.50)),
       (140, (0.98, 0.70, 0.47))]
HILLS = [  # where the ridge is at the left and the right; height, length and start of its waves; colours
    (132, 122, 7, 150, 0.3, (0.62, 0.38, 0.52), (0.70, 0.45, 0.52)),
    (144, 138, 9, 210, 2.1, (0.40, 0.28, 0.47), (0.52, 0.35, 0.50)),
    (152, 158, 8, 260, 4.4, (0.22, 0.19, 0.38), (0.33, 0.26, 0.43)),
    (172, 164, 6, 330, 1.2, (0.08, 0.09, 0.22), (0.13, 0.13, 0.28)),
]
LANDSCAPE_HEIGHT = 184


def blend(stops, y):
    for (y0, first), (y1, second) in zip(stops, stops[1:]):
        if y < y1:
            t = max(0, (y - y0) / (y1 - y0))
            return tuple(a + (b - a) * t for a, b in zip(first, second)) + (1,)
    return stops[-1][1] + (1,)


def draw_about(canvas):
    canvas.fill(rect(0, 0, 400, LANDSCAPE_HEIGHT), lambda y: blend(SKY, y))
    for i in range(40):
        canvas.fill(circle(272, 104, 24 + 56 * (1 - i / 40) ** 1.3), (1, 0.80, 0.55, 0.0004 * (i + 4)))
    canvas.fill(circle(272, 104, 24), lambda y: blend([(80, (1, 0.95, 0.78)), (128, (1, 0.76, 0.50))], y))
    for left, right, waves, length, phase, top_colour, bottom_colour in HILLS:
        ridge = [(x, left + (right - left) * x / 400 + waves * math.sin(x / length * 2 * math.pi + phase) +
                  waves / 3 * math.sin(x / length * 5.3 * math.pi + 2 * phase)) for x in range(0, 401, 4)]
        stops = [(min(left, right) - waves, top_colour), (LANDSCAPE_HEIGHT, bottom_colour)]
        canvas.fill(ridge + [(400, LANDSCAPE_HEIGHT), (0, LANDSCAPE_HEIGHT)], lambda y: blend(stops, y))


# ---- all of them ----

def in_both_inks(name, size, draw, light, dark):
    yield name, 0, size, lambda canvas: draw(canvas, light)
    yield name, 6, size, lambda canvas: draw(canvas, dark)


def list_pictures():
    """Name, state, size and drawing of every picture. The states are those of icon_pack.py."""
    for number, (_, draw) in POINTERS.items():
        yield f"Alpha_{number}", 0, (32, 32), draw
    for name, (size, draw) in ICONS.items():
        yield from in_both_inks(name, size, draw, LIGHT_INK, DARK_INK)

    for name, width, height, point in (("Slider{}ButtonSm", 7, 11, True), ("Slider{}ButtonLg", 9, 16, True),
                                       ("Slider2{}Button", 9, 16, False), ("Slider3{}Button", 13, 12, True)):
        for direction, degrees in (("Up", 0), ("Rt", 90), ("Dn", 180), ("Lf", 270)):
            size = (height, width) if degrees % 180 else (width, height)
            for state in (0, 4):
                yield name.format(direction), state, size, thumb(width, height, point, degrees, state == 4)

    for name, cap, thickness in (("Slider", 2, 4), ("Slider2", 1, 4), ("Slider3", 3, 6)):
        yield f"{name}GrooveLeft", 0, (cap, thickness), groove(1, 1, 0, 1)
        yield f"{name}GrooveHMid", 0, (4, thickness), groove(0, 1, 0, 1)
        yield f"{name}GrooveRight", 0, (cap, thickness), groove(0, 1, 1, 1)
        yield f"{name}GrooveTop", 0, (thickness, cap), groove(1, 1, 1, 0)
        yield f"{name}GrooveVMid", 0, (thickness, 4), groove(1, 0, 1, 0)
        yield f"{name}GrooveBottom", 0, (thickness, cap), groove(1, 0, 1, 1)

    for piece, width in (("Left", 17), ("Center", 8), ("Right", 28)):
        front = "LeftNoGrip" if piece == "Left" else piece
        yield from in_both_inks(f"Tb2Front{front}", (width, 18), tab_line(piece, 18), LIGHT_LINE, DARK_LINE)
        yield from in_both_inks(f"Tb2Back{piece}", (width, 17), tab_line(piece, 17), LIGHT_LINE, DARK_LINE)
        yield f"Tb2Front{piece}Fill", 0, (width, 18), tab_ground(piece, 18)
        yield f"Tb2Back{piece}Fill", 0, (width, 17), tab_ground(piece, 17)
    flyout_ground = FLYOUT_EDGE + [(38, 15), (0, 15)]
    yield from in_both_inks("Tb2FlyoutShape", (37, 15),
                            lambda canvas, ink: canvas.stroke(FLYOUT_EDGE, 1, ink), LIGHT_LINE, DARK_LINE)
    yield "Tb2FlyoutShapeFill", 0, (37, 15), lambda canvas: canvas.fill(flyout_ground, WHITE)

    yield "IconTabFillTop", 0, (8, 25), shade(200, 176)
    yield "IconTabFillTopFront", 0, (8, 25), shade(226, 214)
    yield "IconTabFillBottom", 0, (8, 17), shade(214, 204)
    yield "IconTabBox", 0, (22, 22), tab_box(0.04)
    yield "IconTabBox", 4, (22, 22), tab_box(0.22)
    yield "Dial", 0, (17, 17), draw_dial
    yield "About", 0, (400, 350), draw_about


def draw_picture(size, draw, scale):
    canvas = Canvas(*size, scale)
    draw(canvas)
    return canvas


def draw_files(folder):
    folder.mkdir(parents=True, exist_ok=True)
    for name, state, size, draw in list_pictures():
        for scale, ending in ((1, ""), (2, "@2x")):
            png = draw_picture(size, draw, scale).to_png()
            (folder / f"{name}.{state}{ending}.png").write_bytes(png)
    spots = "".join(f"Alpha_{number} {x} {y}\n" for number, ((x, y), _) in POINTERS.items())
    (folder / "hot_spots.txt").write_text(spots, encoding="utf-8")


def draw_sheet(path):
    """All pictures in both resolutions, on the greys of a light and a dark interface."""
    width = 1400
    places, x, y, row_height = [], 8, 8, 0
    for name, state, size, draw in list_pictures():
        for scale in (1, 2):
            if name == "About" and scale == 2:
                continue
            if x + size[0] * scale + 8 > width:
                x, y, row_height = 8, y + row_height + 8, 0
            places.append((x, y, draw_picture(size, draw, scale)))
            x, row_height = x + size[0] * scale + 8, max(row_height, size[1] * scale)
    height = y + row_height + 8
    sheet = Canvas(width, 2 * height, 1)
    for top, ground in ((0, grey(240)), (height, grey(83))):
        sheet.fill(rect(0, top, width, top + height), ground)
        for x, y, picture in places:
            for row, pixels in zip(sheet.rows[top + y:], picture.rows):
                row[x:x + len(pixels)] = [tuple(p[i] + q[i] * (1 - p[3]) for i in range(4))
                                          for p, q in zip(pixels, row[x:])]
    Path(path).write_bytes(sheet.to_png())


if __name__ == "__main__":
    if len(sys.argv) == 3 and sys.argv[1] == "--sheet":
        draw_sheet(sys.argv[2])
    elif len(sys.argv) in (2, 3) and not sys.argv[1].startswith("-"):
        with tempfile.TemporaryDirectory() as temporary:
            pictures = Path(sys.argv[2] if len(sys.argv) == 3 else temporary)
            draw_files(pictures)
            icon_pack.pack(pictures, Path(sys.argv[1]))
    else:
        sys.exit(__doc__)
