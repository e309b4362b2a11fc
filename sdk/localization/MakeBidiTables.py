#!/usr/bin/env python3
"""Makes what the bidirectional engine knows of characters, from the Unicode Character Database.

MakeBidiTables.py DATABASE_FOLDER TABLES.cpp BIDI.json

Only the Basic Multilingual Plane: everything beyond it is a left-to-right character that never changes.
"""
import collections
import json
import re
import sys
from pathlib import Path

CLASSES = "L LRE LRO R AL RLE RLO PDF EN ES ET AN CS NSM BN B S WS ON".split()
ISOLATES = "LRI RLI FSI PDI".split()  # the engine has no isolates: they are neutral characters
JOINING = "R L D C U T".split()
FORMS = "initial medial final isolated".split()
CATEGORIES = "Lu Ll Lt Lm Lo Mn Mc Me Nd Nl No Pc Pd Ps Pe Pi Pf Po Sm Sc Sk So Zs Zl Zp Cc Cf Cs Co Cn".split()
TAGS = ["", "font", "noBreak", *FORMS, "circle", "super", "sub", "vertical", "wide", "narrow", "small", "square",
        "fraction", "compat"]
SIZE = 0x10000
BLOCK = 128


def rows(path):
    for line in path.read_text(encoding="utf-8").splitlines():
        fields = [field.strip() for field in line.split("#")[0].split(";")]
        if len(fields) > 1:
            yield fields


def read_characters(database):
    """Per character: its category, class and joining type; and for those that decompose, the tag and the letters."""
    categories = ["Cn"] * SIZE
    classes = ["L"] * SIZE
    joining = ["U"] * SIZE
    decompositions = {}
    before = None
    for code, name, category, _, bidi_class, decomposition, *_ in rows(database / "UnicodeData.txt"):
        code = int(code, 16)
        if code >= SIZE:
            break
        tag, letters = re.fullmatch(r"(?:<(\w+)> )?(.*)", decomposition).groups()
        if letters:
            decompositions[code] = tag, [int(letter, 16) for letter in letters.split()]
        first = before + 1 if name.endswith(", Last>") else code
        for each in range(first, code + 1):
            categories[each] = category
            classes[each] = "ON" if bidi_class in ISOLATES else bidi_class
            joining[each] = "T" if category in ("Mn", "Me", "Cf") else "U"
        before = code
    for code, _, kind, *_ in rows(database / "ArabicShaping.txt"):
        if int(code, 16) < SIZE:
            joining[int(code, 16)] = kind
    return categories, classes, joining, decompositions


def read_extras(database, decompositions):
    """Per character that has any: its mirror image and its four presentation forms, 0 for none."""
    extras = collections.defaultdict(lambda: [0] * 5)
    for code, mirror in rows(database / "BidiMirroring.txt"):
        if int(code, 16) < SIZE:
            extras[int(code, 16)][0] = int(mirror, 16)
    for code, (tag, letters) in decompositions.items():
        if tag in FORMS and len(letters) == 1:
            extras[letters[0]][1 + FORMS.index(tag)] = code
    return extras


def write_tables(path, categories, classes, joining, decompositions, extras):
    places = {code: place for place, code in enumerate(extras, 1)}
    packed = [CLASSES.index(classes[code]) | JOINING.index(joining[code]) << 5 |
              CATEGORIES.index(categories[code]) << 8 |
              TAGS.index(decompositions.get(code, [None])[0] or "") << 13 | places.get(code, 0) << 18
              for code in range(SIZE)]
    blocks = {}
    block_places = [blocks.setdefault(tuple(packed[start:start + BLOCK]), len(blocks))
                    for start in range(0, SIZE, BLOCK)]

    def listed(numbers):
        return "{" + ",".join(map(str, numbers)) + "}"

    path.write_text(f"""// Made by MakeBidiTables.py.
#include "sdk/localization/CharacterTables.h"

namespace Veltrane::Localization::Bidi {{
static_assert(1 << CharacterTables::BlockBits == {BLOCK});

const uint16_t CharacterTables::blockPlaces[] = {listed(block_places)};
const uint32_t CharacterTables::blocks[][{BLOCK}] = {listed(map(listed, blocks))};
const CharacterTables::Extras CharacterTables::extras[] = {{
    {{}},{",".join(f"{{{row[0]},{listed(row[1:])}}}" for row in extras.values())}}};

}}  // namespace Veltrane::Localization::Bidi
""")


def write_data(path, decompositions):
    def text(letters):
        return "".join(map(chr, letters))

    data = {
        "decomMapping": {str(code): text(letters) for code, (_, letters) in decompositions.items()},
        "composeMapping": {text(letters): chr(code) for code, (tag, letters) in decompositions.items()
                           if not tag and len(letters) == 2},
    }
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json.dumps(data, ensure_ascii=False, separators=(",", ":")), encoding="utf-8")


def main():
    database, tables, data = map(Path, sys.argv[1:])
    categories, classes, joining, decompositions = read_characters(database)
    extras = read_extras(database, decompositions)
    write_tables(tables, categories, classes, joining, decompositions, extras)
    write_data(data, decompositions)


main()
