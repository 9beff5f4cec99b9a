/*
 * Connects the controls of the debug panel's tool section to their actions and gives them back the
 * choices made in an earlier panel. BindTools does the wiring; after it, everything runs from
 * control events. Browsing clubs goes from the nation list through ShowNation to ShowClub, which
 * share currentNationClubs and currentClubIndex. PvP cheats leave through PvpNet, and the answer
 * comes back to HandlePvPCheat, which writes to the same status text as the request did.
 */
#include "game/devtools/panel/CheatingTool.h"

#include <nlohmann/json.hpp>

#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/duel/PvpNet.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/data/Csv.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/level/SceneHelper.h"
#include "game/level/SceneSetting.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/web/WebServices.h"
#include "game/platform/age/AmazonAgeVerificationTestUI.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/StadiumAdsSwitch.h"
#include "game/shop/store/IAPManager.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"
#include "runtime/services/Ads.h"
#include "runtime/services/Consent.h"

namespace PZ {

namespace {

/// Outlasts the panel.
struct ToolChoices {
    // Index in the stadium list, written by that list's handler in BindTools and put back when a
    // panel is bound again.
    int stadiumValue = 0;
    bool wantsAutoShooter = false;
};
rt::Static<ToolChoices> toolChoices;

// The consent service and the two saved answers are cleared together, so that neither keeps a
// choice the other has lost.
void ResetConsent() {
    rt::Consent::Forget();
    EasySave::DeleteInt(saveKey::umpAllowed);
    EasySave::DeleteInt(saveKey::umpDenied);
    PlayerSetting::MarkLocalDirtyFlag();
}

// Whether the UI exists is itself the state of the switch, so there is no flag that could disagree
// with it.
void ToggleAgeQuery() {
    if (AmazonAgeVerificationTestUI::Exists()) return AmazonAgeVerificationTestUI::Hide();
    AmazonAgeVerificationTestUI::Show();
}

void ShowAdBoardInfo() {
    StadiumAdsSwitch::Instance().ShowAdInfo = true;
    rt::Ads::OpenInspector([](const rt::ServiceAnswer& closed) {
        // The inspector answers on closing; only an answer with an error text is logged.
        if (const std::string error = closed.Text("error"); !error.empty()) rt::Log::Error("{0}", error);
    });
}

}   // namespace

// Gives out a reference into the static choices, so the toggle's handler can write through it and
// the value is still there for the next panel.
bool& CheatingTool::WantsAutoShooter() {
    return toolChoices->wantsAutoShooter;
}

void CheatingTool::BindTools() {
    // With nothing saved the default -1 comes back; like 0 or a negative level it leaves the field
    // as it is.
    if (const int level = rt::Settings::GetInt("last_debug_level", -1); level > 0)
        levelid->SetText(rt::ToText(level));
    LoadLevelsDict();
    // Two things are kept from one choice: the index, to restore this list, and the shown text,
    // which is what the scene setting takes as its override.
    stadium->Changed.Add({this, [this](int index) {
                              toolChoices->stadiumValue = index;
                              SceneSetting::StadiumOverride() = stadium->ShownText();
                          }});
    stadium->SetIndex(toolChoices->stadiumValue);
    fullStar->Clicked.Add(Utils::UnlockAllLevelStars);
    ResetUMP->Clicked.Add(ResetConsent);
    delAutoSave->Clicked.Add(
        {this,
         [] { Common::MonoHelper::StartCoroutine(Common::Util::DelFileAuto(rt::Profile::DeviceId())); }});
    // Pairs each toggle with a pointer to the flag it controls, so both are restored and followed
    // by the same code.
    for (const auto& [toggle, wish] :
         {std::pair{lowpolyHair, &HeroAvatarConfig::LowpolyHair()}, {autoShooter, &WantsAutoShooter()}}) {
        toggle->SetOn(*wish);
        // Added after SetOn, so restoring the toggle does not run this handler. The capture copies
        // the pointer: the pair it came from is gone once the loop ends, long before the first
        // click.
        toggle->Changed.Add({this, [wish = wish](bool isOn) { *wish = isOn; }});
    }
    trainMode->Clicked.Add(
        {this, [] { Common::MonoHelper::StartCoroutine(SceneHelper::SwitchToTrainMode()); }});
    consumeOrder->Clicked.Add(this, &CheatingTool::ConsumeNoAdIap);
    adBoardInfo->Clicked.Add(ShowAdBoardInfo);
    ageQuery->Clicked.Add(ToggleAgeQuery);
    pvpSetTierBtn->Clicked.Add(this, &CheatingTool::ApplyPvPCheatTier);
    pvpClearDataBtn->Clicked.Add({this, [this] {
                                      PvpNet::CheatResetData();
                                      pvpCheatStatusText->SetText("已发送清档请求…");
                                  }});
    pvpCheatSubscribed = {PvpNet::OnCheat(), this, &CheatingTool::HandlePvPCheat};
    InitClubsNation();
    InitTimelines();
}

void CheatingTool::LoadLevelsDict() {
    // Filled once and then kept. If no row could be read the map stays empty, and the next call
    // reads the file again.
    if (!levelsDict.empty()) return;
    for (const auto& row :
         Common::Util::ReadCsv(Common::Util::FileName("gamedata/{0}/levels.csv", ABTest::ABPlan()), true)) {
        // The size is tested first, so row[0] and row[1] are read only when they exist. The file
        // has the scene first, but the map is keyed by level: a row "3,12" is stored as level 12
        // with scene 3.
        if (int scene = 0, level = 0;
            row.size() >= 2 && rt::TryParse(row[0], scene) && rt::TryParse(row[1], level))
            levelsDict.emplace(level, scene);
        else
            rt::Log::Error("{0} int.Parse failed in gamedata/{1}/levels.csv", row.at(0), ABTest::ABPlan());
    }
}

void CheatingTool::InitClubsNation() {
    clubsNation->SetOptions(GameData::GetClubsNation());
    clubsNation->Changed.Add(this, &CheatingTool::ShowNation);
    // Steps through the clubs of one nation, then on to the next nation. After the last nation it
    // wraps: with 5 options, index 4 leads to (4 + 1) % 5 = 0. A nation without clubs is passed at
    // the next click, since no index fits its empty list.
    nextClub->Clicked.Add({this, [this] {
                               if (currentClubIndex + 1 < std::ssize(currentNationClubs))
                                   return ShowClub(currentClubIndex + 1);
                               clubsNation->SetIndex((clubsNation->Index() + 1) %
                                                     static_cast<int>(clubsNation->Options().size()));
                           }});
}

// Goes by the shown text, not the index. The club list is replaced before ShowClub(0) moves the
// index back to its start; for a nation without clubs the club shown before stays on screen.
void CheatingTool::ShowNation(int /*index*/) {
    currentNationClubs = GameData::GetClubsByNation(clubsNation->ShownText());
    if (!currentNationClubs.empty()) ShowClub(0);
}

// Stores the index and uses it at once, so it must lie within currentNationClubs. Both callers
// check that first.
void CheatingTool::ShowClub(int index) {
    const GameData::Club& club = *currentNationClubs[static_cast<size_t>(currentClubIndex = index)];
    currentClub->SetText(club.Id);
    heroAvatarConfig->RefreshPlayerByClub(club);
}

/// The picker only chooses a name: no debug level is started that could show it. `scenes cutscene NAME` does.
void CheatingTool::InitTimelines() {
    std::vector<std::string> names;
    for (const auto& row : Common::Util::ReadCsv("timelinepaths.csv", true)) names.push_back(row.at(0));
    timelines->SetOptions(std::move(names));
    timelines->Changed.Add({this, [this](int) { currentTimeline->SetText(timelines->ShownText()); }});
    startTimeline->Clicked.Add(this, &CheatingTool::LoadLevelsDict);
}

void CheatingTool::ApplyPvPCheatTier() {
    std::string typed = pvpTierInput->Text();
    // The full-width comma, spaces and tabs all become plain commas, so "3，2 1" and "3,2,1" mean
    // the same.
    for (const char* separator : {"，", " ", "\t"}) typed = rt::Replace(typed, separator, ",");
    auto pieces = rt::Split(typed, ',');
    // Empty pieces go, so doubled separators do no harm. It also means a place cannot be left out:
    // "3,,1" reads as sub-tier 1, not as one star.
    std::erase(pieces, "");
    // Makes exactly three pieces, so the indexes below are valid: "3" gets two empty ones, and a
    // fourth number is dropped. The lower bounds then keep the sub-tier at 1 or more and the stars
    // at 0 or more.
    pieces.resize(3);
    const int tier = rt::ToInt(pieces[0]), subTier = std::max(1, rt::ToInt(pieces[1])),
              stars = std::max(0, rt::ToInt(pieces[2]));
    // Without a usable tier nothing is sent; the text shows the accepted forms instead.
    if (tier < 1) return pvpCheatStatusText->SetText("请输入大段数字，例如 3 / 3,2 / 3,2,1");
    PvpNet::CheatSetTier(tier, subTier, stars);
    pvpCheatStatusText->SetText(rt::Format("已发送：大段{0} 小段{1} 星星{2}…", tier, subTier, stars));
}

void CheatingTool::HandlePvPCheat(const Srv::PvpCheatResponse& answer) {
    // An answer may arrive when the panel is already hidden; it is then dropped, and the reload
    // below with it.
    if (!IsActiveAndEnabled()) return;
    if (answer.code() != 0)
        return pvpCheatStatusText->SetText(
            rt::Format("失败 code={0}（服务端需 pvp_cheat_enable=1）", answer.code()));
    // Protobuf returns a default message when the field is not set, so the reference is valid even
    // before has_stats is asked.
    const Srv::PvpPlayerStats& stats = answer.stats();
    pvpCheatStatusText->SetText(answer.has_stats()
                                    ? rt::Format("OK 大段{0} 小段{1} 星{2} 匹配分{3}", stats.tier_id(),
                                                 stats.sub_tier(), stats.stars(), stats.mmr())
                                    : "OK");
    // Reached only after code 0, with or without stats in the answer, to fetch the player's info
    // anew.
    PvpNet::LoadInfo();
}

void CheatingTool::ConsumeNoAdIap() {
    IAPManager::Instance().CheckUnconsumedOrder(
        {this, [](const std::string& product, const std::string& order) {
             rt::Log::Info("========={0}=====CheckUnconsumedOrder==",
                           product);   // never the order: it holds the token
             // With exceptions switched off, text that is not JSON gives a discarded value. It
             // fails is_object, so such an order is skipped and nothing is thrown into the
             // callback.
             const auto receipt = nlohmann::json::parse(order, nullptr, false);
             if (receipt.is_object() && receipt.contains("purchaseToken"))
                 IAPManager::Instance().ConsumeOrder(receipt.value("purchaseToken", ""), false);
         }});
}

}   // namespace PZ
