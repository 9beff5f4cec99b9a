/*
 * Supplies what the shared picture cache needs to know about the career: which season is current,
 * which are locked, where each picture is stored and how it is rendered. Whether a season is
 * locked decides both the folder of its file and whether the hero is shown, so the two must follow
 * the same test. Render picks cutscene, kits and shirt number, then hands them to a background
 * loader that reports through the given callback.
 */
#include "game/rewards/journey/GloryJourneyImageHelper.h"

#include "game/gamedata/GameDataEffective.h"
#include "game/level/pictures/BackgroundTimelineLoader.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/device/Profile.h"

static int SeasonIdOfScene(int scene) {
    const PZ::GameData::Season* season = PZ::GameData::GetSeasonByProgress(scene, {});
    // A scene that belongs to no season counts as season 1, so callers always get a usable id.
    return season ? season->Id : 1;
}

int GloryJourneyImageHelper::CurrentSeason() {
    return SeasonIdOfScene(GameProgress::Progress());
}

int GloryJourneyImageHelper::MaxSeasonId() {
    return SeasonIdOfScene(PZ::ABTest::MaxSceneId());
}

bool GloryJourneyImageHelper::IsLocked(int season) {
    // With current season 4 and last season 9, seasons 5 to 9 are locked. Season 10, the legendary
    // card, is locked too unless the legendary mode is on.
    return season > CurrentSeason() && !(season > MaxSeasonId() && PZ::CurrentMode().IsLegendaryMatch);
}

std::string GloryJourneyImageHelper::BasePath() const {
    return rt::Folders::Persistent() + "/cacheGloryImage/";
}

std::vector<std::string> GloryJourneyImageHelper::CurrentFolders() const {
    // These are the folders directly below BasePath that the two path methods use; a change there
    // has to be made here as well.
    return {unlockedFolderName, rt::Profile::Current().appVersion};
}

std::string GloryJourneyImageHelper::UnLockedFolderPath() const {
    return rt::Format("{0}{1}/{2}/", BasePath(), unlockedFolderName, sameVersionChangeIndex);
}

std::string GloryJourneyImageHelper::LockeFolderPath() const {
    return rt::Format("{0}{1}/{2}/{3}/", BasePath(), rt::Profile::Current().appVersion,
                      sameVersionChangeIndex, lockedFolderName);
}

std::string GloryJourneyImageHelper::FileOf(int season) const {
    // Reaching a season changes its path from the locked folder to the unlocked one, so the
    // picture of the empty stage is not taken for the one with the hero.
    return rt::Format("{0}{1}{2}", IsLocked(season) ? LockeFolderPath() : UnLockedFolderPath(), season, ext);
}

void GloryJourneyImageHelper::Render(int season, Rendered done) {
    using PZ::GameDataEffective;
    const auto [path, ofMenu] = LevelTimeLineConfig::GetMainMenuTimelineBySeason(season);
    if (path.empty()) throw rt::Error("it has no cutscene");
    // A copy, because kits and number are changed below and the menu's own parameter must stay as
    // it is.
    const auto parameter = std::make_shared<TimeLineLoadParameter>(*ofMenu);
    parameter->AutoUnLoad = true;
    // The season counts as running only while there are scenes left to play and the legendary mode
    // is off. Otherwise the current season is treated like a finished one and takes the kits of
    // its last level.
    const bool isRunning = season == CurrentSeason() &&
                           GameProgress::RawProgress() <= PZ::ABTest::MaxSceneId() &&
                           !PZ::CurrentMode().IsLegendaryMatch;
    const PZ::GameData::Club* club = GameDataEffective::Now().GetMyClub();
    std::pair<int, int> kits;
    if (isRunning && club) {
        kits.first = club->AvatarId;
        // Only the opponent's kit comes from the season's last home match; the hero wears that of
        // his present club.
        kits.second = GameDataEffective::GetSeasonLastHomeAvatarIds(season, club).second;
    } else if (season <= CurrentSeason()) {
        kits = GameDataEffective::GetSeasonLastLevelAvatarIds(season);
    }
    // Later seasons keep the kits of the next match, and so does one whose club is not chosen yet.
    if (kits.first != 0) parameter->MyTeamAvatarId = kits.first;
    if (kits.second != 0) parameter->OppTeamAvatarId = kits.second;
    // A finished season shows the number worn then. Without a record the number from the menu's
    // parameter stays.
    if (season < CurrentSeason())
        if (const int number = PlayerSeasonDataSave::GetClubNumberInSeason(season))
            parameter->CoatNumber = number;

    BackgroundTimelineLoader& capture = NewLoader(season, std::move(done));
    // The loader has to be told all this before Load.
    capture.ShowPlayer = !IsLocked(season);
    capture.TextureSize = {width, height};
    capture.Load({path}, parameter);
}
