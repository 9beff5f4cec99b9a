/*
 * Checks what is hung onto objects during play: effects that follow a player or the ball, marks on
 * the ground, ball trails and events on animation clips. Effects and AnimationHelper are reached
 * through shared instances, so each test builds its own game and runs frames with Step where a
 * result needs time. Most checks look at the object tree, because an effect that has ended must
 * also be gone from its target.
 */
#include "game/level/effects/Effects.h"

#include <gtest/gtest.h>

#include "game/level/SceneSetting.h"
#include "game/level/effects/AnimationHelper.h"
#include "game/level/effects/Ball.h"
#include "tests/game/OpenedGame.h"

TEST(Effects, EachIdShipsPlaysAndIsParkedAgain) {
    OpenedGame game;
    game.ReachStartPage();
    Effects& effects = Effects::Instance();
    rt::Object& player = rt::Object::Create("player");
    // Runs up to EffectMax, so an effect added to the enumeration is covered without a change
    // here. Number 0 is left out.
    for (int number = 1; number < static_cast<int>(EffectID::EffectMax); ++number) {
        const auto id = static_cast<EffectID>(number);
        SCOPED_TRACE(Effects::NameOf(id));
        ASSERT_TRUE(effects.AttachEffect(id, player, true));
        game.Step(3, 2);
        // VFX_tackle_mark2 is the exception: it attaches like the others but does not count as
        // playing.
        EXPECT_EQ(effects.IsPlaying(id), id != EffectID::VFX_tackle_mark2);
        effects.Stop(id);
        EXPECT_FALSE(effects.IsPlaying(id));   // else every later kick would have its buff
        EXPECT_EQ(player.ChildCount(), 0);
    }
}

TEST(Effects, OneThatDiedWithItsTargetComesAnewAndANewOneCanReplaceTheOld) {
    OpenedGame game;
    game.ReachStartPage();
    Effects& effects = Effects::Instance();
    // Destroys the target through the effect's parent, so the effect goes down with it and nobody
    // has called Stop. The instance must notice this by itself.
    effects.AttachEffect(EffectID::fx_power_buff, rt::Object::Create("old ball"), true)
        ->Parent()
        ->DestroyNow();
    EXPECT_FALSE(effects.IsPlaying(EffectID::fx_power_buff));

    rt::Object& ball = rt::Object::Create("ball");
    effects.AttachEffect(EffectID::fx_power_buff, ball, true);
    EXPECT_TRUE(effects.IsPlaying(EffectID::fx_power_buff));
    // With the last argument true, the new effect ends the one that is already on the ball.
    effects.AttachEffect(EffectID::fx_curve_buff, ball, true, 1, true);
    EXPECT_FALSE(effects.IsPlaying(EffectID::fx_power_buff));
    EXPECT_TRUE(effects.IsPlaying(EffectID::fx_curve_buff));

    effects.AttachAutoShootEffect(ball);
    // No frame passes between clearing and attaching again. Exactly one child afterwards means
    // that the old effect is gone and that the clearing did not take the new one too.
    effects.Clear();
    effects.AttachAutoShootEffect(ball);   // in the same frame
    game.Step();
    ASSERT_EQ(ball.ChildCount(), 1);
    EXPECT_EQ(ball.Child(0).Name(), "VFX_figure_red");
}

TEST(Effects, TheGroundTakesMarksOfBallAndTackles) {
    OpenedGame game;
    game.ReachStartPage();
    Effects& effects = Effects::Instance();
    rt::Object &match = rt::Object::Create("match"), &player = rt::Object::Create("player");
    constexpr int begin = 100;
    effects.TryAttachTackleEffect(match, player, begin);
    // Looks the mark up on each call and reads its length from the y scale.
    const auto length = [&] { return match.Find("VFX_tackle_mark2/mark")->Place().LocalScale().y; };
    // Runs one frame per place, since the mark grows from where the player is in each frame.
    const auto slide = [&](std::initializer_list<rt::Vec3> places) {
        for (const rt::Vec3 place : places) {
            player.Place().SetPosition(place);
            game.Step();
        }
    };
    // The mark gets 0.9 of length per unit: 2 units straight along x give 1.8. The step to (3, 0,
    // 0.4) turns off by about 22 degrees and ends it, so even the far place on the old line adds
    // nothing.
    slide({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0.4f}, {9, 0, 0}});
    EXPECT_NEAR(length(), 1.8, 1e-3) << "until he turned";

    // The tackle began at 100. Taking back to 150 leaves its mark alone, to 110 shortens it to
    // where the player now is (1 unit, 0.9), and to 99, before it began, removes it.
    effects.TakeBackTackleMarks(begin + 50);
    slide({{9, 0, 0}});
    EXPECT_NEAR(length(), 1.8, 1e-3) << "of an earlier tackle";
    player.Place().SetPosition({1, 0, 0});
    effects.TakeBackTackleMarks(begin + 10);
    slide({{1, 0, 0}});
    EXPECT_NEAR(length(), 0.9, 1e-3) << "he is still on his way";
    effects.TakeBackTackleMarks(begin - 1);
    game.Step();
    EXPECT_EQ(match.ChildCount(), 0);

    // On the beach a tackle leaves no mark. A ball at height 0.25 is too high to throw up sand,
    // one at 0.1 does, and the sand is placed at 0.01 whatever the height of the ball.
    SceneSetting::currentStadiumName() = "beach_ingame";
    effects.TryAttachTackleEffect(match, player, begin);
    effects.TryAttachBallImpactVFX(match, {3, 0.25f, 4}, true);
    EXPECT_EQ(match.ChildCount(), 0);
    effects.TryAttachBallImpactVFX(match, {3, 0.1f, 4}, true);
    EXPECT_EQ(match.Find("fx_sand_big")->Place().Position(), (rt::Vec3{3, 0.01f, 4}));
}

TEST(BallTrails, TheWornOneReplacesTheOwnAndThinsOutWhileASwipeIsAwaited) {
    OpenedGame game;
    game.ReachStartPage();
    auto& ball = game.Add<Ball>();
    const auto& own = ball.Owner().Add<rt::TrailRenderer>();
    const auto& worn = rt::Object::Create("worn", ball.Owner()).Add<rt::TrailRenderer>();
    using enum Ball::EnableTrailRenderer;
    // The columns are the type, whether the worn trail is asked for, and whether the own and the
    // worn one then show. EnableExtra swaps the own trail for the worn one, while EnableAll shows
    // it in addition.
    for (const auto& [type, asksWorn, showsOwn, showsWorn] : {std::tuple{EnableAll, false, true, false},
                                                              {EnableAll, true, true, true},
                                                              {EnableExtra, true, false, true},
                                                              {DisableAll, true, false, false}}) {
        ball.Init(&worn.Owner(), type);
        ball.EnableTrail(true, asksWorn);
        EXPECT_EQ(own.IsActiveAndEnabled(), showsOwn);
        EXPECT_EQ(worn.IsActiveAndEnabled(), showsWorn);
    }
    // Three frames take the opacity from 1 to 0.125, which is a halving per frame; such powers of
    // two are exact, so no tolerance is needed. The last round above has hidden both trails, but
    // the colour is still kept up.
    for (int frame = 0; frame < 3; ++frame) ball.UpdateTrail(true);
    EXPECT_EQ(worn.startColor.a, 0.125f);
    ball.ResetTrail();
    EXPECT_EQ(worn.startColor.a, 1);
}

TEST(AnimationEvents, EachRegistrationHearsOnlyItsOwnOnASharedClip) {
    TestGame game;
    const auto clip = rt::Clip::Read(R"({"length": 1.2})", "wave.json");
    rt::Assets::Provide("wave.json", clip);
    std::string heard;
    std::vector<AnimationEventInfo> calls;
    game.ExpectError("call back time set error");
    // All three animators play the same clip, and c asks for 1.5 s in a clip of 1.2 s. That is
    // reported as an error, yet c is still called.
    for (const auto& [letter, seconds] : {std::pair{'a', 0.5f}, {'b', 0.5f}, {'c', 1.5f}}) {
        auto& animator = game.Add<rt::Animator>();
        animator.states = {{"wave", clip}};
        animator.Play("wave");
        // The vector may move its elements as it grows, so calls[0] can have another address at
        // its removal than at its registration. The letter is copied into the callback, which
        // outlives this round of the loop.
        calls.emplace_back(animator, "wave", seconds,
                           [&heard, letter = letter](const auto&) { heard += letter; });
        AnimationHelper::Instance().AddAnimationEvent(calls.back());
    }
    AnimationHelper::Instance().RemoveAnimationEvent(calls[0]);
    // Three steps of 0.41 s make 1.23 s, just past the end of the clip, so each remaining event
    // has come due.
    game.Step(3, 0.41);
    EXPECT_EQ(heard, "bc");
    EXPECT_EQ(clip->Events().size(), 2);
}
