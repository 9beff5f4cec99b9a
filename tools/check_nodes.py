#!/usr/bin/env python3
"""Lists nodes that a component looks up by name and that a template with this component lacks.

    tools/check_nodes.py build/release/content

Reads `Owner().Find("a/b")` and `Owner().FindBelow("a")` in the component's source. Where the result is used
without a question, the missing node is an error; otherwise the code can do without it, and it is only listed.
"""

import json
import pathlib
import re
import sys

LOOKUP = re.compile(r'Owner\(\)\.(Find|FindBelow)\("([^"]+)"\)(->)?')


def lookups(root):
    """Class name -> what its source asks for. A class is named like its file."""
    found = {}
    for path in [*(root / "game").rglob("*.cpp"), *(root / "runtime").rglob("*.cpp")]:
        asked = LOOKUP.findall(path.read_text(encoding="utf-8"))
        if asked:
            found.setdefault(path.stem, set()).update(asked)
    return found


def has_path(node, path):
    for name in path.split("/"):
        node = next((child for child in node.get("children", []) if child.get("name") == name), None)
        if node is None:
            return False
    return True


def has_below(node, name):
    return any(child.get("name") == name or has_below(child, name) for child in node.get("children", []))


def missing(node, asked):
    """(class, name, is it needed) for this node and all below."""
    for component in node.get("components", []):
        for how, name, used in asked.get(component.get("type"), ()):
            if not (has_path if how == "Find" else has_below)(node, name):
                yield component["type"], name, bool(used)
    for child in node.get("children", []):
        yield from missing(child, asked)


def main():
    root = pathlib.Path(__file__).resolve().parent.parent
    asked = lookups(root)
    faults = 0
    for path in sorted(pathlib.Path(sys.argv[1]).rglob("*.json")):
        tree = json.loads(path.read_text(encoding="utf-8"))
        if not isinstance(tree, dict):
            continue
        for name, node, needed in missing(tree, asked):
            faults += needed
            print(f"{path}: {name} {'needs' if needed else 'would use'} {node}")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
