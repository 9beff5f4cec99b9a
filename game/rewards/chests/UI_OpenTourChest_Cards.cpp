// The two chests of the card event: the bonus of a full binder or album, and a bag from the star store.

#include <algorithm>

#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/ChestEffect.h"
#include "game/rewards/chests/UI_Bag.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/motion/Animator.h"

namespace {

// Dresses the screen for the card event's chests, then fills and places their cells. ApplyCardLook
// settles colours, bag, texts and the height the cells fly from. At the opening, FillBonusCells
// reads the claim's result, or FillStarCells the purchase in the request; both set up one cell and
// push one Payment for each reward shown, so `cells` and `paid` share an index. PlaceFullBonus or
// PlaceStarRewards then writes place and scale into those payments, so filling has to come first.
// DealCells reads the outcome when it animates.
constexpr float CardBagDropY = -90, CardFlyOriginDropY = -90;   // room for a second row of cells
constexpr float BinderBonusRowY = 160, BinderBonusBadgeRowX = 220, BinderBonusBadgeLiftY = 300,
                BinderBonusBadgeScale = 1.15f;

constexpr int WildcardRewardId = -2, TicketRewardId = 0;
constexpr const char* WildcardSpriteName = "wild_card";
constexpr size_t mostStarRewards = 4;
constexpr float StarBagWidth = 308, StarWildWidth = 385, StarTicketWidth = 240;
constexpr float StarRowY = 135, StarEdgeYOffset = -95, StarTicketGroupLift = 25;
constexpr float StarWildRise = 240, StarBottomDrop = -280, StarWildLayoutLift = 100;

bool IsCardBagReward(int id) {
    return id >= 1 && id <= 4;
}
// Decides both the width and the height of a star reward. A ticket, or an id it does not know,
// counts as small and is lifted a little by PlaceStarRewards.
bool UseStarBagBigIcon(int id) {
    return IsCardBagReward(id) || id == WildcardRewardId;
}
float StarDisplayWidth(int id) {
    // The width a reward shall take on screen, whatever the cell's own size: 308 for a pack, 385
    // for a wildcard, 240 for the rest. PlaceStarRewards spaces by it and scales the cell to
    // match.
    return id == WildcardRewardId ? StarWildWidth : UseStarBagBigIcon(id) ? StarBagWidth : StarTicketWidth;
}

std::shared_ptr<rt::Sprite> CardSprite(const std::string& name) {
    return Common::ResourcesManager::Instance().GetSprite(PZ::Const::SpriteAtlasCardCollectionCommon, name);
}

}   // namespace

/// Also undoes itself: the screen may show a chest of the career next.
void UI_OpenTourChest::ApplyCardLook() {
    // Rose is for the bonus of a single binder and for the star bag; a full bonus takes the sun
    // colours. A chest of the career makes both flags false, which is what brings the usual
    // colours back.
    const bool isRose = IsCardChest() && !IsFullBinderBonus(),
               isLowered = request.StarBagResult || IsFullBinderBonus();
    const Ink& sheet = isRose ? inks::Rose : inks::Sun;
    newBG->Get<rt::UiGraphic>()->SetColor(sheet.color);
    chestShadow->Get<rt::UiGraphic>()->SetColor(sheet.shade);

    binderCompleteText->SetString(
        IsFullBinderBonus() ? PZ::ABTest::CardCollectionUIPlan() + "_collection_complete" : "chest_title");
    // Written even when it is 0, since DealCells and LaunchPiece add it to their starting points:
    // at -90 the cells fly in from -360 instead of -270.
    cardFlyOriginY = isLowered ? CardFlyOriginDropY : 0;
    if (isLowered) rt::UiBox::Of(*stage).SetAnchoredPosition({0, CardBagDropY});
    if (request.ChestType != ChestType::Minigame)
        lightEffect->SetLightColors(rt::Color::Hex(isRose ? 0xF5A9B9 : 0xFFD257), inks::Chalk.color,
                                    sheet.shade);
    if (!IsCardChest()) return;

    // The clamp keeps the name within the three star looks: a StoreBag of 0 gives "bag_star1", one
    // of 5 gives "bag_star3".
    bagMesh->SetLook(request.StarBagResult
                         ? "bag_star" + rt::ToText(std::clamp(request.StarBagResult->StoreBag, 1, 3))
                     : IsFullBinderBonus() ? "bag_wc26_all"
                                           : "bag_wc26_single");
    occasion->SetString(request.StarBagResult ? "card_store"
                                              : PZ::ABTest::CardCollectionUIPlan() + "_collection");
}

// --- The bonus

/// The claim has paid all of it, also tickets and the badge.
void UI_OpenTourChest::FillBonusCells() {
    for (int slot = 0; slot < TourChestConfig::Slots; ++slot) {
        const int kind = claimResult->RewardKind[slot], id = claimResult->JigsawId[slot],
                  amount = claimResult->Amount[slot];
        // Picked by the payments so far, not by the slot, so a skipped slot leaves no gap: with
        // slot 0 empty and tickets in slot 1, the tickets go to the first cell.
        UI_CollectionCell& cell = *cells[paid.size()];
        // The order of these tests matters: empty, unknown and amountless slots are sorted out
        // first, so the branches below may rely on a known kind and an amount of at least 1.
        if (kind == TourChestConfig::RewardKindNone) {
            if (id != 0 || amount != 0)
                rt::Log::Error(
                    "[CardCollection] malformed bonus slot {0}: RewardKind=None but id={1}, amount={2}", slot,
                    id, amount);
        } else if (kind < 0 || kind > TourChestConfig::RewardKindBadge) {
            rt::Log::Error("[CardCollection] unknown RewardKind {0} at slot {1}, skip", kind, slot);
        } else if (amount < 1) {
            rt::Log::Warning("[CardCollection] bonus slot {0} kind={1} has amount=0, skip", slot, kind);
        } else if (kind == TourChestConfig::RewardKindTicket) {
            cell.ShowTicket();
            paid.push_back({0, amount});
        } else if (kind == TourChestConfig::RewardKindBadge) {
            const auto medal = CardSprite("badge" + rt::ToText(id));
            if (!medal)
                rt::Log::Error("[CardCollection] badge sprite missing: badge{0} in CardCollectionCommon", id);
            cell.ShowBadge(id, medal);
            // With an amount of 0 no piece flies to the badge of a full bonus; with 1, a single
            // one does.
            paid.push_back({.amount = IsFullBinderBonus() ? 0 : 1, .picture = medal, .isBadge = true});
            claimResult->JigsawId[slot] = 0;   // a preview would take it for an item
        } else if (!claimResult->RewardCollection[slot]) {
            rt::Log::Error("[CardCollection] reward collection missing: id={0}", id);
        } else {
            // The claim is booked already, so the former stock is worked out backwards: 12 held
            // now and 5 paid gives 7, from which LandPiece counts up to 12.
            const int before =
                LocalDataBase::GetAvatarJigsawQuantity(id, int(claimResult->RewardChestType[slot])) - amount;
            cell.ShowItem(id);
            cell.Config = *claimResult->RewardCollection[slot];
            cell.ShowPieces(before);
            paid.push_back({id, amount, before});
        }
    }
}

// Negative amounts count as nothing: 3, -1 and 2 make 5. `PreviewVideo` must be set, as calling an
// empty std::function throws.
int UI_OpenTourChest::BonusVideoPieces() const {
    int sum = 0;
    for (const int amount : request.PreviewVideo().Amount) sum += std::max(amount, 0);
    return sum;
}

/// The badge of a whole album comes first, between and above the others.
void UI_OpenTourChest::PlaceFullBonus() {
    const int count = static_cast<int>(paid.size());
    const bool hasBadge = std::ranges::any_of(paid, &Payment::isBadge);
    for (int index = 0, others = 0; index < count; ++index) {
        Payment& cell = paid[index];
        cell.place.y = BinderBonusRowY;
        // Without a badge the cells keep the x that DealCells gave them in the row, and just the
        // height changes.
        if (!hasBadge) continue;
        cell.delay = cell.isBadge ? 0.4f : 0.7f;
        cell.scale = cell.isBadge ? BinderBonusBadgeScale : 1;
        // A badge on its own stays in the middle of the row.
        if (count == 1) continue;
        // With two cells the other stands at x -220 and the badge at 220, both at height 160. With
        // three, the others take the two sides and the badge rises to 460 between them.
        if (!cell.isBadge)
            cell.place.x = others++ == 0 ? -BinderBonusBadgeRowX : BinderBonusBadgeRowX;
        else
            cell.place = count == 2 ? rt::Vec2{BinderBonusBadgeRowX, BinderBonusRowY}
                                    : rt::Vec2{0, BinderBonusRowY + BinderBonusBadgeLiftY};
    }
}

// --- The star bag

void UI_OpenTourChest::FillStarCells() {
    auto& rewards = request.StarBagResult->Rewards;
    if (rewards.size() > mostStarRewards) {
        rt::Log::Warning("[CardCollection] storebag rewards {0} > 4, only first 4 shown",
                         int(rewards.size()));
        // The request's own list is cut, not just the loop below: PlaceStarRewards takes its count
        // from `Rewards` and uses it to index `paid` and `cells`.
        rewards.resize(mostStarRewards);
    }
    for (const auto& [id, count] : rewards) {
        UI_CollectionCell& cell = *cells[paid.size()];
        const std::string name = id == WildcardRewardId ? WildcardSpriteName
                                 : IsCardBagReward(id)  ? "card_bag_" + rt::ToText(id)
                                                        : "";
        const auto picture = name.empty() ? nullptr : CardSprite(name);
        if (id == WildcardRewardId && !picture)
            rt::Log::Warning("[CardCollection] wildcard sprite '{0}' missing", name);
        id == TicketRewardId ? cell.ShowTicket() : cell.ShowPicture(picture, name.c_str());
        // The id stays 0, so that DealCells and LaunchPiece do not take the reward for an item. A
        // count below 1 is shown as 1.
        paid.push_back({.amount = std::max(count, 1), .picture = picture});
    }
}

/// A bow; four with a wildcard stand round, with that on top.
void UI_OpenTourChest::PlaceStarRewards() {
    const auto& rewards = request.StarBagResult->Rewards;
    const int count = static_cast<int>(rewards.size());
    // Equals `count` when there is no wildcard, hence the test `wild < count` below.
    const auto wild = std::ranges::find(rewards, WildcardRewardId, &StarBag::Reward::Id) - rewards.begin();
    const float gap = count < 3 ? 84 : 24;
    // Half of all gaps and widths, so the row is centred on 0. Two packs: -42 - 154 - 154 = -350,
    // which puts their centres at -196 and 196.
    float left = -gap * (count - 1) / 2;
    for (const StarBag::Reward& reward : rewards) left -= StarDisplayWidth(reward.Id) / 2;

    for (int index = 0, others = 0; index < count; ++index) {
        const float width = StarDisplayWidth(rewards[index].Id);
        rt::Vec2 offset{left + width / 2,
                        count >= 3 && (index == 0 || index == count - 1) ? StarEdgeYOffset : 0};
        left += width + gap;
        if (count == 4 && wild < count) {
            // Beside a pack this is 192.5 + 24 + 154 = 370.5, so neither side touches the
            // wildcard's column. The three others take left, right and bottom in the order of the
            // list.
            const float beside = StarWildWidth / 2 + gap + width / 2;
            const rt::Vec2 round[] = {{-beside, 0}, {beside, 0}, {0, StarBottomDrop}};
            offset = (index == wild ? rt::Vec2{0, StarWildRise} : round[others++]) +
                     rt::Vec2{0, StarWildLayoutLift};
        }
        paid[index].place =
            offset + rt::Vec2{0, StarRowY + (UseStarBagBigIcon(rewards[index].Id) ? 0 : StarTicketGroupLift)};
        // Relative to the cell's own width: a cell 200 wide would need 1.54 to show a pack at 308.
        paid[index].scale = width / rt::UiBox::Of(cells[index]->Owner()).Size().x;
    }
}
