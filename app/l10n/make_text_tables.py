#!/usr/bin/env python3
"""Checks the texts and makes the C++ tables of them.

make_text_tables.py TEXTS_FOLDER OUTPUT SOURCES

TEXTS_FOLDER holds the files of texts: a block for each key, in it a line for each language.
`{"same as": "other key"}` takes all texts of another key. What a language says as English does
stands in same_as_english.json; any other English text counts as forgotten. SOURCES is a file that names
a source (C++ or QML) in each line; every key that one looks up by name must exist. Texts that no page
shows are in the folder unshown/, so that a translator can begin with the others.
"""

import json
import re
import sys
from collections import Counter
from pathlib import Path

LANGUAGES = {
    "en": "english", "de": "german", "fr": "french", "es": "spanish", "ru": "russian",
    "ar": "arabic", "ja": "japanese", "ko": "korean",
    "zh-Hans": "simplifiedChinese", "zh-Hant": "traditionalChinese",
}
SCENE_NAME_LANGUAGES = {
    "cs": "czech", "da": "danish", "de": "german", "en-GB": "britishEnglish",
    "en-US": "americanEnglish", "es": "spanish", "fi": "finnish", "fr": "french", "it": "italian",
    "ja": "japanese", "ko": "korean", "nb": "norwegian", "nl": "dutch", "pl": "polish",
    "pt-BR": "brazilianPortuguese", "ru": "russian", "sv": "swedish", "tr": "turkish",
    "zh-Hans": "simplifiedChinese", "zh-Hant": "traditionalChinese",
}
# What a row may hold instead of all languages: the long Chinese names of the plant lights, and
# the names of the plant lights, which the other languages have among the texts of the screens.
CHINESE_NAMES = [{"zh-Hans"}, {"zh-Hant"}, {"zh-Hans", "zh-Hant"}]
PLANT_LIGHTS = [{"en-US", "zh-Hans", "zh-Hant"}]

problems = []


def problem(where, what):
    problems.append(f"{where}: {what}")


def read(path):
    """A JSON file whose keys occur once."""

    def once(pairs):
        for key, count in Counter(key for key, _ in pairs).items():
            if count > 1:
                problem(path.name, f'"{key}" stands here {count} times')
        return dict(pairs)

    return json.loads(path.read_text(encoding="utf-8"), object_pairs_hook=once)


def read_rows(paths):
    rows = {}
    for path in paths:
        for key, texts in read(path).items():
            if key in rows:
                problem(path.name, f'"{key}" stands in another file too')
            rows[key] = texts
    return {key: follow(rows, key) for key in rows}


def follow(rows, key):
    other = rows[key].get("same as")
    if other is None:
        return rows[key]
    if "same as" in rows.get(other, {"same as": ""}):
        problem(key, f'is the same as "{other}", which has no texts')
        return {}
    return rows[other]


def placeholders(text):
    return Counter(re.findall(r"@[a-z]+|%s", text))


def check_texts(rows, languages, exceptions, same_words):
    for key, texts in rows.items():
        if set(texts) not in exceptions:
            for language in set(languages) - set(texts):
                problem(key, f"has no text in {language}")
        for language in set(texts) - set(languages):
            problem(key, f'has a text in "{language}", which is no language here')
        english = texts.get("en", key if same_words is None else None)
        for language, text in texts.items():
            if not text.strip():
                problem(key, f"is empty in {language}")
            if english is None or language == "en":
                continue
            if placeholders(text) != placeholders(english):
                problem(key, f"has other placeholders in {language} than in English")
            if same_words is not None and text == english:
                if text not in same_words.get(language, []):
                    problem(key, f'is still English in {language}: "{text}"')


LITERALS = r'((?:"(?:[^"\\\n]|\\.)*"\s*)+)'
LOOKUP = re.compile(
    r"\b(?:translate(?:With(?:Params|Args))?|Texts\.(?:text|withParams|withArgs))"
    r"\(\s*(?:QStringLiteral\(\s*|u(?=\"))?" + LITERALS + r"(?:_s\s*)?[,)]")


def check_sources(sources, keys, unshown):
    for source in filter(None, sources):
        code = Path(source).read_text(encoding="utf-8")
        for call in LOOKUP.finditer(code):
            pieces = re.findall(r'"((?:[^"\\\n]|\\.)*)"', call[1])
            key = json.loads('"' + "".join(pieces) + '"')
            line = code.count("\n", 0, call.start()) + 1
            if key not in keys:
                problem(f"{source}:{line}", f'no text has the key "{key}"')
            elif key in unshown:
                problem(f"{source}:{line}", f'shows "{key}": move its block out of unshown/')


def literal(text):
    # JSON escapes what C++ escapes. Compilers give up when they have to count all letters.
    length = len(text.encode("utf-16-le")) // 2
    return f"{{u{json.dumps(text, ensure_ascii=False)}, {length}}}"


def array(name, texts):
    return f"constexpr QStringView {name}[] = {{\n" + "".join(f"    {t},\n" for t in texts) + "};\n"


def tables(namespace, rows, languages):
    keys = sorted(rows, key=lambda key: key.encode("utf-16-be"))
    code = [f"namespace {namespace} {{\n", array("keys", map(literal, keys))]
    for tag, name in languages.items():
        texts = (literal(rows[key][tag]) if tag in rows[key] else "{}" for key in keys)
        code.append(array(f"{name}Texts", texts))
        code.append(f"const TextTable {name} = {{keys, {name}Texts}};\n")
    return "".join(code) + f"}}  // namespace {namespace}\n"


def main():
    folder, output = Path(sys.argv[1]), Path(sys.argv[2])
    sources = Path(sys.argv[3]).read_text(encoding="utf-8").split("\n")
    names_file, words_file = folder / "scene_names.json", folder / "same_as_english.json"
    unshown = sorted(folder.glob("unshown/*.json"))
    rows = read_rows(sorted(set(folder.glob("*.json")) - {names_file, words_file}) + unshown)
    names = read_rows([names_file])
    check_texts(rows, LANGUAGES, CHINESE_NAMES, read(words_file))
    check_texts(names, SCENE_NAME_LANGUAGES, PLANT_LIGHTS, None)
    check_sources(sources, rows.keys() | names.keys(), {key for file in unshown for key in read(file)})
    if problems:
        sys.exit("\n".join(f"error: {p}" for p in problems))

    code = ('// Made by make_text_tables.py. The texts are in app/l10n/texts.\n'
            '#include "text_table.h"\n\n'
            + tables("ui_texts", rows, LANGUAGES)
            + tables("scene_names", names, SCENE_NAME_LANGUAGES))
    # An untouched file spares the compiler.
    if not output.exists() or output.read_text(encoding="utf-8") != code:
        output.parent.mkdir(parents=True, exist_ok=True)
        output.write_text(code, encoding="utf-8")


if __name__ == "__main__":
    main()
