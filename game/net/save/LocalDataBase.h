#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Srv {
class AccoutInfo;
class LocalSave;
enum EnergyData : int;
}   // namespace Srv

/// The part of the save that stays on this device. As with every view, setters mark the save as changed when
/// the value differs; setting a list always does.
///
/// Lists by scene hold scene 1 in front.
class LocalDataBase {
public:
    static const std::vector<int> LevelStarRecords();
    static void SetLevelStarRecords(std::span<const int> stars);
    static const std::vector<int> HeroGoalRecords();
    static void SetHeroGoalRecords(std::span<const int> goals);
    static const std::vector<int> HeroAssistRecords();
    static void SetHeroAssistRecords(std::span<const int> assists);
    static const std::vector<int> MeetLegendRecords();
    static void SetMeetLegendRecords(std::span<const int> times);

    // The run of legendary matches
    static int LegendarySeasonId();
    static void SetLegendarySeasonId(int season);
    static int LegendaryMatchIndex();   // 0 to 6; -1 before the run
    static void SetLegendaryMatchIndex(int index);
    static int LegendaryMatchSceneId();
    static void SetLegendaryMatchSceneId(int scene);
    static std::string LegendaryMatchLevelIds();   // joined by commas
    static void SetLegendaryMatchLevelIds(std::string_view ids);
    static std::string LegendaryMatchClubId();
    static void SetLegendaryMatchClubId(std::string_view id);

    // Where the stars of a scene lie. The lists belong together: one type and four positions for each level.
    static int HeroStarSceneId();   // 0: none laid out
    static void SetHeroStarSceneId(int scene);
    static const std::vector<int> HeroStarLevelIds();
    static void SetHeroStarLevelIds(std::span<const int> levels);
    static const std::vector<int> HeroStarTypes();
    static void SetHeroStarTypes(std::span<const int> types);
    static const std::vector<float> HeroStarPositions();
    static void SetHeroStarPositions(std::span<const float> positions);
    static int HeroStarLevelIdExtra();
    static void SetHeroStarLevelIdExtra(int level);
    static int HeroStarTypeExtra();
    static void SetHeroStarTypeExtra(int type);
    static const std::vector<float> HeroStarPositionsExtra();
    static void SetHeroStarPositionsExtra(std::span<const float> positions);
    static int HeroStarLevelIdExtra1();
    static void SetHeroStarLevelIdExtra1(int level);
    static int HeroStarTypeExtra1();
    static void SetHeroStarTypeExtra1(int type);
    static const std::vector<float> HeroStarPositionsExtra1();
    static void SetHeroStarPositionsExtra1(std::span<const float> positions);

    // Items of a match
    static bool IsItemUnlockPrompted(int item);
    static void SetItemUnlockPrompted(int item);
    static bool IsItemUnlockGuided(int item);
    static void SetItemUnlockGuided(int item);

    // Chests and pieces. Each kind of event chest counts for itself.
    static int TourChestProgress();   // last scene whose map chest was dealt with
    static void SetTourChestProgress(int scene);
    static int GetJigsawQuantity(int player);
    static void AddJigsawQuantity(int player, int quantity);
    static int GetAvatarJigsawQuantity(int avatar, int chestType);
    static void AddAvatarJigsawQuantity(int avatar, int quantity, int chestType);
    static int GetAvatarJigsawClaimIndex(int avatar, int chestType);
    static void SetAvatarJigsawClaimIndex(int avatar, int index, int chestType);
    static int UnlockedAvatarMinRank();
    static void SetUnlockedAvatarMinRank(int rank);
    static int CurrentCollectionPlayer();   // 0: the hero looks like himself
    static void SetCurrentCollectionPlayer(int player);

    // Choice of a shirt number
    static int NeedPickNumber();
    static void SetNeedPickNumber(int kind);
    static int PickNumber3X3Progress();
    static void SetPickNumber3X3Progress(int cells);
    static bool PickNumberDoubled();
    static void SetPickNumberDoubled(bool value);
    static const std::vector<int> PickNumberRefreshed();
    static void SetPickNumberRefreshed(std::span<const int> numbers);
    static bool PickNumberAllCaped();   // sic
    static void SetPickNumberAllCaped(bool value);

    static int RewindCoinUnrecorded();
    static void SetRewindCoinUnrecorded(int value);
    static int GoldCoinUnrecorded();
    static void SetGoldCoinUnrecorded(int value);
    static int GetCineCamera(int level);   // -1: none chosen yet
    static void SetCineCamera(int level, int camera);
    static bool FemaleHero();   // always false, whatever is stored
    static void SetFemaleHero(bool value);

    // Choice of a club
    static bool ChooseClubWatchedVideo();
    static void SetChooseClubWatchedVideo(bool value);
    static bool ChooseClubRefreshed();
    static void SetChooseClubRefreshed(bool value);
    static bool ChooseClubAdded();
    static void SetChooseClubAdded(bool value);

    static Srv::LocalSave& Data();

protected:
    static void MarkDirty(bool same);
};

/// Energy and purchases by slot. A short list is filled up with the defaults at first use.
class LocalIntSave : public LocalDataBase {
public:
    /// 0 for a slot that does not exist.
    static int GetInt(Srv::EnergyData slot);
    static void SetInt(Srv::EnergyData slot, int value);
};

/// Who the player is to the game server.
class AccountInfoSave : public LocalDataBase {
public:
    static const Srv::AccoutInfo* GetAccountInfo();   // none before the first login
    static void RefreshAccountInfo(const Srv::AccoutInfo& info);
};

/// Scenes whose prize has been shown.
class TimelinePrizeRecord : public LocalDataBase {
public:
    static bool HavePrized(int scene);
    static void RecordPrized(int scene);
};

class ItemSave : public LocalDataBase {
public:
    /// In the part that the server backs up. The first look at an item gives the player what he starts with.
    static int GetItemCount(int item);
    static void SetItemCount(int item, int count);
    static int GainBonusItemCount();   // bags opened
    static void SetGainBonusItemCount(int count);
};
