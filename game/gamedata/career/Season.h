#pragma once

#include <array>
#include <string>
#include <vector>

namespace PZ::GameData {

/// A career season and the clubs it offers.
struct Season {
    enum class TransferVideoType : int { None, Stay, Home };

    int Id = 0;
    /// Club ids, or names of a rule such as "Mother_Club". `GetClubId` answers for the player's nation.
    std::array<std::string, 7> ClubIds;
    bool CanStay = false;
    std::vector<int> NumberChoice, NationNumberChoice;
    int LegendaryNumber = 0, LegendaryNationNumber = 0;   // the legends' among them
    std::string Cutscenes, CutscenesStr;
    std::string SeasonTitleStr;
    std::string MainmenuTimeline;
    TransferVideoType TransferVideo = TransferVideoType::None;
    bool IpClub = false;   // offers clubs near the player

    /// The club offered as choice `index`, "" beyond the last. `localized` asks for the clubs of the player's
    /// nation in season 1, `ip` for those of the country he sits in.
    std::string GetClubId(int index, bool localized, bool ip) const;
    void SetClubId(int index, std::string id) { ClubIds.at(index) = std::move(id); }
};

/// First-season clubs of a nation.
struct Season1 {
    std::string Nation;
    std::array<std::string, 3> ClubIds;
};

/// A chapter of the champion road.
struct InstanceSeason {
    int Id = 0;
    int Progress = 0;
    std::string Name;
};
struct InstanceSeasonImgConfig {
    int Id = 0;
    std::string Stadium, Timeline;
    int SceneId = 0, Frame = 0, CameraIndex = 0;
};

std::vector<Season> ReadSeasons(const std::string& file);
std::vector<Season1> ReadNationLeague(const std::string& file);
/// push_nations.csv: the row "Other" is for all countries without one.
std::vector<Season1> ReadNewSeason1s();
std::vector<InstanceSeason> ReadInstanceSeasons(const std::string& file);
std::vector<InstanceSeasonImgConfig> ReadInstanceSeasonImages();
/// Four numbers a season.
std::vector<std::vector<int>> ReadTransferTargets(const std::string& file);

}   // namespace PZ::GameData
