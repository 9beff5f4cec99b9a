/*
 * Plays one level or cutscene of the match engine on the screen and sends the player's taps back
 * as answers. `Open` waits for the engine, builds picture, gates and objects and starts the match;
 * then `Update` lets `LevelFrames` release messages, which `Hear` turns into sounds, score and
 * stage, and moves camera and ball along. `stage` steers it: while loading nothing advances, while
 * asking play is held until `Answer` or `Dive` replies, and after the end a tap starts the same
 * level again. Drawing runs apart from this, from the camera's event.
 */
#include "game/match/LevelWatch.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/engine/Connection.h"
#include "game/engine/LoadLevelData.h"
#include "game/engine/ScoreGates.h"
#include "game/engine/ToolShapes.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/ScenePath.h"
#include "game/foundation/ViewManager.h"
#include "game/foundation/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/LevelObjects.h"
#include "game/match/WatchTeams.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/stadium/MatchPicture.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/draw/Gpu.h"
#include "runtime/scene/Scene.h"

using Common::VurireMatchAI;

namespace {

// One real second plays 1.1 s, or 110 frames of 0.01 s.
constexpr float matchSpeed = 1.1f;
constexpr float goalLine = 55, sideLine = 36;
constexpr float boards = 4.8f;          // m behind the lines there is room for the eye
constexpr float keeperMiddle = 1.25f;   // m
constexpr rt::Vec3 beforeKeeper{5 - goalLine, 0.4f, 0};
constexpr rt::Vec3 goal{goalLine, 0, 0};
constexpr float goalHalfWidth = 3.66f;
// Used for aiming as well as dragging: a drag across the whole picture turns the view by twice
// this, 28 degrees.
constexpr float pictureHalfWidth = 14;   // degrees, on a phone
constexpr float swipeTime = 0.25f;
constexpr float aimBack = 8.5f;   // m from the eye to the ball

/// Sounds of play, by what the engine reports.
constexpr std::pair<OpCode, SoundID> sounds[] = {
    {OpCode::ScSfxHeader, SoundID::sfx_head},
    {OpCode::ScSfxShortPass, SoundID::sfx_shortpass_1},
    {OpCode::ScSfxHighPass, SoundID::sfx_highpass},
    {OpCode::ScSfxShoot, SoundID::sfx_shoot},
    {OpCode::ScSfxSliding, SoundID::sfx_tackle},
    {OpCode::ScSfxDeflect, SoundID::sfx_catch_slow},
    {OpCode::ScSfxDribble, SoundID::sfx_move_1},
    {OpCode::ScSfxWoodwork, SoundID::sfx_hit_goalpost},
    {OpCode::ScSfxGoalnet, SoundID::sfx_net},
    {OpCode::ScSfxGoalScored, SoundID::Play_02_goal},
    {OpCode::ScSfxGoalMissed, SoundID::Play_02_miss},
    {OpCode::ScSfxDeflectCheer, SoundID::sfx_excitement},
    {OpCode::ScSfxTouchGoal, SoundID::sfx_hit_goalpost},
    {OpCode::ScOffside, SoundID::sfx_whistle_fault},
};

// Drops the height. Less than 1 cm of level direction can't be normalized sensibly, so `otherwise`
// is returned.
rt::Vec3 LevelDirection(rt::Vec3 direction, rt::Vec3 otherwise) {
    direction.y = 0;
    return rt::Length(direction) > 0.01f ? rt::Normalized(direction) : otherwise;
}

constexpr float degree = std::numbers::pi_v<float> / 180;

/// Aim angles are 0 towards the goal line and positive to the player's right.
rt::Vec3 DirectionOf(float aimAngle) {
    // The player looks along +x, where his right is -z; hence the minus here, in `AngleOf` and in
    // the result of `RightOf`.
    return {std::cos(aimAngle * degree), 0, -std::sin(aimAngle * degree)};
}

float AngleOf(rt::Vec3 direction) {
    return std::atan2(-direction.z, direction.x) / degree;
}

rt::Vec3 RightOf(rt::Vec3 way) {
    return Cross(rt::Vec3{0, 1, 0}, way);
}

/// Level along `way` and that many degrees down.
rt::Quat LookDown(rt::Vec3 way, float degrees) {
    // `way` must be level and of length 1, or the angle comes out wrong.
    return rt::Quat::LookRotation(way * std::cos(degrees * degree) -
                                  rt::Vec3{0, std::sin(degrees * degree), 0});
}

/// As far back from the place as the boards allow.
rt::Vec3 StepBack(rt::Vec3 place, rt::Vec3 back) {
    // The part of the step that fits on one axis. `copysign` makes the distance positive when
    // stepping outwards and negative when stepping across the pitch. From x = -52 with a step of
    // -12 there are 59.8 - 52 = 7.8 m left, so 0.65 of the step. The 0.001 avoids dividing by a
    // step of zero.
    const auto part = [](float half, float from, float step) {
        return (half + boards - std::copysign(from, from * step)) / std::max(std::abs(step), 0.001f);
    };
    // The smallest part scales both axes, so the eye comes closer but keeps its direction.
    return place + back * std::min({1.0f, part(goalLine, place.x, back.x), part(sideLine, place.z, back.z)});
}

EngineMessages::MatchConfig ConfigOf(const LevelView& view) {
    const MatchSettings settings = CurrentMatchSettings();
    EngineMessages::MatchConfig config;
    if (view.Cine()) {
        config = LoadLevelData::CineConfig2MatchConfig(*view.Cine());
        config.set_mode(EngineMessages::PlayCine);
    } else {
        config =
            LoadLevelData::LevelConfig2MatchConfig(*view.Level(), 0, {105, 0}, true, view.Id(), settings);
        config.set_mode(EngineMessages::PZ);
        config.set_defaultlastditchtime(3000);
        AddToolShapes(config);
    }
    // `ReadConfig` is given the config as filled so far, so this comes after the mode and tools.
    // Its text goes in front of what the config already holds.
    config.set_configstring(LoadLevelData::ReadConfig(config, settings.cheated) + "\n" +
                            config.configstring());
    return config;
}

void GoBack() {
    Common::ViewManager::Instance().CloseAllWindow(false);
    rt::Scenes::Load(ScenePath::MainMenuSimple, rt::Scenes::Mode::Only);
}

void TellEngineMissing() {
    rt::Log::Error("the match engine is not ready after {0} s", VurireMatchAI::LongestStart);
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_AlertBox,
                                               Win_AlertBox::AlertBoxParameter{.Title = "alert_title",
                                                                               .Content = "match_missing",
                                                                               .ContentParam = "engine",
                                                                               .Callback = GoBack});
}

}   // namespace

LevelWatch::LevelWatch() = default;
LevelWatch::~LevelWatch() = default;

// To be set before this scene loads: `Created` copies it, and `Again` replays that copy, not a
// number set later.
int& LevelWatch::NextLevel() {
    struct Level {
        int id = 11000;
    };
    static rt::Static<Level> next;
    return next->id;
}

bool& LevelWatch::PlaysItself() {
    static rt::Static<bool> playsItself;
    return *playsItself;
}

bool& LevelWatch::StartsAbove() {
    static rt::Static<bool> startsAbove;
    return *startsAbove;
}

void LevelWatch::Describe(rt::Fields<LevelWatch>& saved) {
    saved("camera", &LevelWatch::camera);
    saved("words", &LevelWatch::words);
    saved("plate", &LevelWatch::plate);
    saved("viewButton", &LevelWatch::viewButton);
}

void LevelWatch::Created() {
    level = NextLevel();
    fromAbove = StartsAbove();
    camera->Drawing.Add(this, &LevelWatch::Draw);
    viewButton->Clicked.Add(this, &LevelWatch::SwitchView);
    Show(Stage::Loading);
    StartCoroutine(Open());
}

void LevelWatch::Destroyed() {
    // A match is started only once the engine is ready, so before that there is none to stop.
    if (VurireMatchAI::IsReady()) VurireMatchAI::StopMatch();
    SoundEffect::Instance().StopEnvironment();
}

rt::Routine LevelWatch::Open() {
    const double longest = rt::Clock::UnscaledTime() + VurireMatchAI::LongestStart;
    // Ends on either condition, so readiness is asked again below. After a timeout the stage stays
    // at loading, and `Update` then reacts to the back key alone.
    co_await rt::Until([=] { return VurireMatchAI::IsReady() || rt::Clock::UnscaledTime() > longest; });
    if (!VurireMatchAI::IsReady()) {
        TellEngineMissing();
        co_return;
    }
    // Nothing waits from here to the end, so no update or drawing sees a half-built level.
    picture = std::make_unique<MatchPicture>(WatchStadium());
    const LevelView view = LoadLevelData::LoadLevel(level);
    const auto config = ConfigOf(view);
    AddWatchTeams(picture->men, config);
    // Gates and objects are made together or not at all. `Draw` relies on that when it uses the
    // gates after testing only the objects.
    gates = view.Level() ? std::make_unique<ScoreGates>(*view.Level()) : nullptr;
    objects = view.Level() ? std::make_unique<LevelObjects>(*view.Level()) : nullptr;
    PZ::GameDataEffective::Now().ScoreMode = gates && !gates->IsGoalOpen();
    if (view.Cine()) {
        const PZLevel::Vector3& place = *view.Cine()->CineCameraPos();
        cameraPlace = rt::Vec3{place.X(), place.Y(), place.Z()};
    }

    savesPenalty = view.Level() && config.shootparam_size() == 4;
    if (savesPenalty) {
        // 4.8 m behind his own goal line, at x = -59.8.
        cameraPlace = rt::Vec3{-goalLine - boards, 4.4f, 0};   // over his shoulder
        shot = {config.shootparam(0), config.shootparam(1)};
    }

    // The first team has the numbers from 0 up to this, so a smaller number in a touch means one
    // of its men.
    mates = config.team_data(0).players_size();
    isOver = false;
    // The engine's third axis is the height, the scene's second, so the last two numbers change
    // places.
    ball = {config.ball_position(0), config.ball_position(2), config.ball_position(1)};
    // Needs the ball's place from the line above. Right on the goal the old direction stays.
    way = LevelDirection(goal - ball, way);
    // Before the start, so that messages left from the last match are not played in this one.
    frames.Begin();
    Common::Connection::Instance().Connect();
    VurireMatchAI::StartMatch(config);
    SoundEffect::Instance().PlayEnvironment(true);
    // Last, because any stage but loading lets `Update` use what was built above.
    Show(Stage::Playing);
}

void LevelWatch::Update() {
    if (rt::Input::TakeBack()) {
        GoBack();
        return;
    }
    if (stage == Stage::Loading) return;
    frames.Advance(rt::Clock::UnscaledDeltaTime() * matchSpeed, stage == Stage::Asking,
                   [this](OpCode op, std::span<const std::byte> body) { Hear(op, body); });
    // Empty until the first frame is due. The last frame is shown again on updates that bring no
    // new one.
    if (!frames.Frame().empty()) {
        picture->Show(frames.Frame());
        ball = picture->ball;
        // Score changes go through `FollowScore`, or the engine would not learn that the goal has
        // opened or shut.
        FollowScore([this] { gates->BallMoved(ball); });
        if (objects) {
            objects->Show(frames.Frame());
            if (objects->BallMoved(ball)) SoundEffect::Instance().Play(SoundID::sfx_buff_upgrade);
        }
    }
    MoveCamera();
    ReadTaps();
}

void LevelWatch::Hear(OpCode op, std::span<const std::byte> body) {
    if (op == OpCode::ScPzWaitInput) return Ask(body);
    if (op == OpCode::ScPzGameOver) return End(body);
    // No return here: a touch of the goal counts for the score and also has a sound in the table.
    if (op == OpCode::ScSfxTouchGoal) FollowScore([this] { gates->GoalTouched(); });
    if (op == OpCode::ScLastTouchPlayer) {
        EngineMessages::IntValues touch;
        if (touch.ParseFromArray(body.data(), static_cast<int>(body.size())) && touch.values_size() > 0) {
            // Only the first team's men are remembered for the closing view, but the gates hear of
            // each touch.
            if (touch.values(0) < mates) lastMate = touch.values(0);
            FollowScore([&] { gates->Touched(touch.values(0)); });
        }
    }
    // The camera turns to the last man as soon as the score changes, before the engine reports the
    // end.
    if (op == OpCode::MatchScoreChanged) isOver = true;
    for (const auto& [heard, sound] : sounds)
        if (heard == op) SoundEffect::Instance().Play(sound);
}

/// The goal opens when gates have brought the score to its target, and closes when they have taken it away.
template <class Change>
void LevelWatch::FollowScore(Change change) {
    if (!gates) return;
    // The engine is told only when the state flips, not with each ball movement: shut before and
    // open after sends "true".
    const bool wasOpen = gates->IsGoalOpen();
    change();
    if (gates->IsGoalOpen() != wasOpen)
        VurireMatchAI::ChangeConfigs({{"goal_shootable", wasOpen ? "false" : "true"}});
}

void LevelWatch::Ask(std::span<const std::byte> body) {
    // Kept beyond this call, because the answer repeats its frame count and sequence number.
    question = std::make_unique<EngineMessages::PzInput>();
    if (!question->ParseFromArray(body.data(), static_cast<int>(body.size()))) return;
    rt::Log::Info("asked: {0} at {1:F1} degrees, ball {2:F1} {3:F1}", static_cast<int>(question->func()),
                  question->angle(), ball.x, ball.z);
    // Before the stage changes, so that the aiming camera starts with the new angle and side.
    ChooseAimView();
    Show(Stage::Asking);
}

void LevelWatch::End(std::span<const std::byte> body) {
    isOver = true;
    EngineMessages::PzGameOver end;
    if (end.ParseFromArray(body.data(), static_cast<int>(body.size())))
        Show(end.win() ? Stage::Won : Stage::Lost);
}

void LevelWatch::Show(Stage next) {
    stage = next;
    // `ReadTaps` measures from here how long the stage has lasted.
    stageSeconds = 0;
    // Indexed by the number of the stage, so both orders must match. An empty entry hides the
    // plate.
    constexpr const char* texts[] = {"", "", "watch_aim", "watch_won", "watch_lost"};
    const std::string_view text = texts[static_cast<int>(next)];
    plate->SetActive(!text.empty());
    if (!text.empty()) words->SetText(StringLoader::Instance().GetString(text));
}

void LevelWatch::Again() {
    // Leaving the end stage at once also keeps further taps from starting a second `Open`.
    Show(Stage::Loading);
    StartCoroutine(Open());
}

/// A tap answers, a drag turns the view.
void LevelWatch::ReadTaps() {
    const bool hasEnded = stage == Stage::Won || stage == Stage::Lost;
    stageSeconds += rt::Clock::UnscaledDeltaTime();
    // Playing by itself, it answers after 1 s and starts again after 2 s.
    if (PlaysItself() && stageSeconds > 1) {
        if (stage == Stage::Asking) return AnswerAlone();
        if (hasEnded && stageSeconds > 2) return Again();
    }
    for (const rt::Touch& touch : rt::Input::Touches()) {
        if (touch.isOverUi) continue;
        if (touch.phase == rt::Touch::Phase::Began) dragged = 0;
        // Adds up the path, not the distance from the start, so a finger that goes out and back
        // still counts as a drag.
        dragged += rt::Length(touch.movement);
        const rt::Vec2 size = camera->PictureSize();
        // 4% of the width, 40 pixels out of 1000, is allowed for an unsteady finger.
        const bool isDrag = dragged > size.x * 0.04f;
        // Minus, so that the picture follows the finger: 100 pixels to the right on a width of
        // 1000 turn the view 2.8 degrees to the left.
        if (isDrag) aimAngle -= touch.movement.x / size.x * 2 * pictureHalfWidth;
        if (touch.phase != rt::Touch::Phase::Ended || isDrag) continue;
        if (stage == Stage::Asking) return AnswerTap(touch.position);
        if (hasEnded && stageSeconds > 0.5f) return Again();   // not with the tap that was meant for the ball
    }
}

/// Into the goal mouth a tap is a shot, anywhere else the ball goes to that place on the grass.
void LevelWatch::AnswerTap(rt::Vec2 pixel) {
    const rt::Ray ray = camera->Seen().PixelRay(pixel);
    if (savesPenalty) {
        // Where the ray meets the plane of the keeper's own goal line. A tap 1.75 m high becomes 2
        // * (1.75 - 1.25) = 1 upwards.
        const rt::Vec3 place = ray.origin + ray.direction * ((-goalLine - ray.origin.x) / ray.direction.x);
        return Dive({-place.z, 2 * (place.y - keeperMiddle)});
    }
    const float toGoal = (goalLine - ray.origin.x) / ray.direction.x;
    const rt::Vec3 inGoal = ray.origin + ray.direction * toGoal;
    // Larger than the goal, whose posts stand 3.66 m from the middle, so a tap just beside or
    // above it is still a shot.
    if (toGoal > 0 && inGoal.y > 0 && inGoal.y < 3.2f && std::abs(inGoal.z) < 4.6f)
        return Answer(inGoal, true);
    // From 3 m up, a ray falling 0.1 per metre reaches the grass after 30 m. One that is level or
    // rises never does, so it is cut at 60 m.
    const float toGrass = ray.direction.y < -0.01f ? -ray.origin.y / ray.direction.y : 60;
    Answer(ray.origin + ray.direction * toGrass, false);
}

/// As the engine would play it: its own suggestion, or a shot into the far corner.
void LevelWatch::AnswerAlone() {
    if (savesPenalty) return Dive(shot);
    const bool isShot = question->func() == EngineMessages::SHOT || rt::Length(goal - ball) < 22;
    // A pass needs the six numbers of the suggestion; without them it shoots as well. The far
    // corner is on the other side from the ball: z = -2.8 when the ball is at positive z.
    if (isShot || question->vec_size() < 6) return Answer({goalLine, 1, ball.z > 0 ? -2.8f : 2.8f}, true);
    // The suggestion is two triples in engine axes; their sum is the aim, and its third number,
    // the height, is left out.
    Answer({question->vec(0) + question->vec(3), 0, question->vec(1) + question->vec(4)}, false);
}

/// To the right and up, as the keeper sees it; heights count double.
void LevelWatch::Dive(rt::Vec2 way) {
    // `way` is the dive here and hides the member of that name.
    EngineMessages::PzInput answer;
    // The keeper's right is -z in the scene, so the sideways number changes its sign.
    for (const float number : {0.0f, -way.x, way.y}) answer.add_vec(number);
    answer.set_framecount(question->framecount());
    answer.set_sequenceid(question->sequenceid());
    Common::Connection::Instance().WriteMessage(OpCode::CsPzInput, answer);
    Show(Stage::Playing);
}

void LevelWatch::Answer(rt::Vec3 aim, bool isShot) {
    const football::Vec3 target = Common::Extentions::ToEngineVector(aim);
    // Length 1, from the aimed place towards the eye.
    const football::Vec3 back =
        Common::Extentions::ToEngineVector(rt::Normalized(camera->Place().Position() - aim));
    EngineMessages::PzInput answer;
    answer.set_func(isShot ? EngineMessages::SHOT : EngineMessages::LONGPASS);
    for (const float number : {target.x, target.y, target.z, back.x, back.y, back.z}) answer.add_vec(number);
    answer.set_playerid(question->playerid());
    answer.set_targetid(-1);
    answer.set_framecount(question->framecount());
    answer.set_sequenceid(question->sequenceid());
    Common::Connection::Instance().WriteMessage(OpCode::CsPzInput, answer);
    aimedAt = aim;
    // Keeps the aiming view and the stroke for another 0.25 s, although play goes on at once.
    swipeSeconds = swipeTime;
    Show(Stage::Playing);
}

/// Towards the engine's suggestion, but a goal in reach stays in the picture. The eye stands on that side of
/// the man where he does not hide the ball.
void LevelWatch::ChooseAimView() {
    aimAngle = question->angle();
    const rt::Vec3 toGoal = goal - ball;
    const float distance = rt::Length(toGoal);
    // Half the angle to the goal is kept, but no more than leaves the whole goal and 2 degrees in
    // the picture. At 20 m the goal takes 7.3 degrees to each side, so at most 4.7 remain: a
    // suggestion 20 degrees beside it is cut from 10 to 4.7. Nearer than about 9 m the view goes
    // straight to the goal.
    if (distance < 32) {
        const float goalAngle = AngleOf(toGoal);
        const float goalPart = std::atan(goalHalfWidth / (distance + aimBack)) / degree;
        const float most = std::max(pictureHalfWidth - goalPart - 2, 0.0f);
        aimAngle = goalAngle + std::clamp((aimAngle - goalAngle) / 2, -most, most);
    }
    const rt::Vec3 ahead = DirectionOf(aimAngle);
    const auto room = [&](float side) {   // between his feet and the line from the eye to the ball
        float least = 1;
        for (const Bone foot : {Bone::LeftAnkle, Bone::RightAnkle}) {
            const rt::Vec3 place = picture->men.BonePosition(question->playerid(), foot) - ball;
            const float behind = -Dot(place, ahead);
            // The line of sight is `side` away at the eye and 0 at the ball, so in proportion
            // between them. A foot level with or beyond the ball can't hide it and is skipped.
            if (behind > 0)
                least = std::min(least, std::abs(Dot(place, RightOf(ahead)) - side * behind / aimBack));
        }
        return least;
    };
    aimSide = 0;
    // Tries small steps first and stops changing once 0.3 m are free. A foot 0.5 m behind the ball
    // and 0.1 m to the right leaves 0.1 m at side 0, 0.16 at -1, 0.22 at -2 and 0.28 at -3, so the
    // eye ends at -3.
    for (const float side : {1, -1, 2, -2, 3, -3})
        if (room(aimSide) < 0.3f && room(side) > room(aimSide)) aimSide = side;
}

LevelWatch::Look LevelWatch::LookAtAim() const {
    const rt::Vec3 eye = StepBack(ball, RightOf(way) * aimSide - way * aimBack);
    const rt::Vec3 toBall = ball - eye;
    // At the usual 8.5 m the eye is 3.8 m up; when the boards force it closer it comes down, but
    // not below 2.6 m.
    const float distance = std::hypot(toBall.x, toBall.z), up = std::clamp(distance * 0.45f, 2.6f, 3.8f);
    // Halfway between the ball and the aim, so an eye that stands aside keeps both in view.
    const rt::Vec3 ahead = LevelDirection(toBall / distance + way, way);
    // 12 degrees less than straight at the ball, which therefore lies that far below the middle
    // and leaves room for the goal.
    return {eye + rt::Vec3{0, up, 0}, LookDown(ahead, std::atan(up / distance) / degree - 12)};
}

/// What play is about: the ball, in the end the man who had it last. A ball that goes out is not followed.
rt::Vec3 LevelWatch::Watched() const {
    const rt::Vec3 place = isOver ? picture->men.BonePosition(lastMate, Bone::Body) : ball;
    // In play the watched place stops 4 m inside the lines; at the end the man may be followed up
    // to the goal line.
    const float x = goalLine - (isOver ? 0 : 4), z = sideLine - 4;
    return {std::clamp(place.x, -x, x), 0, std::clamp(place.z, -z, z)};
}

LevelWatch::Look LevelWatch::LookAtPlay() const {
    // From 5.2 m up, 11 degrees down meets the grass about 27 m ahead, some 15 m beyond the ball.
    return {StepBack(Watched(), way * -12) + rt::Vec3{0, 5.2f, 0}, LookDown(way, 11)};
}

/// High behind the ball, up to the goal.
LevelWatch::Look LevelWatch::LookFromAbove() const {
    constexpr float steepness = 52;   // degrees
    const rt::Vec3 toGoal = goal - ball, ahead = LevelDirection(toGoal, way);
    const float reach = std::clamp(rt::Length(toGoal), 16.0f, 36.0f);
    const rt::Quat turn = LookDown(ahead, steepness);
    // Looks at a point between ball and goal and backs away along the line of sight. With the goal
    // 30 m off, that point is 12.6 m ahead of the ball and the eye 44 m from it.
    return {ball + ahead * (reach * 0.42f) - turn * rt::Vec3{0, 0, 8 + reach * 1.2f}, turn};
}

/// Of a cutscene, or over the keeper's shoulder.
LevelWatch::Look LevelWatch::LookFromPlace() const {
    // Needs `cameraPlace` to be set, which `MoveCamera` tests first. For a penalty the target is
    // fixed, so the view doesn't swing with the ball.
    return {*cameraPlace,
            rt::Quat::LookRotation(rt::Normalized((savesPenalty ? beforeKeeper : ball) - *cameraPlace))};
}

void LevelWatch::MoveCamera() {
    const float seconds = rt::Clock::UnscaledDeltaTime();
    const bool isAiming = stage == Stage::Asking || swipeSeconds > 0;
    swipeSeconds -= seconds;
    // Towards a place behind the goal: so play beside it does not turn the view away. In the end the
    // last man is seen with the goal behind him.
    const rt::Vec3 behindGoal = goal + rt::Vec3{isOver ? 3.0f : 12.0f, 0, 0};
    const rt::Vec3 wanted = isAiming ? DirectionOf(aimAngle) : LevelDirection(behindGoal - Watched(), way);
    const float speed = isOver ? 2.5f : 8;
    // At 60 updates a second and speed 8, each one covers 13% of what is left. Blending shortens
    // the vector, so it is normalized again.
    way = LevelDirection(rt::Lerp(way, wanted, std::min(1.0f, seconds * speed)), way);

    // The order is the precedence: the view from above wins even over a place that the level
    // prescribes.
    const Look look = fromAbove     ? LookFromAbove()
                      : cameraPlace ? LookFromPlace()
                      : isAiming    ? LookAtAim()
                                    : LookAtPlay();
    rt::Transform& place = camera->Place();
    // Flying further than 25 m would look like a ride across the pitch, so the camera jumps there.
    const bool isCut = rt::Length(look.eye - place.Position()) > 25;
    const float follow = isCut ? 1 : std::min(1.0f, seconds * speed);
    place.SetPosition(rt::Lerp(place.Position(), look.eye, follow));
    place.SetRotation(rt::Slerp(place.Rotation(), look.turn, follow));
}

/// A bent stroke from the ball to the tapped place, quickly drawn.
void LevelWatch::DrawSwipe(const rt::View& view) {
    // Emptied on each drawing, so stroke and ring vanish by themselves when the time is up.
    picture->swipe.clear();
    picture->aimRing.reset();
    if (swipeSeconds <= 0) return;
    const rt::Vec3 start = view.ToPixels(ball), end = view.ToPixels(aimedAt);
    const rt::Vec2 from{start.x, start.y}, to{end.x, end.y}, along = to - from;
    const rt::Vec2 bend = rt::Vec2{along.y, -along.x} * 0.12f;
    constexpr int steps = 16;
    // Starts with a fifth of the stroke and is complete after 0.08 s; for the rest of the 0.25 s
    // it stands still.
    const float drawn = std::min((swipeTime - swipeSeconds) / swipeTime * 2.5f + 0.2f, 1.0f);
    for (int i = 0; i <= steps; ++i) {
        const float part = drawn * static_cast<float>(i) / steps;
        // 4p(1 - p) is 0 at both ends and 1 in the middle, where the stroke is 12% of its length
        // off the straight line.
        picture->swipe.push_back(from + along * part + bend * (4 * part * (1 - part)));
    }
    picture->aimRing = to;
}

void LevelWatch::Draw(rt::Camera& drawn, const rt::View& view) {
    rt::Gpu* gpu = rt::Gpu::Current();
    // The camera draws from the start, but there is no picture until `Open` has built it.
    if (!picture || !gpu) return;
    // Both directions have length 1, so this is a turn of more than about 45 degrees.
    if (rt::Dot(way, sunWay) < 0.7f) {   // the sun follows by leaps: faces stay lit, shadows don't swim
        picture->TurnSun(view);
        sunWay = way;
    }
    picture->seconds = static_cast<float>(rt::Clock::UnscaledTime());
    DrawSwipe(view);
    picture->aim.reset();
    // A penalty is answered with a dive, so it gets no sector.
    if (stage == Stage::Asking && !savesPenalty)
        picture->aim = AimSector{
            .from = ball, .angle = question->angle(), .reach = std::min(question->distancelimit(), 40.0f)};
    picture->Draw(view, drawn.target ? *drawn.target : gpu->Screen(), [&] {
        if (objects) objects->Draw(view, *gates, *picture);
    });
}
