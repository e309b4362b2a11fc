#!/usr/bin/env python3
"""Reports source files that use a module which their own module doesn't name.

    tests/layers.py MODULES

MODULES is a file that CMake writes, with a line per module: name|folders|USES|PRIVATE_USES. A source may include
headers of the modules that its own module names, and of all modules under their USES. A header may not use
PRIVATE_USES.

Templates are checked, too: those that the SDK loads, and the plain windows that new programs start from, must work in
a program without the game. So they may only contain components of `platform` and `sdk`."""

import json
import os
import re
import sys

INCLUDE = re.compile(rb'^\s*#\s*include\s+"([^"]+)"', re.MULTILINE)
TEXT = re.compile(r'"([^"\n]+)"')
COMMENT_LINE = re.compile(r"^\s*//.*$", re.MULTILINE)

PLAIN_WINDOWS = ["UI/ListWindow", "UI/PanelWindow", "UI/ShelfWindow"]


def read(path):
    modules = {}
    for line in open(path):
        name, folders, public, private = line.rstrip("\n").split("|")
        modules[name] = {"folders": folders.split(";"), "public": public.split(";"), "private": private.split(";")}
    return modules


def reach(modules, names):
    """These modules and, recursively, all modules under their USES."""
    found, waiting = set(), list(names)
    while waiting:
        name = waiting.pop()
        if name in modules and name not in found:
            found.add(name)
            waiting += modules[name]["public"]
    return found


def check_includes(modules):
    home = {folder: name for name, module in modules.items() for folder in module["folders"]}
    for name, module in modules.items():
        in_headers = {name} | reach(modules, module["public"])
        in_sources = in_headers | reach(modules, module["private"])
        for folder in module["folders"]:
            for file in sorted(os.listdir(folder)):
                if not file.endswith((".h", ".cpp")):
                    continue
                path = os.path.join(folder, file)
                allowed = in_headers if file.endswith(".h") else in_sources
                for header in INCLUDE.findall(open(path, "rb").read()):
                    header = header.decode()
                    owner = home.get(os.path.dirname(header))
                    if owner and owner not in allowed:
                        yield f"{path}: {name} may not use {owner} ({header})"


def texts_in(folder):
    """All texts between quotation marks in the sources of a folder, comments included."""
    texts = set()
    for parent, _, files in os.walk(folder):
        for file in files:
            if file.endswith((".h", ".cpp")):
                texts.update(TEXT.findall(open(os.path.join(parent, file)).read()))
    return texts


def template_file(name):
    return f"assets/{name}.template"


def components_and_templates(node):
    """The component names and all other texts in the JSON of a template."""
    components, texts = [], []
    if isinstance(node, dict):
        for component in node.get("components", []):
            components += component
    if isinstance(node, str):
        texts.append(node)
    for child in node.values() if isinstance(node, dict) else node if isinstance(node, list) else []:
        more_components, more_texts = components_and_templates(child)
        components += more_components
        texts += more_texts
    return components, texts


def check_templates():
    named_by_sdk = texts_in("sdk")
    known_components = named_by_sdk | texts_in("platform")
    waiting = PLAIN_WINDOWS + sorted(name for name in named_by_sdk if os.path.exists(template_file(name)))
    seen = set()
    while waiting:
        name = waiting.pop()
        if name in seen:
            continue
        seen.add(name)
        content = json.loads(COMMENT_LINE.sub("", open(template_file(name)).read()))
        components, texts = components_and_templates(content)
        for component in components:
            if component not in known_components:
                yield f"{template_file(name)}: {component} is no component of platform or sdk"
        waiting += [text for text in texts if os.path.exists(template_file(text))]


if __name__ == "__main__":
    modules = read(sys.argv[1])
    faults = list(check_includes(modules)) + list(check_templates())
    print("\n".join(faults) or f"{len(modules)} modules use what they may")
    sys.exit(bool(faults) or not modules)
