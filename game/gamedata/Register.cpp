/*
 * Hooks the design tables into the start: it provides two named steps, lets a running real duel
 * override flags, and shows an alert when a match cannot be set up.
 */
#include "game/gamedata/Register.h"

#include "game/foundation/start/StartSteps.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/dialogs/Win_AlertBox.h"

/// The map stays open: nobody has left it yet.
static void TellThatMatchIsMissing(const std::string& why) {
    Common::ViewManager::Instance().OpenWindow(
        Common::WindowID::Win_AlertBox,
        Win_AlertBox::AlertBoxParameter{
            .Title = "alert_title", .Content = "match_missing", .ContentParam = why});
}

void RegisterGameData() {
    Common::StartSteps::Provide("PZ::GameData::Init", [] { PZ::GameData::Init(); });
    // The result can be dropped because a failed set-up raises `SetupFailed`, which the handler
    // added below shows.
    Common::StartSteps::Provide("PZ::GameDataEffective::SetupForSeason", [] {
        (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());
    });
    // `RealPvP` is read at each query, so the override ends as soon as the current match is no
    // real duel.
    PZ::ABTest::UseDuelPlan([](std::string_view key) {
        return PZ::GameDataEffective::Now().RealPvP ? PZ::GameData::GetPvpCameraPlanOverride(key)
                                                    : std::nullopt;
    });
    PZ::GameDataEffective::SetupFailed().Add(TellThatMatchIsMissing);
}
