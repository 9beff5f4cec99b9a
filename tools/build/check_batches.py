#!/usr/bin/env python3
"""Compiles each folder as one batch and each header alone.

A build compiles the files of a folder in batches of a few. What clashes there or lacks an include may stay hidden until a
new file moves its neighbours to other batches. This finds it first.
    check_batches.py BUILD [FOLDER...]      only what lies below these folders
"""

import concurrent.futures
import json
import os
import pathlib
import re
import shlex
import subprocess
import sys
import tempfile

INCLUDED = re.compile(r'^#include "([^"]+\.cpp)"', re.M)


def batches(build):
    """Flags and sources of every folder that takes more than one batch, and flags for headers by their part of the tree."""
    folders, parts = {}, {}
    for entry in json.loads((build / "compile_commands.json").read_text()):
        unit = pathlib.Path(entry["directory"], entry["file"])
        words = shlex.split(entry["command"])
        flags = [word for word in words[1:] if not word.endswith((".cxx", ".cpp", ".o"))]
        flags = [word for word in flags if word not in ("-c", "-o") and not word.startswith(("-O", "-g", "-fsanitize"))]
        compiler = next(word for word in words if re.search(r"(g|clang)\+\+|c\+\+", word))
        flags = [compiler] + [word for word in flags if word != compiler and not word.endswith("ccache")]
        if "/Unity/" not in str(unit):
            continue
        for source in INCLUDED.findall(unit.read_text()):
            target = str(unit).split("/CMakeFiles/")[1].split("/")[0]
            place = folders.setdefault((target, os.path.dirname(source)), (flags, {}))
            place[1].setdefault(unit, []).append(source)
            parts.setdefault(os.path.relpath(source, root).split("/")[0], set()).update(flags[1:])
            parts[""] = compiler
    return [(flags, sum(units.values(), [])) for flags, units in folders.values() if len(units) > 1], parts


def compiles(job):
    """What the compiler says of these files in one unit; empty when all is well."""
    name, flags, files = job
    with tempfile.TemporaryDirectory() as folder:
        unit = pathlib.Path(folder, "unit.cpp")
        unit.write_text("".join(f'#include "{file}"\n' for file in files))
        run = subprocess.run([*flags, "-O0", "-fsyntax-only", str(unit)], capture_output=True, text=True, cwd=folder)
    faults = [line for line in run.stderr.splitlines() if "error" in line][:5]
    return f"{name}:\n  " + "\n  ".join(faults) if run.returncode else ""


root = pathlib.Path(__file__).resolve().parents[2]
build = pathlib.Path(sys.argv[1]).resolve()
wanted = tuple(str(root / folder) + "/" for folder in sys.argv[2:]) or (str(root),)
groups, parts = batches(build)
jobs = [(os.path.relpath(os.path.dirname(files[0]), root) + " as one batch", flags, files)
        for flags, files in groups if files[0].startswith(wanted)]
compiler = parts.pop("")
for part, flags in parts.items():
    own = [compiler, *(flag for flag in sorted(flags, key=len) if flag.startswith(("-I", "-D", "-std", "-W", "-f")))]
    own += [word for folder in sorted({word for word in flags if word.startswith("/")}) for word in ("-isystem", folder)]
    jobs += [(os.path.relpath(header, root), own, [str(header)]) for header in sorted((root / part).rglob("*.h"))
             if str(header).startswith(wanted)]
with concurrent.futures.ThreadPoolExecutor(int(os.environ.get("JOBS", (os.cpu_count() + 1) // 2))) as pool:
    faults = [fault for fault in pool.map(compiles, jobs) if fault]
print("\n".join(faults) or f"{len(jobs)} batches and headers compile")
sys.exit(bool(faults))
