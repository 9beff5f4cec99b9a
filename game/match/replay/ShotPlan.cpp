/*
 * Plans the camera shots of a goal replay: pass, strike, way, net and scorer. For each one a
 * ShotWish says which moments are shown, who matters and how large he should be. A grid of eye
 * positions is rated on a few sampled moments, and the promising ones are filmed in full and
 * marked down for their faults. The strike is planned first, since its side of the ball's way and
 * its direction of view influence the later choices. ReplayShot::At then reads a finished shot at
 * a given second.
 */
#include "game/match/replay/ShotPlan.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "game/match/replay/PictureJudge.h"

namespace {

using Common::Extentions::ToXZVector;
using Kind = ReplayShot::Kind;

constexpr size_t shortestPass = 42;   // pictures; a shorter one flashes by

// One moment for each picture, spaced by the playing speed, where 1 is real time. The end is left
// out, and an empty range gives no moments. The speed must stay above 0 or the loop would not end.
std::vector<float> MomentsOf(float from, float to, auto speedAt) {
    std::vector<float> moments;
    for (float moment = from; moment < to;) {
        moments.push_back(moment);
        moment += speedAt(moment) / (Footage::secondsAMoment * ReplayShot::picturesASecond);
    }
    return moments;
}

/// Forwards and backwards, so it neither lags nor jerks.
void Smooth(std::vector<float>& values, float seconds) {
    // The share by which a value approaches its neighbour in one picture; a longer time makes it
    // smaller and the curve calmer.
    const float share = 1 - std::exp(-1 / (seconds * ReplayShot::picturesASecond));
    for (size_t i = 1; i < values.size(); ++i) values[i] = rt::Lerp(values[i - 1], values[i], share);
    // Runs down to the second value and writes the one before it, so the lag of the first pass is
    // taken back.
    for (size_t i = values.size(); i-- > 1;) values[i - 1] = rt::Lerp(values[i], values[i - 1], share);
}

class Planner {
public:
    Planner(const Footage& footage, const GoalStory& story, float aspect, const ReplaySurroundings& around,
            const std::vector<ReplayShot>& seen)
        : footage(footage), story(story), around(around), seen(seen), judge(footage, story, aspect, around) {
        kick = ToXZVector(footage.moments[story.strike].ball);
        // Where the ball is when the goal falls, held between the posts, so that the direction
        // points into the goal.
        const float in = footage.moments[story.goal].ball.z;
        const rt::Vec3 target{Court::pitchHalfW, 0,
                              rt::Clamp(in, -Court::goalHalfWidth, Court::goalHalfWidth)};
        toGoal = rt::Normalized(target - kick);
        // A strike seen before asks for the other side this time. SideOf needs `kick` and
        // `toGoal`, so this comes after them.
        for (const ReplayShot& shot : seen)
            if (shot.kind == Kind::Strike) side = -SideOf(shot);
    }

    std::vector<ReplayShot> Plan() {
        // The strike is worth most, so it says from which side of the ball's way all are taken.
        ReplayShot strike = Shoot(StrikeWish());
        // Replaces the wish from the constructor by the side that was really found; the strike may
        // have gone against it at a cost.
        side = SideOf(strike);
        std::vector<ReplayShot> shots;
        // Planned after the strike so that it knows the side, but put in front of it in the film.
        if (story.pass >= 0)
            if (const ShotWish pass = PassWish(); pass.moments.size() >= shortestPass)
                shots.push_back(Shoot(pass));
        shots.push_back(std::move(strike));
        for (const ShotWish& wish : {WayWish(), NetWish()}) {
            lastLook = LookOf(shots.back());
            shots.push_back(Shoot(wish));
            // If the strike stood near the ball's way, the next shot with a clear side decides.
            if (side == 0) side = SideOf(shots.back());
        }
        lastLook = LookOf(shots.back());
        // Last, because ShootScorer adds men to `judge.hidden` and they stay there. A shot without
        // pictures is left out.
        if (ReplayShot scorer = ShootScorer(); !scorer.pictures.empty()) shots.push_back(std::move(scorer));
        return shots;
    }

private:
    // ---- What each shot wants ----

    float Within(float moment) const { return rt::Clamp(moment, 0, float(footage.Length() - 1)); }

    ShotWish PassWish() const {
        const auto at = static_cast<float>(story.pass);
        // Covers 65 moments around the pass, cut off at the ends of the footage.
        return {.kind = Kind::Pass,
                .moments = MomentsOf(Within(at - 45), Within(at + 20), [](float) { return 0.5f; }),
                .man = story.passer,
                .height = 0.5f,
                .longest = 14,
                .widest = 24,
                .face = 1.2f};
    }

    ShotWish StrikeWish() const {
        constexpr float comesFrom = 8;   // m
        // Begins 40 moments before the touch and goes back further, up to 75, until the ball is at
        // least 8 m from where it is struck.
        int from = story.strike - 40;
        while (from > story.strike - 75 && from > 0 &&
               rt::Length(footage.moments[from].ball - footage.moments[story.strike].ball) < comesFrom)
            --from;
        const auto touch = static_cast<float>(story.strike);
        return {.kind = Kind::Strike,
                .moments = MomentsOf(Within(float(from)), Within(touch + 10),
                                     [touch](float moment) {
                                         // Slows towards the touch: 0.55 until 30 moments before
                                         // it, 0.35 at 15 before, and 0.15 from the touch on.
                                         return rt::Lerp(0.15f, 0.55f, rt::Clamp01((touch - moment) / 30));
                                     }),
                .man = story.striker,
                .height = 0.6f,
                .longest = 14,
                .widest = 22,
                .face = 2.5f};
    }

    ShotWish WayWish() const {
        const float from = Within(float(story.strike) - 14), to = Within(float(story.goal) + 6);
        const float seconds = (to - from) * Footage::secondsAMoment;
        // Aims at 1.5 seconds within speeds of 0.4 to 0.5, but goes faster if it would last over
        // 3.3. A way of 0.6 s plays at 0.4 for 1.5 s, and one of 2 s at about 0.61 for 3.3 s.
        const float speed = std::max(rt::Clamp(seconds / 1.5f, 0.4f, 0.5f), seconds / 3.3f);
        return {.kind = Kind::Way,
                .moments = MomentsOf(from, to, [speed](float) { return speed; }),
                .man = story.striker,
                .height = 0.5f,
                .longest = 14,
                .widest = 35};
    }

    ShotWish NetWish() const {
        const auto in = static_cast<float>(story.goal);
        // Without a keeper, whose number is then negative, the striker takes his place in the
        // picture.
        return {.kind = Kind::Net,
                .moments = MomentsOf(Within(in - 20), Within(in + 26), [](float) { return 0.3f; }),
                .man = story.keeper >= 0 ? story.keeper : story.striker,
                .height = 0.45f,
                .longest = 19,
                .widest = 56};
    }

    // ---- One place for the eye ----

    /// From which side of the ball's way: 1, -1, or 0 near it. So it always crosses the picture the same way.
    int SideOf(Kind kind, rt::Vec3 eye) const {
        if (kind == Kind::Scorer) return 0;
        // The pass has a line of its own, from the passer's ball to the kick; the other shots use
        // the line from the kick to the goal.
        const rt::Vec3 from = kind == Kind::Pass ? ToXZVector(footage.moments[story.pass].ball) : kick;
        const rt::Vec3 ahead = kind == Kind::Pass ? rt::Normalized(kick - from) : toGoal;
        // `ahead` has length 1, so this is the distance from the line, with the side as its sign.
        const float aside = rt::Cross(ToXZVector(eye) - from, ahead).y;
        return std::abs(aside) < 1.5f ? 0 : aside > 0 ? 1 : -1;
    }

    float JudgePlace(Kind kind, rt::Vec3 eye, rt::Vec3 look) const {
        constexpr float tooAlike = 0.85f;   // within 30 degrees it is no other view
        float worth = 0;
        // An eye close to the line has side 0 and costs nothing here; just the opposite side does.
        if (side != 0 && SideOf(kind, eye) == -side) worth -= 20;
        const rt::Vec3 ahead = rt::Normalized(ToXZVector(look));
        // Looking within about 30 degrees of the shot before would make the cut look like a jump.
        // A zero vector means that there was none.
        if (lastLook != rt::Vec3{} && Dot(ahead, lastLook) > 0.87f) worth -= 1.5f;
        for (const ReplayShot& shot : seen) {
            const float alike = shot.kind == kind ? Dot(ahead, LookOf(shot)) : 0;
            // The same direction as a seen shot of this kind costs 16, one 60 degrees off costs 4,
            // and from 90 degrees on it is free.
            worth -= 8 * std::max(alike, 0.f) + (alike > tooAlike ? 8.f : 0.f);
        }
        return worth;
    }

    // ---- All of them ----

    std::vector<rt::Vec3> PlacesFor(const ShotWish& wish) const {
        std::vector<rt::Vec3> places;
        // Rings are laid around where the man stands at the middle of the shot.
        const rt::Vec3 man =
            ToXZVector(footage.At(static_cast<int>(wish.moments[wish.moments.size() / 2]), wish.man).hips);
        const auto ring = [&](std::initializer_list<float> distances, std::initializer_list<float> heights) {
            for (float angle = 0; angle < 360; angle += 10)
                for (const float distance : distances)
                    for (const float height : heights) {
                        // The lens scales the distance, so a value of 2 halves it.
                        const float away = distance / around.lens;
                        places.push_back(man + rt::Vec3{std::sin(angle * degree) * away, height,
                                                        std::cos(angle * degree) * away});
                    }
        };
        // 36 directions, one distance and three heights: 108 places. The strike below gets 432.
        if (wish.kind == Kind::Pass) ring({14}, {0.5f, 0.9f, 1.4f});
        if (wish.kind == Kind::Strike) ring({9, 11.5f, 14}, {0.4f, 0.7f, 1.1f, 1.9f});
        if (wish.kind == Kind::Way) {
            // At right angles to the way to the goal, on the ground.
            const rt::Vec3 across{-toGoal.z, 0, toGoal.x};
            for (float behind = 3; behind <= 13; behind += 2)
                for (float aside = -6; aside <= 6; aside += 0.75f)
                    for (const float height : {0.6f, 1.1f, 1.7f, 2.5f})
                        places.push_back(kick - toGoal * (behind / around.lens) + across * aside +
                                         rt::Vec3{0, height, 0});
        }
        // From behind the goal one sees the ball come: if it takes long, or was seen to go.
        const bool comes = wish.kind == Kind::Way && (!seen.empty() || story.goal - story.strike > 130);
        // For the way x has the single value 58.5, since the next step would pass 59.5; these
        // places come on top of those behind the kick. The net gets eleven values from 46 on.
        if (wish.kind == Kind::Net || comes)
            for (float x = comes ? 58.5f : 46; x <= 59.5f; x += 1.25f)
                for (float z = -9; z <= 9; z += 1)
                    for (const float height : {0.4f, 0.9f, 1.5f}) places.push_back({x, height, z});
        return places;
    }

    /// The moments by which a shot is judged.
    std::vector<int> Samples(const ShotWish& wish) const {
        // Evenly spread with both ends included: of 71 pictures it takes 0, 10, 20 and so on to
        // 70. The wish must have at least one moment.
        constexpr int count = 8;
        std::vector<int> samples;
        for (int i = 0; i < count; ++i)
            samples.push_back(
                static_cast<int>(wish.moments[(wish.moments.size() - 1) * size_t(i) / (count - 1)]));
        return samples;
    }

    float Judge(const ShotWish& wish, const std::vector<int>& samples, auto eyeAt) const {
        float worth = 0;
        for (const int sample : samples) {
            const Footage::Moment& now = footage.moments[sample];
            const rt::Vec3 eye = eyeAt(sample);
            // One forbidden moment rules out the whole place.
            if (!PictureJudge::MayStandAt(wish, eye, now)) return -1000;
            // For the strike a moment weighs 1 at 40 or more before the touch, 3 at 20 before, and
            // 5 from the touch on.
            const float towardsTouch =
                wish.kind == Kind::Strike ? rt::Lerp(1, 5, rt::Clamp01(1 - float(story.strike - sample) / 40))
                                          : 1;
            worth += judge.WorthOf(wish, eye, now, towardsTouch);
        }
        // Side and direction are judged once, at the middle sample, and not averaged like the
        // rest.
        const int middle = samples[samples.size() / 2];
        return worth / float(samples.size()) +
               JudgePlace(wish.kind, eyeAt(middle), footage.At(middle, wish.man).hips - eyeAt(middle));
    }

    /// One try: from where, and what the judged moments promise.
    struct Place {
        float promised;
        // Points to a wish of the caller, which must stay where it is until BestOf has returned.
        const ShotWish* wish;
        rt::Vec3 eye;
    };

    /// The judge sees a few moments, each with an aim of its own. The film turns smoothly from one to the
    /// next, and men walk into it: then another place has its turn.
    ReplayShot BestOf(std::vector<Place>& places, auto eyeAt) const {
        std::ranges::sort(places, std::greater{}, &Place::promised);
        ReplayShot best;
        // Below the -1000 of a forbidden place, so some shot comes back as long as there is a
        // place to try.
        float most = -100000;
        for (const auto& [promised, wish, eye] : places) {
            // Faults can only lower the promise, and the places are sorted, so none from here on
            // can win. If 15 was promised and faults took 3, a next promise of 11 ends the search.
            if (promised <= most) break;
            ReplayShot shot = Film(*wish, [&](float moment) { return eyeAt(eye, moment); });
            const float worth = promised - 20 * FaultsOf(shot, *wish);
            if (worth > most) most = worth, best = std::move(shot);
        }
        return best;
    }

    ReplayShot Shoot(const ShotWish& wish) const {
        const std::vector<int> samples = Samples(wish);
        std::vector<Place> places;
        for (const rt::Vec3 place : PlacesFor(wish))
            places.push_back({Judge(wish, samples, [place](int) { return place; }), &wish, place});
        // The eye stands still here; the moment does not matter.
        return BestOf(places, [](rt::Vec3 eye, float) { return eye; });
    }

    /// How many a picture has. Who only runs into it is left out of the shot.
    float FaultsOf(ReplayShot& shot, const ShotWish& wish) const {
        // Looks at a third of the pictures to save time; the result is scaled up again at the end.
        constexpr size_t everySoMany = 3;
        std::vector<int> ofMen(footage.moments[0].men.size());
        int faults = 0;
        // Faults come in two parts: the returned ones count in any case, those in `ofMen` just if
        // the man cannot be left out.
        for (size_t at = 0; at < shot.pictures.size(); at += everySoMany)
            faults += judge.FaultsOf(shot.pictures[at], wish, footage, ofMen);
        // Begins with the men hidden for the whole plan and adds those left out of this shot.
        shot.hidden = judge.hidden;
        for (int man = 0; man < std::ssize(ofMen); ++man)
            if (ofMen[man] > 0 && man != wish.man && IsMissedByNobody(man, shot))
                shot.hidden.push_back(man);
            else
                faults += ofMen[man];
        // An average per picture, so long and short shots compare. With 90 pictures and 6 faults
        // found it is 0.2, which costs 4 in BestOf.
        return float(faults * everySoMany) / float(shot.pictures.size());
    }

    /// He never comes to the ball, nor is he there when the shot begins. The net is seen too closely to tell.
    bool IsMissedByNobody(int man, const ReplayShot& shot) const {
        constexpr float atBall = 1.5f;
        // Men the story is about stay in, and so does anyone who is neither attacker nor defender.
        if (story.IsAbout(man) || !(footage.IsAttacker(man) || footage.IsDefender(man))) return false;
        const ReplayPicture& first = shot.pictures.front();
        // Someone who is in the first picture would be seen to be missing.
        if (shot.kind != Kind::Net &&
            Outline(judge.SightOf(first), footage.At(int(first.moment), man)).IsInPicture())
            return false;
        // One picture with him near the ball is enough to keep him.
        return std::ranges::none_of(shot.pictures, [&](const ReplayPicture& picture) {
            const Footage::Moment& now = footage.moments[size_t(picture.moment)];
            return rt::Length(now.men[man].hips - now.ball) < atBall;
        });
    }

    /// He runs, so the eye travels with him. When he is best seen is not known beforehand.
    ReplayShot ShootScorer() {
        constexpr float soonest = 40, lasts = 130;
        const int man = story.celebrant;
        // Hides defenders who are within 16 of the celebrant when the goal falls, for they could
        // get between him and the eye.
        for (int other = footage.defenders[0]; other < footage.defenders[1]; ++other)
            if (other != man &&
                rt::Length(footage.At(story.goal, other).hips - footage.At(story.goal, man).hips) < 16)
                judge.hidden.push_back(other);
        std::vector<rt::Vec3> path;   // his, without each step
        for (const Footage::Moment& now : footage.moments) path.push_back(ToXZVector(now.men[man].hips));
        // Smooths x and z one after the other, so the eye glides along without his sway.
        for (float rt::Vec3::*axis : {&rt::Vec3::x, &rt::Vec3::z}) {
            std::vector<float> values;
            for (const rt::Vec3& place : path) values.push_back(place.*axis);
            Smooth(values, 0.25f);
            for (size_t i = 0; i < path.size(); ++i) path[i].*axis = values[i];
        }
        std::vector<ShotWish> wishes;
        const auto end = static_cast<float>(footage.Length() - 1);
        // A new start is tried at intervals of 25 moments while more than 60 are left. With the
        // goal at 300 and the end at 500 these are 340, 365, 390 and 415.
        for (float from = float(story.goal) + soonest; from + 60 < end; from += 25)
            wishes.push_back(
                {.kind = Kind::Scorer,
                 .moments = MomentsOf(from, std::min(from + lasts, end), [](float) { return 0.6f; }),
                 .man = man,
                 .height = 0.6f,
                 .longest = 24,
                 .widest = 32,
                 .face = 4});
        // The footage ends too soon after the goal; Plan drops this empty shot.
        if (wishes.empty()) return {.kind = Kind::Scorer};
        std::vector<Place> places;
        // The list is complete by now. Adding to it later could move the wishes to which the
        // places point.
        for (const ShotWish& wish : wishes) {
            const std::vector<int> samples = Samples(wish);
            // Near 0 for the full length and about 0.5 for half of it, which costs 1.5 of the
            // promise below.
            const float isShort = 1 - (wish.moments.back() - wish.moments.front()) / lasts;
            for (float angle = 0; angle < 360; angle += 10)
                for (const float away : {5.f, 6.f, 7.f})
                    for (const float height : {0.8f, 1.5f}) {
                        // An offset from the man, not a place on the pitch; it is added to his
                        // smoothed path.
                        const rt::Vec3 beside{std::sin(angle * degree) * away / around.lens, height,
                                              std::cos(angle * degree) * away / around.lens};
                        const float promised =
                            Judge(wish, samples, [&](int moment) { return path[moment] + beside; });
                        places.push_back({promised - 3 * isShort, &wish, beside});
                    }
        }
        // Pictures fall between moments, so his path is blended; at the last moment both ends are
        // the same point.
        return BestOf(places, [&](rt::Vec3 beside, float moment) {
            const auto before = static_cast<size_t>(moment);
            return rt::Lerp(path[before], path[std::min(before + 1, path.size() - 1)],
                            moment - float(before)) +
                   beside;
        });
    }

    ReplayShot Film(const ShotWish& wish, auto eyeAt) const {
        ReplayShot shot{.kind = wish.kind};
        std::vector<float> yaws, pitches, lenses;
        for (const float moment : wish.moments) {
            const Aim aim = judge.AimAt(wish, eyeAt(moment), footage.moments[size_t(moment)]);
            const float before = yaws.empty() ? aim.yaw : yaws.back();
            // Carries on from the yaw before by the shorter way round. From 3.1 to -3.1 it goes on
            // to about 3.18, where the smoothing would otherwise swing through almost a full
            // circle.
            yaws.push_back(before + std::remainder(aim.yaw - before, 2 * std::numbers::pi_v<float>));
            pitches.push_back(aim.pitch);
            // Smoothed as a logarithm, so zooming goes by ratios and the value stays above 0 when
            // turned back.
            lenses.push_back(std::log(aim.half));
        }
        // Strike and net turn more calmly than the others.
        Smooth(yaws, wish.kind == Kind::Strike || wish.kind == Kind::Net ? 0.26f : 0.14f);
        Smooth(pitches, 0.14f);
        Smooth(lenses, 0.28f);
        // Back to degrees, with the sign of the pitch turned round, as ReplayCameraGroup::Show
        // uses them.
        for (size_t i = 0; i < yaws.size(); ++i)
            shot.pictures.push_back({.moment = wish.moments[i],
                                     .eye = eyeAt(wish.moments[i]),
                                     .yaw = yaws[i] / degree,
                                     .pitch = -pitches[i] / degree,
                                     .lens = 2 * std::atan(std::exp(lenses[i])) / degree});
        return shot;
    }

    // Decided by the first picture; that matters for an eye that moves.
    int SideOf(const ReplayShot& shot) const { return SideOf(shot.kind, shot.pictures.front().eye); }

    static rt::Vec3 LookOf(const ReplayShot& shot) {
        // Taken from the last picture, where the next shot is cut on; the pitch is left out.
        const float yaw = shot.pictures.back().yaw * degree;
        return {std::sin(yaw), 0, std::cos(yaw)};
    }

    // Held by reference, so the arguments must outlive the planner. PlanShots uses it up within
    // one call.
    const Footage& footage;
    const GoalStory& story;
    const ReplaySurroundings& around;
    const std::vector<ReplayShot>& seen;   // from elsewhere
    // A member of its own rather than a reference, since its list of hidden men grows during
    // planning.
    PictureJudge judge;
    rt::Vec3 kick, toGoal;
    int side = 0;        // of the ball's way, from which all are taken; 0: not chosen yet
    rt::Vec3 lastLook;   // of the shot before
};

}   // namespace

ReplayPicture ReplayShot::At(float second) const {
    // Seconds before the start or past the end give the first or last picture. There must be at
    // least one picture.
    const float place = rt::Clamp(second * picturesASecond, 0, float(pictures.size() - 1));
    const auto before = static_cast<size_t>(place);
    // At the last picture both are the same, so nothing is read past the end.
    const ReplayPicture &a = pictures[before], &b = pictures[std::min(before + 1, pictures.size() - 1)];
    const float t = place - float(before);
    // Yaw can be blended directly because Film lets it run on past a full turn instead of wrapping
    // it.
    return {rt::Lerp(a.moment, b.moment, t), rt::Lerp(a.eye, b.eye, t), rt::Lerp(a.yaw, b.yaw, t),
            rt::Lerp(a.pitch, b.pitch, t), rt::Lerp(a.lens, b.lens, t)};
}

std::vector<ReplayShot> PlanShots(const Footage& footage, const GoalStory& story, float aspect,
                                  const ReplaySurroundings& around, const std::vector<ReplayShot>& seen) {
    return Planner(footage, story, aspect, around, seen).Plan();
}
