#include "tools/contentc/frame/Check.h"
#include "tools/contentc/levels/Levels.h"

namespace content {

const std::vector<Rule>& Rules() {
    static const std::vector<Rule> rules = {
        {"every level is whole",
         {"Assets/GameData/LevelsFlatbuffer/LevelContent.bytes", "Assets/GameData/LevelsFlatbuffer/LevelHeader.csv"},
         CheckLevels},
    };
    return rules;
}

}   // namespace content
