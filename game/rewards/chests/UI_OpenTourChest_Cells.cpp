// The opening: the claim, the cells that fly out, and the pieces that fill them.

#include <algorithm>

#include "game/avatar/collection/TourChestManager.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace {

// Carries out one opening, from the claim to the last piece landing. OnOpen claims, has the cells
// filled by the method that suits the chest, and passes on to DealCells, which plans their flight
// and then ShakeCells; that one schedules a LaunchPiece and a LandPiece for each piece. They share
// `paid`, whose entries match `cells` by index. The scheduled callbacks look up both lists by
// index when they fire, so the old sequences must be killed before a new opening's callbacks can
// run.
constexpr float pieceGap = 0.15f, pieceFlight = 0.3f;   // seconds
// An item's index picks its ink, so no item may sit beyond the third cell.
constexpr Ink cellInks[] = {inks::Sky, inks::Rose, inks::Mint};

}   // namespace

void UI_OpenTourChest::OnOpen(bool isBonus) {
    AddNewbieChestLog("onopen");
    StartCoroutine(DelayClaim());   // first: whatever the claim does, a way out will come
    // Its callbacks index `paid`, which is emptied below. The kill also drops the callback that
    // would end the looping sound, so the sound is stopped by hand.
    cardFlySequence.Kill();
    SoundEffect::Instance().Stop(SoundID::BonusChestCard);
    // Reset for each opening, because MayOfferBonus and Offer ask whether this one paid tickets.
    ticket = false;
    paid.clear();
    claimResult = request.TourChestCallback ? request.TourChestCallback(isBonus) : nullptr;
    if (!claimResult && IsCardBonus()) rt::Log::Error("[CardCollection] binder bonus claim returned null");
    // An empty result stands in for a missing one, so the filling methods and the preview's
    // buttons can read it without a null check.
    if (!claimResult) claimResult = std::make_shared<TourChestConfig>();
    if (IsCardChest())
        IsCardBonus() ? FillBonusCells() : FillStarCells();
    else
        PZ::ABTest::CollectionAvatarJigsaw() ? FillCells(isBonus) : FillWholeItems();
    DealCells(isBonus);
    AddNewbieChestLog("onopen_end");
}

// Hands out a copy, since `collection` ends with this call; nothing if the chest's collection
// lacks the id.
std::optional<CollectionConfig> UI_OpenTourChest::ResolveChestCollection(int slot) const {
    const Collection collection = TourChestManager::Instance().CollectionOf(claimResult->ChestType);
    const CollectionConfig* item = collection.Find(claimResult->JigsawId[slot]);
    return item ? std::optional(*item) : std::nullopt;
}

void UI_OpenTourChest::FillCells(bool isBonus) {
    const bool hasLadder = IsChallengeChest(request.ChestType) || IsActivityChest(request.ChestType);
    for (int slot = 0; slot < TourChestConfig::Slots; ++slot) {
        const int id = claimResult->JigsawId[slot], amount = claimResult->Amount[slot];
        UI_CollectionCell& cell = *cells[paid.size()];
        if (id <= 0) {
            // Tickets are tried while no cell is in use, so they are paid at most once and not
            // after an item.
            if (paid.empty()) ticket = PayTickets(slot);
        } else if (const auto item = ResolveChestCollection(slot)) {
            const int before =
                LocalDataBase::GetAvatarJigsawQuantity(id, int(claimResult->ChestType)) - amount;
            cell.ShowItem(id);
            cell.Config = item;
            // The cell starts at least one piece short of complete: with a Quantity of 10 and 12
            // held before, it shows 9. The payment keeps the true 12.
            cell.ShowPieces(std::min(before, item->Quantity - 1));
            paid.push_back({id, amount, before});
        } else {
            rt::Log::Error("[CardCollection] reward collection missing: id={0}", id);
        }
    }
    // Left to the first opening, so a video does not do it twice.
    if (hasLadder && !isBonus) TourChestManager::Instance().StepCoinsBack(IsActivityChest(request.ChestType));
}

/// In place of items, when the chest has none left to give.
bool UI_OpenTourChest::PayTickets(int slot) {
    // Offer sets `bBonusTicket` before the video, so the second opening pays the promised number
    // whatever the claim says.
    const int count = bBonusTicket ? bonusTickets : claimResult->TicketCount;
    if (count <= 0) return false;
    TourChestManager::PayTickets(count);
    // Written back so that the claim's result agrees with what was paid.
    claimResult->Amount[slot] = count;
    ++claimResult->ItemCount;
    cells[0]->ShowTicket();
    paid.push_back({0, count});
    return true;
}

void UI_OpenTourChest::FillWholeItems() {
    for (const int id : claimResult->JigsawId) {
        if (id <= 0) continue;
        cells[paid.size()]->ShowItem(id);
        // The amount stays 0: a whole item has no pieces to fly, and DealCells gives it a plain
        // shake in place of ShakeCells.
        paid.push_back({id});
    }
}

void UI_OpenTourChest::DealCells(bool isBonus) {
    const bool hasPieces = PZ::ABTest::CollectionAvatarJigsaw() || IsCardChest();
    const int count = static_cast<int>(paid.size());
    for (int index = 0; index < count; ++index) {
        // Comes before the special layouts, as PlaceFullBonus may keep the x set here.
        paid[index].place = UI_CollectionCell::PlaceInRow(index, count);
        if (!IsFullBinderBonus()) paid[index].scale = UI_CollectionCell::ScaleInRow(count);
    }
    if (IsFullBinderBonus()) PlaceFullBonus();
    if (request.StarBagResult) PlaceStarRewards();
    // The latest cell sets the time for the pieces: with all delays at 0.4 they start at 1.2 s,
    // with a badge and others at 0.7 they start at 1.5 s.
    float lastDelay = 0.4f;
    for (int index = 0; index < count; ++index) {
        const Payment& cell = paid[index];
        const bool isItem = cell.id > 0;
        lastDelay = std::max(lastDelay, cell.delay);
        cells[index]->bg->SetColor(isItem         ? cellInks[index].color
                                   : cell.picture ? inks::Paper.color
                                                  : inks::Teal.color);
        // Tickets and pictures with an amount pass false here; LandPiece activates their cell when
        // a piece arrives.
        cells[index]->FlyIn({0, cardFlyOriginY - 270}, cell.place, isItem || cell.amount == 0, cell.delay,
                            cell.scale);
    }
    opening.Kill();
    rt::Sequence sequence;
    opening = sequence.SetTarget(*this);
    sequence.InsertCallback(0.4f, [this, showsBonus = isBonus && hasPieces] {
        if (!paid.empty()) SoundEffect::Instance().Play(SoundID::BonusChestCard);
        vfx->Play();
        ui::Show(bonusObject, showsBonus);
    });
    if (lastDelay > 0.4f)
        sequence.InsertCallback(lastDelay, [] { SoundEffect::Instance().Play(SoundID::BonusChestCard); });
    if (hasPieces)
        sequence.InsertCallback(lastDelay + 0.8f, [this] { ShakeCells(); });
    else
        for (int index = 0; index < count; ++index)
            sequence.InsertCallback(0.7f, [this, index] { cells[index]->Play("shake_legacy"); });
}

void UI_OpenTourChest::ShakeCells() {
    if (paid.empty()) return;
    rt::Sequence flights;
    cardFlySequence = flights.SetTarget(*this);
    // The cells fill side by side, so the largest amount sets the length of the sound: for 3 and 5
    // pieces it stops at 4 × 0.15 + 0.3 = 0.9 s, as the last piece lands. One piece needs no loop,
    // and none stays silent.
    const int largest = std::ranges::max(paid, {}, &Payment::amount).amount;
    if (largest > 0) SoundEffect::Instance().Play(SoundID::BonusChestCard, {.loop = largest > 1});
    if (largest > 1)
        flights.InsertCallback((largest - 1) * pieceGap + pieceFlight,
                               [] { SoundEffect::Instance().Stop(SoundID::BonusChestCard); });

    for (int cell = 0; cell < std::ssize(paid); ++cell) {
        for (int piece = 0; piece < paid[cell].amount; ++piece) {
            // The indices are captured by value, as the loops are over when this runs. Piece 2
            // leaves at 0.3 s and lands at 0.6 s.
            flights.InsertCallback(piece * pieceGap, [=, this] { LaunchPiece(cell); });
            flights.InsertCallback(piece * pieceGap + pieceFlight, [=, this] { LandPiece(cell, piece); });
        }
        flights.InsertCallback(paid[cell].amount * pieceGap + 1.3f, [=, this] {
            if (!PZ::ABTest::CollectionNewPlan())
                cells[cell]->Play("shake_legacy");
            else if (bonusClaimed)
                rt::ScaleTo(cells[cell]->Owner(), 1.1f * paid[cell].scale, 0.2f).SetEase(rt::Ease::OutBack);
        });
    }
}

void UI_OpenTourChest::LaunchPiece(int cell) {
    rt::Object& copy = cellTemp->Owner().Copy(cellTemp->Owner().Parent());
    copy.SetAsFirstSibling();   // it passes under the cells
    copy.SetActive(true);
    auto& piece = *copy.Get<UI_CollectionCell>();
    paid[cell].id > 0 ? piece.ShowItem(paid[cell].id) : piece.ShowTicket();
    if (paid[cell].picture) piece.ShowPicture(paid[cell].picture, "");
    piece.bg->SetColor(cells[cell]->bg->Color());

    rt::UiBox& box = rt::UiBox::Of(copy);
    box.SetAnchoredPosition(box.AnchoredPosition() + rt::Vec2{0, cardFlyOriginY});
    const rt::Vec2 target = rt::UiBox::Of(cells[cell]->Owner()).AnchoredPosition();
    rt::Animate(box, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition, target, pieceFlight)
        .SetEase(rt::Ease::Linear);
    // The remainders 0, 1 and 2 turn the copy to -50, 10 or 70 degrees, so neighbours differ.
    rt::Turn(copy, {0, 0, copy.Id() % 3 * 60.f - 50}, pieceFlight);
    copy.DestroyAfter(pieceFlight);

    // DealCells shows the counter in a bonus opening alone; in others `bonusVFXCount` must stay
    // untouched. It hides on reaching 0.
    if (!ui::IsShown(bonusObject)) return;
    bonusVFXCountText->SetText(rt::ToText(--bonusVFXCount));
    ui::Show(bonusObject, bonusVFXCount > 0);
}

void UI_OpenTourChest::LandPiece(int index, int piece) {
    UI_CollectionCell& cell = *cells[index];
    if (!cell.Config) {
        cell.Owner().SetActive(true);
        if (!paid[index].isBadge) cell.ShowCount(rt::ToText(piece + 1));
        SoundEffect::Instance().MiddleVibrate();
    } else {
        const int held = paid[index].before + piece + 1;
        // Equality, not "at least", lets the completion play once: from 8 of 10 the second piece
        // sets it off, and a third, making 11, does not.
        if (cell.ShowPieces(held) && held == cell.Config->Quantity) {
            cell.Play("jigsaw_collection_ok");
            rt::Sequence().InsertCallback(0.5f, [] { SoundEffect::Instance().Play(SoundID::BonusAquire); });
        }
        if (piece <= 4) SoundEffect::Instance().Vibrate();
    }
    // Ends a punch still running, so the next one starts from the cell's settled scale and does
    // not add to it.
    rt::Tweens::CompleteOf(cell.Owner());
    rt::PunchScale(cell.Owner(), {0.1f, 0.1f, 0.1f}, 0.1f);
}
