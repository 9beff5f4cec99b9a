#include <cstdio>
#include <cstdlib>
#include <exception>
#include <string>
#include <vector>

#include "game/app/Program.h"
#include "game/foundation/ScenePath.h"
#include "game/match/LevelWatch.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Scene.h"
#include "tools/common/ShippedMotions.h"
#include "tools/look/watch/Odds.h"

namespace {

constexpr const char* help =
    "watch [LEVEL] [options]           shows a level that plays itself; 11000 without a number\n"
    "watch odds [ROUNDS] [LEVEL ...]   how a simple player fares in these levels, or in all\n"
    "watch sheet LEVEL FILE.png [ROUND]  one such round, many moments from above\n"
    "  --above           seen from above\n"
    "  --tap             you play\n";

/// Past the start page into the level, then true as soon as play is on.
bool IsLevelOpen() {
    static bool isAsked = false;
    if (const rt::Object* level = rt::Object::FindInScenes("Level"))
        return level->Get<LevelWatch>()->CurrentStage() != LevelWatch::Stage::Loading;
    if (!isAsked && rt::Object::FindInScenes("StartPage")) {
        isAsked = true;
        rt::Scenes::Load(ScenePath::WatchLevel, rt::Scenes::Mode::Only);
    }
    return false;
}

int Sheet(int count, char** words) {
    if (count < 4) {
        std::fputs(help, stderr);
        return 2;
    }
    DrawSheet(rt::ToInt(words[2]), count > 4 ? rt::ToInt(words[4]) : 1, words[3]);
    return 0;
}

int Odds(int count, char** words) {
    std::vector<int> numbers;
    for (int place = 2; place < count; ++place) numbers.push_back(rt::ToInt(words[place]));
    const int rounds = numbers.empty() ? 50 : numbers.front();
    if (!numbers.empty()) numbers.erase(numbers.begin());
    return PrintOdds(numbers, std::max(rounds, 1)) ? 0 : 1;
}

ProgramOptions ReadOptions(int count, char** words) {
    LevelWatch::PlaysItself() = true;
    return ProgramOptions::Read(count, words, [](const std::string& word) {
        if (word == "--above") return LevelWatch::StartsAbove() = true;
        if (word == "--tap") {
            LevelWatch::PlaysItself() = false;
            return true;
        }
        return rt::TryParse(word, LevelWatch::NextLevel());
    });
}

}   // namespace

int main(int count, char** words) {
    const std::string what = count > 1 ? words[1] : "";
    ProgramOptions options;
    try {
        if (what == "odds" || what == "sheet") {
            UseShippedMotions();
            return what == "odds" ? Odds(count, words) : Sheet(count, words);
        }
        options = ReadOptions(count, words);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n%s%s", error.what(), help, ProgramOptions::Help);
        return 2;
    }
    try {
        RunProgram(options, IsLevelOpen);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
