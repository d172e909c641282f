#!/usr/bin/env python3
"""Writes the pictures of the kit: devices by their icon number, effects, and ready-made scenes.

Devices are line drawings on a square of 48; the application gives them their colour. Effects are
seen in the dark, and get the colour of their light.
"""
import pathlib

IMAGES = pathlib.Path(__file__).parent / "images"

DEVICES = {
    1: """<path d="M24 5.5a13 13 0 0 0-8 23.2c1.9 1.5 3 3.3 3 5.3h10c0-2 1.1-3.8 3-5.3a13 13 0 0 0-8-23.2z"/>
          <path d="M19.5 38.5h9M21.5 43h5M20 20.5l4 4 4-4M24 24.5V34"/>""",
    2: """<circle cx="19" cy="20" r="13"/><circle cx="19" cy="20" r="5"/><path d="M19 33h24M19 41h24v-8"/>
          <path d="M27 37h.01M33 37h.01M39 37h.01M19 41c-5 0-9-1.5-12-4.5" stroke-width="2.6"/>""",
    3: """<path d="M14 6h20M24 6v8M6 28a18 14 0 0 1 36 0z"/><path d="M17 28a7 5 0 0 0 14 0"/>
          <path d="M13 36l-2 4.5M24 38v5M35 36l2 4.5"/>""",
    4: """<path d="M17.5 6h13L38 24H10zM24 24v17M14.5 42.5h19M31 24v6.5"/><path d="M31 33h.01" stroke-width="3.4"/>""",
    5: """<rect x="17.5" y="5" width="13" height="33" rx="6.5"/><path d="M24 12v19M24 38v4.5M13 43h22"/>
          <path d="M11 14v14M37 14v14" opacity=".55"/>""",
    6: """<rect x="7" y="7" width="34" height="34" rx="9.5"/><circle cx="24" cy="24" r="10.5"/>
          <path d="M20 23.9h.01M28 23.9h.01" stroke-width="4"/>""",
    7: """<rect x="11" y="5" width="26" height="38" rx="8"/><circle cx="24" cy="18" r="7"/><path d="M24 11v4M18 33.5h12"/>""",
    8: """<rect x="15" y="22" width="18" height="20" rx="7"/><path d="M24 30.5h.01" stroke-width="4"/>
          <path d="M15.5 15.5a12 12 0 0 1 17 0M10.5 10a19 19 0 0 1 27 0"/>""",
    # Looking for lights.
    23: """<path d="M24 15a8 8 0 0 0-5 14.3c1.3 1 2 2.2 2 3.7h6c0-1.5.7-2.7 2-3.7A8 8 0 0 0 24 15zM22 37.5h4"/>
           <path d="M11.5 13a17 17 0 0 0 0 22M36.5 13a17 17 0 0 1 0 22M6 8.5a24 24 0 0 0 0 31M42 8.5a24 24 0 0 1 0 31" opacity=".7"/>""",
}

# What glows, and what stands in its light.
EFFECTS = {
    "candle": """<circle cx="48" cy="36" r="46" fill="url(#glow)"/>
                 <path d="M33 55h30v41H33z" fill="url(#wax)"/><ellipse cx="48" cy="55" rx="15" ry="4.5" fill="#fff0cf"/>
                 <path d="M48 55v-8" stroke="#3a2210" stroke-width="2.4" stroke-linecap="round"/>
                 <path d="M48 12c8 10 11 17 11 23.5a11 11 0 0 1-22 0C37 29 40 22 48 12z" fill="url(#flame)"/>
                 <path d="M48 28c4 5 5 8 5 11a5 5 0 0 1-10 0c0-3 1-6 5-11z" fill="#fffdf4"/>""",
    "fireplace": """<circle cx="48" cy="56" r="46" fill="url(#glow)"/>
                    <path d="M50 12c2 15 22 24 22 45a24 24 0 0 1-48 0c0-11 6-17 10-23 1 7 4 10 8 12-3-13 1-25 8-34z" fill="url(#flame)"/>
                    <path d="M49 42c2 8 10 12 10 21a11 11 0 0 1-22 0c0-6 3-9 5-12 1 3 3 5 4 5-1-5 0-10 3-14z" fill="#fffdf4"/>
                    <path d="M16 84l64-10M16 74l64 10" stroke="#5a3015" stroke-width="9" stroke-linecap="round"/>
                    <path d="M18 72.5l62 9.5M18 82l20-3" stroke="#b8713a" stroke-width="2" stroke-linecap="round"/>""",
}

# Each with the colour of its light, the colour of its ground, and what stands before both.
SCENES = {
    1: ("#8cd1e1", "#1f6f8b", """<path d="M0 70q16-14 32 0t32 0 32 0v26H0z" fill="#1f6f8b"/>
           <path d="M0 82q16-12 32 0t32 0 32 0v14H0z" fill="#155064"/>
           <path d="M54 16 36 50h12l-6 26 22-36H52z" fill="#fff6c9"/>"""),
    2: ("#fbb941", "#b4501e", """<circle cx="48" cy="54" r="19" fill="#fff3d0"/><path d="M0 58h96v38H0z" fill="#b4501e"/>
           <path d="M36 66h24M30 74h36M40 82h16" stroke="#ffdf9a" stroke-width="3" stroke-linecap="round"/>"""),
    3: ("#feeca0", "#c9974a", """<path d="M48 40c-8-7-20-8-30-6v36c10-2 22-1 30 6 8-7 20-8 30-6V34c-10-2-22-1-30 6z" fill="#fffaf0"/>
           <path d="M48 40v36M26 44c5-.5 10 0 15 2M26 53c5-.5 10 0 15 2M70 44c-5-.5-10 0-15 2M70 53c-5-.5-10 0-15 2"
           fill="none" stroke="#b98742" stroke-width="2.4" stroke-linecap="round"/>"""),
    4: ("#a4e1ec", "#2b7d92", """<circle cx="48" cy="48" r="30" fill="none" stroke="#fff" stroke-opacity=".55" stroke-width="3"/>
           <circle cx="48" cy="48" r="19" fill="none" stroke="#fff" stroke-opacity=".8" stroke-width="3"/>
           <circle cx="48" cy="48" r="8" fill="#fff"/>"""),
    5: ("#db6b09", "#5b2305", """<path d="M0 96V66l22-18 18 14 20-22 36 30v26z" fill="#5b2305"/>
           <circle cx="68" cy="26" r="9" fill="#ffd29a"/>"""),
    6: ("#b44115", "#22102a", """<path d="M60 22a24 24 0 1 0 14 40 27 27 0 0 1-14-40z" fill="#ffd9a8"/>
           <path d="M22 24h.01M34 14h.01M80 34h.01M18 62h.01M76 78h.01" stroke="#ffe9cf" stroke-width="4" stroke-linecap="round"/>"""),
    7: ("#d3f2f4", "#6fa9c4", """<path d="M0 96 34 34l18 30 12-16 32 48z" fill="#5b93b1"/>
           <path d="M34 34 23 54l7-4 5 6 6-5 4 2z" fill="#fff"/>"""),
    8: ("#fedb97", "#e59a3c", """<circle cx="48" cy="48" r="17" fill="#fffdf2"/>
           <path d="M48 14v9M48 73v9M14 48h9M73 48h9M24 24l6 6M66 66l6 6M72 24l-6 6M30 66l-6 6"
           stroke="#fffdf2" stroke-width="4" stroke-linecap="round"/>"""),
    9: ("#885b20", "#2a1a0a", """<path d="M26 62a22 22 0 0 1 44 0z" fill="#ffc978"/><path d="M0 62h96v34H0z" fill="#2a1a0a"/>
           <path d="M34 71h28M40 79h16" stroke="#a8702e" stroke-width="3" stroke-linecap="round"/>"""),
}


def line_drawing(body: str) -> str:
    return ('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48" fill="none" stroke="#fff" '
            'stroke-width="2.4" stroke-linecap="round" stroke-linejoin="round">\n'
            + "\n".join(line.strip() for line in body.splitlines()) + "\n</svg>\n")


def in_the_dark(body: str) -> str:
    return ('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">\n'
            '<radialGradient id="glow" cx=".5" cy=".5" r=".5" fx=".5" fy=".5"><stop stop-color="#e0943c"/><stop offset=".55" stop-color="#7a4214"/>'
            '<stop offset="1" stop-color="#24160c"/></radialGradient>\n'
            '<linearGradient id="flame" x2="0" y2="1"><stop stop-color="#ff9a2e"/>'
            '<stop offset="1" stop-color="#ffe9a8"/></linearGradient>\n'
            '<linearGradient id="wax" x2="0" y2="1"><stop stop-color="#f6cf8d"/>'
            '<stop offset="1" stop-color="#6b4320"/></linearGradient>\n'
            '<path d="M0 0h96v96H0z" fill="#24160c"/>\n'
            + "\n".join(line.strip() for line in body.splitlines()) + "\n</svg>\n")


def landscape(light: str, ground: str, body: str) -> str:
    return ('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">\n'
            '<linearGradient id="sky" x2="0" y2="1">'
            f'<stop stop-color="{light}"/><stop offset="1" stop-color="{ground}"/></linearGradient>\n'
            '<path d="M0 0h96v96H0z" fill="url(#sky)"/>\n'
            + "\n".join(line.strip() for line in body.splitlines()) + "\n</svg>\n")


def main() -> None:
    (IMAGES / "scenes").mkdir(exist_ok=True)
    (IMAGES / "effects").mkdir(parents=True, exist_ok=True)
    for number, body in DEVICES.items():
        (IMAGES / f"{number}.svg").write_text(line_drawing(body))
    for name, body in EFFECTS.items():
        (IMAGES / "effects" / f"{name}.svg").write_text(in_the_dark(body))
    for number, scene in SCENES.items():
        (IMAGES / "scenes" / f"prescene_{number}.svg").write_text(landscape(*scene))


if __name__ == "__main__":
    main()
