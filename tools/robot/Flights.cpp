/*
 * Measures how well the camera frames shots and lost balls, and sums it up later. Watch runs after
 * each frame, asks Shown what is going on and counts pictures with faults; when the kind changes,
 * NoteFlight appends the counts as one line and clears them. Tell reads those lines back, so its
 * order of fields must stay that of NoteFlight.
 */
#include "tools/robot/Flights.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <utility>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/controller/MatchLevels.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/Footage.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Text.h"
#include "runtime/device/Screen.h"
#include "runtime/motion/VirtualCamera.h"
#include "tools/robot/Picture.h"

namespace robot {
namespace {

constexpr const char* ofFlights = ".flights";

/// Of the men whose heads are in the picture.
struct Lowest {
    bool hasFeet = true, hasHips = true;
};

// Men are numbered from -officialCount upward, and the first number without a man ends the loop.
// One man whose foot or hips lie below the edge is enough to clear the flag for the whole picture.
Lowest LowestIn(const PZ::Match& match) {
    Lowest lowest;
    for (int number = -PZ::Match::officialCount; const auto* man = match.GetMan(number); ++number) {
        if (!man->Owner().IsActive()) continue;
        const Figure figure = Figure::Of(*man);
        if (!IsInPicture(figure.skull, 0)) continue;
        const auto isBelow = [](rt::Vec3 part) { return Eye().WorldToViewport(part).y < 0; };
        lowest.hasFeet &= !std::ranges::any_of(figure.feet, isBelow);
        lowest.hasHips &= !isBelow(figure.hips);
    }
    return lowest;
}

}   // namespace

// Anything but normal, running play seen through the match's main camera is None, so replays
// through another camera and penalty saves do not enter the counts.
Flights::Kind Flights::Shown() {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !match->remoteMatch || match->remoteMatch->GamePhase != PZ::GamePhase::Normal ||
        !match->Running() || PZ::GameDataEffective::Now().SavePenalty)
        return Kind::None;
    const rt::CameraBrain& brain = *PZ::PitchcraftCamera::Instance()->CameraBrain;
    if (!brain.IsEnabled() || brain.Live() != match->mainVCam) return Kind::None;
    const auto now = std::ranges::count_if(ReplayManager::Instance().Touches(),
                                           [](const auto& touch) { return touch.man >= 0; });
    if (match->ballDestInput->Waitinput) {
        // The count is refreshed as long as the game waits for input. Afterwards a shot lasts only
        // while no further touch by a man has been added to it.
        touches = now;
        return Kind::None;
    }
    if (PZ::PitchcraftCamera::Instance()->WatchesGoal() && now == touches) return Kind::Shot;
    return match->remoteMatch->miss.words.empty() ? Kind::None : Kind::Lost;
}

std::string Flights::Watch() {
    constexpr int spacing = 6;   // frames
    if (views.empty()) return {};
    const Kind now = Shown();
    // This must come before kind is overwritten, because NoteFlight writes the kind of the flight
    // that has just ended. A direct change from Shot to Lost thus closes one line and starts the
    // next count.
    if (now != kind) NoteFlight();
    kind = now;
    if (kind == Kind::None) return {};
    const PZ::Match& match = *PZ::Match::GetMatch();
    const Lowest lowest = LowestIn(match);
    level = PZ::MatchLevels::CurrentLevelId();
    ++pictures;
    withoutBall += !IsInPicture(match.GetBallPos(), 0);
    // Overwritten with each picture, so the line in the file carries the height at the end of the
    // flight.
    manHeight = HeightOfMan(match.GetBallPos()) * static_cast<float>(rt::Screen::Current().windowHeight);
    cut += !lowest.hasFeet;
    heads += !lowest.hasHips;
    // Names pictures 1, 7, 13 and so on, which includes the first one of each flight.
    return pictures % spacing == 1 ? rt::Format("{0}_{1}_{2}", kind == Kind::Shot ? "shot" : "lost",
                                                GameProgress::Progress(), level)
                                   : "";
}

void Flights::NoteFlight() {
    // A change from None to a flight also leads here, with no pictures counted, and must leave no
    // line.
    if (pictures > 0)
        std::ofstream(views + ofFlights, std::ios::app)
            << rt::Format("{0} {1} {2}  {3} {4} {5} {6} {7:F0}\n", int{kind == Kind::Shot},
                          GameProgress::Progress(), level, pictures, withoutBall, cut, heads, manHeight);
    pictures = withoutBall = cut = heads = 0;
}

void Flights::Tell(const std::string& views) {
    struct Sum {
        int flights = 0, pictures = 0, withoutBall = 0, cut = 0, heads = 0;
        float manHeight = 0;
        std::vector<float> heights;
    } sums[2];
    std::ifstream text(views + ofFlights);
    int isShot = 0, scene = 0, shownLevel = 0;
    // The loop ends at the first line that does not parse or at the end of the file. Scene and
    // level are read only to get past them.
    for (Sum one; text >> isShot >> scene >> shownLevel >> one.pictures >> one.withoutBall >> one.cut >>
                  one.heads >> one.manHeight;) {
        // Index 0 gathers lost balls and index 1 shots, as the first number of the line says.
        Sum& sum = sums[isShot];
        ++sum.flights;
        sum.pictures += one.pictures;
        sum.withoutBall += one.withoutBall;
        sum.cut += one.cut;
        sum.heads += one.heads;
        sum.heights.push_back(one.manHeight);
    }
    for (Sum& sum : sums) {
        // Also keeps the divisions and the look into heights below from meeting an empty sum.
        if (sum.flights == 0) continue;
        // Ascending, so the worst tenth lies at the front: of 20 heights, item 10 is printed as
        // the typical one and item 2 as the bad one, counted from 0.
        std::ranges::sort(sum.heights);
        const auto share = [&](int count) { return 100. * count / sum.pictures; };
        // Pictures are turned into seconds at 60 a second: 360 pictures in 3 flights give 2.0 s
        // each.
        std::printf(
            "flights: %d %s of %.1f s: the lower edge cuts a man in %.1f %% of the pictures, "
            "below his chest in %.1f %%; without the ball %.1f %%; a man where it ends has %.0f, in the "
            "worst tenth %.0f pixels\n",
            sum.flights, &sum == sums ? "lost balls" : "shots", sum.pictures / 60. / sum.flights,
            share(sum.cut), share(sum.heads), share(sum.withoutBall), sum.heights[sum.heights.size() / 2],
            sum.heights[sum.heights.size() / 10]);
    }
}

}   // namespace robot
