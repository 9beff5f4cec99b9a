// The packet comes and tears; its cards are dealt and turned.

#include <algorithm>

#include "game/cardcollection/opening/UI_CardCollectionOpen.h"
#include "game/cardcollection/rules/CardCollectionConfig.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/views/CardCollectionSpriteCache.h"
#include "game/cardcollection/views/CardLook.h"
#include "game/cardcollection/views/CollectionCardView.h"
#include "game/rewards/chests/UI_OpenAll.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/motion/Animator.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Sprite.h"
#include "runtime/ui/WindowShape.h"

void UI_CardCollectionOpen::PreparePack() {
    // Types above the legendary one borrow its pictures and name. Within that limit, type 2 gives
    // "pack_body_2", "pack_strip_2" and "card_bag_kind2".
    const std::string type = rt::ToText(std::min(request.BagType, CardCollectionConfig::BagTypeLegendary));
    DestroyPackEffects();
    ui::Show(pack, true);
    // The waits of this packet divide by the director's speed, so a value of zero or below is not
    // taken over.
    if (timelineSpeed > 0) director->speed = timelineSpeed;
    ui::Show(rays, false);
    packBody->SetSprite(CardLook::Sprite("pack_body_" + type));
    packStrip->SetSprite(CardLook::Sprite("pack_strip_" + type));
    kind->SetString("card_bag_kind" + type);
    // Comes after the sprites of this bag are set, so that they are among those uploaded before
    // the packet moves.
    for (const rt::UiImage* image : Owner().AllBelow<rt::UiImage>(true))
        CardLook::UploadEarly(image->Sprite());
}

rt::Routine UI_CardCollectionOpen::PlayPackEnter() {
    SoundEffect::Instance().Play(SoundID::ui_card_open_1_appear);
    packTrailEffect = GameEffectPool::Instance().PlayUI(packTrail, *packTrailEffectAnchor);
    director->Play("pack_enter");
    // Applies the first pose at once, so the packet isn't drawn for a frame in the pose it had
    // before.
    director->Advance(0);
    // A clip of 1.5 seconds at speed 2 is over after 0.75.
    co_await rt::Seconds(director->ClipLength("pack_enter") / director->speed);
    GameEffectPool::Instance().Release(packTrailEffect);
    director->Play("pack_wait");
    state = OpenState::WaitTapToOpen;
    ui::Show(tipText, true);
    // Only a bag that belongs to no match offers to open all those waiting in the save.
    if (request.PointSceneId < 1)
        allButton->Offer(static_cast<int>(CardCollectionSave::PendingBags().size()));
    // Taps are let in last, when the state already says WaitTapToOpen.
    bgButton->SetInteractable(true);
}

rt::Routine UI_CardCollectionOpen::PlayOpenPack() {
    // Shows as many backs as there are cards: with three cards and a fan of five, the last two
    // stay hidden.
    for (size_t card = 0; card < fan.size(); ++card) ui::Show(fan[card], card < currentResult.Cards.size());
    director->Play("pack_open");
    StartCoroutine(LoadPictures());
    // The three times are measured from the start of the clip, so each wait covers only the
    // difference: by default 0.5, then 1.42, then 0.42, together 2.34 at speed 1. They must stay
    // in rising order.
    co_await rt::Seconds(packTearTime / director->speed);
    packOpenEffect = GameEffectPool::Instance().PlayOnce(packOpen, *packOpenEffectAnchor);
    ui::Show(rays, true);
    SoundEffect::Instance().MiddleVibrate();
    co_await rt::Seconds((packMoveTime - packTearTime) / director->speed);
    SoundEffect::Instance().Play(SoundID::ui_card_open_3_move);
    co_await rt::Seconds((packOpenedTime - packMoveTime) / director->speed);
    state = OpenState::PackOpened;
    ui::Show(pack, false);
    co_await Deal();
    ShowResults();
}

/// One at a time while the packet opens: all in the frame of the deal would make it stumble.
rt::Routine UI_CardCollectionOpen::LoadPictures() {
    // A copy, because this routine runs beside the opening and must not depend on currentResult
    // staying the same between its pauses.
    const std::vector<CardCollectionDraw> cards = currentResult.Cards;
    std::vector<CardCollectionSpriteLease> pictures;
    for (const CardCollectionDraw& card : cards) {
        co_await rt::Seconds(0.06f);
        pictures.push_back(CardCollectionSpriteCache::AcquireCard(card.BinderId, card.CardId));
        CardLook::UploadEarly(pictures.back().Sprite());
    }
    // The leases live in this routine until the views exist; returning earlier would give the
    // pictures up before a card uses them.
    co_await rt::Until([this] { return !cardViews.empty(); });   // which hold them from then on
}

/// Duplicates turn as they land; the new ones keep the player waiting, and turn together.
rt::Routine UI_CardCollectionOpen::Deal() {
    const CardCollectionLayout::Result grid = Grid();
    SpawnCards(grid.Scale);
    state = OpenState::CardsFlying;
    float revealAt = 0;
    for (size_t index = 0; index < cardViews.size(); ++index) {
        CollectionCardView& view = *cardViews[index];
        const float delay = flightStagger * index;
        // The callback runs on landing and turns duplicates only; new cards stay face down for the
        // loop further down.
        view.FlyTo(grid.Positions[index], flightDuration, delay, flightArcHeight, [&view] {
            if (!view.Draw().IsNew) view.PlayReveal();
        });
        rt::Sequence()
            .InsertCallback(
                delay, [] { SoundEffect::Instance().Play(SoundID::ui_card_open_4_deal, {.multiple = true}); })
            .SetTarget(*this);
        // Finds the moment the last card has landed and the last duplicate has turned. By default
        // the third card lands at 0.4 + 0.12 = 0.52; as a duplicate with a reveal of 0.5 it counts
        // until 1.02.
        revealAt =
            std::max(revealAt, flightDuration + delay + (view.Draw().IsNew ? 0 : view.GetRevealDuration()));
    }
    co_await rt::Seconds(revealAt + 0.05f);

    float turning = 0;
    // All new cards start in the same frame, and the time of the last one is waited for. Without
    // new cards it stays 0, so there is no sound and next to no wait.
    for (const auto& view : cardViews)
        if (view->Draw().IsNew) turning = view->PlayReveal();
    if (turning > 0) SoundEffect::Instance().Play(SoundID::ui_card_open_5_new_card);
    co_await rt::Seconds(turning + 0.05f);
}

rt::Routine UI_CardCollectionOpen::PlaySkipEntranceRoutine() {
    // The normal opening is stopped first, or it would go on to deal the cards and show the
    // results a second time.
    openRoutine.Stop();
    DestroyPackEffects();
    ui::Show(pack, false);
    ui::Show(rays, true);
    state = OpenState::SkipEntrance;
    bgButton->SetInteractable(false);
    SoundEffect::Instance().Play(SoundID::ui_card_open_7_boom);
    GameEffectPool::Instance().PlayOnce(packSkip, *starFxRoot);

    const CardCollectionLayout::Result grid = Grid();
    // Cards already dealt are kept and only sent to their places; a skip during the tearing finds
    // none and creates them here.
    if (cardViews.size() != currentResult.Cards.size()) SpawnCards(grid.Scale);
    float end = 0;
    // Each card starts a little after the one before, so the time returned by the last is the one
    // to wait for. With six cards and the default stagger its delay is 0.25 seconds.
    for (size_t index = 0; index < cardViews.size(); ++index)
        end = cardViews[index]->PlaySkipEntrance(grid.Positions[index], grid.Scale, skipEntranceDuration,
                                                 skipEntranceStagger * index, skipEntranceFromScale);
    co_await rt::Seconds(end);
    ShowResults();
}

CardCollectionLayout::Result UI_CardCollectionOpen::Grid() const {
    const rt::Canvas& canvas = *rt::Canvas::Above(*cardLayoutRoot);
    // Dividing by the canvas scale turns the window's width into canvas units, which makes it
    // comparable with the reference width.
    const float room = rt::WindowShape::WidthTo(rt::WindowShape::Widest) / canvas.Scale();
    // With sides, the layout's column limit grows with the room: 1620 units against a reference of
    // 1080 give 1.5. Without sides the factor is 1.
    const float wider = rt::WindowShape::HasSides() ? room / canvas.reference.x : 1;
    return CardCollectionLayout::Compute(static_cast<int>(currentResult.Cards.size()), cardLayoutRoot.Get(),
                                         cardSpacing, rowSpacing, cardScale,
                                         CardCollectionLayout::ColumnsOfThree * wider);
}

/// Cards that lie there go where the window has room for them now.
void UI_CardCollectionOpen::FitWindow() {
    // Cards in the air are heading for places of the old window, so the dealing is cut short, and
    // the entrance computes the grid anew.
    if (state == OpenState::CardsFlying) StartCoroutine(PlaySkipEntranceRoutine());
    if (state != OpenState::WaitDecision) return;
    const CardCollectionLayout::Result grid = Grid();
    // A duration of 0 puts each card in its place without a flight.
    for (size_t index = 0; index < cardViews.size(); ++index)
        cardViews[index]->ClaimTo(grid.Positions[index], grid.Scale, 0);
}

void UI_CardCollectionOpen::SpawnCards(float scale) {
    // Old views go first, so that the list matches currentResult.Cards one to one; Deal and
    // FitWindow use the same index for a view and its grid position.
    ClearCardViews();
    for (const CardCollectionDraw& draw : currentResult.Cards) {
        auto& view = CollectionCardView::Create(draw, *cardTemplate, *cardLayoutRoot,
                                                cardSpawnPoint->Place().Position(), scale);
        view.Owner().SetAsFirstSibling();   // the first to be dealt lies on top
        view.ShowNewCardRevealEffects(newCardGlow, newCardReveal);
        cardViews.emplace_back(view);
    }
}

void UI_CardCollectionOpen::ClearCardViews() {
    // The list is emptied before anything is destroyed, so it never holds a dead view. The effects
    // are taken off each card before its object goes.
    for (const auto& view : std::exchange(cardViews, {})) {
        view->HideNewCardRevealEffects();
        view->Owner().Destroy();
    }
}

// Runs before a new packet as well as on a skip, when the trail or the burst may still be playing.
void UI_CardCollectionOpen::DestroyPackEffects() {
    GameEffectPool::Instance().Release(packTrailEffect);
    GameEffectPool::Instance().Release(packOpenEffect);
}
