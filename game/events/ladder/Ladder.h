#pragma once

#include <functional>
#include <memory>

#include "game/avatar/collection/ChestRecords.h"
#include "runtime/scene/Object.h"

namespace rt {
class Sprite;
}

/// The coins of the daily challenge or of the jigsaw, against the steps that they pay for. A view of the
/// save: make one where it is needed.
///
/// A win leaves its coins *uncollected*. Windows count them in, one step at a time; what goes beyond a step
/// waits until that one is paid.
class Ladder {
public:
    static Ladder Daily() { return Ladder(false); }
    static Ladder Jigsaw() { return Ladder(true); }

    BonusLadder Steps() const;
    DailyChallengeBonus Collecting() const;
    int Collected() const;
    int Uncollected() const;
    bool IsComplete() const;

    /// The way from the step last taken to the next.
    struct Stretch {
        int from = 0, span = 0;
        float CalcProgress(int coins) const;   // full when it has no length
        std::string Label(int coins) const;    // "13/22"
    };
    Stretch NextStretch() const;

    /// What counting the waiting coins into the next step comes to.
    struct Count {
        DailyChallengeBonus step;
        int gained = 0;   // all that waited
        int target = 0;   // collected afterwards
        int extra = 0;    // still waiting then
        bool reaches = false;
    };
    Count NextCount() const;
    void Store(const Count& count) const;
    /// Stores it, and gives the badge that its step holds.
    void GrantBadge(const Count& count) const;
    /// The same for a pack of cards. False: the step pays a chest, and nothing is stored.
    [[nodiscard]] bool GrantCards(const Count& count) const;
    /// The kind of chest that the next step pays with.
    ChestType NextChest() const;
    /// Hides the window behind the screen of the next step's chest, which stores the coins when it pays.
    /// `closed` comes with the window back, unless that has ended meanwhile.
    void OpenChest(rt::Object& window, std::function<void()> closed) const;

    /// The same for packs that `GrantCards` has given. False: they cannot be opened here, and wait for the
    /// next way back to the map.
    [[nodiscard]] static bool OpenCards(rt::Object& window, std::function<void()> closed);

    /// An outline while it is locked, where there is one.
    static std::shared_ptr<rt::Sprite> BadgeSprite(int id, bool isLocked);
    /// None unless the step pays with cards.
    static std::shared_ptr<rt::Sprite> CardSprite(const DailyChallengeBonus& step);
    static std::shared_ptr<rt::Sprite> Sprite(std::string_view name);

private:
    explicit Ladder(bool isActivity) : isActivity(isActivity) {}

    bool isActivity;
};
