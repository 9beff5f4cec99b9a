/*
 * Plays goals with bots, plans their replays with PlanShots and judges the pictures as a viewer
 * would. PlayGoals delivers footage cut to the time around each goal, GoalStory::Read finds the
 * pass, the strike and the men in it, and ShotsOf plans the first film or the one after it. Each
 * picture then becomes a view, in which helpers measure who is large, what hides the ball and
 * whether it seems to miss. Many limits are shares over all goals or pictures, so a single poor
 * one does not fail a test. The last test reads stories from made-up footage.
 */
#include "game/match/replay/ShotPlan.h"

#include <gtest/gtest.h>

#include <memory>

#include "football/Match.h"
#include "football/link/Frame.h"
#include "football/link/Samples.h"
#include "game/level/Court.h"
#include "runtime/core/Format.h"
#include "tools/common/ShippedMotions.h"
#include "tools/common/ShownPicture.h"
#include "tools/common/bots/Bots.h"

namespace {

using Kind = ReplayShot::Kind;

// One scored level, ready for GoalStory::Read. The goal is an index into the cut footage, not into
// the whole match.
struct PlayedGoal {
    std::string what;
    Footage footage;
    int goal = 0, scorer = -1;
};

/// As the game records it. None when the level ends otherwise.
std::optional<PlayedGoal> PlayGoal(const football::Sample& sample, unsigned seed, bots::Habit habit) {
    using football::Phase;
    // At most so many frames are kept from before the goal.
    constexpr size_t recorded = 500;
    const auto match = std::make_unique<football::Match>();
    match->Start(football::MakeSample(sample, seed));
    football::FrameWriter writer;
    writer.Begin(match->Now(), match->Settings());
    std::vector<EngineFrame> frames;
    bots::Dice dice(seed);
    int goal = 0;
    // The level is played on after the goal until it is over, so the footage holds the cheering
    // too.
    while (match->Now().play.phase != Phase::Over) {
        if (match->Now().play.phase == Phase::Halted)
            match->Answer(bots::Answer(habit, bots::SightOf(*match), dice));
        if (!match->Step()) break;
        const auto bytes = writer.Write(match->Now(), match->Settings());
        frames.emplace_back(std::span(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
        // Only the first frame that knows of a goal is noted; later ones are recorded and passed
        // over. That also makes Celebrate run once.
        if (goal || !match->Now().play.goalFrame) continue;
        goal = static_cast<int>(frames.size()) - 1;
        match->Celebrate(std::array<float, 5>{});
    }
    if (!goal || !match->Now().play.won) return std::nullopt;
    // With the goal at frame 620 the cut starts at 120 and the goal becomes 500. With the goal at
    // 300 the maximum keeps the unsigned difference from going below 0: the cut starts at 0 and
    // the goal stays 300.
    const size_t first = std::max<size_t>(goal, recorded) - recorded;
    return PlayedGoal{.what = rt::Format("{0}, seed {1}", sample.name, seed),
                      .footage = Footage::Read(std::span(frames).subspan(first), false),
                      .goal = goal - static_cast<int>(first),
                      .scorer = match->Now().play.scorer};
}

// Up to five goals from each of eight situations, 40 at most. Seeds run from 1 to 59 until five
// are found, so a situation in which the bot seldom scores gives fewer. The seeds are fixed, so
// each test that calls this with the same habit plays the same levels.
std::vector<PlayedGoal> PlayGoals(bots::Habit habit = bots::Habit::Cheap) {
    constexpr int ofEach = 5;
    UseShippedMotions();
    std::vector<PlayedGoal> goals;
    for (const char* name : {"edge of the box", "left wing", "right half-space", "thirty metres out",
                             "midfield", "free kick", "corner", "penalty"}) {
        int found = 0;
        for (unsigned seed = 1; seed < 60 && found < ofEach; ++seed)
            if (auto goal = PlayGoal(football::FindSample(name), seed, habit))
                goals.push_back(std::move(*goal)), ++found;
    }
    return goals;
}

// The picture as a view 1000 pixels high, without roll. Its width follows from the aspect, so
// places can be measured as shares of the picture.
rt::View ViewOf(const ReplayPicture& picture, float aspect) {
    return {.position = picture.eye,
            .rotation = rt::Quat::Euler(picture.pitch, picture.yaw, 0),
            .fieldOfView = picture.lens,
            .size = {1000 * aspect, 1000}};
}

/// The first plan, or the one for him who has seen that.
std::vector<ReplayShot> ShotsOf(const PlayedGoal& goal, const GoalStory& story, float aspect, int turn) {
    // The second plan is told of the first, so the first must be made even when only the second is
    // wanted.
    const auto first = PlanShots(goal.footage, story, aspect);
    return turn == 0 ? first : PlanShots(goal.footage, story, aspect, {}, first);
}

/// How far the eye stands beside the ball's way to the goal: more than 0 on one side, less on the other.
float AsideOf(const PlayedGoal& goal, const GoalStory& story, rt::Vec3 eye) {
    // Heights drop out of the result: it is the distance in metres from the line on the ground.
    // With a way along +x, an eye 5 m ahead of the kick and 3 m towards +z gives 3, and its mirror
    // image gives -3.
    const rt::Vec3 kick = goal.footage.moments[story.strike].ball,
                   way = goal.footage.moments[story.goal].ball - kick;
    return rt::Cross(eye - kick, rt::Normalized(rt::Vec3{way.x, 0, way.z})).y;
}

/// A ball in the net that is seen beside the goal, or over it.
bool SeemsToMiss(const rt::View& view, rt::Vec3 ball) {
    // A ball outside the goal cannot seem to miss in this sense, so real misses and balls on their
    // way are left out.
    if (!Court::IsPointInGoal(ball)) return false;
    // A point in the plane of the goal line, at one of the two posts. Ball and posts are compared
    // at the ball's own height, so a high or low eye does not shift them against each other.
    const auto corner = [&](float height, float side) {
        return view.ToViewport({Court::pitchHalfW, height, side * Court::goalHalfWidth});
    };
    const rt::Vec3 seen = view.ToViewport(ball), left = corner(ball.y, -1), right = corner(ball.y, 1),
                   barLeft = corner(Court::goalHeight, -1), barRight = corner(Court::goalHeight, 1);
    if (std::min({seen.z, left.z, right.z}) < 0.3f) return false;   // the eye stands in the goal's line
    // The bar runs aslant in a picture taken from the side, so its height is taken right above the
    // ball. With its ends at (0.2, 0.6) and (0.6, 0.8), a ball at x 0.4 has the bar at 0.7, and a
    // ball seen at 0.75 would seem to go over.
    const float bar = rt::Lerp(barLeft.y, barRight.y, (seen.x - barLeft.x) / (barRight.x - barLeft.x));
    // Seen from behind the goal the posts change places, hence the smaller and the larger of the
    // two.
    return seen.x < std::min(left.x, right.x) || seen.x > std::max(left.x, right.x) || seen.y > bar;
}

/// What men do to a picture. The large ones are those who outdo all whom it is about.
struct Others {
    bool hideBall = false, areLarge = false, haveNoHead = false;

    Others(const rt::View& view, const Footage::Moment& now, const ReplayShot& shot, const GoalStory& story) {
        // The share of the picture's height that a man takes up, by ShownPicture's measure.
        const auto heightOf = [&](int man) { return ShownPicture::HeightOf(view, now.men[man]); };
        // Nobody is large below 0.3 of the picture. If the tallest man whom it is about takes 0.4,
        // the limit rises to 1.25 * 0.4 = 0.5. The passer counts among them only in the shot of
        // the pass.
        float large = 0.3f;
        for (int man = 0; man < std::ssize(now.men); ++man)
            if (story.IsAbout(man) || (shot.kind == Kind::Pass && man == story.passer))
                large = std::max(large, 1.25f * heightOf(man));
        for (int man = 0; man < std::ssize(now.men); ++man) {
            // Men whom the shot leaves out are not drawn, so they can spoil nothing.
            if (std::ranges::count(shot.hidden, man) > 0) continue;
            const rt::Vec3 hips = view.ToViewport(now.men[man].hips),
                           head = view.ToViewport(now.men[man].skull);
            // This takes in the men whom the story is about: a striker can hide the ball as well
            // as anybody.
            hideBall |= now.men[man].Hides(now.ball, view.position);
            areLarge |= heightOf(man) > large;
            // Hips inside the picture with the head above its upper edge: a body cut off at the
            // neck, close before the eye.
            haveNoHead |= hips.z > 0.3f && hips.x > 0 && hips.x < 1 && hips.y < 1 && head.y > 1;
        }
    }
};

/// Pictures in a row.
struct Streak {
    int now = 0, longest = 0;
    // A picture that does not go on sets the run to 0 but leaves the longest one. Yes, yes, no,
    // yes gives a longest run of 2.
    void Add(bool goesOn) { longest = std::max(longest, now = goesOn ? now + 1 : 0); }
};

}   // namespace

// Measures every sixth picture of each film, in two upright shapes and once for a viewer who asks
// again. The shares are reckoned over all goals of one shape and turn.
TEST(ShotPlan, ShowsAGoalAsABroadcastDoes) {
    constexpr int everySoMany = 6;
    const auto goals = PlayGoals();
    ASSERT_GE(goals.size(), 28u);
    for (const auto& [aspect, turn] : {std::pair(9 / 16.f, 0), {9 / 16.f, 1}, {3 / 4.f, 0}}) {
        int pictures = 0, large = 0, muchLawn = 0, balls = 0;
        for (const PlayedGoal& goal : goals) {
            SCOPED_TRACE(rt::Format("{0}, turn {1}", goal.what, turn));
            const auto story = GoalStory::Read(goal.footage, goal.goal, goal.scorer);
            ASSERT_TRUE(story);
            const auto shots = ShotsOf(goal, *story, aspect, turn);
            // A film has four shots, and one more at its start when there was a pass to show.
            ASSERT_EQ(shots.size(), shots.front().kind == Kind::Pass ? 5u : 4u);
            float left = 0, right = 0;
            for (const ReplayShot& shot : shots) {
                EXPECT_GT(shot.Seconds(), 0.8f);
                EXPECT_LT(shot.Seconds(), 3.4f);
                // The pass and the scorer may be seen from either side; the shots between them
                // must keep to one side of the ball's way.
                if (shot.kind != Kind::Pass && shot.kind != Kind::Scorer) {
                    const float aside = AsideOf(goal, *story, shot.pictures[0].eye);
                    // Both bounds start at 0, so the smaller of the two distances tells how far
                    // the cameras stray across the line. Eyes at -6, -4 and 1 m give 1 and pass;
                    // with 3 m instead of 1 it fails.
                    left = std::min(left, aside), right = std::max(right, aside);
                }
                for (size_t place = 0; place < shot.pictures.size(); place += everySoMany) {
                    const ReplayPicture& picture = shot.pictures[place];
                    // A picture may fall between two moments; the cast takes the earlier one.
                    const Footage::Moment& now = goal.footage.moments[size_t(picture.moment)];
                    const auto shown = ShownPicture::Of(ViewOf(picture, aspect), now.men, now.ball);
                    ++pictures;
                    large += shown.largestMan >= 0.25f;
                    muchLawn += shown.lawn > 0.5f;
                    balls += shot.kind != Kind::Scorer && shown.hasBall;
                    // A ball slower than 1 m/s in the shot of the strike has not been struck yet.
                    const bool isRunUp = shot.kind == Kind::Strike && rt::Length(now.velocity) < 1;
                    EXPECT_TRUE(shown.hasBall || !isRunUp) << "he runs up to a ball that nobody sees";
                }
            }
            EXPECT_LT(std::min(-left, right), 2) << "two cameras see the ball go opposite ways";
        }
        EXPECT_GT(large, 0.95f * float(pictures));
        EXPECT_LT(muchLawn, 0.02f * float(pictures));
        // Shots of the scorer never add to the balls but do count among the pictures, so the true
        // share in the other shots is higher than 0.6.
        EXPECT_GT(balls, 0.6f * float(pictures));
    }
}

// In the shot that follows the ball, the striker must be in the picture at the moment he strikes.
// Otherwise the ball would seem to come from nowhere.
TEST(ShotPlan, FollowsTheBallFromTheManWhoStrikesIt) {
    constexpr float aspect = 9 / 16.f;
    std::vector<PlayedGoal> goals = PlayGoals();
    std::ranges::move(PlayGoals(bots::Habit::Plain), std::back_inserter(goals));
    for (const PlayedGoal& goal : goals)
        for (const int turn : {0, 1}) {
            const auto story = GoalStory::Read(goal.footage, goal.goal, goal.scorer);
            ASSERT_TRUE(story);
            const auto shots = ShotsOf(goal, *story, aspect, turn);
            const auto way = std::ranges::find(shots, Kind::Way, &ReplayShot::kind);
            // The first picture at or after the strike, as the pictures' moments need not hit that
            // frame exactly.
            const auto touch = std::ranges::find_if(way->pictures, [&](const ReplayPicture& picture) {
                return picture.moment >= float(story->strike);
            });
            const Figure& striker = goal.footage.At(story->strike, story->striker);
            // Halfway between hips and skull: his chest must be inside, while his feet or head may
            // be cut.
            const rt::Vec3 seen =
                ViewOf(*touch, aspect).ToViewport(rt::Lerp(striker.hips, striker.skull, 0.5f));
            EXPECT_TRUE(seen.z > 0 && seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1)
                << goal.what << ", turn " << turn << ": " << seen.x << " " << seen.y;
        }
}

// Counts films, not pictures. A fault that lasts a moment is forgiven, and only one that goes on
// for a whole run of pictures spoils its film.
TEST(ShotPlan, NothingSpoilsItsPictures) {
    constexpr int noticed = 12, longHidden = 30;   // pictures in a row
    std::vector<PlayedGoal> goals = PlayGoals();
    std::ranges::move(PlayGoals(bots::Habit::Plain), std::back_inserter(goals));
    for (const auto& [aspect, turn] : {std::pair(9 / 16.f, 0), {9 / 16.f, 1}, {16 / 9.f, 0}}) {
        SCOPED_TRACE(rt::Format("{0}, turn {1}", aspect, turn));
        int seemMissed = 0, unseen = 0, barred = 0;   // films
        for (const PlayedGoal& goal : goals) {
            const auto story = GoalStory::Read(goal.footage, goal.goal, goal.scorer);
            ASSERT_TRUE(story);
            // The runs last for the whole film, across the cuts between its shots. Declared inside
            // the loop over the shots, they would lose a fault that goes on after a cut.
            Streak missed, hidden, before;
            bool hasBody = false;
            for (const ReplayShot& shot : ShotsOf(goal, *story, aspect, turn))
                for (const ReplayPicture& picture : shot.pictures) {
                    const rt::View view = ViewOf(picture, aspect);
                    const Footage::Moment& now = goal.footage.moments[size_t(picture.moment)];
                    const Others others(view, now, shot, *story);
                    const bool followsBall = shot.kind == Kind::Way || shot.kind == Kind::Net;
                    // In shots that do not follow the ball this adds a picture without fault,
                    // which ends the run.
                    missed.Add(followsBall && SeemsToMiss(view, now.ball));
                    hidden.Add(followsBall && others.hideBall);
                    before.Add(others.areLarge);
                    // No run is needed here: a single picture with a headless body fails the test.
                    hasBody |= others.haveNoHead;
                }
            seemMissed += missed.longest >= noticed;
            unseen += hidden.longest >= longHidden;
            barred += before.longest >= noticed;
            EXPECT_FALSE(hasBody) << goal.what << ": somebody stands before it without his head";
        }
        // With 80 goals the limit is 3.2, so three such films pass and a fourth fails. For men who
        // bar the view it is 6.4, so six pass.
        EXPECT_LT(seemMissed, 0.04f * float(goals.size()));
        EXPECT_LT(unseen, 0.04f * float(goals.size()));
        EXPECT_LT(barred, 0.08f * float(goals.size()));
    }
}

// The second film must look from a clearly different direction in the shots of the pass, the
// strike and the scorer. The last picture of each shot stands for the whole.
TEST(ShotPlan, WhoAsksForAnotherViewGetsOne) {
    constexpr float least = 30;   // degrees
    for (const PlayedGoal& goal : PlayGoals()) {
        const auto story = GoalStory::Read(goal.footage, goal.goal, goal.scorer);
        ASSERT_TRUE(story);
        const auto first = ShotsOf(goal, *story, 1.6f, 0), other = ShotsOf(goal, *story, 1.6f, 1);
        for (const Kind kind : {Kind::Pass, Kind::Strike, Kind::Scorer}) {
            const auto one = std::ranges::find(first, kind, &ReplayShot::kind),
                       two = std::ranges::find(other, kind, &ReplayShot::kind);
            // A goal without a pass has no such shot to compare.
            if (one == first.end() || two == other.end()) continue;
            const float turn = one->pictures.back().yaw - two->pictures.back().yaw;
            // The remainder takes the short way round the circle: yaws of 350 and 10 differ by
            // 340, which becomes -20, and that is not enough.
            EXPECT_GT(std::abs(std::remainder(turn, 360.f)), least) << goal.what << ", shot " << int(kind);
        }
    }
}

// Builds footage in which the touches are known, and checks who is named for them. Three touches
// give 150 moments, so the goal at 140 falls into the last man's time on the ball.
TEST(ShotPlan, TellsWhoPassedWhoStruckAndWhoHeldIt) {
    /// A ball that men at 0, 1, 2 ... m from the goal pass on, each after half a second; the last one keeps
    /// it.
    const auto play = [](std::vector<int> men, int attackers, bool isTurned) {
        Footage footage{.attackers = {0, attackers}, .defenders = {attackers, 6}, .isTurned = isTurned};
        rt::Vec3 ball{30, 0.1f, 0};
        for (size_t touch = 0; touch < men.size(); ++touch)
            for (int moment = 0; moment < 50; ++moment) {
                Footage::Moment now{
                    .ball = ball, .velocity = {touch % 2 ? 12.f : 25.f, 0, 0}, .men = std::vector<Figure>(6)};
                for (int man = 0; man < 6; ++man) {
                    // The first man after the attackers waits at x 54 as the keeper; the others
                    // stand at -50 to -45. The ball runs only from 30 to 45, so nobody is near it
                    // by chance.
                    const rt::Vec3 place{man == attackers ? 54.f : -50.f + float(man), 1, 0};
                    now.men[man] = {place, place, {place, place}, {place, place}};
                }
                // Just one foot is put to the ball, in the first of each man's 50 moments. The
                // touches therefore lie at 0, 50 and 100.
                if (moment == 0) now.men[men[touch]].feet[0] = ball;
                footage.moments.push_back(now);
                ball.x += 0.1f;
            }
        return footage;
    };
    // Men 0 to 3 attack, 4 and 5 defend. Man 2 passes at 50, man 3 strikes at 100, and since no
    // scorer is told the striker is the one who cheers.
    const Footage goal = play({1, 2, 3}, 4, false);
    const auto story = GoalStory::Read(goal, 140, -1);
    ASSERT_TRUE(story);
    EXPECT_EQ(std::tuple(story->passer, story->striker, story->keeper, story->celebrant),
              std::tuple(2, 3, 4, 3));
    EXPECT_EQ(std::pair(story->pass, story->strike), std::pair(50, 100));
    // The scorer is told to be 2 although 3 was on the ball later. The story goes back to the
    // touch of 2 at 50 and takes that as the strike.
    const auto turned = GoalStory::Read(goal, 140, 2);
    ASSERT_TRUE(turned);
    EXPECT_EQ(std::tuple(turned->strike, turned->striker, turned->celebrant), std::tuple(50, 2, 2))
        << "a mate was near when a defender turned his shot";
    // An own goal: defender 5 has the last touch and counts as striker, while 3 cheers without
    // having touched the ball.
    const auto own = GoalStory::Read(play({1, 2, 5}, 4, false), 140, 3, true);
    ASSERT_TRUE(own);
    EXPECT_EQ(std::tuple(own->passer, own->striker, own->celebrant), std::tuple(2, 5, 3));
    const auto save = GoalStory::Read(play({1, 3, 4}, 3, true), 0, -1);
    EXPECT_FALSE(save) << "nobody of ours has kicked towards it";
    EXPECT_FALSE(GoalStory::Read(play({5, 4, 5}, 4, false), 140, -1)) << "nobody of theirs has struck";
}
