/*
 * Shows a player's PvP rank: name, icon, stars and progress to the next reward. Set takes plain
 * numbers and spreads them over whichever controls the template has, while the static helpers turn
 * tier and sub-tier into text ids, sprite names, numerals and colours. From EliteTier on, the
 * single stars give way to a count and sub-tiers no longer matter.
 */
#include "game/duel/PvPTierInfo.h"

#include <algorithm>

#include "game/duel/PvpNet.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringID.h"
#include "runtime/motion/Animator.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

void PvPTierInfo::Describe(rt::Fields<PvPTierInfo>& saved) {
    saved("tierText", &PvPTierInfo::tierText);
    saved("tierIcon", &PvPTierInfo::tierIcon);
    saved("rewardSlider", &PvPTierInfo::rewardSlider);
    saved("rewardText", &PvPTierInfo::rewardText);
    saved("stars", &PvPTierInfo::stars);
    saved("normalStarGroup", &PvPTierInfo::normalStarGroup);
    saved("eliteStarGroup", &PvPTierInfo::eliteStarGroup);
    saved("eliteCountText", &PvPTierInfo::eliteCountText);
    saved("subTierText", &PvPTierInfo::subTierText);   // on no template
    saved("subTierCount", &PvPTierInfo::subTierCount);
    saved("rankbg", &PvPTierInfo::rankbg);   // on no template
}

void PvPTierInfo::Set(int tierId, int subTier, int starCount, int rewardPoints, int rewardPointsPerStar) {
    if (tierText) {
        tierText->SetString(NameId(tierId, subTier));
        tierText->Get<rt::UiText>()->SetColor(TextColor(tierId));
    }
    if (rankbg) rankbg->SetColor(RankBgColor(tierId));
    // If no sprite is found the icon stays as it was. The native size is taken after the sprite is
    // set, because it comes from that sprite.
    if (const auto sprite = GetTierSprite(tierId, subTier); sprite && tierIcon) {
        tierIcon->SetSprite(sprite);
        tierIcon->SetNativeSize();
    }
    ui::SetText(subTierText, GetSubTierText(tierId, subTier, EliteTier, subTierCount));

    const bool isElite = tierId >= EliteTier;
    ui::Show(normalStarGroup, !isElite);
    ui::Show(eliteStarGroup, isElite);
    // Two stars light places 0 and 1. For an elite tier all are put out, as the count below
    // replaces them.
    for (int place = 0; place < std::ssize(stars); ++place)
        if (stars[place]) stars[place]->SetOn(!isElite && place < starCount);
    ui::SetText(eliteCountText, EliteCount(starCount));

    // A value below 1 means the caller has none; the default then depends on whether the tier is
    // among the early ones.
    if (rewardPointsPerStar < 1)
        rewardPointsPerStar = tierId <= earlyTierCount ? rewardPointsPerStarEarly : rewardPointsPerStarLate;
    if (rewardSlider) {
        rewardSlider->SetRange(0, static_cast<float>(rewardPointsPerStar));
        rewardSlider->SetValue(static_cast<float>(rewardPoints));
    }
    ui::SetText(rewardText, rt::Format("{0}/{1}", rewardPoints, rewardPointsPerStar));
}

// Null for an index out of range and for a place the template left empty, so callers must check.
rt::Animator* PvPTierInfo::GetStarAnimator(int index) const {
    if (index < 0 || index >= std::ssize(stars) || !stars[index]) return nullptr;
    return stars[index]->Owner().GetBelow<rt::Animator>(true);
}

int PvPTierInfo::CurrentTierId() {
    // 0 while there are no stats, which lies below the first tier.
    return PvpNet::MyStats() ? PvpNet::MyStats()->tier_id() : 0;
}

std::shared_ptr<rt::Sprite> PvPTierInfo::GetTierSprite(int tierId, int subTier) {
    const auto atlas = Common::ResourcesManager::Instance().GetSpriteAtlas(PZ::Const::Activity, false);
    if (!atlas) return nullptr;
    // All elite tiers share one picture, named without a sub-tier. Below that both numbers form
    // the name, with the tier raised to at least 1: tier 0, sub-tier 2 asks for "rank12".
    return atlas->Find(tierId >= EliteTier ? rt::Format("rank{0}", EliteTier)
                                           : rt::Format("rank{0}{1}", std::max(tierId, 1), subTier));
}

/// Always one that has a text: the numbers may be an opponent's.
std::string PvPTierInfo::NameId(int tierId, int subTier) {
    const int tier = std::clamp(tierId, 1, EliteTier);
    // For a tier below the elite the sub-tier is held within 1 to 3, so tier 2 with sub-tier 5
    // becomes "tier23". The elite tier has a single name, ending in 1.
    return rt::Format("tier{0}{1}", tier, tier == EliteTier ? 1 : std::clamp(subTier, 1, 3));
}

std::string PvPTierInfo::GetSubTierText(int tierId, int subTier, int eliteTier, int subTierCount) {
    const int count = std::max(1, subTierCount);
    // Counts backwards: of 3 sub-tiers the first is "III" and the last "I". The count is at least
    // 1, which keeps the bounds of the clamp in order.
    return tierId >= eliteTier ? "" : ToRoman(count - std::clamp(subTier, 1, count) + 1);
}

std::string PvPTierInfo::EliteCount(int stars) {
    return rt::Format("×{0}", std::max(0, stars));
}

std::string PvPTierInfo::ToRoman(int value) {
    constexpr std::pair<int, const char*> signs[] = {{10, "X"}, {9, "IX"}, {5, "V"}, {4, "IV"}, {1, "I"}};
    std::string numeral;
    // Takes the largest sign that fits until nothing is left: 14 gives "X", then "IV". The table
    // must stay in falling order, with IX and IV in their places. Zero or less gives an empty
    // text.
    for (const auto& [worth, letters] : signs)
        for (; value >= worth; value -= worth) numeral += letters;
    return numeral;
}

rt::Color PvPTierInfo::ColorOf(const Colors& colors, int tierId) {
    // The table starts with tier 1, hence the -1. Tiers below 1 get the first colour, those above
    // EliteTier the elite one, so the table needs EliteTier entries.
    return Common::Util::HexToColor(colors[std::clamp(tierId, 1, EliteTier) - 1]);
}
