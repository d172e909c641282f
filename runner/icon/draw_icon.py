#!/usr/bin/env python3
"""Draws the program's icon: two bars of coloured light that meet in white, as light does.

Writes vantrel.png and vantrel.ico beside this file. Needs nothing but Python.
"""
import math
import pathlib
import struct
import zlib

FOLDER = pathlib.Path(__file__).parent
ICO_SIZES = (16, 20, 24, 32, 40, 48, 64, 128, 256)


def linear(color):
    """sRGB as "#rrggbb" to linear light, in which colours add up."""
    parts = (int(color[i:i + 2], 16) / 255 for i in (1, 3, 5))
    return tuple(c / 12.92 if c <= 0.04045 else ((c + 0.055) / 1.055) ** 2.4 for c in parts)


def encoded(light):
    light = min(max(light, 0.0), 1.0)
    return light * 12.92 if light <= 0.0031308 else 1.055 * light ** (1 / 2.4) - 0.055


def mix(a, b, t):
    return tuple(x + (y - x) * t for x, y in zip(a, b))


TILE_TOP, TILE_BOTTOM = linear("#2b3038"), linear("#14171b")
MEETING = (0.0, 0.46)
# From the far end of each bar to the point where both meet.
BARS = (
    ((-0.48, -0.46), linear("#ff2e6e"), linear("#ffb02e")),
    ((0.48, -0.46), linear("#4a5cff"), linear("#22b4ff")),
)


def along(point, start, end):
    """How far along the line the point lies, from 0 to 1, and its distance from it."""
    dx, dy = end[0] - start[0], end[1] - start[1]
    px, py = point[0] - start[0], point[1] - start[1]
    t = min(max((px * dx + py * dy) / (dx * dx + dy * dy), 0.0), 1.0)
    return t, math.hypot(px - t * dx, py - t * dy)


def color_at(x, y, pixel, thickness):
    """Linear light and opacity at a point of the square from -1 to 1."""
    # A square with soft corners, whose outline bends everywhere.
    edge = (abs(x) ** 5 + abs(y) ** 5) ** (1 / 5) - 0.97
    opacity = min(max(0.5 - edge / pixel, 0.0), 1.0)
    if opacity == 0.0:
        return (0.0, 0.0, 0.0), 0.0
    light = mix(TILE_TOP, TILE_BOTTOM, (y + 1) / 2)
    rim = math.exp(-((edge + 0.02) / 0.02) ** 2) * max(0.0, -y) * 0.12
    light = tuple(c + rim for c in light)
    for start, far, near in BARS:
        t, distance = along((x, y), start, MEETING)
        color = mix(far, near, t ** 1.3)
        glow = 0.30 * math.exp(-max(distance - thickness, 0.0) / 0.16)
        core = min(max(0.5 - (distance - thickness) / pixel, 0.0), 1.0)
        # The middle of a bright thing looks whiter than its edge.
        heart = core * 0.35 * max(0.0, 1 - distance / thickness) ** 1.5
        light = tuple(l * (1 - 0.6 * core) + c * (glow * (1 - core) + core) + heart
                      for l, c in zip(light, color))
    # Where the colours meet they are white, and brightest.
    away = math.hypot(x - MEETING[0], y - MEETING[1])
    flare = 0.9 * math.exp(-(away / thickness) ** 2) + 0.10 * math.exp(-away / 0.22)
    light = tuple(l + flare for l in light)
    return light, opacity


def draw(size):
    """Rows of RGBA bytes."""
    # A small picture needs a bolder sign, and no more than a hint of depth.
    thickness = 0.14 + 0.07 * max(0.0, 1 - size / 56)
    samples = 3 if size <= 64 else 2
    step = 2 / (size * samples)
    rows = []
    for row in range(size):
        line = bytearray()
        for column in range(size):
            red = green = blue = alpha = 0.0
            for i in range(samples * samples):
                x = -1 + (column * samples + i % samples + 0.5) * step
                y = -1 + (row * samples + i // samples + 0.5) * step
                (r, g, b), a = color_at(x, y, step * 1.2, thickness)
                red, green, blue, alpha = red + r * a, green + g * a, blue + b * a, alpha + a
            if alpha == 0:
                line += bytes(4)
            else:
                line += bytes(round(encoded(c / alpha) * 255) for c in (red, green, blue))
                line.append(round(alpha / samples ** 2 * 255))
        rows.append(bytes(line))
    return rows


def png(rows):
    def chunk(kind, data):
        body = kind + data
        return struct.pack(">I", len(data)) + body + struct.pack(">I", zlib.crc32(body))

    size = len(rows)
    pixels = zlib.compress(b"".join(b"\0" + row for row in rows), 9)
    return (b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", size, size, 8, 6, 0, 0, 0))
            + chunk(b"IDAT", pixels) + chunk(b"IEND", b""))


def bitmap(rows):
    """A picture of an .ico file: from the bottom up, blue first, and an unused mask."""
    size = len(rows)
    header = struct.pack("<IiiHHIIiiII", 40, size, size * 2, 1, 32, 0, 0, 0, 0, 0, 0)
    pixels = b"".join(bytes((row[i + 2], row[i + 1], row[i], row[i + 3]))
                      for row in reversed(rows) for i in range(0, size * 4, 4))
    return header + pixels + bytes((size + 31) // 32 * 4 * size)


def ico(pictures):
    entries, data = b"", b""
    offset = 6 + 16 * len(pictures)
    for size, picture in pictures:
        entries += struct.pack("<BBBBHHII", size % 256, size % 256, 0, 0, 1, 32, len(picture),
                               offset + len(data))
        data += picture
    return struct.pack("<HHH", 0, 1, len(pictures)) + entries + data


if __name__ == "__main__":
    drawn = {size: draw(size) for size in ICO_SIZES}
    (FOLDER / "vantrel.png").write_bytes(png(drawn[256]))
    (FOLDER / "vantrel.ico").write_bytes(
        ico([(size, png(rows) if size == 256 else bitmap(rows)) for size, rows in drawn.items()]))
