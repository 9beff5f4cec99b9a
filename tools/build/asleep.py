#!/usr/bin/env python3
"""Tells of components, linked fields and flags that no player can meet, and fails where the sources say something else.

A component sleeps when no template names it and no code adds it: in its Register.cpp it stands in the paragraph "On no
template that ships". In one that is awake a field that links an object sleeps when neither a template nor code gives it
one: its line in `Describe` ends with "on no template". A flag sleeps when nothing reads it: flags.txt says "without
effect". Windows without a way in are in tools/robot/no_way_in.txt, which the robot checks.
"""

import collections
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parents[2]
COMMENT = "On no template that ships"
FIELD_COMMENT = "// on no template"


def text_of(folders, suffixes):
    paths = (path for folder in folders for path in sorted((ROOT / folder).rglob("*")) if path.suffix in suffixes)
    return {path: re.sub(r"//[^\n]*", "", path.read_text(encoding="utf-8")) for path in paths}


def components(sources):
    """Yields name, whether it sleeps, whether its Register.cpp says so, and the file."""
    code = "\n".join(text for path, text in sources.items() if ROOT / "tools" not in path.parents)
    layouts = "\n".join(text_of(["assets", "tools/contentc"], {".json", ".cpp", ".h", ".txt"}).values())
    named = set(re.findall(r'"(\w+)"', layouts)) | set(re.findall(r"\\\"(\w+)\\\"", layouts))
    added = set(re.findall(r"\b(?:Add|GetOrAdd)<(?:\w+::)*(\w+)>", code))
    made = set(re.findall(r"public MonoSingleton<(?:\w+::)*(\w+)>", code))   # at its first use
    for path in sources:
        if path.name != "Register.cpp" or ROOT / "game" not in path.parents:
            continue
        full = path.read_text(encoding="utf-8")
        for match in re.finditer(r'rt::Register<(?:\w+::)*(\w+)>\(\s*"(\w+)"', full):
            paragraph = full[max(full.rfind("\n\n", 0, match.start()), 0) : match.start()]
            yield match[2], match[2] not in named and match[1] not in added | made, COMMENT in paragraph, path


def given_fields(layouts):
    """For each component the keys that stand within it in any layout."""
    given = collections.defaultdict(set)
    for match in re.finditer(r'"([A-Z]\w+)":\s*\{', layouts):
        depth, end = 1, match.end()
        while depth and end < len(layouts):
            depth += (layouts[end] == "{") - (layouts[end] == "}")
            end += 1
        given[match[1]].update(re.findall(r'"(\w+)":', layouts[match.end() : end]))
    return given


def linked_fields(sources):
    """The same for fields that link an object. Those of records, which no template names, may stand anywhere."""
    layouts = "\n".join(text_of(["assets"], {".json", ".txt"}).values())
    given = given_fields(layouts)
    anywhere = set(re.findall(r'"(\w+)":', layouts))
    by_builder = set(re.findall(r'"(\w+)\\?"', "\n".join(text_of(["tools/contentc"], {".cpp", ".h"}).values())))
    registered = dict(re.findall(r'rt::Register<(?:\w+::)*(\w+)>\(\s*"(\w+)"', "\n".join(sources.values())))
    declared = collections.defaultdict(str)
    for text in sources.values():
        for match in re.finditer(r"^( *)(?:class|struct) (?:\w+::)*(\w+)\b[^;{(]*\{\n", text, re.MULTILINE):
            declared[match[2]] += text[match.end() : text.find(f"\n{match[1]}}};", match.end())]
    words = {path: set(re.findall(r"\w+", text)) for path, text in sources.items()}
    asleep = {name for name, sleeps, _, _ in components(sources) if sleeps}
    heirs = collections.defaultdict(set)
    described = []
    for path in sources:
        full = path.read_text(encoding="utf-8")
        for match in re.finditer(r"(\w+)::Describe\(rt::Fields<[\w:]+>& saved\) \{(.*?)\}\n", full, re.DOTALL):
            described.append((match[1], match[2], path))
            for base in re.findall(r"Inherit<(?:\w+::)*(\w+)>", match[2]):
                heirs[base].add(match[1])

    def kin(name):
        return {name}.union(*(kin(heir) for heir in heirs[name]))

    for owner, body, path in described:
        names = {registered[name] for name in kin(owner) if name in registered}
        if ROOT / "game" not in path.parents or owner not in declared or (names and names <= asleep):
            continue
        known = by_builder | (set().union(*(given[name] for name in names)) if names else anywhere)
        users = "\n".join(text for file, text in sources.items() if owner in words[file])
        for field, member, comment in re.findall(r'saved\("(\w+)",\s*&(?:\w+::)*(\w+)\);([^\n]*)', body):
            if not re.search(rf"Ref<[^;()]*\b{member}\b[^;]*;", declared[owner]):
                continue
            by_code = (   # it is set or filled, perhaps by another name
                rf'(?<![\w">]){member} =|\b{member}\.(assign|push_back|emplace_back)'
                rf"|Ref<[^;]*& \w+ = [^;]*\b{member}\b|\bfind\({member},"
            )
            sleeps = field not in known and not re.search(by_code, users)
            yield f"{owner}.{field}", sleeps, FIELD_COMMENT in comment, path


def flags(sources):
    """The same for flags."""
    path = ROOT / "game/remoteconfig/flags.txt"
    code = "\n".join(sources.values())
    read = set(re.findall(r"\b(?:Flag|Name|CONFIG_NAME)::(\w+)", code)) | set(re.findall(r"\b(\w+)\(\)", code))
    rows = []
    for line in path.read_text(encoding="utf-8").splitlines():
        content, _, comment = line.partition("  // ")
        words = [word for word in content.partition("=")[0].split() if word not in ("bool", "int", "float", "text")]
        if not words or words[0][0] in "#[":
            continue
        if line.startswith("        "):
            rows[-1][1].add(words[0])   # a reader of the flag above
        else:
            rows.append((words[0], {words[0]}, comment.startswith("without effect")))
    for name, readers, is_marked in rows:
        yield name, not readers & read, is_marked, path


def main():
    sources = text_of(["game", "runtime", "tools"], {".cpp", ".h"})
    faults = 0
    for what, found in (
        ("components", components(sources)),
        ("linked fields", linked_fields(sources)),
        ("flags", flags(sources)),
    ):
        found = list(found)
        print(f"{what}: {sum(sleeps for _, sleeps, _, _ in found)} of {len(found)} sleep")
        for name, sleeps, is_marked, path in found:
            if sleeps != is_marked:
                faults += 1
                print(f"{path.relative_to(ROOT)}: {name} {'sleeps' if sleeps else 'is alive, though marked'}")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
