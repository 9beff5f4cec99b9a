/*
 * Measures how much of what one wants to see at a climax lies under the overlay. Each call of
 * Watch first settles which moment it is; when that changes, NoteMoment writes out what was
 * gathered for the old one and empties it. Within a moment every fifth frame gets a look, which
 * samples the ball, the goal or the men as points and asks the overlay which plate lies over each.
 * Tell later sums the records for each listed pair of moment and thing.
 */
#include "tools/robot/measures/Climaxes.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/replay/Footage.h"
#include "game/match/scene/Match.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Scene.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Overlay.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

constexpr int spacing = 5;   // frames between two looks

/// One thing in one moment.
struct Seen {
    static constexpr const char* kind = "climax";
    static auto Fields(auto& one) {
        return std::tie(one.scene, one.level, one.moment, one.what, one.looks, one.points, one.hidden,
                        one.plate);
    }

    // NoteMoment fills the record by position, so these members have to keep their order.
    int scene = 0, level = 0;
    std::string moment, what;
    int looks = 0;
    int points = 0, hidden = 0;   // in all of them together
    std::string plate;            // hides most of them; "-": nothing

    // Needs `points` above zero; NoteMoment writes no record without points.
    float Share() const { return static_cast<float>(hidden) / static_cast<float>(points); }
};

using Points = std::vector<rt::Vec3>;

// The skull, four points up the trunk from the hips, and the middle and end of each leg. Arms are
// left out, so a plate over a raised hand alone doesn't count.
Points PointsOf(const Figure& man) {
    Points body{man.skull};
    for (const float share : {0.f, 0.25f, 0.5f, 0.75f}) body.push_back(rt::Lerp(man.hips, man.skull, share));
    for (const rt::Vec3 foot : man.feet) body.insert(body.end(), {rt::Lerp(man.hips, foot, 0.5f), foot});
    return body;
}

// Fifteen points in the plane of the goal line, three heights by five places across, all kept
// inside the frame. The caller picks the goal by the sign of `x`.
Points Goalmouth(float x) {
    Points mouth;
    for (const float up : {0.15f, 0.5f, 0.85f})
        for (const float aside : {-0.9f, -0.45f, 0.f, 0.45f, 0.9f})
            mouth.push_back({x, up * Court::goalHeight, aside * Court::goalHalfWidth});
    return mouth;
}

bool IsFilmed(const Common::PlayerBoneHolder& man, const rt::Camera& eye) {
    // One enabled renderer is enough, provided that the bit of its layer is set in the camera's
    // mask. A man on a layer that this camera leaves out isn't in its picture, wherever he stands.
    return std::ranges::any_of(man.Owner().AllBelow<rt::Renderer>(), [&](const rt::Renderer* part) {
        return part->IsEnabled() && (eye.layers >> part->Owner().Layer() & 1);
    });
}

/// Whom the picture is about, also those who are no players of the match.
std::vector<Figure> LargeMen() {
    constexpr float large = 0.2f;   // of the picture's height
    const rt::Camera& eye = ShownEye();
    std::vector<Figure> men;
    const auto look = [&](const Common::PlayerBoneHolder& holder) {
        const Figure man = Figure::Of(holder);
        const rt::Vec3 head = eye.WorldToViewport(man.skull), foot = eye.WorldToViewport(man.feet[0]);
        const bool isInPicture = head.z > 0 && head.x > 0 && head.x < 1;
        // Height is the distance from skull to first foot in the picture: 0.70 and 0.45 make 0.25,
        // which is large; 0.60 and 0.45 are not. Only the head has to be in front of the camera
        // and between the left and right edges; points outside the picture are dropped in Look.
        if (isInPicture && std::abs(head.y - foot.y) > large && IsFilmed(holder, eye)) men.push_back(man);
    };
    for (int place = 0; place < rt::Scenes::Count(); ++place)
        for (const rt::Object* root : rt::Scenes::At(place)->Roots())
            if (root->IsActive())
                for (const auto* man : root->AllBelow<Common::PlayerBoneHolder>()) look(*man);
    return men;
}

}   // namespace

// The order of the questions matters: a running timeline decides alone, then the picture of the
// scorer, and only then the ball. The answer also depends on `moment` and `frames` as the last
// frame left them, so Watch has to ask before it changes either.
std::string Climaxes::MomentOf(const PZ::Match& match) const {
    if (!match.remoteMatch || match.remoteMatch->GamePhase != PZ::GamePhase::Normal) return {};
    if (const rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector()) {
        const std::string& scene = director->Owner().InScene().Path();
        const auto is = [&](const char* part) { return scene.find(part) != std::string::npos; };
        if (is("/celebration/")) return "cheer";
        if (!match.gameView->IsDecided() && !is("pvp_post_match")) return "";
        constexpr int whistle = 90;   // frames: as long as the words may stand
        // "whistle" turns into "end" once more than 90 frames have been counted. NoteMoment then
        // sets `frames` back to 0, so without the first test the next frame would fall back to
        // "whistle".
        return moment == "end" || (moment == "whistle" && frames > whistle) ? "end" : "whistle";
    }
    if (match.picture.ShowsScorer()) return "scorer";   // or our keeper
    const bool isKeepers = PZ::GameDataEffective::Now().SavePenalty;
    // When our side attacks, only a goal by team 0 counts; the rest below is for penalties against
    // us.
    if (!isKeepers) return match.remoteMatch->goalScored && match.LastScoreTeamId == 0 ? "net" : "";
    constexpr float reach = 0.5f;   // m; he may parry it: from then on it flies away
    const auto* keeper = match.GetPlayer(0, 0);
    const bool isMet = keeper && Figure::Of(*keeper).DistanceTo(match.GetBallPos()) < reach;
    // One touch within reach is enough: "held" stays while the ball flies off, until a timeline or
    // the picture of the scorer takes over.
    return isMet || moment == "held" ? "held" : "";
}

std::string Climaxes::Watch() {
    constexpr int wordsStand = 5, starsStand = 24;   // looks
    const PZ::Match* match = PZ::Match::GetMatch();
    // Without a match the moment becomes empty, and the next line returns before `match` is
    // dereferenced.
    if (const std::string now = match ? MomentOf(*match) : ""; now != moment) NoteMoment(now);
    if (moment.empty() || frames++ % spacing != 0) return {};
    level = PZ::MatchLevels::CurrentLevelId();
    Look(*match);
    // `frames` has already been raised, so the first look has number 0. Number 5 comes in the 26th
    // frame of a moment and number 24 in the 121st; each occurs once, so a moment gives at most
    // one name.
    const int look = frames / spacing;
    return look == (moment == "end" ? starsStand : wordsStand)
               ? rt::Format("{0}_{1}_{2}", moment, GameProgress::Progress(), level)
               : "";
}

void Climaxes::Look(const PZ::Match& match) {
    const Overlay overlay(match);
    const rt::View view = ShownEye().Seen();
    const auto see = [&](const char* what, const Points& points) {
        // Counts things, not frames: three large men in one look add three to "face". It also
        // counts when none of the points is in the picture.
        ++seen[what].looks;
        for (const rt::Vec3 point : points) {
            const rt::Vec3 share = view.ToViewport(point), pixel = view.ToPixels(point);
            // Points outside the picture count neither as seen nor as hidden, so the share refers
            // to what the camera shows.
            if (share.z < 0 || share.x < 0 || share.x > 1 || share.y < 0 || share.y > 1) continue;
            Sum& sum = seen[what];
            ++sum.points;
            const std::string plate = overlay.Over({pixel.x, pixel.y});
            if (!plate.empty()) ++sum.hidden, ++sum.by[plate];
        }
    };
    const auto figureOf = [](const Common::PlayerBoneHolder* man) {
        return man && man->Owner().IsActive() ? std::optional(Figure::Of(*man)) : std::nullopt;
    };
    if (moment == "net" || moment == "held") {
        const bool isOurs = moment == "held";
        see("ball", {match.GetBallPos()});
        // Our own goal is at negative x and the other one at positive x; the keeper below is slot
        // 0 of the side that defends it.
        see("goal", Goalmouth(isOurs ? -Court::pitchHalfW : Court::pitchHalfW));
        if (const auto keeper = figureOf(match.GetPlayer(isOurs ? 0 : 1, 0)))
            see("keeper", PointsOf(*keeper));
    } else if (moment == "scorer") {
        const bool isKeeper = PZ::GameDataEffective::Now().SavePenalty;
        // In a penalty against us the man of this moment is our keeper, though it is still called
        // "scorer".
        const PZ::PlayerInfo* info = isKeeper ? match.GetPlayerInfo(0, 0) : match.LastScorePlayerInfo();
        if (const auto man = figureOf(info ? match.GetPlayerById(info->PlayerId) : nullptr)) {
            see("face", {man->skull});
            see("feet", {man->feet[0], man->feet[1]});
        }
    } else {
        // "cheer", "whistle" and "end" come here. Their men need not be players of the match, so
        // they are looked for in the scenes.
        for (const Figure& man : LargeMen()) {
            see("face", {man.skull});
            see("body", PointsOf(man));
        }
    }
}

/// A ball that the keeper has only touched may be in: what follows tells.
void Climaxes::NoteMoment(const std::string& next) {
    // "held" counts only if the picture of our keeper follows at once. Otherwise its sums are
    // thrown away, since the exchange below empties `seen` in either case.
    const bool counts = moment != "held" || next == "scorer";
    for (const auto& [what, sum] : std::exchange(seen, {})) {
        if (!counts || sum.points == 0) continue;
        // Among plates with equal counts the first by name wins. An empty map gives the end, which
        // is noted as "-".
        const auto most = std::ranges::max_element(sum.by, {}, &std::pair<const std::string, int>::second);
        notes.Add(Seen{GameProgress::Progress(), level, moment, what, sum.looks, sum.points, sum.hidden,
                       most == sum.by.end() ? "-" : most->first});
    }
    // Only now, because the records above still need the old name.
    moment = next;
    frames = 0;
}

void Climaxes::Tell(const std::string& file, Figures& figures) {
    constexpr float much = 0.25f;
    // Moment, thing and the words for the figure. The first two have to match the strings used in
    // MomentOf and Look; a pair without a row here, such as "end" with "body", is noted but not
    // told.
    static constexpr std::tuple<const char*, const char*, const char*> things[] = {
        {"net", "ball", "a goal: the ball in the net"},   {"net", "goal", "a goal: its mouth"},
        {"net", "keeper", "a goal: the beaten keeper"},   {"held", "ball", "a held penalty: the ball"},
        {"held", "goal", "a held penalty: the goal"},     {"held", "keeper", "a held penalty: our keeper"},
        {"scorer", "face", "the scorer's run: his face"}, {"scorer", "feet", "the scorer's run: his feet"},
        {"cheer", "face", "a celebration: faces"},        {"cheer", "body", "a celebration: bodies"},
        {"whistle", "face", "the last whistle: faces"},   {"whistle", "body", "the last whistle: bodies"},
        {"end", "face", "behind the result: faces"}};
    const auto all = Notes::Read<Seen>(file);
    for (const auto& [moment, what, name] : things) {
        const auto isThat = [&](const Seen& one) { return one.moment == moment && one.what == what; };
        double hidden = 0, points = 0;
        size_t looks = 0;
        for (const Seen& one : all)
            if (isThat(one))
                hidden += one.hidden, points += one.points, looks += static_cast<size_t>(one.looks);
        // A pair that never occurred gives no figure at all, instead of a division by zero.
        if (points == 0) continue;
        // This one is weighted by points: records with 2 of 10 and 30 of 30 hidden give 80 %. The
        // next one judges each record by itself, and there only the second is above a quarter.
        figures.Add(rt::Format("{0}, hidden", name), 100 * hidden / points, looks);
        figures.Share(rt::Format("{0}, more than a quarter hidden", name), all, isThat,
                      [](const Seen& one) { return one.Share() > much; });
    }
}

}   // namespace robot
