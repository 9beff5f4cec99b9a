/*
 * Lets a developer edit the save or the test flags as lines of text and load them back. A dump
 * fills the editor and remembers its type and the flags of that moment. Saving reads the lines by
 * that type, evens out the medals, closes the editor and sets up again what was built from flags.
 * `_currentDump` and `flagsBefore` carry over from the dump to the save, so a dump has to come
 * first.
 */
#include "game/devtools/panel/CheatingTool.h"

#include <algorithm>

#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/foundation/Guarded.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/awards/SeasonAwardConfig.h"
#include "game/gamedata/career/OfferTables.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/net/copies/SaveDumps.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RemoteFill.h"
#include "game/shop/ShopData.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"

namespace PZ {

namespace {

/// One value a line, set in by its depth.
LineEditor::Lines LinesOf(std::string_view json) {
    // Goes through the text once and breaks it after an opening bracket or a comma and before a
    // closing bracket, but not inside quotes. {"a":[1,2]} becomes six lines, {  "a":[  1,  2  ]  }
    // with 0, 2, 4, 4, 2 and 0 blanks in front.
    LineEditor::Lines lines(1);
    size_t depth = 0;
    bool isQuoted = false, isEscaped = false;
    // The key stays empty, as SaveSetting uses only the text of these lines.
    const auto newLine = [&] { lines.emplace_back("", std::string(depth * 2, ' ')); };
    for (const char letter : json) {
        // The depth drops before the line is made, so the bracket is set in like the line that
        // opened it. The brackets must balance: `depth` is unsigned and would wrap below 0.
        if (!isQuoted && (letter == '}' || letter == ']')) --depth, newLine();
        lines.back().second += letter;
        if (letter == '"' && !isEscaped) isQuoted = !isQuoted;
        // A backslash escapes the next letter unless it is escaped itself. After two backslashes
        // in a row a quote therefore ends the string, while after one it belongs to it.
        isEscaped = letter == '\\' && !isEscaped;
        if (isQuoted) continue;
        if (letter == '{' || letter == '[') ++depth;
        if (letter == '{' || letter == '[' || letter == ',') newLine();
    }
    return lines;
}

/// The wallet keeps a count of its own, and must hear of a new one.
void ReconcileMedals() {
    ShopData& wallet = ShopData::Instance();
    const int difference = GameProgress::Medal() - wallet.Medal;
    // With 120 medals in the save and 100 in the wallet, 20 are bought; with 70 in the save, 30
    // are used. Equal counts change nothing.
    if (difference > 0) wallet.BuyMedal(difference, "cheating");
    if (difference < 0) (void)wallet.UseMedal(-difference, "cheating");
}

/// Everything that was built from flags; then what the changed ones set off when a server sends them. One
/// step that fails does not stop the others.
void ConfigureAnew(const LineEditor::Lines& flagsBefore) {
    using namespace GameData;
    // Lambdas without a capture turn into plain function pointers, so they can stand in one array
    // with the functions named directly. The steps run in the order of the list.
    void (*const steps[])() = {[] { SoundEffect::Instance().Init(); },
                               [] { TourChestManager::Instance().Init(); },
                               [] { OuterBuildManager::Instance().LoadConfig(); },
                               ABTest::ParseOnNewValue,
                               LoadCelebrations,
                               InitCameraAutoLength,
                               PlayerAppearanceTool::ClearAssets,
                               [] { RunEffectsOf("transfer_targets_switch"); },
                               [] { RunEffectsOf("splash_plan"); },
                               LoadTimelineConfig,
                               LoadNationLeague,
                               InitSublevelDiffByRank,
                               InitSublevelFRByRank,
                               InitSublevelFormationByRank,
                               MarkLevelsDirty,
                               InitIAPRemoveAdConfig,
                               PlayerAppearanceTool::ClearTexCache,
                               InitDailyChallengeLevelPlanConfig,
                               InitGoldenGlobeConfig,
                               SeasonAwardConfig::Init,
                               InitUserTagConfig,
                               [] { ProfilePicGenerater::Instance().ClearClubPicCaches(); },
                               InitVideoRewindConfig,
                               InitTeamRankTags,
                               InitInstanceAutoDiffConfig,
                               [] { rt::Clock::SetTimeScale(ABTest::TimeScale()); },
                               InitAutoDifficultyDeflectDirection,
                               InitVideoBuffPlan};
    for (const auto step : steps) Common::Guarded(step);
    // Looks for the whole pair of name and value, so a flag that is new or has another value
    // counts as changed: "a" with 1 before and 2 now runs the effects of "a". A flag that is gone
    // is not visited and sets off nothing.
    for (const auto& flag : SaveDumps::DumpABTest())
        if (std::ranges::count(flagsBefore, flag) == 0) RunEffectsOf(flag.first);
}

}   // namespace

void CheatingTool::BindEditing() {
    dumpSetting->Clicked.Add(this, &CheatingTool::DumpSetting);
    dumpSyncData->Clicked.Add(this, &CheatingTool::DumpSyncData);
    dumpABTest->Clicked.Add(this, &CheatingTool::DumpABTest);
    saveSetting->Clicked.Add(this, &CheatingTool::SaveSetting);
}

void CheatingTool::ShowEditor(bool isShown) {
    // Tools and editor take turns: one is hidden while the other shows.
    tools->SetActive(!isShown);
    inputSetting->Owner().SetActive(isShown);
}

void CheatingTool::Dump2Input(DumpType type) {
    if (type == DumpType::DumpABtest) ABTest::UsingDefaults();
    _currentDump = type;
    // Kept for every type of dump, because each save ends in ConfigureAnew, which compares against
    // these.
    flagsBefore = SaveDumps::DumpABTest();
    ShowEditor(true);
    // Flags are already pairs and go in as they are; the other dumps are one JSON text that has to
    // be split first.
    inputSetting->Edit(type == DumpType::DumpABtest ? flagsBefore : LinesOf(SaveDumps::DumpToString(type)));
}

void CheatingTool::SaveSetting() {
    if (_currentDump == DumpType::DumpABtest) {
        SaveDumps::LoadDumpABTest(inputSetting->Edited());
    } else {
        std::string json;
        // The indents and these line breaks fall between JSON tokens, as LinesOf does not split
        // inside quotes, so unedited lines still mean the same.
        for (const auto& [key, line] : inputSetting->Edited()) json += line + '\n';
        SaveDumps::LoadDump(json, _currentDump);
    }
    // This and the steps below need the loaded values: the medals are compared with the new save,
    // and the flags with those from before the edit.
    ReconcileMedals();
    ShowEditor(false);
    ConfigureAnew(flagsBefore);
    // Passing the stored mode back brings the debug display and the panel in line with the loaded
    // save, and marks it as changed.
    SetMode(IsOn());   // a dump has the mode too
}

}   // namespace PZ
