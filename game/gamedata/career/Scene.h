#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/gamedata/career/MatchType.h"

namespace PZ::GameData {

/// One match: who meets whom, where, and how it ends.
struct Scene {
    /// Special values of `MyClubOrderId`; from 0 on it is a place in the competition's list of clubs.
    enum SpecialClubOrderId {
        Default = -3,   // nation in a national match, else club
        DefaultClub = -2,
        DefaultNationalTeam = -1,
    };

    int Id = 0;
    PZ::GameData::MatchType MatchType = MatchType::training;
    int SeasonId = 0;
    int ClubOrderId = 0;     // opponent's place in the competition
    int MyClubOrderId = 0;   // own place, or a special value
    bool IsHome = false;
    std::vector<int> Levels;                                        // level ids in the order they are played
    std::string StartStr, CommentStr, NewsStr, InfoStr, TitleStr;   // text ids
    int SeasonRank = 0;
    int MyScore = 0, OppoScore = 0;           // when the match ends, with the penalties of a shoot-out
    int MyPenalties = 0, OppoPenalties = 0;   // of these
    bool Captain = false;
    std::string Stadium;          // dressing of the ground
    int Climate = 0, Grass = 0;   // 0 = drawn at random
    int Steps = 0;
    std::array<int, 3> StarScore{};
    std::array<int, 2> StarStep{};

    // Set for career scenes only.
    bool IsFirstHomeMatch = false;
    bool IsFirstSeasonMatch = false;
    bool IsFirstFormalSeasonMatch = false;
    bool IsFirstSeasonNationalMatch = false;

    std::string Title;
    std::string CompId;   // empty = found from club or nation
    int TargetScore = 0;
    std::vector<int> ClubOrderIds, MyClubOrderIds;   // pairs to choose from, by position
    int IdInSeason = 0;                              // from 1, champion road only
    int DifficultyTag = 0;
    std::string StadiumType;   // empty = the club's ground
    int ChooseTeam = 0;
    int IsNeutral = 0;
};

/// One situation that the player plays within a scene.
struct Level {
    int Id = 0;
    int SceneId = 0;
    int Time = -1;                              // minute of the match
    int MyScore = -1, OppoScore = -1;           // when the level starts
    int MyPenalties = -1, OppoPenalties = -1;   // the same; below 0 outside a shoot-out
    std::string PlotStr;
    int Steps = 5;
    std::array<int, 3> StarScore{};

    bool IsShootOut() const { return MyPenalties >= 0; }
    /// Of the goal that ends it; -1 for one that has none.
    int GoalMinute() const { return Time < 0 || IsShootOut() ? -1 : Time + 1; }
    /// As it stands when a side has scored.
    Level AfterGoal(bool isOwn) const;
};

/// Which variants of the level tables to read, as the ends of their file names.
struct LevelFiles {
    std::string plan = "B";
    std::string careerScenes, careerLevels;
    std::string dailyScenes = "0", dailyLevels = "0";
};

/// Scenes and levels of every mode. Read as a whole; a reload makes a new one.
struct LevelTables {
    std::vector<Scene> Scenes, DailyScenes, MinigameScenes, InstanceScenes, PvPTimeScenes;
    std::vector<Level> Levels;   // of all modes, in reading order
    std::vector<Level> CountStepLevels;
    int MaxScene = 0;   // highest career scene that can be played
    std::string NowLevelVariant;
};

LevelTables ReadLevelTables(const LevelFiles& files);
/// Adds the levels of counted steps. No mode plays them today, so the load leaves them out.
void ParseCountStepLevels(const std::string& plan, LevelTables& tables);

}   // namespace PZ::GameData
