#pragma once

#include <string>
#include <vector>

struct BaseRewardConfig;
class UI_CollectionCell;

/// One part of a bundle of rewards, as it is dealt onto a plate.
struct Card {
    enum class CardType {
        Coin,
        Energy,
        TargetMate,
        ForceShoot,
        Feint,
        Avatar,
        Jigsaw,
        Cards,
        Stars,
        Tickets
    };

    CardType type{};
    int number = 0;             // of an item its id
    int held = 0, needed = 0;   // pieces of an item that is collected

    /// What the bundle holds, in the order of dealing.
    static std::vector<Card> Of(const BaseRewardConfig& rewards);
    /// What several bundles hold: one card of each type, then each item once.
    static std::vector<Card> Together(const std::vector<Card>& cards);
    std::string AmountText() const;
    void SetCardContent(UI_CollectionCell& plate) const;
};
