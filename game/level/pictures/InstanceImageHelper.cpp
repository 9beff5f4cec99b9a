/*
 * Draws the picture of a season from a cutscene set in a stadium, and builds the paths under which
 * such pictures are cached. Render reads the season's row, prepares a BackgroundTimelineLoader and
 * the daylight, and loads the stadium; only then does the cutscene load. The result returns
 * through the loader's callback to the caller's.
 */
#include "game/level/pictures/InstanceImageHelper.h"

#include <algorithm>

#include "game/avatar/light/CastPlaneShadow.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/SceneSetting.h"
#include "game/level/pictures/BackgroundTimelineLoader.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/device/Profile.h"

std::string InstanceImageHelper::BasePath() const {
    return rt::Folders::Persistent() + "/cacheInstanceImage/";
}

std::vector<std::string> InstanceImageHelper::CurrentFolders() const {
    return {rt::Profile::Current().appVersion};
}

std::string InstanceImageHelper::FileOf(int season) const {
    // BasePath already ends in a slash. Version 1.2.0, change index 0 and season 3 give
    // "1.2.0/0/3" below it, followed by the extension.
    return rt::Format("{0}{1}/{2}/{3}{4}", BasePath(), CurrentFolders()[0], sameVersionChangeIndex, season,
                      ext);
}

void InstanceImageHelper::Render(int season, Rendered done) {
    const auto& rows = PZ::GameData::Loaded().InstanceSeasonImgConfigs;
    const auto row = std::ranges::find(rows, season, &PZ::GameData::InstanceSeasonImgConfig::Id);
    // Faults in the tables throw before any loading starts, and done is not called for them. Later
    // failures reach done as a null picture, so a caller must handle both.
    if (row == rows.end() || row->Timeline.empty()) throw rt::Error("it has no row with a cutscene");
    const std::string timeline = PZ::GameData::TimelineConfigHelper::GetFullPathByName(row->Timeline);
    if (timeline.empty()) throw rt::Error("its cutscene is missing");
    const std::string stadium = ScenePath::Stadiums + row->Stadium;

    BackgroundTimelineLoader& capture =
        NewLoader(season, [stadium, done](std::shared_ptr<rt::RenderTarget> picture) {
            // The stadium is hidden before the caller hears of the result, also when there is no
            // picture.
            SceneHelper::SetSceneRootActive(stadium, false);
            done(std::move(picture));
        });
    capture.TextureSize = {width, height};
    capture.Stadium = row->Stadium;
    capture.Frame = row->Frame;
    capture.CameraIndex = row->CameraIndex;
    capture.FaceAt = 0.55f;   // between the head of the window and its list

    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    const auto parameter = std::make_shared<TimeLineLoadParameter>();
    parameter->canSKip = false;
    parameter->MyTeamAvatarId = context.MyTeamAvatarId;
    parameter->OppTeamAvatarId = context.OppoTeamAvatarId;
    parameter->CoatNumber = context.GetMyCoatNumber();
    SceneSetting::currentStadiumName() = row->Stadium;
    StadiumStatus::SetTargetStatus(StadiumStatus::Day);
    CastPlaneShadow::SetStatus(StadiumStatus::Day);

    // Holds the loader by reference only, so it must stay alive until the scenes have loaded. The
    // stadium has to be there first, because Capture looks it up by name.
    const auto pose = [=, &capture] {
        SceneHelper::ChangeBackgroundScenes({stadium}, ScenePath::LevelTour);
        SceneHelper::DisableStadiumCameras();
        if (StadiumStatus* ground = StadiumStatus::Instance()) ground->Switch();
        capture.Load({timeline}, parameter);
    };
    SceneHelper::LoadScenesAsync({stadium}, pose, false, [done] { done(nullptr); });
}
