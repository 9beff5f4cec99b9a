#pragma once

#include "game/foundation/Singleton.h"
#include "game/level/pictures/SeasonPictures.h"

/// The picture of each season of the career: the first frame of its menu's cutscene, with the player's hero
/// in that season's kit. A season that he has not reached shows the empty stage.
///
/// Pictures with the hero outlast a new version of the game, since they show him as he was.
class GloryJourneyImageHelper : public SeasonPictures, public Common::Singleton<GloryJourneyImageHelper> {
public:
    static constexpr int width = 600, height = 800;

    static int CurrentSeason();
    static int MaxSeasonId();   // the one above it stands for the legendary matches
    static bool IsLocked(int season);
    std::string UnLockedFolderPath() const;
    std::string LockeFolderPath() const;   // sic

private:
    static constexpr const char* lockedFolderName = "locked";
    static constexpr const char* unlockedFolderName = "unlock";
    static constexpr int sameVersionChangeIndex = 9;   // raise it when the pictures change

    std::string BasePath() const override;
    std::vector<std::string> CurrentFolders() const override;
    std::string FileOf(int season) const override;
    bool IsStillChanging(int season) const override { return season == CurrentSeason(); }
    void Render(int season, Rendered done) override;
};
