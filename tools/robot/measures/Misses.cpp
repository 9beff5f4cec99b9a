/*
 * Judges the picture that explains a miss, once for each window that shows one. Watch counts
 * frames until the stroke is drawn, then has Look compare two things: what happened, which LossOf
 * works out from the recorded moves of ball and men, and what can be seen, which comes from the
 * camera, the drawn stroke and the sheet that covers the lower part. The result is one SeenMiss in
 * the notes. Tell makes shares of these records, and leaves a record out of a share where there
 * was nothing to be seen.
 */
#include "tools/robot/measures/Misses.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <optional>
#include <tuple>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/replay/Sight.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/windows/rewind/UI_MissPicture.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Renderer.h"
#include "runtime/effects/TrailRenderer.h"
#include "runtime/ui/UiPlate.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

// ---- What has happened, by ball and bodies ----

struct Loss {
    std::vector<rt::Vec3> way;   // of the ball, from the kick to where it ended; none when nobody has kicked
    std::vector<rt::Vec3> rebound;   // from post or bar
    std::optional<rt::Vec3> bend;    // first place on the way where the ball has turned, also on the lawn
    int turner = -1;                 // the opponent who has turned it there
    int taker = -1;                  // who had it there, as frames count men; none when the ball was out
};

/// Whoever has changed the ball's way at that moment, as frames count men; none when nobody is so near.
std::optional<int> ToucherAt(const Footage& footage, int moment) {
    constexpr float reach = 0.8f, least = 0.7f;   // m; m/s: a bounce and a bend change it less
    // The moment before is read as well, so callers must begin at 1 or later.
    const Footage::Moment &now = footage.moments[moment], &before = footage.moments[moment - 1];
    const rt::Vec3 change = now.velocity - before.velocity;
    // Only the change along the lawn is measured. A ball that merely bounces up changes its height
    // and counts as touched by nobody.
    if (std::hypot(change.x, change.z) < least) return std::nullopt;
    float nearest = reach;
    std::optional<int> found;
    // `nearest` begins at the reach and shrinks with each man found: of men 0.7 and 0.5 m away the
    // second is given, and one at exactly 0.8 m is too far. `defenders[1]` is the end of the
    // range, not its last man.
    for (int man = 0; man < footage.defenders[1]; ++man)
        if (const float away = now.men[man].DistanceTo(now.ball); away < nearest) nearest = away, found = man;
    return found;
}

// The radius is added because the whole ball must be over the line. Its height plays no part, and
// a ball in the goal is out as well.
bool IsOut(rt::Vec3 ball) {
    return std::abs(ball.x) > Court::pitchHalfW + Court::ballRadius ||
           std::abs(ball.z) > Court::pitchHalfH + Court::ballRadius;
}

/// Nobody is near, and yet it turns: at a post or the bar.
bool IsAtFrame(const Footage& footage, int moment) {
    // Unlike in ToucherAt, the change of height counts here, since the bar may send the ball up or
    // down. The absolute values make it hold for both goals.
    const Footage::Moment &now = footage.moments[moment], &before = footage.moments[moment - 1];
    return std::abs(now.ball.x) > Court::pitchHalfW - 0.5f &&
           std::abs(now.ball.z) < Court::goalHalfWidth + 0.5f &&
           rt::Length(now.velocity - before.velocity) > 1.5f && !ToucherAt(footage, moment);
}

/// `words`: the id of what the commentator has called it.
Loss LossOf(const Footage& footage, int kicker, const std::string& words, std::uint32_t offside) {
    // Only the beginning of the id is compared, so an id that goes on after "Save" is treated as a
    // save too.
    const auto is = [&](const char* id) { return words.starts_with(id); };
    int kick = 1;
    while (kick < footage.Length() && ToucherAt(footage, kick) != kicker) ++kick;
    // Without a touch by the kicker the way stays empty and nobody is the taker, and Look leaves
    // the fields about the way as they are.
    if (kick >= footage.Length()) return {};
    int end = kick + 1, taker = -1;
    float nearest = 1000;
    for (int moment = kick + 1; moment < footage.Length(); ++moment) {
        const Footage::Moment& now = footage.moments[moment];
        // Offside looks through the whole footage instead of stopping at an event. `nearest` is
        // kept from moment to moment, so the end becomes the moment in which a man who was offside
        // came closest to the ball.
        if (is("Offside")) {
            for (int man = 0; man < footage.attackers[1]; ++man)
                if (const float away = now.men[man].DistanceTo(now.ball);
                    (offside >> man & 1) && away < nearest)
                    nearest = away, taker = man, end = moment;
            continue;
        }
        // Moves on with the walk, so that the way reaches to the last moment when nothing below
        // stops it.
        end = moment;
        // For the woodwork the way ends at the post or bar even though the ball plays on; for the
        // others it ends once the ball is out.
        if (is("Woodwork") ? IsAtFrame(footage, moment) : IsOut(now.ball)) break;
        // With these words no opponent is looked for: a touch on the way doesn't end it, and the
        // taker stays -1.
        if (is("Woodwork") || is("Miss") || is("KickOut")) continue;
        const std::optional<int> toucher = ToucherAt(footage, moment);
        if (!toucher || !footage.IsDefender(*toucher)) continue;
        // Only the first man of the defenders' range can end a save; the ball may brush others
        // before him.
        if (is("Save") && *toucher != footage.defenders[0]) continue;
        taker = *toucher;
        break;
    }
    Loss loss{.taker = taker};
    for (int moment = kick; moment <= end; ++moment) loss.way.push_back(footage.moments[moment].ball);
    constexpr float leastBend = 1.5f;   // m/s: of a bounce that is seen
    // Five moments after the kick and before the end are left out, because the ball changes its
    // way there in any case. With the kick at 40 and the end at 60, moments 45 to 54 are searched,
    // and the first bend ends the search.
    for (int moment = kick + 5; moment < end - 5 && !loss.bend; ++moment) {
        const Footage::Moment& now = footage.moments[moment];
        if (rt::Length(now.velocity - footage.moments[moment - 1].velocity) < leastBend) continue;
        loss.bend = now.ball;
        // A bounce on the lawn or a touch by a mate gives a bend too, but leaves the turner at -1.
        if (const std::optional<int> man = ToucherAt(footage, moment); man && footage.IsDefender(*man))
            loss.turner = *man;
    }
    // Up to 100 moments, beginning with the hit itself; for other words this stays empty, and Look
    // takes that as a sign that the line must stop at the end of the way.
    for (int moment = end; is("Woodwork") && moment < std::min(end + 100, footage.Length()); ++moment)
        loss.rebound.push_back(footage.moments[moment].ball);
    return loss;
}

// ---- What the picture shows ----

/// Above the sheet with the offer, which goes on to the window's sides.
bool IsAboveSheet(rt::Vec3 place, const rt::Object& sheet) {
    const rt::View view = PZ::PitchcraftCamera::Instance()->ControlCamera->Seen();
    const rt::Vec3 share = view.ToViewport(place), seen = view.ToPixels(place);
    // A place behind the eye has a negative depth. The lower edge isn't tested here, since the
    // comparison with the sheet below deals with that side.
    if (share.z < 0 || share.x < 0 || share.x > 1 || share.y > 1) return false;
    const rt::Vec3 end = rt::UiBox::Of(sheet).WorldCorners()[2];
    // The sheet's upper edge slopes down to the left from its right corner. With that corner at
    // (1000, 400) and a rise of 0.1, the edge lies at 350 where x is 500, and a place must be
    // higher than that.
    return seen.y > end.y - sheet.Get<rt::UiPlate>()->riseTop * (end.x - seen.x);
}

/// Points of the drawn strokes' middle, in pixels, from the start to the end.
std::vector<rt::Vec2> DrawnLine(const UI_MissPicture& picture, rt::Vec2 screen) {
    std::vector<rt::Vec2> line;
    for (const SwipeStroke* stroke : picture.Owner().AllBelow<SwipeStroke>()) {
        if (!stroke->IsEnabled() || stroke->Owner().Name() == "Plumb") continue;
        const std::vector<rt::Vec3>& corners = stroke->mesh->Data().positions;
        // Corners come in pairs, one from each side of the stroke, and the middle of a pair lies
        // on the line. Comparing `place + 1` keeps an empty or odd list from being read past its
        // end.
        for (size_t place = 0; place + 1 < corners.size(); place += 2) {
            if (corners[place].z != 1) continue;   // the paint of the stroke, not its shadow or its ring
            const rt::Vec3 middle = (corners[place] + corners[place + 1]) / 2;
            // The mesh runs from -1 to 1 across the screen: an x of 0.5 is pixel 600 in a picture
            // 800 wide.
            line.push_back({(middle.x + 1) / 2 * screen.x, (middle.y + 1) / 2 * screen.y});
        }
    }
    return line;
}

/// Every point of the stroke that is in the picture lies where the ball was.
bool IsWayOf(const std::vector<rt::Vec2>& line, const std::vector<rt::Vec3>& way, const rt::View& view) {
    // `all_of` holds for an empty list, so a stroke that isn't drawn has to be refused first.
    return !line.empty() && std::ranges::all_of(line, [&](rt::Vec2 point) {
        const bool isSeen = point.x > 0 && point.y > 0 && point.x < view.size.x && point.y < view.size.y;
        return !isSeen || std::ranges::any_of(way, [&](rt::Vec3 ball) {
            const rt::Vec3 seen = view.ToPixels(ball);
            // A point may be off by as many pixels as a metre has at the ball's depth, or by a
            // fiftieth of the picture's height if that is more. In a picture 1000 high this leaves
            // at least 20 pixels, also for a ball far away.
            return seen.z > 0 &&
                   Length(rt::Vec2{seen.x, seen.y} - point) <
                       std::max(view.PixelsPerMetre(seen.z), view.size.y / 50);   // the ball is large
        });
    });
}

// One marked part of his body is enough.
bool IsRed(const rt::Object& man) {
    return std::ranges::any_of(man.AllBelow<rt::Renderer>(), [](const rt::Renderer* part) {
        return part->block.Number("_SingledOut") == 1;
    });
}

/// He seems to have turned the ball at that place, which may lie far behind him.
bool StandsAt(rt::Vec3 place, const Figure& man, const rt::View& view) {
    const rt::Vec3 turn = view.rotation * rt::Vec3{0, 0, 1};
    // Sight gets the heading and the rise of the view in radians, then the tangent of half the
    // field of view. Dividing by 360 both halves the angle and turns it into radians: 60 degrees
    // give the tangent of 30, about 0.58.
    const Sight sight(view.position,
                      {std::atan2(turn.x, turn.z), std::asin(turn.y),
                       std::tan(view.fieldOfView * std::numbers::pi_v<float> / 360)},
                      view.size.x / view.size.y);
    const Outline body(sight, man);
    return body.Meets(sight.See(place));
}

float HeightOf(const Figure& man, const rt::View& view) {
    float height = 0;
    const rt::Vec3 head = view.ToPixels(man.skull);
    // The foot farther from the head counts, so a raised leg doesn't make him smaller. The
    // distance is taken across the picture, which gives a lying man his length.
    for (const rt::Vec3 foot : man.feet) {
        const rt::Vec3 seen = view.ToPixels(foot);
        height = std::max(height, std::hypot(head.x - seen.x, head.y - seen.y));
    }
    return height / view.size.y;
}

// Several flags go in pairs: `taker`, `mate` and `turned` say that there was somebody to show,
// `hasTaker`, `hasMate` and `turnerIsRed` that the picture does so. Tell takes the first of a pair
// as the condition and the second as the success, so a second flag must not be set without its
// first.
struct SeenMiss {
    static constexpr const char* kind = "miss";
    static auto Fields(auto& one) {
        return std::tie(one.scene, one.level, one.decision, one.words, one.shot, one.metres, one.isDrawn,
                        one.endsThere, one.hasStart, one.hasEnd, one.taker, one.hasTaker, one.takerIsThere,
                        one.hasGoal, one.mate, one.hasMate, one.hasKicker, one.takerHeight, one.kickerHeight,
                        one.turned, one.turnerIsRed, one.bends, one.blamesOther, one.thing, one.frame,
                        one.tail);
    }

    int scene = 0, level = 0, decision = 0;
    std::string words;
    bool shot = false;
    float metres = 0;   // of the ball's way
    // What there was to be seen, and whether it is
    bool isDrawn = false, endsThere = false, hasStart = false, hasEnd = false;
    bool taker = false, hasTaker = false, takerIsThere = false;
    bool hasGoal = false;
    bool mate = false, hasMate = false;   // the hint's
    bool hasKicker = false;
    float takerHeight = 0, kickerHeight = 0;   // shares of the picture
    bool turned = false, turnerIsRed = false;
    bool bends = false, blamesOther = false;   // somebody stands there who had no part in it
    float thing = 0;                           // share of the picture that one thing before it covers
    float frame = 0;                           // the goal's, as a share of the height
    bool tail = false;                         // led to the ball, at any time
};

SeenMiss Look(const PZ::Match& match, const UI_MissPicture& picture) {
    const PZ::BallDestInput& input = *match.ballDestInput;
    const bool isKeeper = PZ::GameDataEffective::Now().SavePenalty;
    // "Conceded" matches none of the beginnings that LossOf asks for, so the way ends at the first
    // touch by a defender or once the ball is out.
    const std::string words = isKeeper ? "Conceded" : match.remoteMatch->miss.words;
    SeenMiss line{.scene = GameProgress::Progress(),
                  .level = PZ::MatchLevels::CurrentLevelId(),
                  .decision = input.InputSequenceId(),
                  .words = words.empty() ? "None" : words,
                  .shot = !isKeeper && input.LastInput->func() == EngineMessages::SHOT};
    const Footage footage = Footage::Read(ReplayManager::Instance().GetBuffer(), false);
    // When a penalty is to be saved, the kicker is the second man of the defenders' range.
    // Otherwise he comes from the input, with man 0 if there is none.
    const int kicker = isKeeper             ? footage.defenders[0] + 1
                       : input.CurrentInput ? input.CurrentInput->playerid()
                                            : 0;
    // One bit for each man: mates 3 and 5 give 8 + 32 = 40, and LossOf shifts by the man's number
    // to ask for his.
    std::uint32_t offside = 0;
    if (input.CurrentInput)
        for (const int mate : input.CurrentInput->offsideplayers()) offside |= 1u << mate;
    const Loss loss = LossOf(footage, kicker, words, offside);

    const rt::Camera& camera = *PZ::PitchcraftCamera::Instance()->ControlCamera;
    // The view is brought to the picture's size, and DrawnLine gets the same size, so that stroke
    // and ball are compared in the same pixels.
    const rt::View view = camera.Seen().In(camera.PictureSize());
    const rt::Object& sheet = *picture.Owner().FindBelow("Paper");
    const auto shows = [&](rt::Vec3 place) { return IsAboveSheet(place, sheet); };
    // He counts as shown when the point halfway from hips to head clears the sheet, even if his
    // legs are behind it.
    const auto showsMan = [&](const Figure& man) { return shows(rt::Lerp(man.hips, man.skull, 0.5f)); };
    const auto manOf = [&](int number) { return Figure::Of(*match.GetPlayerById(number)); };
    const std::vector<rt::Vec2> drawn = DrawnLine(picture, view.size);
    if (!loss.way.empty()) {
        // The sum stays 0 without a way, and Tell takes a length above 0 as the sign that the kick
        // is known.
        for (size_t place = 1; place < loss.way.size(); ++place)
            line.metres += rt::Length(loss.way[place] - loss.way[place - 1]);
        // The stroke may go on after post or bar, so the rebound belongs to the places it may
        // pass, but not to the measured length.
        std::vector<rt::Vec3> all = loss.way;
        all.insert(all.end(), loss.rebound.begin(), loss.rebound.end());
        line.isDrawn = IsWayOf(drawn, all, view);
        // After a rebound the line goes on beyond the place of the hit, so one point of it near
        // that place is enough. Without one, it has to be the last point drawn.
        line.endsThere = line.isDrawn && std::ranges::any_of(drawn, [&](rt::Vec2 point) {
                             return IsWayOf({point}, {loss.way.back()}, view) &&
                                    (!loss.rebound.empty() || point == drawn.back());
                         });
        line.hasStart = shows(loss.way.front());
        line.hasEnd = shows(loss.way.back());
    }
    if (loss.taker >= 0) {
        const Figure taker = manOf(loss.taker);
        line.taker = true;
        line.hasTaker = showsMan(taker);
        // Who was offside is shown where he stood at the kick.
        line.takerIsThere =
            line.hasTaker && (words.starts_with("Offside") || taker.DistanceTo(loss.way.back()) < 1);
        // A height of 0 stands for a man who isn't seen, and Tell leaves it out of the spread.
        if (line.hasTaker) line.takerHeight = HeightOf(taker, view);
    }
    line.turned = loss.turner >= 0;
    line.turnerIsRed = line.turned && IsRed(match.GetPlayerById(loss.turner)->Owner());
    // A bend behind the sheet isn't counted, so nobody can be blamed for it and the record drops
    // out of that share.
    line.bends = loss.bend && shows(*loss.bend);
    // The kicker and whoever is red are passed over. One other man whose outline covers the bend
    // is enough to set the flag.
    for (int number = 0; line.bends && number < footage.defenders[1]; ++number)
        if (const auto& man = *match.GetPlayerById(number);
            number != kicker && man.Owner().IsActive() && !IsRed(man.Owner()))
            line.blamesOther |= StandsAt(*loss.bend, Figure::Of(man), view);
    line.thing = ShareOfThingBefore();
    line.frame = ThicknessOfGoalFrame();
    line.hasGoal = std::ranges::all_of(Court::GoalPosts, shows);
    // 0 is a man's number, so only a negative target means that the hint had nobody.
    if (!isKeeper && input.CurrentInput && input.CurrentInput->targetid() >= 0) {
        line.mate = true;
        line.hasMate = showsMan(manOf(input.CurrentInput->targetid()));
    }
    const Figure man = manOf(kicker);
    line.hasKicker = showsMan(man);
    if (line.hasKicker) line.kickerHeight = HeightOf(man, view);
    return line;
}

bool HasTail(const rt::Object& ball) {
    constexpr float noticed = 1;   // m
    return std::ranges::any_of(ball.AllBelow<rt::TrailRenderer>(), [](const rt::TrailRenderer* tail) {
        const rt::Bounds way = tail->WorldBounds();
        // The trail must be on, and the box around it must have a diagonal of more than a metre. A
        // single point draws no line and doesn't count.
        return tail->IsEnabled() && tail->PointCount() > 1 && Length(way.most - way.least) > noticed;
    });
}

}   // namespace

std::string Misses::Watch() {
    constexpr int complete = 52;   // frames until the stroke is drawn; he answers after 60
    const Common::WindowBase* window = Common::ViewManager::Instance().GetCurrentWindow();
    const UI_MissPicture* picture = window ? window->Owner().GetBelow<UI_MissPicture>() : nullptr;
    const PZ::Match* match = PZ::Match::GetMatch();
    // The object's id tells one window from the next; 0 stands for no such window.
    const int id = picture && match ? picture->Owner().Id() : 0;
    // Runs before the return below, so that closing the window also clears the count and the tail,
    // and the next window begins at 0.
    if (std::exchange(seen, id) != id) frames = 0, hadTail = false;
    if (id == 0) return {};
    constexpr int isStaged = 2;
    // The count goes up here in each frame and must stay ahead of the tests. The tail is looked
    // for from the third frame on, and once seen it stays noted.
    hadTail |= ++frames > isStaged && HasTail(*match->GetBall());
    // Being equal, and not at least as many, makes one record for each window; a window closed
    // earlier leaves none.
    if (frames != complete) return {};
    SeenMiss line = Look(*match, *picture);
    // Look sees only the present frame, while the tail may have come and gone before it.
    line.tail = hadTail;
    notes.Add(line);
    return rt::Format("miss_{0}_{1}_{2}", line.scene, line.level, line.words);
}

void Misses::Tell(const std::string& file, Figures& figures) {
    const auto all = Notes::Read<SeenMiss>(file);
    // The prefix is part of the name by which the limits find the figure.
    const auto tell = [&](const char* name, auto&& counts, auto&& holds) {
        figures.Share(std::string("a miss: ") + name, all, counts, holds);
    };
    const auto any = [](const SeenMiss&) { return true; };
    const auto hasKick = [](const SeenMiss& one) { return one.metres > 0; };   // as far as bodies can tell
    tell("its kick is known", any, hasKick);
    // Only misses with a known kick count here, so one that the footage can't explain doesn't
    // lower this share; it lowers the first one.
    tell("the kick is drawn, and ends where it did", hasKick, &SeenMiss::endsThere);
    tell("that place", hasKick, &SeenMiss::hasEnd);
    tell("the place of the kick", hasKick, &SeenMiss::hasStart);
    tell("who took the ball", &SeenMiss::taker, &SeenMiss::hasTaker);
    tell("and stands at the line's end", &SeenMiss::taker, &SeenMiss::takerIsThere);
    tell("who has turned it first is red", &SeenMiss::turned, &SeenMiss::turnerIsRed);
    // The flag tells the opposite of the figure's name and is therefore turned round.
    tell("nobody else stands where the line bends first", &SeenMiss::bends,
         std::not_fn(&SeenMiss::blamesOther));
    tell("the whole goal after a shot", &SeenMiss::shot, &SeenMiss::hasGoal);
    tell("the hint's man", &SeenMiss::mate, &SeenMiss::hasMate);
    tell("the kicker", any, &SeenMiss::hasKicker);
    tell("a thing covers more than 4 % of the picture", any,
         [](const SeenMiss& one) { return one.thing > 0.04f; });
    tell("its ball had a tail", any, &SeenMiss::tail);
    tell("a post or the bar right before the eye", any,
         [](const SeenMiss& one) { return one.frame > 0.025f; });
    for (const auto& [name, height] : {std::pair("a miss: who took the ball, pixels", &SeenMiss::takerHeight),
                                       {"a miss: the kicker, pixels", &SeenMiss::kickerHeight}}) {
        std::vector<float> values;
        // Men who aren't seen have height 0 and would pull the median down; whether they are seen
        // has a share of its own. The rest become pixels: 0.15 in a window 972 high is about 146.
        for (const SeenMiss& one : all)
            if (one.*height > 0) values.push_back(one.*height * figures.pixels);
        figures.Spread(name, values, Figures::Worst::Least);
    }
}

}   // namespace robot
