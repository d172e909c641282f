#!/usr/bin/env python3
"""Runs benchmark programs and prints one table: a row for each figure, and what is wanted of it.

Their logs lie beside them. A benchmark tells what it wants of its time with SetLabel(), and of a
counter in the counter's name, after a comma: "cores, at most 1".
"""
import json
import re
import subprocess
import sys
from pathlib import Path


def show(name: str, figure: str, wanted: str = "") -> None:
    print(f"{name:<66} {figure:>12}  {wanted}".rstrip(), flush=True)


def text_of(number: float) -> str:
    return f"{number:.0f}" if abs(number) >= 100 else f"{number:.3g}"


def show_run(program: str, run: dict) -> None:
    name = program + " " + re.sub(r"/(iterations:\d+|\w+_time)", "", run["name"])
    if run.get("error_occurred"):
        return show(name, "failed", run["error_message"])
    # The clock that the benchmark has chosen.
    clock = "real_time" if re.search("/(real|manual)_time", run["name"]) else "cpu_time"
    show(name, f"{text_of(run[clock])} {run['time_unit']}", run.get("label", ""))
    keys = list(run)
    for counter in keys[keys.index("time_unit") + 1:]:  # After the fields that every run has.
        if counter != "label":
            what, _, wanted = counter.partition(", ")
            show(f"{name} {what}", text_of(run[counter]), wanted)


def main(programs: list[str]) -> int:
    show("", "measured", "wanted")
    broken = 0
    for program in map(Path, programs):
        name = program.name.removesuffix("_benchmark")
        log, figures = program.with_suffix(".log"), program.with_suffix(".json")
        with log.open("w") as output:
            ended = subprocess.run([program, f"--benchmark_out={figures}"], stdout=output,
                                   stderr=subprocess.STDOUT)
        if ended.returncode == 0:
            for run in json.loads(figures.read_text())["benchmarks"]:
                show_run(name, run)
        else:
            show(name, "broke off", f"see {log}")
            broken = 1
    return broken


sys.exit(main(sys.argv[1:]))
