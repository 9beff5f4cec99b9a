// Checks what ships, with the game's own code and without a window.
#include <algorithm>
#include <cstdio>
#include <string>

#include "game/devtools/checker/CheckTables.h"
#include "game/devtools/checker/CheckToolsUtil.h"
#include "game/devtools/checker/LevelChecker.h"
#include "game/ui/texts/LanguageTag.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Frame.h"
#include "tools/check/checks/CareerRewards.h"
#include "tools/check/checks/KitClashes.h"
#include "tools/check/checks/StoryClaims.h"
#include "tools/check/checks/TextsWithNames.h"
#include "tools/robot/Session.h"

namespace {

constexpr const char* usage =
    "checks data         the six checks of the design tables\n"
    "checks levels [N]   every level, or every Nth, runs up to its first decision\n"
    "checks profile      five levels played through, with the engine's speed\n"
    "checks rewards [N]  what a career pays in each season, over N careers without their matches\n"
    "checks months [N]   what the bags of daily match and jigsaw hold in three months, over N careers\n"
    "checks kits         how often a side is not seen in its own colours, over all pairings\n"
    "checks story        which sentences of the career its own figures deny\n"
    "checks names LANG   each text that takes a name, with names of each kind, for one who reads that "
    "language\n";

bool CheckData() {
    rt::Settings::SetString("LevelDirectory", checker::BuiltLevelDirectory());
    bool isSound = true;
    // Goes on after a failure, so that one run prints every report.
    for (const CheckToolsUtil::Check& check : CheckToolsUtil::all) {
        const std::string report = CheckToolsUtil::Run(check);
        std::puts(report.c_str());
        // The report must be exactly the name and " ok"; one more word in it counts as a failure.
        isSound &= report == std::string(check.name) + " ok";
    }
    return isSound;
}

// The checker works while frames pass, so the loop has to run them, each a 60th of a second, until
// it has finished.
bool CheckLevels(LevelChecker& checker, bool isProfile, int every) {
    checker.every = every;
    isProfile ? checker.StartProfile() : checker.StartCheck();
    while (checker.IsRunning()) rt::Frame::Run(1.0 / 60);
    std::fputs(checker.Output().c_str(), stdout);
    // The verdict is read from the printed text, so this sentence must match the checker's own
    // wording to the letter.
    return checker::Has(checker.Output(), "All levels is passed!");
}

}   // namespace

// The try spans the whole function: an exception from any check ends with its message and 1, the
// same code as a failed check. A wrong word on the command line gives 2.
int main(int count, char** words) try {
    const std::string what = count > 1 ? words[1] : "";
    // Tested before the session is started, so a wrong word costs no start of the game. A new
    // check needs its word here and its own branch below, or it would end up in CheckLevels.
    if (what != "data" && what != "levels" && what != "profile" && what != "rewards" && what != "months" &&
        what != "names" && what != "kits" && what != "story") {
        std::fputs(usage, stderr);
        return 2;
    }
    // Only `names` may choose the language. The story check depends on English, since its patterns
    // are English words.
    const std::string language = what == "names" && count > 2 ? ReadLanguageTag(words[2]) : "en-US";
    robot::Session session({.language = language, .tool = "Levels"});
    while (!rt::Object::FindInScenes("LevelChecker")) session.hand.Step();
    session.hand.Step();
    if (what == "names") {
        // Has no verdict of its own: a reader has to judge the output.
        textswithnames::Print();
        return 0;
    }
    if (what == "story") return storyclaims::Check() ? 0 : 1;
    if (what == "kits") return kitclashes::Check() ? 0 : 1;
    // A missing number is 0, and 0 or less falls back to the default of each check: 20 careers, 60
    // careers or every single level.
    const int number = count > 2 ? rt::ToInt(words[2]) : 0;
    if (what == "months") return careerrewards::CheckMonths(number > 0 ? number : 20) ? 0 : 1;
    if (what == "rewards") return careerrewards::Check(number > 0 ? number : 60) ? 0 : 1;
    LevelChecker& checker = *rt::Object::FindInScenes("LevelChecker")->Get<LevelChecker>();
    const bool isSound =
        what == "data" ? CheckData() : CheckLevels(checker, what == "profile", std::max(number, 1));
    return isSound ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
}
