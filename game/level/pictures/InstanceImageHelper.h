#pragma once

#include "game/foundation/Singleton.h"
#include "game/level/pictures/SeasonPictures.h"

/// The backgrounds of the champion road: for each chapter one frame of a cutscene in a stadium, as its row in
/// "women_instance_season_img.csv" says. The cutscene brings its own figures.
///
/// The stadium is shown behind the screen that asks, which must cover it; afterwards it stays loaded, hidden.
class InstanceImageHelper : public SeasonPictures, public Common::Singleton<InstanceImageHelper> {
public:
    static constexpr int width = 2560, height = 606;   // a strip, as wide as 21:9 shows it

    void Begin() { Start(); }

private:
    static constexpr int sameVersionChangeIndex = 4;   // raise it when the pictures change within a version

    std::string BasePath() const override;
    std::vector<std::string> CurrentFolders() const override;
    std::string FileOf(int season) const override;
    void Render(int season, Rendered done) override;
};
