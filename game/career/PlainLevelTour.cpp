/*
 * Offers the next match again and again without a map. Each frame with no window open and no scene
 * loading adds to a timer, and past the pause the match window opens. Its start event closes it
 * and starts the match; if it is closed otherwise, the timer runs anew and the offer returns.
 */
#include "game/career/PlainLevelTour.h"

#include "game/foundation/Later.h"
#include "game/foundation/RemoteAssets.h"
#include "game/foundation/ViewManager.h"
#include "game/foundation/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/net/save/GameProgress.h"
#include "game/ui/Splash.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Input.h"

constexpr float pauseBeforeOffer = 0.5f;   // s; the back key may leave the game meanwhile

void PlainLevelTour::Enabled() {
    Common::Later("PZ::UI_LevelTour");
    // Starts at the full pause, so the first free frame passes it and the first offer does not
    // wait.
    emptySeconds = pauseBeforeOffer;
    Splash::SendStartUpEvent();
    PlayAssetDeliverLoader::Instance().Load("stadiums", Common::RemotePackType::on_demand);
}

void PlainLevelTour::Update() {
    Common::ViewManager& windows = Common::ViewManager::Instance();
    if (windows.WindowCount() > 0 || SceneHelper::IsLoading()) return;
    emptySeconds += rt::Clock::UnscaledDeltaTime();
    if (rt::Input::TakeBack())
        windows.OpenWindow(Common::WindowID::Win_ExitGameSimple);
    else if (emptySeconds > pauseBeforeOffer)
        OfferNextMatch();
}

void PlainLevelTour::OfferNextMatch() {
    // Reset before the setup can fail, so a failed one is tried again after the pause and not
    // every frame.
    emptySeconds = 0;
    if (!PZ::GameDataEffective::SetupForSeason(GameProgress::Progress())) return;
    auto* window =
        Common::ViewManager::Instance().OpenWindow<Win_MatchInfo>(Common::WindowID::Win_MatchInfoSimple1);
    if (window) window->OnStartMatch.Add(this, &PlainLevelTour::OnLevelStart);
}

void PlainLevelTour::OnLevelStart() {
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_MatchInfoSimple1, false);
    SceneHelper::StartMatch();
}
