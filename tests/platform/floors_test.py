"""The folders of app/ lie on floors, as app/CMakeLists.txt lists them: a header may be included from
its own floor and from all above, never from below. docs/tour.md shows newcomers the same floors, and
names files that exist."""

import re
import sys
from pathlib import Path

APP = Path("app")
TOUR = Path("docs/tour.md").read_text(encoding="utf-8")


def floors():
    """The folders, each with its floor; the highest is 0. Indented lines go on with the floor before."""
    listed = re.search(r"set\(folders\n(.*?)\)", (APP / "CMakeLists.txt").read_text(), re.S)[1]
    floor, found = -1, {}
    for line in listed.splitlines():
        floor += not line.startswith("    ")
        found.update((folder, floor) for folder in line.split())
    return found


def floors_of_tour():
    """The same, as the tour draws them: a line for each folder, another one between two floors."""
    drawn = re.search(r"```floors\n(.*?)```", TOUR, re.S)[1]
    floor, found = 0, {}
    for line in drawn.splitlines():
        if line.startswith("─"):
            floor += 1
        else:
            found[line.split()[0]] = floor
    return found


def lost_files():
    """What the tour names by its folder, as `wheel/color_wheel_pins`, and nobody finds."""
    roots = [path for path in Path().iterdir() if path.is_dir() and not path.name.startswith(("build", "."))]
    files = [file for root in roots for file in (root, *root.rglob("*"))]
    known = [f"/{path.as_posix()}" for file in files for path in (file, file.with_suffix(""))]
    named = {name.rstrip("/") for name in re.findall(r"`([\w/.]+/[\w.]*)`", TOUR) if name[0] != "."}
    return [name for name in sorted(named) if not any(path.endswith(f"/{name}") for path in known)]


FLOORS = floors()
FOLDERS = {file.name: str(file.parent.relative_to(APP)) for file in APP.rglob("*.h")}
failures = []
if floors_of_tour() != FLOORS:
    failures.append("docs/tour.md draws other floors than app/CMakeLists.txt lists")
failures += [f"docs/tour.md names {name}, which is gone" for name in lost_files()]
for file in sorted(APP.glob("*/**/*.*")):
    if file.suffix not in (".h", ".cpp"):
        continue
    folder = str(file.parent.relative_to(APP))
    for number, line in enumerate(file.read_text(encoding="utf-8").splitlines(), 1):
        header = re.match(r'#include "([^"]+)"', line)
        above = FOLDERS.get(header[1]) if header else None
        if folder not in FLOORS:
            failures.append(f"{file}: app/CMakeLists.txt gives {folder} no floor")
            break
        if above in FLOORS and FLOORS[above] < FLOORS[folder]:
            failures.append(f"{file}:{number}: {header[1]} stands above, in {above}")
print("\n".join(failures))
sys.exit(bool(failures or len(FLOORS) < 10))
