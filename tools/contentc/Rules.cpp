/*
 * Collects the checks of the finished content into one list: first those for the tables, then
 * those for levels, dressings, templates and sounds. A rule joins a sentence that says what must
 * hold, the files it goes with and the function that tests it.
 */
#include <filesystem>
#include <set>

#include "game/ui/sound/SoundID.h"
#include "tools/contentc/frame/Check.h"
#include "tools/contentc/grounds/Grounds.h"
#include "tools/contentc/levels/Levels.h"
#include "tools/contentc/tables/rules/TableRules.h"
#include "tools/contentc/windows/Windows.h"

namespace content {

/// What has no recipe is an error in the match that wants it; what the game does not name is never heard.
static void SoundsAreNamed(Check& check) {
    // By file name without folder or ending, so clips of the same name in two folders count as
    // one.
    std::set<std::string> clips;
    for (const std::string& file : check.List("Assets", ".wav"))
        clips.insert(std::filesystem::path(file).stem().string());
    // Each name takes its clip out of the set, and what remains has no name in the game. With the
    // names tap and goal and the clips tap and boo, goal is reported here and boo below.
    for (int id = 0; id < soundCount; ++id)
        if (const std::string name(NameOf(SoundID(id))); clips.erase(name) == 0)
            check.Fail("game/ui/sound/SoundID.h", 0, {}, name + " has no recipe in assets/sounds");
    for (const std::string& name : clips) check.Fail("assets/sounds", 0, {}, "SoundID.h has no " + name);
}

const std::vector<Rule>& Rules() {
    // Put together once, at the first call.
    static const std::vector<Rule> rules = [] {
        std::vector<Rule> all = TableRules();
        all.push_back({"every level is whole",
                       {"Assets/GameData/LevelsFlatbuffer/LevelContent.bytes",
                        "Assets/GameData/LevelsFlatbuffer/LevelHeader.csv"},
                       CheckLevels});
        all.push_back({"every entry of a dressing names an object of its ground",
                       {"Scenes/stadiums/s2.json"},
                       CheckDressing});
        all.push_back({"the game knows each component of a template and its fields",
                       {"Assets/GameData/UI/Windows/MatchInfoSimple1.json"},
                       CheckFields});
        all.push_back({"every sound has a name and a recipe",
                       {"Assets/GameData/Sound/Simple/tap.wav"},
                       SoundsAreNamed});
        return all;
    }();
    return rules;
}

}   // namespace content
