/*
 * Measures for each goal how well the celebration camera shows the scorer. While that camera is
 * live, each call of Watch adds one picture to the running counts; the first call without it lets
 * NoteGoal write them as one record and start afresh. What stands before him is found by casting
 * rays from the present eye against the balls of other men and of the goal frame. Tell reads the
 * records back later and turns them into figures.
 */
#include "tools/robot/measures/Cheers.h"

#include <algorithm>
#include <cstdio>
#include <utility>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/cameras/CelebrationCamera.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/Footage.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Text.h"
#include "runtime/motion/VirtualCamera.h"
#include "tools/robot/measures/Bodies.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

// The title of the first figure in Tell repeats this value as 8 %, so the two have to change
// together.
constexpr float isLarge = 0.08f;   // share of the picture

struct Cheer {
    static constexpr const char* kind = "goal";
    static auto Fields(auto& one) {
        return std::tie(one.scene, one.level, one.pictures, one.withoutFace, one.behindFrame, one.covered,
                        one.mates);
    }

    // NoteGoal fills a record by position, so the order of these members has to match its braces.
    int scene = 0, level = 0;
    int pictures = 0, withoutFace = 0;
    int behindFrame = 0;   // pictures in which a post or the bar stands before him
    float covered = 0;     // by men before him, at the most
    int mates = 0;         // with him in the last one
};

// True only while the live camera is the celebration's own and a scorer is known; Watch relies on
// the latter when it dereferences him. Penalties that our side has to save are left out.
bool ShowsScorer(const PZ::Match& match) {
    const rt::CameraBrain& brain = *PZ::PitchcraftCamera::Instance()->CameraBrain;
    return brain.IsEnabled() && match.celebrationCamera && match.LastScorePlayerInfo() &&
           brain.Live() == &match.celebrationCamera->Lens() && !PZ::GameDataEffective::Now().SavePenalty;
}

/// The bodies of all who are nearer to the eye than he is.
std::vector<BodyPart> BodiesBefore(const PZ::Match& match, const PZ::PlayerInfo& scorer) {
    // Men at about his own depth don't count as standing before him. With the scorer 6 m deep the
    // limit is 5.5 m: a man at 5.6 m is skipped, one at 5.4 m is kept.
    constexpr float least = 0.5f;   // m
    const rt::Transform& eye = Eye().Place();
    const auto depth = [&](const rt::Transform& man) {
        // Depth runs along the camera's axis and is not the straight distance. A man behind the
        // eye has a negative depth and gets into the list, but Hides passes over balls behind the
        // start of a ray.
        return Dot(man.Position() - eye.Position(), eye.Forward());
    };
    std::vector<BodyPart> bodies;
    const auto add = [&](const Common::PlayerBoneHolder* man) {
        if (!man || !man->Owner().IsActive() || &man->Owner() == &scorer.Owner() ||
            depth(man->Place()) > depth(scorer.Place()) - least)
            return;
        for (const BodyPart part : BodyOf(Figure::Of(*man))) bodies.push_back(part);
    };
    for (int team = 0; team < PZ::Match::teamCount; ++team)
        for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) add(match.GetPlayer(team, slot));
    for (int index = 0; index < PZ::Match::officialCount; ++index) add(match.GetOfficial(index));
    return bodies;
}

/// A post or the bar crosses the picture of his body.
bool IsBehindFrame(const Figure& man) {
    constexpr float step = 0.1f;   // m
    // One post is enough: the other is its mirror image across z = 0. The loop for the bar runs
    // from -z to z and so needs a positive z here.
    constexpr rt::Vec3 post = Court::GoalPosts[1];
    std::vector<BodyPart> frame;
    for (float up = 0; up < Court::goalHeight; up += step)
        for (const float side : {-post.z, post.z}) frame.push_back({{post.x, up, side}, Court::postRadius});
    for (float across = -post.z; across < post.z; across += step)
        frame.push_back({{post.x, Court::goalHeight, across}, Court::postRadius});
    const rt::Vec3 eye = Eye().Place().Position();
    return std::ranges::any_of(BodyOf(man), [&](const BodyPart& part) {
        const rt::Vec3 way = part.middle - eye;
        // Hides ignores distance, so a post behind him would count as well. Only parts on the
        // other side of the goal line from the eye are tested: with the posts at x = 50 and the
        // eye at 55, a part at 48 is beyond them, one at 52 is not.
        const bool isBeyond = (eye.x < post.x) != (part.middle.x < post.x);
        return isBeyond && IsInPicture(part.middle, 0) && Hides(frame, eye, rt::Normalized(way));
    });
}

// A man counts by his hips alone, so a mate of whom only an arm or the head is in the picture adds
// nothing.
int MatesInPicture(const PZ::Match& match, const PZ::PlayerInfo& scorer) {
    int mates = 0;
    for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) {
        const auto* man = match.GetPlayer(scorer.TeamId, slot);
        mates += man && man->Owner().IsActive() && &man->Owner() != &scorer.Owner() &&
                 IsInPicture(Figure::Of(*man).hips, 0);
    }
    return mates;
}

// Casts one ray through the middle of each cell of an 18 by 32 grid, 576 in all. Of these 46
// covered ones give 0.0799 and 47 give 0.0816, the first value above `isLarge`.
float ShareCoveredBy(const std::vector<BodyPart>& bodies) {
    constexpr int across = 18, down = 32;
    const rt::View view = Eye().Seen();
    int covered = 0;
    for (int spot = 0; spot < across * down; ++spot) {
        // Spot 19 is column 1 in row 1, so its ray goes through (1.5 / 18, 1.5 / 32) of the
        // picture.
        const rt::Vec2 share{(static_cast<float>(spot % across) + 0.5f) / across,
                             (static_cast<float>(spot / across) + 0.5f) / down};
        const rt::Ray ray = view.ViewportRay(share);
        covered += Hides(bodies, ray.origin, ray.direction);
    }
    return static_cast<float>(covered) / (across * down);
}

}   // namespace

std::string Cheers::Watch() {
    constexpr int spacing = 12;   // frames
    const PZ::Match* match = PZ::Match::GetMatch();
    // Runs in every frame without a celebration; NoteGoal does nothing unless pictures have been
    // gathered since the last record.
    if (!match || !ShowsScorer(*match)) return NoteGoal(), std::string();
    const PZ::PlayerInfo& scorer = *match->LastScorePlayerInfo();
    const std::vector<BodyPart> bodies = BodiesBefore(*match, scorer);
    const rt::Vec3 eye = Eye().Place().Position();
    const Figure man = Figure::Of(*match->GetPlayerById(scorer.PlayerId));
    const rt::Vec3 face = man.skull;
    // Kept with the counts because NoteGoal may run when there is no match any longer.
    level = PZ::MatchLevels::CurrentLevelId();
    ++pictures;
    const rt::Vec3 sight = rt::Normalized(face - eye);
    // His face is missing if it is outside the picture, behind another man, or turned away: a
    // positive product means that he looks the same way as the camera. Posts are not asked here,
    // they go into `behindFrame`.
    withoutFace += !IsInPicture(face, 0) || Hides(bodies, eye, sight) || Dot(man.face, sight) > 0;
    behindFrame += IsBehindFrame(man);
    covered = std::max(covered, ShareCoveredBy(bodies));
    mates = MatesInPicture(*match, scorer);
    // Names pictures 1, 13, 25 and so on of each goal, so even a very short celebration gives one.
    return pictures % spacing == 1 ? rt::Format("goal_{0}_{1}", GameProgress::Progress(), level) : "";
}

void Cheers::NoteGoal() {
    if (pictures == 0) return;
    notes.Add(Cheer{GameProgress::Progress(), level, pictures, withoutFace, behindFrame, covered, mates});
    // `level` and `mates` can stay as they are: Watch sets both anew before another record can be
    // written.
    pictures = withoutFace = behindFrame = 0;
    covered = 0;
}

void Cheers::Tell(const std::string& file, Figures& figures) {
    const auto all = Notes::Read<Cheer>(file);
    double without = 0, company = 0;
    size_t pictures = 0;
    for (const Cheer& one : all) {
        without += one.withoutFace;
        company += one.mates;
        pictures += static_cast<size_t>(one.pictures);
        // There is one picture per frame and 60 frames count as a second, so 90 pictures behind a
        // post are printed as 1.5 s.
        if (one.behindFrame > 0 || one.covered > isLarge)
            std::printf("goals: match %d, level %d: men before the scorer cover %.0f %%, a post for %.1f s\n",
                        one.scene, one.level, double{100 * one.covered}, one.behindFrame / 60.);
    }
    // Keeps the divisions below from dividing by zero. Each record has at least one picture, so
    // `pictures` is positive from here on.
    if (all.empty()) return;
    figures.Share("a goal: men before the scorer cover more than 8 %", all,
                  [](const Cheer& one) { return one.covered > isLarge; });
    figures.Share("a goal: its frame stands before the scorer", all, &Cheer::behindFrame);
    // Weighted by pictures, not by goals: 10 of 100 in one goal and 90 of 300 in another give 25
    // %, not 20 %.
    figures.Add("a goal: pictures without his face", 100 * without / static_cast<double>(pictures), pictures);
    figures.Add("a goal: mates with him at the end", company / static_cast<double>(all.size()), all.size());
}

}   // namespace robot
