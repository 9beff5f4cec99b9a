/*
 * Plays short matches with bots until a poor player loses the ball, and checks what the replay
 * makes of that. The frames and touches go to MissStory::Read, which finds the kicker, the ball's
 * way and the men who took it. From this the second test builds a MissMotif and asks MissViewOf
 * for a view in which the important things must be seen. The first test needs no played match: it
 * feeds hand-written touches over a hundred copies of one frame.
 */
#include "game/match/replay/MissView.h"

#include <gmock/gmock.h>

#include <memory>

#include "football/Match.h"
#include "football/link/Frame.h"
#include "football/link/Samples.h"
#include "game/level/Court.h"
#include "game/match/replay/MissStory.h"
#include "game/match/replay/Sight.h"
#include "runtime/core/Format.h"
#include "tools/common/ShippedMotions.h"
#include "tools/common/bots/Bots.h"

namespace {

using Touches = std::vector<ReplayManager::Touch>;

/// The last kick of a level that a poor player has lost, as the game records it.
struct LostKick {
    // Frames and touches both begin after the last answer, since each new answer replaces the
    // whole struct.
    std::vector<EngineFrame> frames;
    Touches touches;
    int kicker = 0;
    bool isShot = false;
};

// Plays one level with a bot of the Blind habit. The same seed sets up the level and the dice.
// Gives nothing when the level was won or when no touch followed the last answer.
std::optional<LostKick> LoseKick(const football::Sample& sample, unsigned seed) {
    using football::Op, football::Phase;
    const auto match = std::make_unique<football::Match>();
    match->Start(football::MakeSample(sample, seed));
    football::FrameWriter writer;
    writer.Begin(match->Now(), match->Settings());
    bots::Dice dice(seed);
    LostKick lost;
    while (match->Now().play.phase != Phase::Over) {
        if (match->Now().play.phase == Phase::Halted) {
            const auto reply = bots::Answer(bots::Habit::Blind, bots::SightOf(*match), dice);
            // The assignment names two members, so the lists of frames and touches start out empty
            // again. Whatever happened before this answer is dropped, and after the loop only the
            // last kick is left.
            lost = {.kicker = match->Now().play.question.player,
                    .isShot = reply.kind == football::Reply::Shot};
            match->Answer(reply);
        }
        if (!match->Step()) break;
        const auto bytes = writer.Write(match->Now(), match->Settings());
        // The frame is written and read back as bytes, which is the form in which the replay gets
        // it.
        lost.frames.emplace_back(std::span(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
        // A LastTouch report names its man in values[0]; a BallTouch names nobody and is stored
        // with -1. Both keep the number of the frame in which they came.
        for (const football::Report& report : match->Events())
            if (report.op == Op::BallTouch || report.op == Op::LastTouch)
                lost.touches.push_back(
                    {match->Now().frame, report.op == Op::LastTouch ? report.values[0] : -1});
    }
    return match->Now().play.won || lost.touches.empty() ? std::nullopt : std::optional(lost);
}

}   // namespace

// Each case lists touches as frame and man, and says where the story must end. In the first one he
// kicks in frame 10 and man 15 has the ball in frame 30, so the way lasts 20 frames and the
// clearances at 50 and 60 count for nothing.
TEST(MissStory, EndsWhereTheBallWasLostAndNotWhereItWentOn) {
    struct Case {
        const char* what;
        Touches touches;
        // A frame number; 0 where nothing was told. In "wide" it is 45, which makes the way 45 -
        // 10 = 35 frames long.
        int end;   // as the commentator has told it
        int kicker, lasts;
        std::vector<int> takers;
        bool isHeld;
        // The man who was asked for the kick. With -1 the story must find the kicker by itself: in
        // the last case that is 7, named in frame 20, whose ball leaves in frame 25 and is taken
        // in frame 40, 15 frames later.
        int asked = 9;
        MissStory::End how = MissStory::End::Taken;
        int turned = -1;   // after so many frames; -1: at the end
    };
    using enum MissStory::End;
    // Men 0 to 10 are his mates, the others the opponents; he is 9 and kicks in frame 10.
    const Case cases[] = {
        {"cut out, then cleared", {{10}, {30}, {30, 15}, {50}, {60, 16}}, 0, 9, 20, {15}, true},
        {"a mate had it first", {{10}, {20, 7}, {20}, {40, 15}, {40}}, 0, 9, 30, {15}, true},
        {"told before he touches", {{10}, {30, 15}, {30}}, 0, 9, 20, {15}, true},
        {"turned, then held by the keeper",
         {{10}, {20}, {20, 15}, {35, 11}, {35}},
         35,
         9,
         25,
         {15, 11},
         true,
         9,
         Taken,
         10},
        {"turned, then out", {{10}, {20, 15}, {20}}, 45, 9, 35, {15}, false, 9, Out, 10},
        {"parried by the keeper, then out", {{10}, {20, 11}, {20}}, 45, 9, 35, {11}, false, 9, Out, 10},
        {"wide", {{10}}, 45, 9, 35, {}, false, 9, Out},
        {"off the post", {{10}, {40, 15}}, 30, 9, 30, {}, false, 9, Woodwork, 20},
        {"a mate stood offside", {{10}, {40, 7}}, 40, 9, 30, {7}, true, 9, Offside},
        {"nobody got there", {{10}}, 0, 9, 90, {}, false},
        {"a penalty that went in", {{10, 12}, {10}}, 0, 12, 90, {}, false},
        {"nobody has kicked", {{-5, 12}}, 0, -1, -1, {}, false},
        {"lost before he was asked", {{10, 3}, {20, 7}, {25}, {40, 15}}, 0, 7, 15, {15}, true, -1},
    };
    football::FrameWriter writer;
    const auto match = std::make_unique<football::Match>();
    match->Start(football::MakeSample(football::Samples()[0], 1));
    writer.Begin(match->Now(), match->Settings());
    const auto bytes = writer.Write(match->Now(), match->Settings());
    const EngineFrame still(std::span(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
    std::vector<EngineFrame> frames;
    // Frames 0 to 100 differ in their number alone, so the results can depend only on the touches.
    // A ball that nobody takes runs to the end: 100 - 10 = 90 frames.
    for (int number = 0; number <= 100; ++number) frames.push_back(still.Renumbered(number));
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const MissStory story = MissStory::Read(frames, c.touches, c.asked, c.end, c.how);
        EXPECT_EQ(story.kicker, c.kicker);
        // The way holds one place more than the frames it lasts. Without a kick it is empty, which
        // gives -1.
        EXPECT_EQ(std::ssize(story.way) - 1, c.lasts);
        std::vector<int> takers;
        for (const MissStory::Taker& taker : story.takers) takers.push_back(taker.man);
        EXPECT_EQ(takers, c.takers);
        EXPECT_EQ(story.isHeld, c.isHeld);
        // Where a case names no turn, the turn falls on the end of the way, or on 0 when the way
        // is empty.
        EXPECT_EQ(int(story.turned), c.turned < 0 ? std::max(c.lasts, 0) : c.turned);
        EXPECT_EQ(story.run.empty(), c.how != Offside);
    }
}

// Checks three things for each lost kick: that the view holds all it must, that it gives way to a
// mascot, and that the ball seldom crosses the picture against the side that was asked for. The
// last two are judged by their share over all misses.
TEST(MissView, HoldsTheWayOfTheBallWhoHasItAndTheGoalAfterAShot) {
    UseShippedMotions();
    int misses = 0, sides = 0, mirrored = 0, mascots = 0, covers = 0;
    for (const football::Sample& sample : football::Samples())
        for (const unsigned seed : {1, 2, 3}) {
            const auto lost = LoseKick(sample, seed);
            if (!lost) continue;
            const MissStory story = MissStory::Read(lost->frames, lost->touches, lost->kicker, 0);
            // Only a shot sets goalAt to the goal line; after any other kick it stays 0, and the
            // goal posts need not be seen.
            MissMotif motif{.man = Footage::Read({&story.kick, 1}, false).moments[0].men[story.kicker],
                            .way = story.way,
                            .goalAt = lost->isShot ? Court::pitchHalfW : 0};
            for (const MissStory::Taker& taker : story.takers)
                motif.takers.push_back(Footage::Read({&taker.then, 1}, false).At(0, taker.man));
            // A held ball ends with its last taker, so a held story needs at least one. Otherwise
            // a figure is set round the ball's last place.
            motif.end = story.isHeld ? motif.takers.back() : Figure::Round(story.way.back());
            ++misses;
            for (const auto& [shape, covered, slope] :
                 {std::tuple(0.56f, 0.36f, 0.f), {0.56f, 0.5f, 0.f}, {1.6f, 0.45f, 1 / 7.f}}) {
                SCOPED_TRACE(
                    rt::Format("{0}, seed {1}, shape {2}, covered {3}", sample.name, seed, shape, covered));
                rt::View view = MissViewOf(motif, shape, covered, slope);
                view.size = {1000 * shape, 1000};
                const auto isSeen = [&](rt::Vec3 place) {
                    // A place counts as seen when it lies before the eye, inside the picture and
                    // above the covered strip at the bottom. The strip's edge may slope: with
                    // shape 1.6, covered 0.45 and slope 1/7 it rises from 0.34 at the left to 0.56
                    // at the right.
                    const rt::Vec3 seen = view.ToViewport(place);
                    return seen.z > 0 && seen.x > 0 && seen.x < 1 && seen.y < 1 &&
                           seen.y > covered + slope * shape * (seen.x - 0.5f);
                };
                EXPECT_TRUE(isSeen(story.way.back()));
                for (const Figure& taker : motif.takers) {
                    EXPECT_TRUE(isSeen(taker.skull) && isSeen(taker.feet[0]));
                    EXPECT_GT(view.PixelsPerMetre(view.ToPixels(taker.hips).z), 25);   // he may bend for it
                }
                EXPECT_TRUE(!lost->isShot || std::ranges::all_of(Court::GoalPosts, isSeen));
                // A mascot comes to stand right before that eye.
                const rt::Vec3 there = view.position + view.rotation * rt::Vec3{0, 0, 2.5f},
                               half{0.8f, 1.2f, 0.8f};
                motif.things = {{there - half, there + half}};
                const rt::View other = MissViewOf(motif, shape, covered, slope);
                const rt::Vec3 ahead = other.rotation * rt::Vec3{0, 0, 1};
                const Aim aim{std::atan2(ahead.x, ahead.z), std::asin(ahead.y),
                              std::tan(other.fieldOfView / 2 * degree)};
                ++mascots;
                // The box counts as a cover when it fills more than a twentieth of the new
                // picture.
                covers += Outline(Sight(other.position, aim, shape), motif.things[0]).AreaInPicture() > 0.05f;
                // The box must be gone before the next plans, or they would dodge it as well.
                motif.things.clear();
                for (const float side : {-1.f, 1.f}) {
                    motif.leans = side;
                    view = MissViewOf(motif, shape, covered, slope);
                    view.size = {1000 * shape, 1000};
                    ++sides;
                    // Multiplied by the side, the ball's way across the picture is positive when
                    // it goes as asked. Less than -0.05 is a clear run the other way, so nearly
                    // upright ways are not counted.
                    mirrored +=
                        side * (view.ToViewport(story.way.back()).x - view.ToViewport(story.way.front()).x) <
                        -0.05f;
                }
            }
        }
    EXPECT_GT(misses, 10);
    EXPECT_LT(covers, 0.1f * static_cast<float>(mascots)) << "where it leaves no other place";
    EXPECT_LT(mirrored, 0.2f * static_cast<float>(sides)) << "his swipe went to the other side";
}
