// New cards fly into the album; duplicates burst into stars. The save holds all of it already.

#include <cmath>
#include <numbers>

#include "game/cardcollection/opening/UI_CardCollectionOpen.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/views/CollectionCardView.h"
#include "game/rewards/chests/UI_OpenAll.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"

namespace {

void PlayOverlapping(SoundID sound) {
    SoundEffect::Instance().Play(sound, {.multiple = true});
}

// Corners 0 and 2 lie opposite each other, so their average is the centre of the box wherever its
// pivot sits.
rt::Vec3 MiddleOf(const rt::UiBox& box) {
    const auto corners = box.WorldCorners();
    return (corners[0] + corners[2]) / 2;
}

rt::Tween SlideTo(rt::UiBox& box, rt::Vec2 place, float seconds) {
    return rt::Animate(box, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition, place, seconds);
}

}   // namespace

// Has to run while the star counter still stands at its designed place, since RestNodes and
// ClaimDuplicates bring it back to what is stored here. The hidden place lies to the left by the
// width of the node and 100 more: at x 40 and width 300 it is -360.
void UI_CardCollectionOpen::CaptureClaimUi() {
    starsHomeAnchoredPos = starsNode->AnchoredPosition();
    starsOffscreenAnchoredPos = starsHomeAnchoredPos - rt::Vec2{starsNode->Size().x + 100, 0};
}

void UI_CardCollectionOpen::ResetClaimUi() {
    // Flights go first, so that none of them can still move a card or raise the counter after the
    // reset.
    StopClaimFlights();
    RestNodes(false);
    bgButton->SetInteractable(false);
    ui::Show(tipText, false);
    allButton->Hide();
    ui::Show(bottomButtons, false);
}

rt::Routine UI_CardCollectionOpen::PlayClaim(void (UI_CardCollectionOpen::*onClaimed)()) {
    claimSkipRequested = false;
    // The save already holds the stars of this bag, so the counter starts below it and climbs as
    // they land: a balance of 57 with 5 gained starts at 52.
    SetStarCount(std::max(0, CardCollectionSave::StarBalance() - currentResult.StarsGained));
    if (currentResult.NewCount > 0) co_await ClaimNewCards();
    // Fewer new cards than views means at least one duplicate: 4 new out of 6 leave 2 to turn into
    // stars.
    if (currentResult.NewCount < std::ssize(cardViews) && !claimSkipRequested) co_await ClaimDuplicates();
    // SkipClaim has put up the final picture by now; this pause leaves it readable before the
    // nodes go.
    if (claimSkipRequested) co_await rt::Seconds(claimSkipHoldDuration);
    bgButton->SetInteractable(false);
    if (!cardViews.empty()) co_await ExitClaimNodes();
    // The flights hold references to the views, so these are destroyed only after the flights have
    // ended or been stopped. The follow-up comes last and finds no cards left.
    ClearCardViews();
    (this->*onClaimed)();
}

rt::Routine UI_CardCollectionOpen::ClaimNewCards() {
    SoundEffect::Instance().Play(SoundID::ui_card_open_3_move);
    ui::Show(cardCollectionNode, true);
    cardCollectionNode->Place().SetLocalScale({});
    rt::ScaleTo(cardCollectionNode->Owner(), 1, claimNodeDuration).SetEase(rt::Ease::OutBack);
    co_await WaitClaimDelay(claimNodeDuration);
    // After a skip the nodes already rest in their final state, and launching now would start
    // flights that nothing stops any more.
    if (claimSkipRequested) co_return;
    // LaunchNewCard measures the album by its world scale, so the growing must be finished, not
    // merely almost there.
    rt::Tweens::CompleteOf(cardCollectionNode->Owner());
    // The counter serves as the order too: three new cards get 0, 1 and 2 and leave it at 3. It
    // must be 0 on entry.
    for (const auto& view : cardViews)
        if (view->Draw().IsNew) LaunchNewCard(*view, newCardRemaining++);
    // Each arrival takes one off. StopClaimFlights sets it to 0, which also ends this wait after a
    // skip.
    co_await rt::Until([this] { return newCardRemaining < 1; });
}

rt::Routine UI_CardCollectionOpen::ClaimDuplicates() {
    SoundEffect::Instance().Play(SoundID::ui_card_open_3_move);
    ui::Show(starsNode, true);
    starsNode->SetAnchoredPosition(starsOffscreenAnchoredPos);
    SlideTo(*starsNode, starsHomeAnchoredPos, claimNodeDuration).SetEase(rt::Ease::OutCubic);
    co_await WaitClaimDelay(claimNodeDuration);
    if (claimSkipRequested) co_return;
    rt::Tweens::CompleteOf(starsNode->Owner());
    SoundEffect::Instance().Play(SoundID::ui_card_open_6_old_card);
    int order = 0;
    for (const auto& view : cardViews)
        if (!view->Draw().IsNew) LaunchDuplicateCard(*view, order++);
    // Counts stars, not cards: duplicates worth 3 and 2 stars make it wait for 5 landings.
    co_await rt::Until([this] { return duplicateRemaining < 1; });
    co_await WaitClaimDelay(claimStarHoldDuration);
}

rt::Routine UI_CardCollectionOpen::ExitClaimNodes() {
    // A punch from the last arrival may still be running on the album; it is finished before the
    // shrinking takes over the same scale.
    rt::Tweens::CompleteOf(cardCollectionNode->Owner());
    rt::ScaleTo(cardCollectionNode->Owner(), 0, claimNodeDuration).SetEase(rt::Ease::InCubic);
    SlideTo(*starsNode, starsOffscreenAnchoredPos, claimNodeDuration).SetEase(rt::Ease::InCubic);
    co_await rt::Seconds(claimNodeDuration);
    RestNodes(false);
}

// Waits frame by frame instead of in one piece, so a skip ends it by the next frame. Callers must
// look at claimSkipRequested afterwards, as it doesn't tell why it returned.
rt::Routine UI_CardCollectionOpen::WaitClaimDelay(float seconds) {
    for (float waited = 0; waited < seconds && !claimSkipRequested; waited += rt::Clock::DeltaTime())
        co_await rt::NextFrame();
}

// --- Flights. A stopped one never arrives.

void UI_CardCollectionOpen::LaunchNewCard(CollectionCardView& view, int order) {
    // With the default interval of 0.12 the third card, order 2, leaves after 0.24 seconds.
    const float delay = claimNewInterval * order;
    const float nodeHeight = cardCollectionNode->Size().y * cardCollectionNode->Place().LossyScale().y;
    // The scale makes the card fit the album's height in world units: an album 400 high and a card
    // 600 high give 400 / 600 * 0.9 = 0.6.
    view.ClaimTo(MiddleOf(*cardCollectionNode), nodeHeight / view.BaseWorldHeight() * claimCardFit,
                 claimFlyDuration)
        .SetDelay(delay)
        .OnComplete([this, &view] {
            view.SetVisible(false);
            SpawnRewardEffect(cardReward, *cardCollectionNode);
            PlayOverlapping(SoundID::ui_card_open_5_new_card_collect);
            --newCardRemaining;
        });
    // Sound, trail and drawing order change when the card leaves, not when it is launched, hence a
    // sequence of its own with the same delay. As last sibling the card flies above the others.
    rt::Sequence()
        .InsertCallback(delay,
                        [this, &view] {
                            PlayOverlapping(SoundID::ui_card_open_4_deal);
                            view.Owner().SetAsLastSibling();
                            view.HideNewCardRevealEffects();
                            view.PlayNewCardTrail(newCardTrail, claimFlyDuration);
                        })
        .SetTarget(view.Owner());
}

void UI_CardCollectionOpen::LaunchDuplicateCard(CollectionCardView& view, int order) {
    // A card without stars still yields one. The count is added at launch, before a star exists,
    // or the wait in ClaimDuplicates would end at once.
    const int count = std::max(1, view.Draw().CardStar);
    duplicateRemaining += count;
    view.ShrinkOut(claimShrinkDuration)
        .SetDelay(claimRepeatInterval * order)
        .OnComplete([this, &view, count] {
            view.SetVisible(false);
            for (int index = 0; index < count; ++index)
                SpawnFlyingStar(view.Place().Position(), index, count);
        });
}

void UI_CardCollectionOpen::SpawnFlyingStar(rt::Vec3 from, int index, int count) {
    rt::Object& star = starTemplate->Owner().Copy(*starFxRoot);
    star.SetName("ClaimStar");
    // Listed so that StopClaimFlights can find it. Stars that have landed stay in the list until
    // then and are passed over.
    flyingStars.emplace_back(star);
    rt::UiBox::Of(star).SetAnchoredPosition(rt::UiBox::Of(*starFxRoot).WorldToLocal(from) +
                                            StarSpreadOffset(index, count));

    // The star appears at its turn, lets its effect play out where it is, then flies to the
    // counter. With the default stagger, index 2 appears 0.1 seconds after index 0.
    rt::Sequence flight;
    flight.AppendPause(claimStarStagger * index).AppendCallback([this, &star] {
        star.SetActive(true);
        GameEffectPool::Instance().PlayOnce(starFly, star);
    });
    flight.AppendPause(GameEffectPool::EstimateDuration(starFly));
    flight.Append(
        rt::MoveWorldTo(star, MiddleOf(*starsNode), claimStarFlyDuration).SetEase(rt::Ease::InCubic));
    flight.SetTarget(star).OnComplete([this, &star] {
        SpawnRewardEffect(starReward, *starsNode);
        PlayOverlapping(SoundID::ui_card_open_6_old_card_collect);
        SetStarCount(claimStarCount + 1);
        --duplicateRemaining;
        star.Destroy();
    });
}

/// On a circle, so that they just miss each other.
rt::Vec2 UI_CardCollectionOpen::StarSpreadOffset(int index, int count) const {
    constexpr float pi = std::numbers::pi_v<float>;
    // A single star stays in the middle; the radius below would divide by the sine of a half turn,
    // which is zero.
    if (count < 2) return {};
    // Two stars lie side by side, at 0 and a half turn; larger groups begin at a quarter turn. The
    // radius keeps neighbours 1.15 star widths apart whatever their number: at width 40 that is
    // 46, with a radius of 23 for two stars and about 32.5 for four.
    const float angle = index * 2 * pi / count + (count == 2 ? 0 : pi / 2);
    return rt::Vec2{std::cos(angle), std::sin(angle)} *
           (starTemplate->Box().Size().x * 0.575f / std::sin(pi / count));
}

void UI_CardCollectionOpen::SpawnRewardEffect(const Effect& effect, rt::UiBox& node) {
    GameEffectPool::Instance().PlayUI(
        effect, *starFxRoot, starFxRoot->Place().InverseTransformPoint(MiddleOf(node)), RewardEffectLife);
    // Stars may land 0.05 seconds apart while a punch lasts 0.1, so the earlier one is completed
    // first; otherwise the next would start from a swollen scale.
    rt::Tweens::CompleteOf(node.Owner());
    rt::PunchScale(node.Owner(), {0.14f, 0.14f, 0}, 0.1f, 1);
}

// --- Cutting it short

void UI_CardCollectionOpen::SkipClaim() {
    // Does nothing unless a claim is running, and the exchange lets only the first tap through.
    // The routine itself isn't stopped: PlayClaim sees the flag and goes on to its exit.
    if (!claimRoutine || std::exchange(claimSkipRequested, true)) return;
    bgButton->SetInteractable(false);
    StopClaimFlights();
    for (const auto& view : cardViews) view->SetVisible(false);
    RestNodes(true);
    SetStarCount(CardCollectionSave::StarBalance());
}

void UI_CardCollectionOpen::StopClaimFlights() {
    for (const auto& view : cardViews) view->KillTweens();
    for (const auto& star : std::exchange(flyingStars, {})) {
        if (!star) continue;
        rt::Tweens::KillOf(*star);
        star->Destroy();
    }
    // Killed flights never count themselves down, so without this the waits of ClaimNewCards and
    // ClaimDuplicates would not end.
    newCardRemaining = duplicateRemaining = 0;
}

void UI_CardCollectionOpen::RestNodes(bool areShown) {
    for (rt::Object* node : {&cardCollectionNode->Owner(), &starsNode->Owner()}) {
        // Tweens are killed before the scale and place are set, or a running one would overwrite
        // them in the next frame.
        rt::Tweens::KillOf(*node);
        node->Place().SetLocalScale({1, 1, 1});
        node->SetActive(areShown);
    }
    starsNode->SetAnchoredPosition(starsHomeAnchoredPos);
}

// Landing stars count up from claimStarCount rather than from the save, so number and text are
// changed together here.
void UI_CardCollectionOpen::SetStarCount(int count) {
    claimStarCount = count;
    starCountText->SetText(rt::ToText(count));
}
