# Writes DuelVersion.h: cmake -DASSETS=... -DOUT=... -P DuelVersion.cmake

# Each game plays the football and chooses the sky, the grass and the kits by itself, and both must do so alike. Raise
# this when the football or one of these choices changes: an older game would show its player something else.
set(choices 3)

file(SHA256 ${ASSETS}/server/rules.json rules)
string(SHA256 rules "${choices} ${rules}")

set(situations ${ASSETS}/situations)
file(STRINGS ${situations}/levels.csv levels REGEX "worth=")   # the duels' own
file(SHA256 ${situations}/base.json told)
foreach(level IN LISTS levels)
    string(REGEX MATCH "^[0-9]+,[0-9]*,([a-z0-9_]+)," _ "${level}")
    file(SHA256 ${situations}/${CMAKE_MATCH_1}.json situation)
    string(APPEND told "${level}${situation}")
endforeach()
string(SHA256 levels "${told}")

string(SUBSTRING ${rules} 0 7 rules)
string(SUBSTRING ${levels} 0 7 levels)
file(CONFIGURE OUTPUT ${OUT}/DuelVersion.h @ONLY CONTENT [[
// Generated from the rules of duels and their levels.
#pragma once

/// Two games can duel each other only when server and games agree in both.
struct DuelVersion {
    static constexpr int Rules = 0x@rules@;
    static constexpr int Levels = 0x@levels@;
};
]])
