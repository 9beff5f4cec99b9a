#pragma once

#include <string>
#include <vector>

/// Checks of the design data in the data folder, which must be the tree that `contentc` has built. None
/// changes anything.
///
/// Each gives its report in sections of whole lines, and logs those that are not empty as errors. A source
/// that cannot be read, a short row or a text where a number must stand throws `rt::Error`.
class CheckToolsUtil {
public:
    using Report = std::vector<std::string>;

    /// Also reads every ".json" below the stored setting "LevelDirectory".
    static Report CheckLevels();
    static Report CheckAvatars();
    static Report CheckCompititionClub();   // sic
    static Report CheckScores();
    static Report CheckOrderIds();
    static Report CheckSeasons();

    struct Check {
        const char* name;   // "levels"
        Report (*run)();
    };
    static constexpr Check all[] = {
        {"levels", CheckLevels}, {"avatars", CheckAvatars},   {"compitition", CheckCompititionClub},
        {"scores", CheckScores}, {"orderids", CheckOrderIds}, {"seasons", CheckSeasons}};
    /// Its whole report, or "levels ok".
    static std::string Run(const Check& check);

private:
    static std::string CheckScore(const std::string& variant);
    static std::string CheckSeasonRank();
};
