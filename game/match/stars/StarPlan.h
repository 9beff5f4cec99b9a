#pragma once

#include <span>
#include <vector>

#include "runtime/math/Vec.h"

class LevelView;

/// Which levels of a match have stars, and where, as the save keeps it. A match has two, however many levels
/// it has: designed ones first, then levels drawn by lot, then an extra one in the first level that may have
/// any.
struct StarPlan {
    static constexpr int unplaced = -1;   // as a type: it gets its place when its level first starts

    struct Spot {
        int anchor = 0;   // the tool or the player that carries it
        rt::Vec3 position;
        bool operator==(const Spot&) const = default;
    };
    struct LevelStar {
        int levelId = 0;       // 0: dropped
        int type = unplaced;   // a `StarPlace`
        Spot spot;
        bool operator==(const LevelStar&) const = default;
    };
    struct ExtraStar {
        int levelId = 0;   // 0: there is none
        int type = 0;
        std::vector<Spot> spots;   // one; in a daily challenge one for each designed level star
    };

    int sceneId = 0;   // 0: nothing is planned
    std::vector<LevelStar> levelStars;
    ExtraStar extra, buff;

    /// An empty one when the save's lists do not fit each other.
    static StarPlan Load();
    void Save() const;

    struct Rules {
        bool isDaily = false;   // a coin in every level: each start of one plans anew
        bool withBuff = false;
        bool onlyOne = false;
    };
    static StarPlan Draw(std::span<const LevelView> levels, Rules rules);
    /// Whether each designed star still hangs where its level has it: an update may have moved it.
    bool Fits(std::span<const LevelView> levels) const;

    /// A man of the player's side as the level starts.
    struct Mate {
        int slot = 0;
        rt::Vec3 place;
        bool isHero = false;
    };
    /// Draws places for those stars of a level that have none yet.
    void PlaceDrawn(int levelId, rt::Vec3 ball, std::span<const Mate> mates);

    /// Where the player keeps goal there are none.
    static bool MayHaveStars(int levelId);

private:
    void KeepOne();
    static ExtraStar DrawExtra(int levelId, bool isGoalTaken, rt::Vec3 ball, std::span<const Mate> mates);
};
