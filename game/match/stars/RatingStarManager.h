#pragma once

#include <array>
#include <memory>

#include "game/foundation/Singleton.h"
#include "game/match/stars/HeroStar.h"
#include "runtime/core/Delegate.h"

namespace PZ {
class Match;
}
namespace rt {
class Template;
}

/// The other way to earn stars: goals, passes and unused kicks make a score, and the score of a won match
/// makes up to three. It takes the place of `HeroStarManager` while `ABTest::RatingStarRule` holds, which
/// today is never.
class RatingStarManager : public Common::Singleton<RatingStarManager> {
public:
    enum Term {
        goal,
        short_pass,
        high_pass,
        special_shoot_bonus,
        hero_goal_bonus,
        hero_pass_bonus,
        step_score,
        TermCount
    };

    void Init();
    bool Available() const;

    // The one star that can be picked up: a buff puts it above the hero in the first level.
    void GenerateForLevel(PZ::Match& match);
    void Clear();
    [[nodiscard]] bool TryCollect(int databaseId);
    bool IsStarStickToPlayer(const PZ::PlayerInfo* player) const;

    void AddScore(Term term, bool special, bool hero);
    static int StarsFor(int score, const std::array<int, 3>& thresholds);
    /// Once for each won level.
    void ApplyCollection();
    /// Once for a won match.
    void SaveCollection(const std::array<int, 3>& thresholds);
    void ClearCollection();

    int Score = 0;
    int CollectionCount = 0;
    bool ExtraStarEverCollected = false;
    rt::Callbacks<Term, int> OnScoreChanged;   // with the new score

private:
    std::shared_ptr<rt::Template> starTemplate;
    rt::Ref<HeroStar> star;
    std::array<int, TermCount> Terms{};
};
