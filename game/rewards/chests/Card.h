#pragma once

#include <string>
#include <vector>

struct BaseRewardConfig;
class UI_CollectionCell;

/// One part of a bundle of rewards, as it is dealt onto a plate.
struct Card {
    enum class CardType { Coin, Energy, TargetMate, ForceShoot, Feint, Avatar, Jigsaw, Cards };

    CardType type{};
    int number = 0;   // of an item its id

    /// What the bundle holds, in the order of dealing.
    static std::vector<Card> Of(const BaseRewardConfig& rewards);
    std::string AmountText() const;
    void SetCardContent(UI_CollectionCell& plate) const;
};
