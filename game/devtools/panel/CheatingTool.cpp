/*
 * Guards the developer mode and fills its panel. Taps on two buttons are matched against a fixed
 * sequence, and a full match flips the mode, which lives in the save. SetMode stores it, marks the
 * save as changed, sets the debug display and calls Refresh. The first Refresh with the mode on
 * also prepares the panel: it binds the tools, makes the compression selector and asks for the
 * global overlay. Refresh ends by telling the listeners.
 */
#include "game/devtools/panel/CheatingTool.h"

#include "game/avatar/compression/MatchAvatarCompressionControls.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/devtools/overlays/Overlays.h"
#include "game/foundation/AppState.h"
#include "game/foundation/GameTime.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Profile.h"

namespace PZ {

void CheatingTool::Describe(rt::Fields<CheatingTool>& saved) {
    saved("button0", &CheatingTool::button0);
    saved("button1", &CheatingTool::button1);
    saved("openBtn", &CheatingTool::openBtn);
    saved("panel", &CheatingTool::panel);
    saved("tools", &CheatingTool::tools);
    saved("versionInfo", &CheatingTool::versionInfo);
    saved("abTestInfo", &CheatingTool::abTestInfo);
    saved("timeInfo", &CheatingTool::timeInfo);
    saved("currentClub", &CheatingTool::currentClub);
    saved("pvpCheatStatusText", &CheatingTool::pvpCheatStatusText);
    saved("dumpSetting", &CheatingTool::dumpSetting);
    saved("dumpSyncData", &CheatingTool::dumpSyncData);
    saved("dumpABTest", &CheatingTool::dumpABTest);
    saved("saveSetting", &CheatingTool::saveSetting);
    saved("inputSetting", &CheatingTool::inputSetting);
    saved("fullStar", &CheatingTool::fullStar);
    saved("ResetUMP", &CheatingTool::ResetUMP);
    saved("closeCheat", &CheatingTool::closeCheat);
    saved("delAutoSave", &CheatingTool::delAutoSave);
    saved("nextClub", &CheatingTool::nextClub);
    saved("startTimeline", &CheatingTool::startTimeline);
    saved("trainMode", &CheatingTool::trainMode);
    saved("consumeOrder", &CheatingTool::consumeOrder);
    saved("adBoardInfo", &CheatingTool::adBoardInfo);
    saved("ageQuery", &CheatingTool::ageQuery);
    saved("pvpSetTierBtn", &CheatingTool::pvpSetTierBtn);
    saved("pvpClearDataBtn", &CheatingTool::pvpClearDataBtn);
    saved("stadium", &CheatingTool::stadium);
    saved("clubsNation", &CheatingTool::clubsNation);
    saved("timelines", &CheatingTool::timelines);
    saved("lowpolyHair", &CheatingTool::lowpolyHair);
    saved("autoShooter", &CheatingTool::autoShooter);
    saved("levelid", &CheatingTool::levelid);
    saved("currentTimeline", &CheatingTool::currentTimeline);
    saved("pvpTierInput", &CheatingTool::pvpTierInput);
    saved("heroAvatarConfig", &CheatingTool::heroAvatarConfig);
}

bool CheatingTool::IsOn() {
    // Reads the save at each call, so a loaded dump can change the answer without SetMode.
    return LocalDataBase::Data().cheated();
}

void CheatingTool::Start() {
    button0->Clicked.Add({this, [this] { OnClick(0); }});
    button1->Clicked.Add({this, [this] { OnClick(1); }});
    Refresh();
}

void CheatingTool::OnClick(int index) {
    const double now = rt::Clock::RealTime();
    // The time is stored for wrong taps too. A pause of 3 seconds or a wrong tap starts over, and
    // the next line then lets the same tap count as the first of a new try. After 0 and 1 the
    // sequence wants 1; a 0 sets `times` to 0, matches the first entry and leaves it at 1.
    if (now - std::exchange(lastClickTime, now) >= 3 || index != cheatingSequence[times]) times = 0;
    if (index != cheatingSequence[times] || ++times < std::ssize(cheatingSequence)) return;
    // At this point `times` equals the length of the sequence, and the next tap would read past
    // its end.
    times = 0;
    SoundEffect::Instance().Play(SoundID::buy_medal);
    SetMode(!IsOn());
}

void CheatingTool::SetMode(bool isOn) {
    // Must come before Refresh, which asks IsOn and is not given the new value.
    LocalDataBase::Data().set_cheated(isOn);
    PlayerSetting::MarkLocalDirtyFlag();
    AppState::Instance().ShowDebugInfo = isOn;
    Refresh();
}

/// A player's locker room pays nothing for the panel.
void CheatingTool::Prepare() {
    // Lets the rest run once. A second binding would make one click on `openBtn` toggle the panel
    // twice and leave it as it was.
    if (std::exchange(isPrepared, true)) return;
    GlobalFPS::Show();
    openBtn->Clicked.Add({this, [this] {
                              panel->SetActive(!panel->IsActive());
                              RefreshTime();
                          }});
    closeCheat->Clicked.Add({this, [this] { SetMode(false); }});
    textureCompression = RuntimeTextureCompression::MatchAvatarCompressionControls::CreateSelector(*fullStar);
    BindEditing();
    BindTools();
    Schedule(&CheatingTool::RefreshTime, 0, 1);
}

void CheatingTool::Refresh() {
    ui::Show(openBtn, IsOn());
    if (IsOn()) {
        // Has to come first, since it makes the selector that the next line dereferences.
        Prepare();
        RuntimeTextureCompression::MatchAvatarCompressionControls::RefreshSelector(*textureCompression);
        // The build writes it beside the content: see game/CMakeLists.txt
        const std::string commit = rt::Files::Read(rt::Folders::Data() + "/../commit.txt").value_or("");
        // Without a commit file the second line is empty.
        versionInfo->SetText(rt::Profile::Current().appVersion + "\n" + commit);
        using Flag = ABTest::CONFIG_NAME;
        std::string flags;
        // The names are only labels for the text; the values are read by the enum beside them, so
        // the two must be kept in step.
        for (const auto& [key, flag] : {std::pair{"levels_variant", Flag::LevelsVariant},
                                        {"max_scene_id", Flag::MaxSceneId},
                                        {"simple_interstitial_win_level", Flag::InterstitialWinLevel},
                                        {"interstitial_frequency_win", Flag::InterstitialFrequency}})
            flags += rt::Format("{0}:{1}\n", key, ABTest::ReadFromPrefs(flag));
        abTestInfo->SetText(flags);
    } else {
        panel->SetActive(false);
        autoShooter->SetOn(false);   // or its window would stand in a player's matches
    }
    // Raised for both modes and after the panel is up to date, so a listener that asks IsOn gets
    // the new state. Start gets here too, through its own Refresh.
    OnCheatingRefresh.RaiseGuarded();
}

void CheatingTool::RefreshTime() {
    const AppState& app = AppState::Instance();
    // Idle seconds are part of the back stage seconds and are taken out of the ad time. With a
    // clock of 1000, 300 back stage and 100 idle, play is 700, ads 200 and the total 900, so idle
    // time is in none of the three.
    const int play = static_cast<int>(rt::Clock::RealTime()) - app.BackStageSeconds,
              ads = app.BackStageSeconds - app.IdleSeconds;
    const auto shown = [](int seconds) { return Utils::FormatRemainSeconds(seconds, true, false); };
    timeInfo->SetText(
        rt::Format("Play Time:{0}\nAd Time:{1}\nAll Time:{2}\n", shown(play), shown(ads), shown(play + ads)));
}

}   // namespace PZ
