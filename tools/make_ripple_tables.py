#!/usr/bin/env python3
"""Makes the displacement tables of the Ripple filter: make_ripple_tables.py FOLDER

Each is a field of smooth noise that repeats every 99 entries in both directions, in rows of 100, and a 0 at the end:
10,001 numbers in 65,536ths of a pixel. FOLDER gets them twice, as ripple_tables.cpp for the filter and as
ripple_1000.bin to ripple_1002.bin for the module's resources."""
import cmath
import math
import random
import struct
import sys
from pathlib import Path

PERIOD = 99
ROW = 100
ROOTS = [cmath.exp(2j * math.pi * i / PERIOD) for i in range(PERIOD)]

# The noise has about so many waves in a period, more or less by the spread. Its first values and its smallest and
# largest are fixed; the seeds are chosen so that it hardly has to be bent for them.
TABLES = {
    1000: {"seed": 7, "waves": 12, "spread": 6, "first": [112657, 135722, 52363, 25553, 81514, 97743],
           "limits": (-128203, 146144)},
    1001: {"seed": 113, "waves": 4.5, "spread": 1, "first": [191029, 227191, 245101, 244011, 225913, 195135],
           "limits": (-209087, 262217)},
    1002: {"seed": 44, "waves": 2.5, "spread": 0.6, "first": [490505, 503883, 506529, 498699, 480978, 454236],
           "limits": (-517701, 518040)},
}


def make_noise(seed, waves, spread):
    """Waves of random phases in all directions: a field of rows, its values 1 on average."""
    numbers = random.Random(seed)
    frequencies = range(-(PERIOD // 2), PERIOD // 2 + 1)
    spectrum = {}
    for down in frequencies:
        for across in frequencies:
            strength = math.exp(-((math.hypot(across, down) - waves) / spread) ** 2 / 2)
            if strength > 0.01:
                spectrum.setdefault(down, {})[across] = strength * cmath.exp(2j * math.pi * numbers.random())
    size = math.sqrt(sum(abs(wave) ** 2 for row in spectrum.values() for wave in row.values()) / 2)
    rows = {down: [sum(wave * ROOTS[across * x % PERIOD] for across, wave in row.items()) for x in range(PERIOD)]
            for down, row in spectrum.items()}
    return [[sum(row[x] * ROOTS[down * y % PERIOD] for down, row in rows.items()).real / size for x in range(PERIOD)]
            for y in range(PERIOD)]


def likeness(across, down, reach):
    """How much a change of one value takes another with it, by the way between them."""
    square = min(across % PERIOD, -across % PERIOD) ** 2 + min(down, PERIOD - down) ** 2
    return math.exp(-square / (2 * reach ** 2)) + 0.01 * math.exp(-square / 2)


def solve(matrix, values):
    rows = [[*row, value] for row, value in zip(matrix, values)]
    for i, pivot in enumerate(rows):
        for j, row in enumerate(rows):
            if j != i:
                factor = row[i] / pivot[i]
                rows[j] = [a - factor * b for a, b in zip(row, pivot)]
    return [row[-1] / row[i] for i, row in enumerate(rows)]


def pass_through(field, first, reach):
    """Bends the field around its beginning until that has the given values."""
    places = range(len(first))
    changes = solve([[likeness(x - place, 0, reach) for place in places] for x in places],
                    [value - field[0][x] for x, value in enumerate(first)])
    return [[value + sum(change * likeness(x - place, y, reach) for place, change in enumerate(changes))
             for x, value in enumerate(row)] for y, row in enumerate(field)]


def keep_within(field, first, limits):
    """Stretches what lies below 0 or above the first values to the limits."""
    smallest, largest = min(map(min, field)), max(map(max, field))
    top = max(first)

    def stretch(value):
        if value < 0:
            return value * limits[0] / smallest
        return top + (value - top) * (limits[1] - top) / (largest - top) if value > top else value

    return [[round(stretch(value)) for value in row] for row in field]


def make_table(seed, waves, spread, first, limits):
    size = (limits[1] - limits[0]) / 6
    field = [[value * size for value in row] for row in make_noise(seed, waves, spread)]
    field = keep_within(pass_through(field, first, PERIOD / (2 * math.pi * waves)), first, limits)
    return [field[y % PERIOD][x % PERIOD] for y in range(ROW) for x in range(ROW)] + [0]


def main():
    folder = Path(sys.argv[1])
    tables = {number: make_table(**properties) for number, properties in TABLES.items()}
    for number, table in tables.items():
        (folder / f"ripple_{number}.bin").write_bytes(struct.pack(f"<{len(table)}i", *table))
    rows = ",\n".join("{" + ",".join(map(str, table)) + "}" for table in tables.values())
    (folder / "ripple_tables.cpp").write_text(
        '#include "filters/ripple/globals.h"\n\n'
        f"const int32_t Project::rippleSizeTables[3][Project::kRippleTableEntries] = {{\n{rows}}};\n")


main()
