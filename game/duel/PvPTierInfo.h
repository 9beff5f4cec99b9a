#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "game/foundation/Colors.h"
#include "game/protocol/DuelRanks.h"
#include "runtime/scene/Component.h"

class StringID;
namespace rt {
class Animator;
class Slider;
class Sprite;
class Toggle;
class UiGraphic;
class UiImage;
class UiText;
}   // namespace rt

/// Shows a rank of the duels: badge, name, stars, and the points towards the next star. A template may leave
/// out any of them. How tiers look is ruled here for every window.
///
/// Tiers 1 to 5 have sub-tiers that rise from 1, "III", to 3, "I". The elite has none and counts its stars.
class PvPTierInfo : public rt::Component {
public:
    static constexpr int EliteTier = DuelRanks::Tiers;

    static void Describe(rt::Fields<PvPTierInfo>& saved);

    void Set(int tierId, int subTier, int starCount, int rewardPoints, int rewardPointsPerStar);
    rt::Animator* GetStarAnimator(int index) const;

    /// The player's own; 0 until the server has told it.
    static int CurrentTierId();

    /// None for an unknown sub-tier, and without the pack of the events.
    static std::shared_ptr<rt::Sprite> GetTierSprite(int tierId, int subTier);
    static std::string NameId(int tierId, int subTier);
    static std::string GetSubTierText(int tierId, int subTier, int eliteTier = EliteTier,
                                      int subTierCount = DuelRanks::DivisionsATier);
    static std::string EliteCount(int stars);   // "×12"
    static std::string ToRoman(int value);
    /// Both are for a Night plate; the second is thin, and lies over it.
    static rt::Color TextColor(int tierId) { return ColorOf(TierTextColors, tierId); }
    static rt::Color RankBgColor(int tierId) { return ColorOf(TierRankBgColors, tierId); }

private:
    using Colors = std::array<uint32_t, EliteTier>;
    static constexpr Colors TierTextColors{0xE1A571FF, 0xFEFFFCFF, 0xFFCC00FF,
                                           0x75DFD3FF, 0xE6ABFFFF, 0xD0C0FFFF};
    static constexpr Colors TierRankBgColors{0x6F4E314C, 0x5F79C24C, 0xDA9D324C,
                                             0x3C7B754C, 0xC737D44C, 0x6333F34C};
    static constexpr int earlyTierCount = 3, rewardPointsPerStarEarly = 6, rewardPointsPerStarLate = 8;

    static rt::Color ColorOf(const Colors& colors, int tierId);

    rt::Ref<StringID> tierText;
    rt::Ref<rt::UiImage> tierIcon;
    rt::Ref<rt::Slider> rewardSlider;
    rt::Ref<rt::UiText> rewardText, eliteCountText, subTierText;
    std::vector<rt::Ref<rt::Toggle>> stars;
    rt::Ref<rt::Object> normalStarGroup, eliteStarGroup;
    rt::Ref<rt::UiGraphic> rankbg;
    int subTierCount = DuelRanks::DivisionsATier;
};
