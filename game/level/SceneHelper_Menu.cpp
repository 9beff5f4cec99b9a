// The way home in both styles. The other one has a main menu, and a scene for transfers before it.

#include "game/foundation/Later.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/level/SceneHelper.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"

namespace {

constexpr const char* transferScene = "Scenes/UI/Transfer";

void ShowSeasonPoster() {
    const auto [path, parameter] = PZ::CurrentMode().IsLegendaryMatch
                                       ? LevelTimeLineConfig::GetLegendaryMatchMainMenuTimeline()
                                       : LevelTimeLineConfig::GetCurrentMainMenuTimeline();
    if (!path.empty()) LevelTimelineLoader::Instance().Load({path}, parameter);
}

/// The next match is set up first: it dresses the poster's men.
void OpenMainMenu(const SceneHelper::Done& done) {
    (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());   // the menu opens all the same
    Common::Later("LegendaryMatchManager::Available: SetupForLegendaryMatch");
    SceneHelper::LoadScenes({ScenePath::MainMenu}, {ScenePath::Stadiums}, [done] {
        ShowSeasonPoster();
        if (done) done();
    });
}

/// A call-up comes in the middle of a season, and must not cost what he has scored in it.
void ClearRecordsOfNewSeason() {
    const PZ::GameData::Scene& next = *PZ::GameData::GetSceneById(GameProgress::Progress(), {});
    if (next.SeasonId != GameProgress::SeasonID()) PZ::Utils::ClearSeasonHeroRecords(next.SeasonId);
}

}   // namespace

void SceneHelper::SwitchToMainMenu(Done switchCallBack) {
    if (PZ::ABTest::SimpleStyle()) return SwitchToLevelSelect(std::move(switchCallBack), false);
    SwitchToTransferScene([switchCallBack](bool withTransfer) {
        if (!withTransfer) return OpenMainMenu(switchCallBack);
        if (switchCallBack) switchCallBack();
    });
}

void SceneHelper::SwitchToTransferScene(std::function<void(bool)> withTransfer) {
    const auto show = [&withTransfer](const char* scene) {
        LoadScenes({scene}, {ScenePath::TimelineMainMenuB}, [withTransfer] { withTransfer(true); });
    };
    if (NeedGoToLegendaryMatchTransfer()) return show(ScenePath::ChooseLegendaryMatchClub);
    if (PZ::ABTest::SimpleStyle()) return withTransfer(false);
    if (NeedGoToTransfer()) {
        ClearRecordsOfNewSeason();
        return show(transferScene);
    }
    const bool wasBrokenOff = LocalDataBase::NeedPickNumber() != 0 || GameProgress::NeedEnterName();
    wasBrokenOff ? show(transferScene) : withTransfer(false);
}
