/*
 * Follows the ball after a decision, counts frame by frame what spoils the picture, and writes one
 * record for each stretch in which a shot flies or a lost ball rolls. Shown decides what the
 * present frame belongs to; when its answer changes, Watch has the finished stretch noted and
 * begins anew. A stretch is therefore written by the first call after it, not by its own last
 * frame. Tell reads the records back and makes shares of pictures from them, apart for shots and
 * lost balls.
 */
#include "tools/robot/measures/Flights.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/Footage.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Text.h"
#include "runtime/motion/VirtualCamera.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

struct Flight {
    static constexpr const char* kind = "flight";
    // The tuple holds references, and `auto&` takes a const record as well as one that can be
    // changed, so a single list of fields serves both.
    static auto Fields(auto& one) {
        return std::tie(one.isShot, one.scene, one.level, one.pictures, one.withoutBall, one.cut, one.heads,
                        one.manHeight, one.things, one.stars, one.beside);
    }

    // NoteFlight fills the members by their order, without names, so a member that is added or
    // moved must be changed there too.
    bool isShot = false;   // else a lost ball
    int scene = 0, level = 0;
    int pictures = 0, withoutBall = 0;
    int cut = 0, heads = 0;      // with a man without feet; with no more than head and chest
    float manHeight = 0;         // where the ball ended
    int things = 0, stars = 0;   // with a thing right before the eye; with a star that an edge cuts
    int beside = 0;              // with a stand from its end on more than a tenth of the width
};

/// Of the men whose heads are in the picture.
struct Lowest {
    bool hasFeet = true, hasHips = true;
};

// Both flags start true and a single man can clear them, so a picture in which no head is seen
// counts as one that cuts nobody.
Lowest LowestIn(const PZ::Match& match) {
    Lowest lowest;
    // Officials have the negative numbers and come first; the walk ends at the first number for
    // which there is no man.
    for (int number = -PZ::Match::officialCount; const auto* man = match.GetMan(number); ++number) {
        if (!man->Owner().IsActive()) continue;
        const Figure figure = Figure::Of(*man);
        if (!IsInPicture(figure.skull, 0)) continue;
        // The lower edge of the viewport is y = 0: a foot at -0.02 is cut off, one at 0.01 is not.
        // One such foot is enough.
        const auto isBelow = [](rt::Vec3 part) { return Eye().WorldToViewport(part).y < 0; };
        lowest.hasFeet &= !std::ranges::any_of(figure.feet, isBelow);
        lowest.hasHips &= !isBelow(figure.hips);
    }
    return lowest;
}

}   // namespace

// While the match waits for input, the number of touches by men is kept up to date. Afterwards a
// shot lasts as long as that number stands still: with 4 touches before it, the fifth ends it.
// From then on the frame counts as a lost ball if the miss has words, else as nothing.
Flights::Kind Flights::Shown() {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !match->remoteMatch || match->remoteMatch->GamePhase != PZ::GamePhase::Normal ||
        !match->Running() || PZ::GameDataEffective::Now().SavePenalty)
        return Kind::None;
    const rt::CameraBrain& brain = *PZ::PitchcraftCamera::Instance()->CameraBrain;
    // Only pictures of the match's main camera count; while another one is live, the stretch ends.
    if (!brain.IsEnabled() || brain.Live() != match->mainVCam) return Kind::None;
    const auto now = std::ranges::count_if(ReplayManager::Instance().Touches(),
                                           [](const auto& touch) { return touch.man >= 0; });
    if (match->ballDestInput->Waitinput) {
        touches = now;
        return Kind::None;
    }
    if (PZ::PitchcraftCamera::Instance()->WatchesGoal() && now == touches) return Kind::Shot;
    return match->remoteMatch->miss.words.empty() ? Kind::None : Kind::Lost;
}

std::string Flights::Watch() {
    constexpr int spacing = 6;   // frames
    const Kind now = Shown();
    // This has to come before `kind` is overwritten, because the record is written under the kind
    // of the stretch that has ended.
    if (now != kind) NoteFlight();
    kind = now;
    if (kind == Kind::None) return {};
    const PZ::Match& match = *PZ::Match::GetMatch();
    const Lowest lowest = LowestIn(match);
    level = PZ::MatchLevels::CurrentLevelId();
    ++pictures;
    const rt::Vec3 ball = match.GetBallPos();   // once it is out, the goal is worth more than boards
    withoutBall += Court::IsPointInCourt(ball) && !IsInPicture(ball, 0);
    // Overwritten in each picture, so what remains at the end is the height at the ball's last
    // place.
    manHeight = HeightOfMan(ball);
    cut += !lowest.hasFeet;
    heads += !lowest.hasHips;
    things += ShareOfThingBefore() > 0.04f;
    stars += CutsStar();
    beside += ShareBesideCourt() > 0.1f;
    // Pictures 1, 7, 13 and so on of a stretch get a name, so even the shortest stretch gives one.
    return pictures % spacing == 1 ? rt::Format("{0}_{1}_{2}", kind == Kind::Shot ? "shot" : "lost",
                                                GameProgress::Progress(), level)
                                   : "";
}

void Flights::NoteFlight() {
    // No pictures are counted while the kind is None, so the change from None to a shot or a lost
    // ball writes nothing.
    if (pictures > 0)
        notes.Add(Flight{kind == Kind::Shot, GameProgress::Progress(), level, pictures, withoutBall, cut,
                         heads, manHeight, things, stars, beside});
    // The level and the man's height need no reset: Watch sets them in each picture that it
    // counts.
    pictures = withoutBall = cut = heads = things = stars = beside = 0;
}

void Flights::Tell(const std::string& file, Figures& figures) {
    const auto all = Notes::Read<Flight>(file);
    for (const bool isShot : {true, false}) {
        // These beginnings and the names below make up the text by which the limits find a figure.
        const std::string what = isShot ? "a shot flies: " : "a lost ball rolls: ";
        size_t pictures = 0;
        double withoutBall = 0, cut = 0, heads = 0, things = 0, stars = 0, beside = 0;
        std::vector<float> heights;
        for (const Flight& one : all) {
            if (one.isShot != isShot) continue;
            // Long flights weigh more than short ones: 10 bad pictures of 50 and none of 150 make
            // 5 percent, not the 10 that the mean of both flights would give.
            pictures += static_cast<size_t>(one.pictures);
            withoutBall += one.withoutBall;
            cut += one.cut;
            heads += one.heads;
            things += one.things;
            stars += one.stars;
            beside += one.beside;
            heights.push_back(one.manHeight * figures.pixels);
        }
        if (pictures == 0) continue;
        // The shares are of pictures and the spread below is of flights, so two long flights may
        // be enough to judge the one and too few for the other.
        const auto share = [&](const char* name, double count) {
            figures.Add(what + name, 100 * count / static_cast<double>(pictures), pictures);
        };
        share("without the ball", withoutBall);
        share("the lower edge cuts a man", cut);
        share("the lower edge cuts a man below his chest", heads);
        share("a thing covers more than 4 % of the picture", things);
        share("an edge cuts a large star", stars);
        share("a tenth of the width looks along a stand", beside);
        figures.Spread(what + "a man where it ends, pixels", heights, Figures::Worst::Least);
    }
}

}   // namespace robot
