#!/usr/bin/env python3
"""Checks that each text in scenes and templates exists in every language. Players would see its key otherwise."""

import json
import pathlib
import re
import sys

LANGUAGES = json.load(open("assets/Core/config.json"))["localization"]["languageTranslationsCollection"]
KEYS = re.compile(r'"(?:localizedStringKey|hint|\w+TextKey)": *"([^"]+)"')


def has_text(language, key):
    texts = LANGUAGES[language]
    for part in key.split("/"):
        if not isinstance(texts, dict) or part not in texts:
            return False
        texts = texts[part]
    return True


missing = False
for file in sorted(pathlib.Path("assets").rglob("*")):
    if file.suffix not in (".scene", ".template"):
        continue
    for key in sorted(set(KEYS.findall(file.read_text()))):
        for language in LANGUAGES:
            if not has_text(language, key):
                print(f"{file}: no text '{key}' in {language}")
                missing = True
sys.exit(missing)
