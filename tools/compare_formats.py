#!/usr/bin/python3
"""Saves pictures with every option of the formats and opens the files with other programs: compare_formats.py

Each must show what was saved, to the bit; those that don't are named. The files stay in out/formats. Needs the
Debian packages python3-pil python3-numpy python3-openimageio netpbm ffmpeg graphicsmagick."""
import io
import itertools
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

import numpy
import OpenImageIO
from PIL import Image, ImageDraw

ROOT = Path(__file__).resolve().parent.parent
FOLDER = ROOT / "out/formats"

# The same whether fewer bits come of rounding or of cutting off.
LEVELS = [level for level in range(256)
          if all(level >> 8 - bits == round(level * (2**bits - 1) / 255) for bits in (4, 5, 6))]


def make_photo():
    """Wide enough for the longest runs of every format."""
    photo = Image.open(ROOT / "tests/data/photos/coffee.png").resize((1301, 867)).crop((0, 300, 1301, 500))
    return photo.point(lambda level: max(each for each in LEVELS if each <= level))


def make_drawing():
    """In sixteen colours on black."""
    drawing = Image.new("P", (301, 200))
    drawing.putpalette([level for i in range(16) for level in (i * 17, i * 90 % 256, i * 40 % 256)])
    pen = ImageDraw.Draw(drawing)
    for i in range(1, 16):
        pen.ellipse((10 + 12 * i, 5 + 6 * i, 100 + 11 * i, 90 + 5 * i), i % 7, i)
        pen.line((20, 190, 290, 12 * i), i)
    return drawing


def make_two_colours():
    picture = make_drawing().point(lambda index: index % 2)
    picture.putpalette([255, 0, 0, 255, 255, 0])
    return picture


PICTURES = {  # name: mode, picture
    "photo": ("RGBColor", make_photo()),
    "grey": ("GrayScale", make_photo().getchannel("G")),
    "drawing": ("IndexedColor", make_drawing()),
    "two": ("IndexedColor", make_two_colours()),
    "bitmap": ("Bitmap", make_photo().convert("1").convert("L")),
}


def from_output(*command):
    result = subprocess.run(command, capture_output=True)
    if result.returncode or not result.stdout:
        raise OSError(result.stderr.decode(errors="replace").strip())
    return Image.open(io.BytesIO(result.stdout))


def open_with_netpbm(file):
    return from_output({".bmp": "bmptopnm", ".tga": "tgatoppm", ".iff": "ilbmtoppm"}[file.suffix], file)


def open_with_ffmpeg(file):
    picture = ["ppm", "-pix_fmt", "rgb48be"] if file.suffix == ".exr" else ["png"]
    return from_output("ffmpeg", "-v", "error", "-i", file, "-f", "image2pipe", "-c:v", *picture, "-")


def open_with_openimageio(file):
    return Image.fromarray(OpenImageIO.ImageBuf(str(file)).get_pixels(OpenImageIO.UINT8).squeeze())


PROGRAMS = {
    "Pillow": Image.open,
    "netpbm": open_with_netpbm,
    "ffmpeg": open_with_ffmpeg,
    "GraphicsMagick": lambda file: from_output("gm", "convert", file, "png:-"),
    "OpenImageIO": open_with_openimageio,
}
ALL = " ".join(PROGRAMS)

# The format, the pictures, all values of its parameters, the bits that it keeps of a sample, and the programs that
# know such files.
SAVES = [
    ("BMP", "photo", {"BtDp": "BD24 BD32", "FlpV": "false true"}, 8, ALL),
    ("BMP", "photo", {"BtDp": "BD24", "Pltf": "OS2"}, 8, ALL),
    ("BMP", "photo", {"BtDp": "BD16", "FlpV": "false true"}, 5, "Pillow netpbm ffmpeg OpenImageIO"),
    ("BMP", "photo", {"BtDp": "1565", "FlpV": "false true"}, 5, "ffmpeg OpenImageIO"),
    ("BMP", "photo", {"BtDp": "x565", "FlpV": "false true"}, (5, 6, 5), "ffmpeg OpenImageIO"),
    ("BMP", "photo", {"BtDp": "x444 4444", "FlpV": "false true"}, 4, "ffmpeg OpenImageIO"),
    ("BMP", "photo", {"BtDp": "x888", "FlpV": "false true"}, 8, "ffmpeg"),
    ("BMP", "drawing two", {"BtDp": "BD4 BD8", "Cmpr": "false true", "FlpV": "false true"}, 8, ALL),
    ("BMP", "drawing two", {"BtDp": "BD4 BD8", "Pltf": "OS2"}, 8, ALL),
    ("BMP", "grey", {"BtDp": "BD4", "Cmpr": "false true"}, 4, ALL),
    ("BMP", "grey", {"BtDp": "BD8"}, 8, ALL),
    ("BMP", "grey", {"BtDp": "BD8", "Cmpr": "true"}, 8, "Pillow netpbm ffmpeg GraphicsMagick"),
    ("BMP", "bitmap", {"BtDp": "BD1", "Pltf": "Win OS2"}, 8, ALL),
    ("Targa", "photo", {"BtDp": "24 32", "Cmpr": "false true"}, 8, ALL),
    ("Targa", "photo", {"BtDp": "16", "Cmpr": "false true"}, 5, ALL),
    ("Targa", "grey drawing two", {}, 8, ALL),
    ("AIFF", "photo grey drawing two bitmap", {"Pltf": "Amga"}, 8, "netpbm ffmpeg"),
    ("AIFF", "photo", {"Pltf": "Maya"}, 8, "OpenImageIO"),
    ("OpenEXR", "photo", {"Cmpr": "0 1 2 4 5"}, 8, "ffmpeg OpenImageIO"),
]
SUFFIXES = {"BMP": ".bmp", "Targa": ".tga", "AIFF": ".iff", "OpenEXR": ".exr"}


def find_fault(program, file, picture, bits):
    """What is wrong with the picture that the program shows, if anything."""
    saved = numpy.asarray(PICTURES[picture][1].convert("RGBA"))
    try:
        shown = numpy.asarray(PROGRAMS[program](file).convert("RGBA"))
    except Exception as error:
        return f"{program} doesn't open {file.name}: {error}"
    if shown.shape != saved.shape:
        return f"{program} shows {file.name} in another size"
    lost = 8 - numpy.array([*numpy.broadcast_to(bits, 3), 8])
    wrong = (shown >> lost != saved >> lost).any(axis=2).mean()
    return f"{program} shows {wrong:.1%} of {file.name} wrong" if wrong else None


def check(format, picture, values, bits, programs):
    """Saves a picture and answers what each of the programs does wrong."""
    file = FOLDER / ("-".join([picture, *values]) + SUFFIXES[format])
    depth = "32" if format == "OpenEXR" else "8"
    subprocess.run([ROOT / "run", "write", format, FOLDER / f"{picture}.png", file, *values, "--depth", depth,
                    "--mode", PICTURES[picture][0]], check=True, stdout=subprocess.DEVNULL)
    return [find_fault(program, file, picture, bits) for program in programs.split()]


FOLDER.mkdir(parents=True, exist_ok=True)
for name, (_, picture) in PICTURES.items():
    picture.save(FOLDER / f"{name}.png")
with ThreadPoolExecutor(4) as pool:
    checks = [pool.submit(check, format, picture, values, bits, programs)
              for format, pictures, parameters, bits, programs in SAVES for picture in pictures.split()
              for values in itertools.product(*([f"{key}={value}" for value in values.split()]
                                                for key, values in parameters.items()))]
results = [result for each in checks for result in each.result()]
faults = list(filter(None, results))
print(*faults, f"{len(checks)} files, opened {len(results)} times, {len(faults)} wrong", sep="\n")
sys.exit(bool(faults))
