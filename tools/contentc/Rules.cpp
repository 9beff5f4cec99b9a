#include "tools/contentc/frame/Check.h"
#include "tools/contentc/grounds/Grounds.h"
#include "tools/contentc/levels/Levels.h"
#include "tools/contentc/tables/rules/TableRules.h"
#include "tools/contentc/windows/Windows.h"

namespace content {

const std::vector<Rule>& Rules() {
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
        return all;
    }();
    return rules;
}

}   // namespace content
