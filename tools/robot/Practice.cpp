/*
 * Plays a level of shooting practice by swiping from the ball to an aim until a result window
 * opens, and then closes that window. Each shot takes its aim afresh from what the level still
 * asks for, swipes, and waits first for the kick and then for its end. These waits share one loop
 * that moves the game on through the hand and throws when its condition does not come true in
 * time.
 */
#include "tools/robot/Practice.h"

#include <cmath>

#include "game/trainmode/Entities.h"
#include "game/trainmode/TrainModeGame.h"
#include "game/trainmode/TrainModeLevelController.h"
#include "runtime/core/Error.h"
#include "runtime/draw/Camera.h"
#include "tools/robot/Eyes.h"

namespace robot {

namespace {

using TrainMode::TrainModeGame;

bool ShowsPracticeResult() {
    return WindowName().starts_with("TrainMode");
}

template <class Condition>
void WaitInPractice(Hand& hand, const char* what, Condition condition) {
    // The condition is tested before the first step, so one that already holds costs no frame. The
    // limit is 1800 steps, which makes 30 s at 60 steps a second.
    for (int frame = 0; !condition(); ++frame) {
        if (frame > 30 * 60) throw rt::Error(std::string("the practice waits in vain for ") + what);
        hand.Step();
    }
}

/// The next thing in Sun, else a top corner of the goal.
rt::Vec3 PracticeAim(Hand& hand, const TrainMode::TrainModeLevelController& level) {
    // Things to fall into go before things to hit, and the first of a list is the aim. With both
    // lists empty a fixed point is left.
    const auto& left = level.Progress();
    if (!left.NeedFallIntoObj.empty())
        return level.FindTarget(left.NeedFallIntoObj[0])->FindBelow("Eye")->Place().Position();
    if (left.NeedHitObj.empty()) return {55, 2, -2.9f};
    const rt::Object& target = *level.FindTarget(left.NeedHitObj[0]);
    if (const auto* car = target.Get<TrainMode::Car>()) {
        // A swipe at the grass beyond it passes it low, when it comes by the middle.
        const auto later = [&] { return car->Place().Position().z + car->MoveSpeed * 1.8f; };
        // Swipes when the car will be near the middle 1.8 s from now: at z = -9 with a speed of 5,
        // later() gives -9 + 9 = 0 and the wait ends.
        WaitInPractice(hand, "the van", [&] { return std::abs(later()) < 0.1f; });
        return {55, 0.5f, 0};
    }
    return target.Place().Position() + rt::Vec3{0, 0.2f, 0};
}

}   // namespace

bool PlayPracticeLevel(Hand& hand, bool missesOnPurpose) {
    // The lines below use the found object without a check, so the scene must be there first.
    WaitInPractice(hand, "its scene", [] { return rt::Object::FindInScenes("Practice"); });
    const auto& level = *rt::Object::FindInScenes("Practice")->Get<TrainMode::TrainModeLevelController>();
    const TrainModeGame& game = TrainModeGame::Instance();
    const auto onScreen = [](rt::Vec3 place) {
        const rt::Vec3 pixel = rt::Camera::Main()->WorldToPixels(place);
        return rt::Vec2{pixel.x, pixel.y};
    };
    while (!ShowsPracticeResult()) {
        hand.Wait(1.3f);
        const rt::Vec3 aim = missesOnPurpose ? rt::Vec3{55, 7, 0} : PracticeAim(hand, level);
        const float curve = level.FindTarget("Dummy6") ? -0.7f : 0;   // round a whole wall
        hand.Swipe(onScreen(game.GetBallModel().Place().Position()), onScreen(aim), curve);
        // Two waits in this order: right after the swipe the game could still count as waiting for
        // one, and the second wait alone would end at once. The result ends it too, since no
        // further swipe need be awaited then.
        WaitInPractice(hand, "the kick", [&] { return game.HaveShoot; });
        WaitInPractice(hand, "the end of a shot",
                       [&] { return game.IsWaitingForSwipe() || ShowsPracticeResult(); });
    }
    hand.Wait(1);
    return WindowName() == "TrainModeWin";
}

void LeavePracticeResult(Hand& hand) {
    const bool isLast = !CanPress("Yes");   // no level follows: he starts it over
    for (const Pressable& button : Pressables())
        if (isLast ? button.name == "No" : button.isWished) hand.Tap(button.place);
    // With the old result still open, a following PlayPracticeLevel would skip its loop and return
    // without a shot.
    WaitInPractice(hand, "its result to close", [] { return !ShowsPracticeResult(); });
}

}   // namespace robot
