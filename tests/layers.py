#!/usr/bin/env python3
"""Tells of each file that includes a header which its module may not use.

    tests/layers.py MODULES

MODULES is written by CMake, a line for each: name|folders|USES|PRIVATE_USES. A module may use what it names, and
what that offers in turn. What it names as private is for its sources: headers may not lead others there."""

import os
import re
import sys

INCLUDE = re.compile(rb'^\s*#\s*include\s+"([^"]+)"', re.MULTILINE)


def read(path):
    modules = {}
    for line in open(path):
        name, folders, public, private = line.rstrip("\n").split("|")
        modules[name] = {"folders": folders.split(";"), "public": public.split(";"), "private": private.split(";")}
    return modules


def reach(modules, names):
    """The modules of these names and all that they offer in turn."""
    found, waiting = set(), list(names)
    while waiting:
        name = waiting.pop()
        if name in modules and name not in found:
            found.add(name)
            waiting += modules[name]["public"]
    return found


def check(modules):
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


if __name__ == "__main__":
    modules = read(sys.argv[1])
    faults = list(check(modules))
    print("\n".join(faults) or f"{len(modules)} modules use what they may")
    sys.exit(bool(faults) or not modules)
