/*
 * Turns the match behind the sheet into a still of how the attempt failed and draws the ball's way
 * over it. The first LateUpdate that finds a match calls Stage, which reads a MissStory from the
 * recording, places and tints the men, gets the camera from a MissMotif and lays the marks. While
 * the game waits for the player's answer DrawWays projects the ways anew in each frame; after that
 * the component switches itself off, and Disabled takes back tints, marks and the ball's size.
 * `end` and `view` carry the result from step to step, so their order in Stage matters.
 */
#include "game/match/windows/rewind/UI_MissPicture.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/level/effects/Ball.h"
#include "game/match/cameras/Things.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "game/match/replay/AnalogGlitch.h"
#include "game/match/replay/MissStory.h"
#include "game/match/replay/MissView.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/PitchTools.h"
#include "game/match/windows/rewind/GrassMarks.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/Animated.h"
#include "runtime/motion/Clip.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiPlate.h"

constexpr float leastBall = 0.03f;         // share of the picture's height
constexpr float inRed = 1, inSun = 0.5f;   // as Cutscene/Rewind prints who is singled out

// Passes one frame to the reader for whole recordings and takes its only moment. Callers index the
// result by a man's number.
static std::vector<Figure> MenIn(const EngineFrame& frame) {
    return Footage::Read({&frame, 1}, false).moments[0].men;
}

/// The men stand already.
static MissMotif MotifOf(const PZ::Match& match, const MissStory& story) {
    const PZ::BallDestInput& input = *match.ballDestInput;
    // A penalty to save turns the picture round: its hero is man 0, not the kicker, and the goal
    // lies at the negative end of x.
    const bool isConceded = PZ::GameDataEffective::Now().SavePenalty;
    const bool wasShot = input.CurrentInput && input.LastInput->func() == EngineMessages::SHOT;
    const int man = isConceded ? 0 : story.kicker,
              mate = input.CurrentInput ? input.CurrentInput->targetid() : -1;
    MissMotif motif{.man = Figure::Of(*match.GetPlayerById(man)),
                    .way = story.way,
                    .goalAt = isConceded                                         ? -Court::pitchHalfW
                              : wasShot || story.how == MissStory::End::Woodwork ? Court::pitchHalfW
                                                                                 : 0,
                    .isConceded = isConceded};
    // Each taker is read from his own frame `then`, in which Stage has also put him, not from the
    // still.
    for (const MissStory::Taker& taker : story.takers) motif.takers.push_back(MenIn(taker.then)[taker.man]);
    motif.isHeld = story.isHeld;
    // For a conceded goal Stage has entered the kicker as the one taker, so back() has somebody to
    // find.
    motif.end = story.isHeld || isConceded ? motif.takers.back() : Figure::Round(story.way.back());
    const std::vector<Figure> men = MenIn(story.still);
    for (int other = 0; other < std::ssize(men); ++other)
        if (other != man && std::ranges::count(story.takers, other, &MissStory::Taker::man) == 0)
            motif.others.push_back(men[other]);
    motif.things = PZ::ThingsOnGrass();
    if (!isConceded && mate >= 0) motif.mate = men[mate].hips;
    motif.marks = story.run;
    if (story.how == MissStory::End::Out) {   // with some of the line
        const rt::Vec3 place = Common::Extentions::ToXZVector(story.way.back());
        const bool isGoalLine = std::abs(place.z) < Court::pitchHalfH;
        // Two points on the line crossed, 3 m to either side of where the ball went out. They keep
        // a piece of that line in the picture: on the goal line they differ in z, on the side line
        // in x.
        for (const float along : {-3.f, 3.f})
            motif.marks.push_back(place + (isGoalLine ? rt::Vec3{0, 0, along} : rt::Vec3{along, 0, 0}));
    }
    if (const auto& seen = PZ::PitchcraftCamera::Instance()->Framed(); seen && !isConceded) {
        constexpr float straight = 6;   // degrees to either side
        // How far the ball's way turned from where the player's camera had looked. 4 degrees count
        // as straight and give 0, 10 give 1 or -1 by the side.
        const float aside = rt::DeltaAngle(seen->yaw, Yaw::Of(story.way.back() - story.way.front()));
        motif.leans = std::abs(aside) < straight ? 0 : std::copysign(1.f, aside);
    }
    return motif;
}

void UI_MissPicture::Describe(rt::Fields<UI_MissPicture>& saved) {
    saved("swipe", &UI_MissPicture::swipe);
    saved("turned", &UI_MissPicture::turned);
    saved("plumb", &UI_MissPicture::plumb);
    saved("sheet", &UI_MissPicture::sheet);
}

void UI_MissPicture::Enabled() {
    PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance();
    // Without both `blue` stays empty, and LateUpdate then does nothing.
    if (!camera || !PZ::Match::GetMatch()) return;
    blue = camera->Owner().Add<AnalogGlitch>();
    blue->colorDrift = 1;
}

void UI_MissPicture::LateUpdate() {
    PZ::Match* match = PZ::Match::GetMatch();
    if (!blue || !match || !match->remoteMatch) return;
    // The flag is set before the call, so Stage runs once even when it gives up early.
    if (!std::exchange(isStaged, true)) Stage(*match);   // now the sheet has its height
    shownFor += rt::Clock::UnscaledDeltaTime();
    if (match->remoteMatch->GamePhase == PZ::GamePhase::WaitUserRetry) return DrawWays();
    // The rewind has begun while the sheet slides away, and prints the same blues.
    for (const auto& stroke : {swipe, turned, plumb}) stroke->SetEnabled(false);
    SetEnabled(false);
}

static std::vector<rt::Vec3> Straight(rt::Vec3 from, rt::Vec3 to) {
    // Gives 31 points, both ends included. DrawWays lets a way grow point by point, so one with
    // only two would jump into view.
    constexpr int pieces = 30;
    std::vector<rt::Vec3> way;
    for (int piece = 0; piece <= pieces; ++piece) way.push_back(rt::Lerp(from, to, float(piece) / pieces));
    return way;
}

/// How it ended, by what the engine has said.
static MissStory::End EndOf(const PZ::Miss& miss) {
    using enum MissStory::End;
    if (miss.call == OpCode::ScCommWoodwork) return Woodwork;
    if (miss.call == OpCode::ScCommOffside) return Offside;
    const bool isOut = miss.call == OpCode::ScCommMissNear || miss.call == OpCode::ScCommMissFar ||
                       miss.call == OpCode::ScCommOverSideline;
    // Whatever the calls above do not name counts as taken by a man.
    return isOut ? Out : Taken;
}

/// Whoever has come to where he has kicked would melt into him.
static void ClearPlaceOfKicker(PZ::Match& match, const MissStory& story) {
    constexpr float room = 0.9f;   // m
    const rt::Vec3 place = match.GetPlayerById(story.kicker)->Place().Position();
    // Starts at the negative numbers of the officials and ends at the first number that has no
    // man. The kicker and the takers are spared, since the picture is about them.
    for (int number = -PZ::Match::officialCount; const auto* man = match.GetMan(number); ++number)
        if (number != story.kicker && std::ranges::count(story.takers, number, &MissStory::Taker::man) == 0 &&
            rt::Length(Common::Extentions::ToXZVector(man->Place().Position() - place)) < room)
            match.picture.SetHidden(number, true);
}

void UI_MissPicture::Stage(PZ::Match& match) {
    const PZ::Miss& told = match.remoteMatch->miss;
    const auto& asked = match.ballDestInput->CurrentInput;   // none when the level was lost before
    const ReplayManager& recorded = ReplayManager::Instance();
    const bool isConceded = PZ::GameDataEffective::Now().SavePenalty;
    MissStory story = MissStory::Read(recorded.GetBuffer(), recorded.Touches(),
                                      asked ? asked->playerid() : -1, told.frame, EndOf(told));
    // Nothing has been moved or tinted up to here, so without a kicker the scene stays as play has
    // left it.
    if (story.kicker < 0) return;
    // The prop's frame counts from the start of the recording, `way` from the kick: a kick in
    // frame 120 and a prop in 135 give place 15. Outside the way no prop is singled out.
    const int propAt = told.propFrame - story.kick.Number();
    if (propAt >= 0 && propAt < std::ssize(story.way)) {
        const rt::Vec3 place = story.way[propAt];
        SingleOut(match.tools->GetTool(match.tools->GetNearestToolsId(place)), inRed);
        // The ball's own way ends at the prop at the latest; an earlier turn stands.
        story.turned = std::min(story.turned, static_cast<size_t>(propAt));
    }
    // The point of the turn goes into both parts, so that the strokes meet and neither part is
    // empty. A conceded goal is split at 0, which leaves the whole way to `theirs`.
    const auto turn = story.way.begin() + static_cast<std::ptrdiff_t>(isConceded ? 0 : story.turned);
    own.assign(story.way.begin(), turn + 1);
    theirs.assign(turn, story.way.end());
    end = story.way.back();
    if (isConceded) story.takers = {{story.kicker, story.kick}};

    match.remoteMatch->ClearGameBuffer();   // the last frames of play would still move them
    // The still comes first because it places everyone. The kicker's pose and the takers, from
    // frames of their own, are then laid over it and would be lost the other way round.
    match.ShowStill(story.still);
    if (!isConceded) HoldHead(match, story);
    for (const MissStory::Taker& taker : story.takers) {
        match.ShowMan(taker.man, taker.then);
        SingleOut(&match.GetPlayerById(taker.man)->Owner(), inRed);
    }
    if (story.how == MissStory::End::Woodwork) SingleOut(rt::Object::FindInScenes("goals/goal north"), inRed);
    if (isConceded) {
        SingleOut(&match.GetPlayerById(0)->Owner(), inSun);
        blue->hasSun = true;
    }
    const PZ::PitchcraftCamera& play = *PZ::PitchcraftCamera::Instance();
    // Only now, since the motif reads its main man from the scene as he stands.
    view = MissViewOf(MotifOf(match, story), play.Shape(), CoveredShare(), rt::UiPlate::Slope);
    FitPicture();
    match.picture.SwitchToFaileCamera(view);
    if (!isConceded) ClearPlaceOfKicker(match, story);

    marks = rt::Object::Create("MissMarks", match.Owner());
    if (!story.run.empty()) {
        GrassMarks::AddOffside(*marks, told.offsideLine, story.run.front());
        GrassMarks::AddRun(*marks, story.run.front(), story.run.back(), view);
    }
    const bool isOut = story.how == MissStory::End::Out;
    if (isOut) GrassMarks::AddLine(*marks, end, view);
    // A ball more than 1 m up seems to hang anywhere, so a plumb line ties it to the mark on the
    // grass. Without a mark there is none.
    if ((isOut || !story.run.empty()) && end.y > 1) drop = Straight(Common::Extentions::ToXZVector(end), end);
    ShowBall(match);
    SetWidths();
}

// Takes only size and left edge from the live camera; where the view stands and looks stays as
// Stage has found it.
void UI_MissPicture::FitPicture() {
    const rt::View seen = PZ::PitchcraftCamera::Instance()->ControlCamera->Seen();
    view.size = seen.size;
    view.left = seen.left;
}

float UI_MissPicture::PixelsPerMetreAt(rt::Vec3 place) const {
    return view.PixelsPerMetre(view.ToPixels(place).z);
}

/// Large enough to be seen, as on a poster.
void UI_MissPicture::ShowBall(PZ::Match& match) {
    ball = match.GetBall();
    if (!ball) return;
    // The metres that fill the least share of the height: at 1000 pixels and 20 to the metre, 30 /
    // 20 = 1.5. Below its true size the ball is never shrunk.
    const float size = leastBall * view.size.y / PixelsPerMetreAt(end);
    match.SetBallPos(end);
    ball->Place().SetLocalScale(rt::Vec3{1, 1, 1} * std::max(size / (2 * Court::ballRadius), 1.f));
    ball->Get<Ball>()->ShowOverMen(true);
    ball->Get<rt::MeshRenderer>()->SetKeyword("PALE", true);
}

/// As of a rope that lies along the way.
void UI_MissPicture::SetWidths() {
    constexpr float rope = 0.15f, thinnest = 0.012f, thickest = 0.045f;   // m; shares of the screen's width
    const auto at = [&](rt::Vec3 place) {
        // At 40 pixels to the metre the rope is 6 wide, 0.006 of a screen of 1000, and is raised
        // to 0.012. Each end has its own width, so a stroke tapers into the distance.
        return rt::Clamp(rope * PixelsPerMetreAt(place) / view.ScreenWidth(), thinnest, thickest);
    };
    swipe->SetWidths(at(own.front()), at(own.back()));
    turned->SetWidths(at(theirs.front()), at(theirs.back()));
    plumb->SetWidths(thinnest / 2, thinnest / 2);
}

/// Where he has kicked.
void UI_MissPicture::HoldHead(PZ::Match& match, const MissStory& story) {
    const auto clip =
        Common::ResourcesManager::Instance().Load<rt::Clip>("Assets/GameData/Player/Poses/miss.clip");
    Common::PlayerBoneHolder* man = match.GetPlayerById(story.kicker);
    if (!clip || !man) return;
    const Figure then = MenIn(story.kick)[story.kicker];
    rt::ClipRun(man->Owner(), clip).Apply();
    const rt::Vec3 place = Common::Extentions::ToXZVector(then.hips);
    // Measured after the clip has been applied, from the way he then faces to where the ball
    // ended, both flat on the grass. `end` must be set by then.
    const float turn = rt::SignedAngle(Common::Extentions::ToXZVector(man->Forward()),
                                       Common::Extentions::ToXZVector(end) - place, {0, 1, 0});
    man->Place().SetPositionAndRotation(place, rt::Quat::Euler(0, turn, 0) * man->Place().Rotation());
}

/// Near and far men, their hair and all that they wear have renderers of their own.
void UI_MissPicture::SingleOut(rt::Object* one, float ink) {
    if (!one) return;
    for (rt::Renderer* part : one->AllBelow<rt::Renderer>(true)) part->block.SetNumber("_SingledOut", ink);
    // An ink of 0 takes the tint back and is not entered, so Disabled can walk through `singled`
    // while calling this.
    if (ink > 0) singled.emplace_back(*one);
}

/// By the sheet, in its middle.
float UI_MissPicture::CoveredShare() const {
    const auto corners = rt::UiBox::Of(*sheet).WorldCorners();
    // The upper edge slopes, so in the middle it lies half its whole drop below the corner: 1000
    // wide at a slope of 0.1 takes 50 off the height.
    const float lower = rt::UiPlate::Slope * (corners[2].x - corners[1].x) / 2;
    return (corners[1].y - corners[0].y - lower) / rt::Canvas::ScreenSize().y;
}

void UI_MissPicture::DrawWays() {
    constexpr float begins = 0.2f, lasts = 0.25f;   // seconds
    // Nothing for 0.2 s, then the ways grow: at 0.3 s the share is 0.4, and about two fifths of
    // each way's points are drawn.
    const float share = rt::Clamp01((shownFor - begins) / lasts);
    FitPicture();   // the window may change
    const auto inPicture = [&](rt::Vec3 place) {
        const rt::Vec3 seen = view.ToPixels(place);
        return rt::Vec2{seen.x, seen.y};
    };
    const auto draw = [&](SwipeStroke& stroke, std::span<const rt::Vec3> way) {
        std::vector<rt::Vec2> points;
        // A point behind the camera has no place in the picture and is left out.
        for (const rt::Vec3 place : way.first(static_cast<size_t>(share * float(way.size()))))
            if (view.ToPixels(place).z > 0) points.push_back(inPicture(place));
        // Takes back the end that would lie under the ball: in a picture 1000 high, whatever is
        // within 15 pixels of its middle.
        while (points.size() > 2 && Length(points.back() - inPicture(end)) < leastBall / 2 * view.size.y)
            points.pop_back();   // the ball is on top; of the shortest way one still sees where it began
        stroke.SetPoints(points, view, false);
    };
    draw(*swipe, own);
    draw(*turned, theirs);
    draw(*plumb, drop);
}

void UI_MissPicture::Disabled() {
    // Stage may not have run, or may have given up early, so each of these may be empty.
    if (blue) blue->Destroy();
    if (marks) marks->Destroy();
    for (const rt::Ref<rt::Object>& one : singled) SingleOut(one.Get(), 0);
    if (!ball) return;
    ball->Place().SetLocalScale({1, 1, 1});
    ball->Get<Ball>()->ShowOverMen(false);
    ball->Get<rt::MeshRenderer>()->SetKeyword("PALE", false);
}
