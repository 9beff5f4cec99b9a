/*
 * Turns the stored text of the career, splash, log and star flags into values. A scene limit or
 * star rule that is out of range falls back to a default. Some readers let another source go first
 * or set a limit: a stored setting, the save or the loaded tables. The simple style and the
 * extra-log answer are shared statics. The answer is filled on first use and stays until
 * ForgetExtraLog empties it.
 */
#include <algorithm>
#include <optional>

#include "game/foundation/data/Numbers.h"
#include "game/net/save/CareerTables.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

struct Style {
    bool isSimple = true;
};
rt::Static<Style> style;
rt::Static<std::optional<bool>> extraLog;

ABTest::SimpleStar StarRule(Flag flag) {
    const int rule = ABTest::ReadIntFromPrefs(flag);
    // The cast comes only after this check, and None is its upper end, so a rule numbered above
    // None would be read as Three.
    const bool exists = rule >= 0 && rule <= static_cast<int>(ABTest::SimpleStar::None);
    return exists ? static_cast<ABTest::SimpleStar>(rule) : ABTest::SimpleStar::Three;
}

}   // namespace

int ABTest::MaxSceneId() {
    int last = 0;
    if (!Common::IntUS::TryParse(Text(Flag::MaxSceneId), last) || last < 1)
        last = Common::IntUS::Parse(abItems[static_cast<size_t>(Flag::MaxSceneId)].defaultvalues);
    const int highest = CareerTables::Current().highestScene;
    return highest > 0 ? std::min(last, highest) : last;   // the save asks before there are tables
}

bool ABTest::SimpleStyle() {
    return style->isSimple;
}
void ABTest::SetSimpleStyle(bool simple) {
    style->isSimple = simple;
}

int ABTest::SplashStyle() {
    return rt::Settings::Has("splash_style") ? rt::Settings::GetInt("splash_style")
                                             : ReadIntFromPrefs(Flag::SplashStyle);
}

bool ABTest::ExtraLog() {
    // Asked before the kept answer, so a cheated save gets the log even if false was kept earlier.
    if (LocalDataBase::Data().cheated()) return true;
    if (!*extraLog) *extraLog = ReadBoolFromPrefs(Flag::ExtraLog);
    return **extraLog;
}

void ABTest::ForgetExtraLog() {
    extraLog->reset();
}

ABTest::SimpleStar ABTest::SimpleStarRule() {
    return StarRule(Flag::SimpleStarRule);
}
ABTest::SimpleStar ABTest::NewbieStarRule() {
    return StarRule(Flag::NewbieStarRule);
}

std::map<std::string, std::string> ABTest::TourNameModifier() {
    std::map<std::string, std::string> names;
    for (const std::string& item : rt::Split(Text(Flag::TourNameModifier), ',')) {
        const std::vector<std::string> halves = rt::Split(item, '|');
        // An item without exactly two halves is dropped, and a repeated name keeps its last value:
        // "a|b,c,a|d" gives only a -> d.
        if (halves.size() == 2) names[halves[0]] = halves[1];
    }
    return names;
}

}   // namespace PZ
