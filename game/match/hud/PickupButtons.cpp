/*
 * Counts two kinds of pickup and offers them as buttons before a kick. Collect and TakeBack change
 * the counts during play, Offer decides at a decision what can be tapped, and Use spends one and
 * charges the ball. A button is hidden, offered or armed; Withdraw brings both back to hidden, and
 * Offer and Use start from there. The charge that the input holds tells Offer whether one is in
 * use already.
 */
#include "game/match/hud/PickupButtons.h"

#include <algorithm>

#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/protocol/level_generated.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/controls/PlateButton.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiText.h"

namespace PZ {
namespace {

/// A level that teaches points at once, the first time; all others after a while.
void PointAtPickup(rt::Button& button, bool isTaught) {
    const bool delay = !isTaught || button.Get<LoadClickhint>();
    // A button hidden by a parent gets no hint.
    if (button.Owner().IsActiveInScene())
        button.Owner().GetOrAdd<LoadClickhint>().SetupTarget(button, LoadClickhint::From::Above, true, delay);
}

}   // namespace

void PickupButtons::Pickup::Describe(rt::Fields<Pickup>& saved) {
    saved("button", &Pickup::button);
    saved("coin", &Pickup::coin);
    saved("label", &Pickup::label);
}

void PickupButtons::Pickup::ShowCount() const {
    label->SetText(std::to_string(count));
    // The tag around the number shows from 2 on; a single one needs none.
    label->Owner().Parent()->SetActive(count > 1);
}

void PickupButtons::Pickup::SetArmed(bool isArmed) const {
    // Armed means seen but not tapped, as it is spent already. Not armed also hides the button, so
    // an offer has to switch it on again.
    button->SetInteractable(false);
    button->Get<PlateButton>()->SetChosen(isArmed);
    button->Owner().SetActive(isArmed);
}

void PickupButtons::Describe(rt::Fields<PickupButtons>& saved) {
    saved("curve", &PickupButtons::curve);
    saved("power", &PickupButtons::power);
}

void PickupButtons::Created() {
    curve.button->Clicked.Add(this, &PickupButtons::OnCurve);
    power.button->Clicked.Add({this, [this] { Use(power); }});
}

void PickupButtons::Clear() {
    for (Pickup* pickup : {&curve, &power}) {
        pickup->count = 0;
        pickup->ShowCount();
    }
    Withdraw();
}

PickupButtons::Pickup& PickupButtons::Of(PZLevel::BuffType type) {
    // Any type but Curve falls to power.
    return type == PZLevel::BuffType::Curve ? curve : power;
}

void PickupButtons::TakeBack(PZLevel::BuffType type) {
    Pickup& pickup = Of(type);
    // Stops the flight first, or its callbacks could still change the button after the coin is
    // gone.
    rt::Tweens::KillOf(*pickup.coin);
    pickup.coin->SetActive(false);
    pickup.count = std::max(pickup.count - 1, 0);   // it may be spent
    pickup.ShowCount();
}

void PickupButtons::Collect(PZLevel::BuffType type, rt::Vec2 pixel) {
    Pickup& pickup = Of(type);
    // Counted at once, while the label waits until the coin lands 1 s later.
    ++pickup.count;
    pickup.button->Owner().SetActive(true);
    rt::Object& coin = *pickup.coin;
    coin.SetActive(true);
    coin.Place().SetPosition({pixel.x, pixel.y, 0});
    // There is one coin per kind: a second pickup cuts the first flight short and starts from its
    // own place. The first is in the count already.
    rt::Tweens::KillOf(coin);
    const auto corners = rt::UiBox::Of(pickup.button->Owner()).WorldCorners();
    constexpr float flight = 1, isRead = 0.8f;   // s
    rt::Sequence flies;
    flies.Append(rt::MoveWorldTo(coin, (corners[0] + corners[2]) / 2, flight))
        .AppendCallback([&pickup] {
            pickup.coin->SetActive(false);
            pickup.ShowCount();
        })
        .AppendPause(isRead)
        .AppendCallback([&pickup] {   // it would lie over whom he passes to
            if (!Match::GetMatch()->ballDestInput->Waitinput) pickup.SetArmed(false);
        })
        .SetTarget(coin);
}

bool PickupButtons::Offer() {
    const BallDestInput& input = *Match::GetMatch()->ballDestInput;
    suitable = input.CurrentInput && input.KickAfter(*input.CurrentInput).isEasyBall;
    const GameData::Level* level = MatchLevels::CurrentLevel();
    const bool isTaught = level && !level->PlotStr.empty();   // in words of its own
    // Clears what the last decision left, so just what is set below remains.
    Withdraw();
    const auto offer = [this](const Pickup& pickup) {
        Owner().SetActive(true);
        pickup.button->Owner().SetActive(true);
        pickup.button->SetInteractable(true);
    };
    for (const Pickup* pickup : {&curve, &power})
        if (input.BuffType == pickup->charge) {   // one kick takes one
            // The charge in use stays in sight, and nothing else is offered beside it.
            pickup->SetArmed(true);
            return true;
        }
    if (curve.count > 0) {
        offer(curve);
        // Outside a teaching level the curve is pointed at just for an easy ball and with no power
        // in hand.
        if (isTaught || (suitable && power.count == 0)) PointAtPickup(*curve.button, isTaught);
    }
    // Power also needs the input's consent for this kick; the curve is offered regardless and
    // warns on the press instead.
    const bool hasPower = power.count > 0 && input.IsOffered(power.charge);
    if (hasPower) {
        offer(power);
        PointAtPickup(*power.button, isTaught);
    }
    return hasPower || curve.count > 0;
}

void PickupButtons::Withdraw() {
    for (const Pickup* pickup : {&curve, &power}) {
        pickup->SetArmed(false);
        if (auto* hint = pickup->button->Get<LoadClickhint>()) hint->Hide();
    }
}

/// After an awkward ball the first press only warns.
void PickupButtons::OnCurve() {
    // The exchange returns the old value and leaves true, so the second press passes and clears
    // the advice.
    if (!std::exchange(suitable, true)) return OnAdvice.Invoke("Buff_tips");
    OnAdvice.Invoke("");
    Use(curve);
}

void PickupButtons::Use(Pickup& pickup) {
    --pickup.count;
    pickup.ShowCount();
    // Withdraw hides both buttons, so this one can be armed only after it.
    Withdraw();
    pickup.SetArmed(true);
    Match::GetMatch()->ballDestInput->ChargeBall(pickup.charge);
}

}   // namespace PZ
