#include "tools/contentc/frame/Check.h"
#include "tools/contentc/levels/Levels.h"
#include "tools/contentc/tables/rules/TableRules.h"

namespace content {

const std::vector<Rule>& Rules() {
    static const std::vector<Rule> rules = [] {
        std::vector<Rule> all = TableRules();
        all.push_back({"every level is whole",
                       {"Assets/GameData/LevelsFlatbuffer/LevelContent.bytes",
                        "Assets/GameData/LevelsFlatbuffer/LevelHeader.csv"},
                       CheckLevels});
        return all;
    }();
    return rules;
}

}   // namespace content
