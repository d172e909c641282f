"""GCC 12 destroys some temporaries of a `co_await` statement twice, and so frees memory that is in
use: objects in braces, what a condition has made, and lambdas that hold something of their own.
With a name, in the line before, each of them is sound."""

import re
import sys
from pathlib import Path

TRAPS = {
    "a lambda that holds copies": r"[(,=]\s*\[(?!\s*(?:this|&\w*|)\s*(?:,\s*&\w+\s*)*\])[^\]]*\]\s*[({]",
    "an object in braces": r"[(,]\s*\{(?!\s*\}|\s*\.\w+ = (?:true|false|\d+)\s*\})",
    "a condition": r"\s\?\s",
}

CASES = [
    ("co_await clock.wait(300ms);", None),
    ("co_await queue.run([this] { return a ? b : c; });", None),
    ("co_await queue.run([&link, &name] { link.open(name); });", None),
    ("co_await send(packet, {.withoutResponse = true});", None),
    ("co_await send(packet, {});", None),
    ("co_await send(packet, [guard] { return guard(); });", "a lambda that holds copies"),
    ("co_await send(packet, [=, this] { return ask(epoch); });", "a lambda that holds copies"),
    ("co_await send(packet, {.guard = guard});", "an object in braces"),
    ("co_await withTimeout(clock, 1s, quick ? one() : other());", "a condition"),
]


def awaited(source):
    """Each awaited expression with its place, up to the end of its statement."""
    for start in re.finditer(r"\bco_await\b", source):
        depth, end = 0, start.end()
        while end < len(source) and depth >= 0 and (depth or source[end] != ";"):
            depth += {"(": 1, "{": 1, "[": 1, ")": -1, "}": -1, "]": -1}.get(source[end], 0)
            end += 1
        yield start.start(), source[start.start() : end]


def trap_in(expression):
    # What a lambda does inside its body is another statement's business.
    outside = re.sub(r"(\[[^\]]*\]\s*(?:\([^)]*\))?[^{};,]*)\{.*\}", r"\1{}", expression, flags=re.S)
    return next((trap for trap, look in TRAPS.items() if re.search(look, outside)), None)


failures = []
for code, expected in CASES:
    found = next(trap_in(expression) for _, expression in awaited(code))
    if found != expected:
        failures.append(f"{code} has {found}, not {expected}")
for folder in ("app", "platform", "simulator", "tests"):
    for file in sorted(Path(folder).rglob("*.[ch]*")):
        if file.suffix not in (".h", ".cpp"):
            continue
        source = file.read_text(encoding="utf-8")
        for place, expression in awaited(source):
            if trap := trap_in(expression):
                line = source.count("\n", 0, place) + 1
                failures.append(f"{file}:{line}: co_await with {trap}: give it a name before")
print("\n".join(failures))
sys.exit(bool(failures))
