#!/usr/bin/env python3
"""Refuses includes that break the layers: each folder may use its own row and the rows below it."""

import pathlib
import re
import sys

# From the lowest to the highest. Folders of one row may include each other.
GAME = [
    {"foundation", "protocol", "ui", "gamedata", "remoteconfig", "net"},
    {"level", "stadium", "engine", "avatar", "platform", "shop", "duel"},
    {"match", "career", "rewards", "cardcollection", "events", "online", "trainmode"},
    {"devtools"},
    {"app"},
]
# What each part of the tree may include besides itself.
PARTS = {
    "runtime": [],
    "football": ["game/protocol/"],
    "server": ["runtime/core/", "game/protocol/"],
    "game": ["runtime/", "football/world/Ball.h"],
    "tools": ["runtime/", "football/", "server/", "game/"],
    "tests": ["runtime/", "football/", "server/", "game/", "tools/"],
}
# Within the row of the features a header knows only its own folder, and sources lean on another one only as listed here.
FEATURES = GAME[2]
FEATURE_EDGES = {
    ("events", "match"),  # the daily challenge has a panel on the poster before a match
    ("cardcollection", "career"),  # its entry on the map
    ("cardcollection", "rewards"),  # its chests open on the screen of all chests
    ("online", "career"),  # the main menu does the chores of the map; duels have an entry on it
    ("online", "match"),  # the poster before a match, stars and buffs
    ("online", "rewards"),  # bags, and the chests of the duels
    ("rewards", "career"),  # chests and trophies lie on the map
    ("rewards", "match"),  # crests and stars
    ("trainmode", "match"),  # the practice reads and draws a swipe as a match does
    ("events", "career"),  # their entries lie on the map
    ("events", "rewards"),  # they end in chests
    ("career", "match"),  # the map opens the window before a match
}
# Inside the match, too, from the lowest: what is the case, one level is played, what lies over the picture, the match is
# run. Calls go down, news goes up as an event.
MATCH = [
    {"state", "WindowID.h"},
    {"buffs", "cameras", "driver", "input", "replay", "reports", "scene", "stars", "tools"},
    {"hud"},
    {"controller", "duel", "pause", "road", "show", "windows", "Register.h", "Register.cpp"},
]
# What still leads upwards there. This list may only get shorter.
MATCH_LEFT = {
    ("scene/Match.cpp", "controller/GameView.h"),  # stays: its step is that of them all
}
INCLUDE = re.compile(r'^\s*#\s*include\s*(["<])([^">]+)[">]')


def row(path):
    """Height of a game folder."""
    parts = path.split("/")
    return next((height for height, names in enumerate(GAME) if parts[1] in names), None)


def feature_fault(file, included):
    own, other = file.split("/")[1], included.split("/")[1]
    if own == other or own not in FEATURES or other not in FEATURES:
        return None
    if file.endswith(".h"):
        return "no header includes that of another feature"
    if (own, other) not in FEATURE_EDGES:
        return "one feature leans on another: use an event, or list the edge in tools/build/check_includes.py"
    return None


def match_fault(file, included):
    inside = "game/match/"
    if not (file.startswith(inside) and included.startswith(inside)):
        return None
    file, included = file.removeprefix(inside), included.removeprefix(inside)
    own, other = file.split("/")[0], included.split("/")[0]
    here, there = (next((height for height, rooms in enumerate(MATCH) if room in rooms), None) for room in (own, other))
    if here is None or there is None:
        return "a room of the match without a row: add it to tools/build/check_includes.py"
    if there > here and (file, included) not in MATCH_LEFT:
        return "leads upwards inside the match: raise an event, or read game/match/state/"
    if there == here and own != other and file.endswith(".h"):
        return "no header includes that of another room in its row"
    return None


def fault(file, bracket, included):
    """Why this include is wrong; None when it is right."""
    part = file.split("/")[0]
    if ".." in included.split("/") or included.startswith("/"):
        return "does not begin at the root of the repository"
    if bracket == "<":
        return "our own files stand in quotes" if included.split("/")[0] in PARTS else None
    if included.split("/")[0] not in PARTS:
        return "does not begin at the root of the repository"
    if part != "tests" and file.endswith(".h") and included.endswith((".pb.h", "_generated.h")):
        return "generated headers are large: include them in .cpp files only"
    if file.startswith("game/engine/") and included == "football/football.h":
        return None
    if file.startswith("game/app/") and included.startswith("server/"):
        return None
    if not included.startswith(part + "/"):
        allowed = any(included.startswith(prefix) for prefix in PARTS[part])
        return None if allowed else f"{part}/ must not know it"
    if part == "game":
        own, other = row(file), row(included)
        if own is None or other is None:
            return "a game folder without a row: add it to tools/build/check_includes.py"
        if other > own:
            return "leads upwards: use an event, or an interface that start-up fills"
        return match_fault(file, included) or feature_fault(file, included)
    return None


def main():
    root = pathlib.Path(__file__).resolve().parents[2]
    faults = 0
    left = set(MATCH_LEFT)
    for part in PARTS:
        for path in sorted((root / part).rglob("*")):
            if path.suffix not in (".h", ".cpp"):
                continue
            file = path.relative_to(root).as_posix()
            for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
                match = INCLUDE.match(line)
                why = fault(file, *match.groups()) if match else None
                if match:
                    left.discard((file.removeprefix("game/match/"), match.group(2).removeprefix("game/match/")))
                if why:
                    faults += 1
                    print(f"{file}:{number}: {match.group(2)}: {why}")
    for file, included in sorted(left):
        faults += 1
        print(f"game/match/{file} no longer includes {included}: take it out of tools/build/check_includes.py")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
