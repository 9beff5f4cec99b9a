/*
 * Places marks at the left or right edge of the picture for things out of view. Each call of
 * `Follow` decides which marks apply, lets `UpdateMarkHint` hide or place them, and then asks
 * `IsTapped` whether to turn the camera. `FreeHeight` has the last word on the height, so that a
 * mark covers neither men nor earlier marks. Positions of marks, touches and projected men are
 * compared as pixels of one screen.
 */
#include "game/match/hud/EdgeMarks.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Input.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"

namespace PZ {

namespace {

/// The nearest height at that edge where the mark hides nobody and none of the marks before it; where there
/// is no room, it hides as few as it can.
float FreeHeight(const rt::Camera& camera, const rt::Object& mark, rt::Vec2 wanted, float lowest,
                 float highest) {
    constexpr float beside = 95,
                    above = 65;    // pixels from its middle to that of a man, and to his head or feet
    constexpr float apart = 130;   // to the middle of another mark
    struct Taken {
        float from, to;
    };
    std::vector<Taken> taken;
    for (const rt::Object* before : mark.Parent()->Children()) {
        // Only earlier siblings count, so of two marks the later gives way and they do not dodge
        // each other in turn. The order of the children is thus their precedence.
        if (before == &mark) break;
        const rt::Vec3 place = before->Place().Position();
        if (before->IsActive() && std::abs(place.x - wanted.x) < beside)
            taken.push_back({place.y - apart, place.y + apart});
    }
    const Match& match = *Match::GetMatch();
    // Begins below zero to take in the officials, and ends at the first number that has no man.
    for (int number = -Match::officialCount; const auto* man = match.GetMan(number); ++number) {
        const rt::Vec3 feet = camera.WorldToPixels(man->Place().Position()),
                       head =
                           camera.WorldToPixels(man->Place().Position() + rt::Vec3{0, Court::manHeight, 0});
        // A man behind the camera also gets pixels, but covers nothing; his depth tells.
        if (man->Owner().IsActive() && feet.z > 0 && std::abs(feet.x - wanted.x) < beside)
            taken.push_back({feet.y - above, head.y + above});
    }
    float best = wanted.y;
    // One more than can be hidden, so that the first height within the limits wins even if it
    // hides everything.
    auto fewest = std::ssize(taken) + 1;
    // Searches outwards in steps of 10, up before down. Only a strictly better height replaces the
    // best, so the nearest wins. With another mark at 200 the span 70 to 330 is taken: a wish for
    // 300 ends at 330, three steps up.
    for (float step = 0; step < 400; step += 10)
        for (const float height : {wanted.y + step, wanted.y - step}) {
            if (height < lowest || height > highest) continue;
            const auto hidden = std::ranges::count_if(
                taken, [&](const Taken& one) { return height > one.from && height < one.to; });
            if (hidden < fewest) best = height, fewest = hidden;
        }
    return best;
}

}   // namespace

void EdgeMarks::Describe(rt::Fields<EdgeMarks>& saved) {
    saved("markGate", &EdgeMarks::markGate);
    saved("markHero", &EdgeMarks::markHero);
    saved("markTeammateL", &EdgeMarks::markTeammateL);
    saved("markTeammateR", &EdgeMarks::markTeammateR);
}

void EdgeMarks::Hide() {
    for (const auto& mark : {markGate, markHero, markTeammateL, markTeammateR}) mark->SetActive(false);
}

void EdgeMarks::Follow(Match& match) {
    BallDestInput& input = *match.ballDestInput;
    // None outside hero time, which switches off the goal's and the mates' marks; the hero's does
    // not depend on it.
    const rt::Object* kicker = input.IsHeroTime() ? match.GetNearestPlayerToBall(0) : nullptr;

    // A closed goal is no aim, but the gates that open it; of an open one half is enough to find it.
    const int asked = input.CurrentInput ? static_cast<int>(input.CurrentInput->playerid()) : -1;
    const auto gates = match.tools->GatesToPass(match.GetBallPos(), asked);
    if (kicker && ABTest::MarkGate())
        UpdateMarkHint(gates.empty() ? std::vector{Court::GoalCenter} : gates, kicker->Place().Position(),
                       *markGate);
    else
        markGate->SetActive(false);
    // Asked after the update, since a mark that has just been hidden takes no taps.
    if (IsTapped(*markGate))
        input.LookAt(gates.empty() ? std::span(Court::GoalPosts) : std::span(gates).first(1));

    const PlayerInfo* hero = ABTest::MarkMainCharacterScreen()
                                 ? match.GetPlayerInfoByDatabaseId(match.HeroDatabaseId, 0)
                                 : nullptr;
    if (hero)
        UpdateMarkHint(std::array{hero->Place().Position()}, match.GetBallPos(), *markHero);
    else
        markHero->SetActive(false);

    const bool looksForMates = kicker && !input.AIForceShoot;
    if (looksForMates)
        FollowMates(match, kicker->Place().Position());   // also without the flag: it is counted
    if (looksForMates && ABTest::MarkTeammate()) return;
    markTeammateL->SetActive(false);
    markTeammateR->SetActive(false);
}

/// A thumb that holds the screen there stays longer.
bool EdgeMarks::IsTapped(const rt::Object& mark) {
    constexpr float reach = 80;       // pixels
    constexpr double longest = 0.4;   // s
    using Phase = rt::Touch::Phase;
    const rt::Vec3 place = mark.Place().Position();
    const double now = rt::Clock::RealTime();
    for (const rt::Touch& touch : rt::Input::Pointers()) {
        if (!mark.IsActive() || Length(touch.position - rt::Vec2{place.x, place.y}) >= reach) continue;
        if (touch.phase == Phase::Began && !touch.isOverUi) pressed = {&mark, touch.id, now};
        if (touch.phase == Phase::Ended && pressed && pressed->mark == &mark && pressed->touch == touch.id)
            return now - std::exchange(pressed, {})->time < longest;
    }
    return false;
}

void EdgeMarks::FollowMates(Match& match, rt::Vec3 from) {
    int seen = 0;
    const Match::UnseenMates unseen = match.GetCantSeeButInAnglePlayers(seen);
    const auto* meant = match.GetPlayerById(match.ballDestInput->CurrentInput->targetid());   // by the hint
    const auto follow = [&](std::vector<rt::Object*> mates, rt::Object& mark) {
        mark.Child(2).SetActive(mates.size() > 1);
        const auto his = std::ranges::find(mates, meant ? &meant->Owner() : nullptr);
        // When more than two are seen, a side keeps its mark only if the man meant by the hint is
        // there.
        if (mates.empty() || (seen > 2 && his == mates.end())) return mark.SetActive(false);
        // Being first also matters for the arrow, which aims at the middle of the first two.
        if (his != mates.end()) std::swap(*his, mates.front());   // a tap shows him
        std::array<rt::Vec3, Match::teamPlayerCount> places;
        std::ranges::transform(mates, places.begin(),
                               [](rt::Object* mate) { return mate->Place().Position(); });
        UpdateMarkHint(std::span(places).first(mates.size()), from, mark);
        if (mark.IsActive()) match.ballDestInput->NoteMateMark();
        if (ABTest::MarkTeammate() && IsTapped(mark)) match.ballDestInput->LookAt(std::span(places).first(1));
    };
    follow(unseen.left, *markTeammateL);
    follow(unseen.right, *markTeammateR);
}

void EdgeMarks::UpdateMarkHint(std::span<const rt::Vec3> poses, rt::Vec3 target, rt::Object& mark) {
    const PitchcraftCamera* rig = PitchcraftCamera::Instance();
    if (!rig || !rig->ControlCamera->IsEnabled()) return mark.SetActive(false);
    const rt::Camera& camera = *rig->ControlCamera;
    const auto onScreen = [&](rt::Vec3 world) {
        const rt::Vec3 pixel = camera.WorldToPixels(world);
        // Behind the camera the projection comes out mirrored. Turning the sign puts the point on
        // its true side: (300, 200) becomes (-300, -200), to the left.
        return rt::Vec2{pixel.x, pixel.y} * (pixel.z < 0 ? -1.f : 1.f);
    };
    const rt::Rect picture = camera.Picture();
    const auto isSeen = [&](rt::Vec3 world) {
        const rt::Vec2 pixel = onScreen(world);
        return pixel.x >= picture.x && pixel.x <= picture.Right() && pixel.y >= 0 &&
               pixel.y <= picture.height;
    };
    if (std::ranges::any_of(poses, isSeen)) return mark.SetActive(false);

    const rt::Vec2 centre =
        poses.size() > 1 ? (onScreen(poses[0]) + onScreen(poses[1])) / 2 : onScreen(poses[0]);
    const rt::Vec2 way = centre - onScreen(target);
    // Degrees from the target to what is unseen: 0 points right, 90 up.
    const float angle = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
    mark.Child(1).Place().SetLocalEuler({0, 0, angle});

    const bool isLeft = centre.x < picture.x;
    // Within the picture's width, at its foot or higher, no edge fits. This also catches a middle
    // that lies in view while both its points are outside. What lies straight below goes to the
    // right edge.
    const bool isAbove = !isLeft && centre.x <= picture.Right() && centre.y >= 0;
    if (isAbove) return mark.SetActive(false);
    // Folds the angle to 0 to 90, alike for left and right: 150 becomes 30. The flatter the arrow,
    // the more room it needs at the side: 0 gives a margin of 60 + 34 = 94, 30 gives 82, and from
    // 50 on it is 74.
    const float steepness = std::abs(angle) > 90 ? 180 - std::abs(angle) : std::abs(angle);
    constexpr float arrow = 34;   // stands out of the mark
    const float margin = std::clamp(60 - 0.4f * steepness, 40.f, 60.f) + arrow;
    const float lowest = 0.28f * rt::Canvas::ScreenSize().x;   // the boosts lie below
    // `FollowMates` reads this afterwards to learn whether the mark is really on show.
    mark.SetActive(true);
    const rt::Vec2 place{isLeft ? picture.x + margin : picture.Right() - margin,
                         std::clamp(centre.y, lowest, picture.height - margin)};
    mark.Place().SetPosition({place.x, FreeHeight(camera, mark, place, lowest, picture.height - margin), 0});
}

}   // namespace PZ
