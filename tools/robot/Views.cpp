#include "tools/robot/Views.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <sstream>
#include <vector>

#include "football/link/Setup.h"
#include "football/play/Sense.h"
#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace robot {
namespace {

/// What a picture holds at one moment of a decision.
struct View {
    bool hasGoal = false, hasMate = false;
    float goalWidth = 0;   // share of the picture's
};

const rt::Camera& Eye() {
    return *PZ::PitchcraftCamera::Instance()->ControlCamera;
}

bool IsInPicture(rt::Vec3 place, float margin) {
    const rt::Vec3 seen = Eye().WorldToViewport(place);
    return seen.z > 0 && seen.x > margin && seen.x < 1 - margin && seen.y > margin && seen.y < 1 - margin;
}

const PZ::Match* OpenMatch() {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !match->ballDestInput->Waitinput || PZ::GameDataEffective::Now().SavePenalty)
        return nullptr;
    return match->ballDestInput->InputStep() == PZ::BallDestInput::INPUT_STATE::INPUT_NONE ? nullptr : match;
}

/// The man whom the hint means; none when it is a shot.
const Common::PlayerBoneHolder* MateOf(const PZ::Match& match) {
    const int slot = match.ballDestInput->CurrentInput->targetid();
    return slot >= 0 ? match.GetPlayerById(slot) : nullptr;
}

View ViewOf(const PZ::Match& match) {
    constexpr float post = Court::goalHalfWidth, line = Court::pitchHalfW;
    const rt::Vec3 posts[] = {{line, 1, post}, {line, 1, -post}};
    View view;
    view.hasGoal = std::ranges::all_of(posts, [](rt::Vec3 place) { return IsInPicture(place, 0.03f); });
    view.goalWidth = Eye().WorldToViewport(posts[1]).x - Eye().WorldToViewport(posts[0]).x;
    if (const auto* mate = MateOf(match)) view.hasMate = IsInPicture(mate->Place().Position(), 0.01f);
    return view;
}

/// The engine itself would think of one.
bool MakesSense(rt::Vec3 ball, float metres) {
    static const football::Setup usual;
    return metres < 30 &&
           football::GoalChance(usual, 0, Common::Extentions::ToEngineVector(ball).Flat()) >= 0.2f;
}

struct Line {
    int scene = 0, level = 0, decision = 0;
    float metres = 0;
    bool shot = false, mate = false;   // a shot makes sense; the hint is a pass
    View first, rest;
    int seenMates = 0, unseenMates = 0;   // of those in the sector
    float man = 0;                        // height of who has the ball
};

/// Share of the picture's height that the man on the ball would fill, standing.
float ManHeight(rt::Vec3 ball) {
    constexpr float man = 1.8f;   // m
    const rt::Vec3 foot{ball.x, 0, ball.z}, head{ball.x, man, ball.z};
    return Eye().WorldToViewport(head).y - Eye().WorldToViewport(foot).y;
}

std::string Percent(const std::vector<Line>& lines, auto&& counts, auto&& holds) {
    const auto all = std::ranges::count_if(lines, counts);
    const auto good =
        std::ranges::count_if(lines, [&](const Line& line) { return counts(line) && holds(line); });
    return all ? rt::Format("{0:F1} % of {1}", 100. * static_cast<double>(good) / static_cast<double>(all),
                            all)
               : "none";
}

}   // namespace

void Views::Watch() {
    if (file.empty()) return;
    const PZ::Match* match = OpenMatch();
    if (std::exchange(wasOpen, match != nullptr) || !match) return;
    const PZ::BallDestInput& input = *match->ballDestInput;
    const rt::Vec3 ball = match->GetBallPos();
    const float metres = Length(Common::Extentions::ToXZVector(Court::GoalCenter - ball));
    const View view = ViewOf(*match);
    atFirst = rt::Format("{0} {1} {2} {3:F1} {4} {5}  {6} {7} {8:F3}", GameProgress::Progress(),
                         PZ::GameView::CurrentLevelId(), input.InputSequenceId(), metres,
                         int{MakesSense(ball, metres)}, int{MateOf(*match) != nullptr}, int{view.hasGoal},
                         int{view.hasMate}, view.goalWidth);
}

void Views::NoteRest() {
    const PZ::Match* match = OpenMatch();
    if (!match || atFirst.empty()) return;
    const View view = ViewOf(*match);
    int seen = 0;
    const auto unseen = match->GetCantSeeButInAnglePlayers(seen);
    std::ofstream(file, std::ios::app)
        << std::exchange(atFirst, "")
        << rt::Format("  {0} {1} {2:F3}  {3} {4} {5:F3}\n", int{view.hasGoal}, int{view.hasMate},
                      view.goalWidth, seen, unseen.left.size() + unseen.right.size(),
                      ManHeight(match->GetBallPos()));
}

void Views::Tell(const std::string& file) {
    std::ifstream text(file);
    if (!text) throw rt::Error("cannot read " + file);
    std::vector<Line> lines;
    for (Line line; text >> line.scene >> line.level >> line.decision >> line.metres >> line.shot >>
                    line.mate >> line.first.hasGoal >> line.first.hasMate >> line.first.goalWidth >>
                    line.rest.hasGoal >> line.rest.hasMate >> line.rest.goalWidth >> line.seenMates >>
                    line.unseenMates >> line.man;)
        lines.push_back(line);

    const auto shot = [](const Line& line) { return line.shot; };
    const auto pass = [](const Line& line) {
        return line.mate && line.metres < 30;
    };   // farther out he always is
    std::printf("views: %zu decisions\n", lines.size());
    std::printf("views: both posts, when a shot makes sense: %s; when a swipe may begin: %s\n",
                Percent(lines, shot, [](const Line& line) { return line.rest.hasGoal; }).c_str(),
                Percent(lines, shot, [](const Line& line) { return line.first.hasGoal; }).c_str());
    std::printf("views: both posts, when none does: %s\n",
                Percent(
                    lines, [&](const Line& line) { return !shot(line); },
                    [](const Line& line) { return line.rest.hasGoal; })
                    .c_str());
    std::printf("views: the hint's man: %s; when a swipe may begin: %s\n",
                Percent(lines, pass, [](const Line& line) { return line.rest.hasMate; }).c_str(),
                Percent(lines, pass, [](const Line& line) { return line.first.hasMate; }).c_str());
    float from = 0;
    for (const float to : {11.5f, 16.f, 21.f, 25.f, 30.f, 100.f}) {
        const auto isThere = [&](const Line& line) { return line.metres >= from && line.metres < to; };
        std::printf("views: to %.1f m: posts %s, man %s\n", to,
                    Percent(
                        lines, [&](const Line& line) { return line.shot && isThere(line); },
                        [](const Line& line) { return line.rest.hasGoal; })
                        .c_str(),
                    Percent(
                        lines, [&](const Line& line) { return line.mate && isThere(line); },
                        [](const Line& line) { return line.rest.hasMate; })
                        .c_str());
        from = to;
    }
    std::vector<float> widths, men;
    int seen = 0, unseen = 0;
    for (const Line& line : lines) {
        if (line.shot) widths.push_back(line.rest.goalWidth * 547);
        if (line.metres < 11) men.push_back(line.man * 972);
        seen += line.seenMates;
        unseen += line.unseenMates;
    }
    std::printf("views: mates in the sector: %.0f %% seen\n", 100. * seen / std::max(seen + unseen, 1));
    const auto tell = [](const char* what, std::vector<float>& pixels) {
        std::ranges::sort(pixels);
        if (!pixels.empty())
            std::printf("views: %s: median %.0f, least tenth %.0f\n", what, pixels[pixels.size() / 2],
                        pixels[pixels.size() / 10]);
    };
    tell("the goal's width, of 547 pixels", widths);
    tell("within 11 m, the height of the man on the ball, of 972 pixels", men);
}

}   // namespace robot
