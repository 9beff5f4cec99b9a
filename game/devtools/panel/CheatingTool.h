#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/devtools/panel/LineEditor.h"
#include "game/foundation/Event.h"
#include "game/net/copies/SaveDumps.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

namespace Srv {
class PvpCheatResponse;
}

class HeroAvatarConfig;

namespace PZ {

namespace GameData {
struct Club;
}

/// The developer panel in the locker room, and the gate to the developer mode: ten taps in the right order on
/// two buttons that nobody sees. The mode is the save's `cheated`.
class CheatingTool : public rt::Component {
public:
    static constexpr int cheatingSequence[] = {0, 1, 1, 0, 0, 0, 1, 0, 1, 1};
    static void Describe(rt::Fields<CheatingTool>& saved);

    static bool IsOn();
    /// The next matches of this run get a `BallDestAutoInput`.
    static bool& WantsAutoShooter();

    rt::Callbacks<> OnCheatingRefresh;

private:
    using DumpType = SaveDumps::DumpType;

    void Start() override;
    void Prepare();
    void OnClick(int index);
    void SetMode(bool isOn);
    void Refresh();
    void RefreshTime();

    // Tools
    void BindTools();
    void LoadLevelsDict();
    void InitClubsNation();
    void ShowNation(int index);
    void ShowClub(int index);
    void InitTimelines();
    void ApplyPvPCheatTier();
    void HandlePvPCheat(const Srv::PvpCheatResponse& answer);
    void ConsumeNoAdIap();

    // Editing the save
    void BindEditing();
    void DumpSetting() { Dump2Input(DumpType::DumpAll); }
    void DumpSyncData() { Dump2Input(DumpType::DumpSyncData); }
    void DumpABTest() { Dump2Input(DumpType::DumpABtest); }
    void Dump2Input(DumpType type);
    void SaveSetting();
    void ShowEditor(bool isShown);

    rt::Ref<rt::Button> button0, button1;
    rt::Ref<rt::Button> openBtn;   // shows and hides `panel`
    rt::Ref<rt::Object> panel, tools;
    rt::Ref<rt::UiText> versionInfo, abTestInfo, timeInfo, currentClub, pvpCheatStatusText;
    rt::Ref<rt::Button> dumpSetting, dumpSyncData, dumpABTest, saveSetting;
    rt::Ref<LineEditor> inputSetting;
    rt::Ref<rt::Button> fullStar, ResetUMP, closeCheat, delAutoSave, nextClub, startTimeline, trainMode,
        consumeOrder, adBoardInfo, ageQuery, pvpSetTierBtn, pvpClearDataBtn;
    rt::Ref<rt::Button> textureCompression;   // made with the first refresh in the mode
    rt::Ref<rt::Dropdown> stadium, clubsNation, timelines;
    rt::Ref<rt::Toggle> lowpolyHair, autoShooter;
    rt::Ref<rt::TextField> levelid, currentTimeline, pvpTierInput;
    Common::Listening pvpCheatSubscribed;
    rt::Ref<HeroAvatarConfig> heroAvatarConfig;

    int times = 0;   // right taps so far
    double lastClickTime = -1;
    bool isPrepared = false;
    std::map<int, int> levelsDict;   // level to scene
    DumpType _currentDump = DumpType::DumpAll;
    LineEditor::Lines flagsBefore;   // when the edit began
    std::vector<const GameData::Club*> currentNationClubs;
    int currentClubIndex = 0;
};

}   // namespace PZ
