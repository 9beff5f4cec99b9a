// Controls that he knows by name.

#include <algorithm>

#include "runtime/scene/Object.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

namespace {

constexpr double looksFor = 6;   // s; what still moves in, or counts, cannot be pressed yet

}   // namespace

// Takes the first control that bears the name and returns false, without a wait, when none does. A
// positive hand.insistsAfter caps the wait after the tap: with 0.8 a thenWait of 1.5 becomes 0.8,
// with 0 it stays 1.5.
bool Player::TapIfThere(std::string_view name, float thenWait) {
    const auto controls = Pressables();
    const auto found = std::ranges::find(controls, name, &Pressable::name);
    if (found == controls.end()) return false;
    hand.Tap(found->place);
    ++taps;
    hand.Wait(hand.insistsAfter > 0 ? std::min(thenWait, hand.insistsAfter) : thenWait);
    return true;
}

void Player::TapOrFail(std::string_view name, float thenWait) {
    // The name is tried before the time is looked at, so a control that is there is tapped without
    // a step.
    for (const double end = session.Seconds() + looksFor; !TapIfThere(name, thenWait); hand.Step())
        if (session.Seconds() > end) throw rt::Error(rt::Format("\"{0}\" cannot be pressed", name));
}

void Player::TapInTurn(std::initializer_list<const char*> names) {
    for (const char* name : names) TapOrFail(name, 1.5f);
}

void Player::TapAnotherOf(std::string_view list) {
    auto cells = Pressables(rt::Object::FindInScenes(list));
    // A wished cell is dropped, so the tap changes the choice; when no other is left, nothing is
    // tapped.
    std::erase_if(cells, [](const Pressable& cell) { return cell.isWished; });
    if (!cells.empty()) TapIfThere(chance.Pick(cells).name, 0.5f);
}

void Player::ReachMap() {
    ReachPoster();
    hand.Wait(1);
    hand.PressBack();
    hand.Wait(1);
}

}   // namespace robot
