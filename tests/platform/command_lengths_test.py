"""Windows takes at most 8191 characters a command. What the build runs there, it also runs here, so no
command may come near. Only linting, which nobody does on Windows, may be longer."""

import re
import sys
from pathlib import Path

LONGEST = 8000

rules = Path(sys.argv[1], "build.ninja").read_text(encoding="utf-8")
steps = re.findall(r"^build (\S+).*: CUSTOM_COMMAND .*\n(?:  .*\n)*?  COMMAND = (.*)$", rules, re.M)
long = [f"{made}: {len(command)} characters" for made, line in steps if "qmllint" not in made
        for command in line.split(" && ") if len(command) > LONGEST]
if long or not steps:
    sys.exit("\n".join(long) or "There are no commands to look at.")
