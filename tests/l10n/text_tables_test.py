"""The build must stop at every fault in the texts that a user would meet."""

import json
import shutil
import subprocess
import sys
import tempfile
from pathlib import Path

TEXTS = Path("app/l10n/texts")
MAKE_TABLES = ["python3", "app/l10n/make_text_tables.py"]
UNSHOWN = next(iter(json.loads((TEXTS / "unshown/common.json").read_text(encoding="utf-8"))))


def block(**changes):
    """A sound block, but for the changes."""
    languages = ("en", "de", "fr", "es", "ru", "ar", "ja", "ko", "zh-Hans", "zh-Hant")
    texts = {language: f"{language}: @count" for language in languages}
    texts.update({key.replace("_", "-"): text for key, text in changes.items()})
    return {key: text for key, text in texts.items() if text is not None}


def row(key, **changes):
    return json.dumps({key: block(**changes)})


# What is wrong, a file of texts, a source, and a part of the message; none where all is well.
CASES = [
    ("nothing", row("hello"), 'translate("hello")', None),
    ("a language is missing", row("hello", de=None), "", "has no text in de"),
    ("an unknown language", row("hello", xx="xx: @count"), "", 'has a text in "xx"'),
    ("a text is empty", row("hello", ja=" "), "", "is empty in ja"),
    ("another placeholder", row("hello", ko="ko: @counts"), "", "other placeholders in ko"),
    ("English in the German", row("hello", de="en: @count"), "", "still English in de"),
    ("a key twice", '{"a": %s, "a": %s}' % ((json.dumps(block()),) * 2), "", "stands here 2 times"),
    ("a key of another file", row("cancel"), "", "stands in another file too"),
    ("the same as nothing", '{"a": {"same as": "b"}}', "", "has no texts"),
    ("an unknown key in C++", row("hello"), 'translateWithArgs("hel"\n  "l", {})', '"hell"'),
    ("an unknown key in QML", row("hello"), 'label: Texts.text("hell")', '"hell"'),
    ("an unshown text in QML", "{}", f'Texts.text("{UNSHOWN}")', "move its block out of unshown/"),
    ("a key made at run time", row("hello"), 'translate("hel" + rest)', None),
]


def complaint(texts, source):
    with tempfile.TemporaryDirectory() as name:
        folder = Path(name)
        shutil.copytree(TEXTS, folder, dirs_exist_ok=True)
        (folder / "more.json").write_text(texts, encoding="utf-8")
        (folder / "Page.qml").write_text(source, encoding="utf-8")
        (folder / "sources.txt").write_text(f"{folder / 'Page.qml'}\n", encoding="utf-8")
        command = [*MAKE_TABLES, folder, folder / "tables.cpp", folder / "sources.txt"]
        return subprocess.run(command, capture_output=True, text=True).stderr


failed = False
for wrong, texts, source, expected in CASES:
    said = complaint(texts, source)
    if (expected is None and said) or (expected and expected not in said):
        failed = True
        print(f"{wrong}: expected {expected!r}, but it said {said!r}")
sys.exit(failed)
