// The way home in both styles. The other one has a main menu, and a scene for transfers before it.

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/level/SceneHelper.h"
#include "game/level/activities/Activities.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"

namespace {

constexpr const char* transferScene = "Scenes/UI/Transfer";

/// The hero wears his home kit, wherever the next match is.
LevelTimeLineConfig::MenuTimeline SeasonPoster() {
    const auto [path, shared] = PZ::CurrentMode().IsLegendaryMatch
                                    ? LevelTimeLineConfig::GetLegendaryMatchMainMenuTimeline()
                                    : LevelTimeLineConfig::GetCurrentMainMenuTimeline();
    if (!shared) return {};
    const auto parameter = std::make_shared<TimeLineLoadParameter>(*shared);
    if (const PZ::GameData::Club* club = PZ::GameDataEffective::Now().GetMyClub())
        parameter->MyTeamAvatarId = club->AvatarId;
    return {path, parameter};
}

/// The next match is set up first: it dresses the poster's men.
void OpenMainMenu(const SceneHelper::Done& done) {
    (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());   // the menu opens all the same
    if (LegendaryMatchManager::Instance().Available())
        (void)PZ::GameDataEffective::SetupForLegendaryMatch(false);
    const auto [path, parameter] = SeasonPoster();
    const auto open = [done, path, parameter] {
        SceneHelper::LoadScenes({ScenePath::MainMenu, path}, {ScenePath::Stadiums}, [=] {
            LevelTimelineLoader::Instance().Load({path}, parameter);
            if (done) done();
        });
    };
    const auto openBare = [done] { SceneHelper::LoadScenes({ScenePath::MainMenu}, {}, done); };
    if (path.empty()) return openBare();
    SceneHelper::LoadScenesAsync({path}, open, true, openBare);   // hidden until the menu is there too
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
