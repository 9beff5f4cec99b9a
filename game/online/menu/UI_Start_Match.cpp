// From the start button into the match.

#include "game/engine/VurireMatchAI.h"
#include "game/foundation/data/Numbers.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/SceneSetting.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/net/copies/CareerJump.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/online/WindowID.h"
#include "game/online/menu/UI_MainmenuCheat.h"
#include "game/online/menu/UI_Start.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ShopData.h"
#include "game/shop/wallet/Win_BuyEnergy.h"
#include "runtime/core/Log.h"
#include "runtime/ui/Canvas.h"

using Common::ViewManager;
namespace WindowID = Common::WindowID;
using PZ::GameDataEffective;

// The match is set up before the poster opens, and EnterGame later picks the ground from that same
// mode. If the setup fails or no window comes, _showMatchInfo stays false and EnterGame sleeps on,
// so the button can simply be pressed again.
void UI_Start::ShowMatchInfo() {
    if (bLoading || ViewManager::Instance().IsWindowOpen(WindowID::Win_MatchInfo)) return;
    const bool isSetUp = PZ::CurrentMode().IsLegendaryMatch
                             ? GameDataEffective::SetupForLegendaryMatch(false)
                             : GameDataEffective::SetupForSeason(GameProgress::RawProgress());
    auto* poster =
        isSetUp ? ViewManager::Instance().OpenWindow<Win_MatchInfo>(WindowID::Win_MatchInfo) : nullptr;
    if (!poster) return;
    poster->OnStartMatch.Add(this, &UI_Start::OnStart);
    _showMatchInfo = true;
}

void UI_Start::OfferEnergy(bool closeOther, rt::Delegate<> bought) {
    auto* offer = ViewManager::Instance().OpenWindow<Win_BuyEnergy>(WindowID::Win_BuyEnergy,
                                                                    {.closeOther = closeOther});
    if (!offer) return;
    offer->OnFreeEnergy.Add(this, [this] { SwitchTab(EnergyTab); });
    offer->OnNoMedal.Add(this, [this] { SwitchTab(ShopTab); });
    if (bought) offer->OnBuySucceed.Add(std::move(bought));
}

void UI_Start::OnStart() {
    if (bLoading) return;
    // With 0 energy the offer opens and gets OnStart itself as its reply, so a purchase goes
    // straight on to the match after the energy is checked once more.
    if (ShopData::Instance().Energy() < 1) return OfferEnergy(true, {this, &UI_Start::OnStart});
    // bLoading keeps other ways out shut; _clickEnter lets EnterGame go on and tells Update that
    // this wait is no failure.
    bLoading = _clickEnter = true;
    canvasGroup->blocksRays = false;
    ViewManager::Instance().AllowOpenWindow = false;
}

/// The ground loads while he reads the poster. The match's own scene does not: making it begins an attempt.
rt::Routine UI_Start::EnterGame() {
    co_await rt::Until([this] { return _showMatchInfo; });
    SceneHelper::LoadScenesAsync({SceneSetting::GetStadiumbyLevel(PZ::CurrentMode().MatchSceneId)}, {}, true,
                                 [] {});   // the switch tries again, and tells
    // The ground may be ready long before the start is pressed or long after, so press, loading
    // and AI are awaited together, in whatever order they come.
    co_await rt::Until(
        [this] { return _clickEnter && !SceneHelper::IsLoading() && Common::VurireMatchAI::IsReady(); });
    rt::Log::Info("now is legendary match:{0}", PZ::CurrentMode().IsLegendaryMatch ? "True" : "False");
    JumpToTypedLevel();

    // Cleared before StartMatch, so that from here on Update can notice a failed load and reset
    // bLoading, which is what the wait below looks for.
    _clickEnter = false;
    ViewManager& windows = ViewManager::Instance();
    windows.AllowOpenWindow = true;
    windows.CloseAllWindow(false);
    SceneHelper::StartMatch();
    co_await rt::Until([this] { return !bLoading; });   // still here: it could not be loaded
    _showMatchInfo = false;
    // A new run waits for the poster again, so the player can try once more without the menu being
    // reloaded.
    StartCoroutine(EnterGame());
}

// Acts only for a career marked as cheated, and only if the typed text is a number, differs from
// the progress and names a known scene. At progress 12, typing 12 changes nothing, while 40 moves
// the career there if scene 40 exists. Must run before StartMatch.
void UI_Start::JumpToTypedLevel() {
    int level = 0;
    const auto* strip = Get<UI_MainmenuCheat>();
    if (!LocalDataBase::Data().cheated() || !strip || !Common::IntUS::TryParse(strip->SelectLevel(), level) ||
        level == GameProgress::Progress() || !PZ::GameData::GetSceneById(level, {}))
        return rt::Log::Info("cache mainmenutimeline is sucess ");   // sic
    GameProgress::SetProgress(level);
    SettleCareerAfterJump();
    (void)GameDataEffective::SetupForSeason(level);   // else the one on the poster is played
}
