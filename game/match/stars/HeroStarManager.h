#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "game/foundation/Event.h"
#include "game/foundation/Singleton.h"
#include "game/match/stars/HeroStar.h"
#include "game/remoteconfig/RewardPlans.h"
#include "runtime/core/Delegate.h"

namespace PZ {
class Match;
}
namespace rt {
class Template;
}

/// The stars of a match: puts them on the pitch at each level's start, counts those that were taken, and adds
/// a won match to the player's total. Daily challenges get coins the same way, minigames only markers.
///
/// Where they stand is drawn once for a match and kept in the save (`StarPlan`), so a retry finds them again.
class HeroStarManager : public Common::Singleton<HeroStarManager> {
public:
    using GenerateMode = StarPlace;
    static constexpr int LEVEL_STAR_COUNT = 3;   // the level's star, the extra one, the buff's
    static constexpr float GROUND_Y = 0.6f, PLAYER_Y = 2.5f, PLAYER_STAR_SCALE = 0.85f;
    static constexpr float ABOVE_SIGN = 0.85f;   // more, over a man whose gate stands there
    static constexpr int ENDLESS_COLLECTION_OBJECTIVE = 20;

    void Init();
    bool Available() const;   // the match that is set up has stars

    // Placing

    /// At each start of a level, also after a restart. Replays have none.
    void GenerateForLevel(PZ::Match& match);
    void GenerateForLevelMinigame(PZ::Match& match);
    /// The star for the goal itself, under the newer rule. None when its template is missing.
    HeroStar* GenerateBonusStar(PZ::Match& match, GenerateMode mode, rt::Vec3 position);
    /// Takes this level's stars and markers away.
    void Clear();
    /// The next level draws a new plan.
    void ClearGeneration();

    int GeneratedStarCount() const;   // of this level, without the buff's
    bool IsStarWithIndexGenerated(int index) const;
    bool IsStarStickToPlayer(const PZ::PlayerInfo* player) const;
    /// Where those wait that the ball can take on its way.
    std::vector<rt::Vec3> FreeStars() const;

    // Counting

    /// A man has touched the ball (his database id), or the player has kicked it (-1). Takes what they carry.
    [[nodiscard]] bool TryCollect(int databaseId, int& index);
    Common::Event<int> OnTakenByBall;   // a free one, which nobody carries: its index
    /// For a won level. Counts each star once, however often it is called.
    void ApplyCollection();
    int LeftCount() const;   // on the pitch
    /// For a won match: adds the star for finishing, and all of them to the total. Later calls add what the
    /// ball has taken since.
    void SaveCollection();
    void ClearCollection();
    bool CheckCollection() const;   // any was taken in this match
    bool TookInLevel() const;       // in the current one; a rewind does not take it back
    /// Appends for each star of this level whether it is gone.
    void RecordHeroStar(std::vector<bool>& record) const;
    static int GetTotalCollection();
    /// One more for the match and for the tournaments.
    void CountStar();

    // Bags, in the other style: one for each row of a plan, then one for every 20 stars. Of the table's
    // and the flag's next row the later one counts.

    void LoadLocalPlan();
    std::optional<HeroStarConfig> GetConfigById(int id) const;       // the one after it
    std::optional<HeroStarConfig> GetPreviousConfig(int id) const;   // the last up to it
    /// Stars since the last bag, and those that the next one takes. Both are 0 without any plan.
    int GetCollectionProgress() const;
    int GetCollectionObjective() const;
    int WaitingBags() const;   // earned, and not opened
    /// Pays the next bag, earned or not; tells the item that it has really unlocked. None without any plan.
    std::optional<HeroStarConfig> ClaimReward();
    rt::Callbacks<std::string, int> OnRewardClaimed;   // "medal", and how many

    int CollectionCount = 0;               // of the match's finished levels
    bool ExtraStarEverCollected = false;   // the buff's, in this match
    bool BonusStarGenerated = false;       // in this level
    int GeneratedCountInScene = 0;         // daily challenge

private:
    friend class HeroStar;
    class Placing;
    enum Slot { LevelStar, ExtraStar, BuffStar };

    /// Stars since the bag with that id, and those that the next one takes.
    struct Stretch {
        int progress = 0, objective = 0;
    };
    Stretch StretchAfter(int rewardedId) const;

    const rt::Template* TemplateFor(GenerateMode mode) const;
    HeroStar* instantiateStar(PZ::Match& match, GenerateMode mode, rt::Object& parent,
                              bool withShadow = true);
    void PlaceTableStars(PZ::Match& match, int levelId);
    bool GivesCompletionStar() const;

    void SpawnMinigameMarker(PZ::Match& match, GenerateMode mode, int id, rt::Vec3 position, bool isStar1);
    rt::Routine RotateMinigameMarkers();
    void OnMinigameFirstKick(bool itemUsed, float, float);
    void HideMinigameMarkers();

    HeroStarPlan localPlan;
    std::array<std::shared_ptr<rt::Template>, 8> starTemplate;
    std::array<rt::Ref<HeroStar>, LEVEL_STAR_COUNT> star;   // by `Slot`
    std::vector<rt::Ref<HeroStar>> _extraStars;             // of the level's table
    rt::Ref<rt::Object> bonusStar;
    int generateIndex = 1;
    int starCount = 0;   // taken in this match; each sounds higher
    std::optional<int>
        savedCount;   // of the match's stars those that are in the total; none before it is won

    std::vector<rt::Ref<rt::Object>> minigameMarkers;
    Common::Listening firstKick;
    rt::RoutineHandle spinning;
};
