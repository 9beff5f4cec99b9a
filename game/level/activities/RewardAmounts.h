#pragma once

#include <array>
#include <optional>
#include <string_view>

namespace Srv {
class RewardPack;
}

/// What a step or a rank of an activity pays.
class RewardAmounts {
public:
    /// Energy counts minutes without a limit; an avatar is the id of an item.
    enum Kind { Medal, Energy, Feint, TargetMate, ForceShoot, Avatar, Count };
    static std::optional<Kind> KindOf(std::string_view type);

    RewardAmounts() = default;
    explicit RewardAmounts(const Srv::RewardPack& pack);

    /// Replaces an earlier one of its kind. An unknown type is skipped.
    void Set(std::string_view type, int amount);
    int& operator[](int kind) { return amounts.at(kind); }
    int operator[](int kind) const { return amounts.at(kind); }
    bool operator==(const RewardAmounts&) const = default;

    /// Pays it. Afterwards the avatar is the one that he has got: another, when he owned this one.
    void Grant(std::string_view usage);

private:
    std::array<int, Count> amounts{};   // never negative
};
