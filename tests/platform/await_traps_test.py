"""GCC 12 destroys some temporaries of a `co_await` statement twice, and so frees memory that is in
use: objects in braces, what a condition has made, lambdas that hold something of their own, and the
awaited task itself inside `if (...)`. With a name, in the line before, each of them is sound."""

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
    ("if (!co_await ask()) co_return;", "an `if` around it"),
    ("if (isOn) co_await ask();", None),
]


def end_of(source, start, closing):
    """Where the expression ends that begins here, whatever is nested in it."""
    depth, end = 0, start
    while end < len(source) and depth >= 0 and (depth or source[end] not in closing):
        depth += {"(": 1, "{": 1, "[": 1, ")": -1, "}": -1, "]": -1}.get(source[end], 0)
        end += 1
    return end


def traps_in(source):
    """The place of each, and its name."""
    for start in re.finditer(r"\bco_await\b", source):
        expression = source[start.start() : end_of(source, start.end(), ";")]
        # What a lambda does inside its body is another statement's business.
        outside = re.sub(
            r"(\[[^\]]*\]\s*(?:\([^)]*\))?[^{};,]*)\{.*\}", r"\1{}", expression, flags=re.S
        )
        for trap, look in TRAPS.items():
            if re.search(look, outside):
                yield start.start(), trap
    for start in re.finditer(r"\b(?:if|while) \(", source):
        if "co_await" in source[start.end() : end_of(source, start.end(), ")")]:
            yield start.start(), "an `if` around it"


failures = []
for code, expected in CASES:
    found = next((trap for _, trap in traps_in(code)), None)
    if found != expected:
        failures.append(f"{code} has {found}, not {expected}")
for folder in ("app", "platform", "simulator", "tests"):
    for file in sorted(Path(folder).rglob("*.*")):
        if file.suffix in (".h", ".cpp"):
            source = file.read_text(encoding="utf-8")
            for place, trap in traps_in(source):
                line = source.count("\n", 0, place) + 1
                failures.append(f"{file}:{line}: co_await with {trap}: give it a name before")
print("\n".join(failures))
sys.exit(bool(failures))
