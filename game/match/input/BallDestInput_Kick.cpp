// The answers to the engine: a kick, a dive, and the opponents' formation.

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/engine/Connection.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/SwipeShape.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Input.h"

namespace PZ {

namespace {

// Turns the player's gestures into answers for the engine. HitTest checks the aim against the
// allowed sector, works out curve and kind of kick, and sends the message; SaveTest does the same
// for a dive and lets the match run on. Both pass through Remember, which keeps the last answer
// and drops those of later decisions. Apart from that, MutateFormationConfig adapts the level's
// formation lengths to the player's rank and hands them to the match AI.
constexpr float longKickSqr = 35 * 35;
// Measured from straight up and from straight down, so each of the two zones is 20 degrees wide.
constexpr float SaveVerticalHalfAngle = 10;   // degrees

// Appends to the message, so the order of calls decides which three numbers are which.
void AddVector(EngineMessages::PzInput& message, rt::Vec3 vector) {
    const football::Vec3 engine = Common::Extentions::ToEngineVector(vector);
    for (const float number : {engine.x, engine.y, engine.z}) message.add_vec(number);
}

// Type 1 adds, any other type multiplies. With limits 30 to 60, a length of 50 becomes 55 by
// adding 5, while multiplying by 1.5 gives 75 and is cut to 60.
float MutateFormationByLimit(float current, int type, float v, float min, float max) {
    return rt::Clamp(type == 1 ? current + v : current * v, min, max);
}

}   // namespace

// --- The kick

bool BallDestInput::AngleTest(rt::Vec3 aim, rt::Vec3 ground, rt::Vec3& offset) const {
    // A zero `ground` means none was given, and the aim itself is measured. The caller gets the
    // offset back to check its length.
    offset = Common::Extentions::ToXZVector((ground == rt::Vec3{} ? aim : ground) - _match->GetBallPos());
    // True means outside, and the limit itself already counts as outside: at a slideAngle of 30,
    // exactly 30 degrees fails.
    return std::abs(rt::DeltaAngle(Yaw::Of(offset), InputAngle)) >= slideAngle;
}

bool BallDestInput::AngleTest(rt::Vec3 aim) const {
    rt::Vec3 offset;
    return AngleTest(aim, {}, offset);
}

// Scales the share of the bend by a limit: a share of 0.5 gives 1.5 when the ball bends far.
// `chip` is overwritten on each call, and passes have their own length for it.
float BallDestInput::GetArcNormalizedAngle(std::span<const rt::Vec2> points, bool shot, bool& chip,
                                           bool bendsFar) {
    const SwipeShape::Bend bend = SwipeShape::BendOf(
        points, {ABTest::ChipAngle(), shot ? ABTest::ChipLength() : ABTest::ChipLengthPass()});
    chip = bend.isChip;
    return bend.share * (bendsFar ? 3 : ABTest::BallCruveLimit());
}

rt::Vec2 BallDestInput::GetShootCurve(std::span<const rt::Vec2> points) {
    return {SwipeShape::BulgeOf(points), 0};
}

/// Towards the lower edge of the screen.
bool BallDestInput::IsBackPass(rt::Vec3 ball, rt::Vec3 aim) const {
    // A receiver from the request replaces the aim if his number is a valid slot; otherwise the
    // aim stands. CurrentInput must be set.
    const int receiver = CurrentInput->targetid();
    if (receiver >= 0 && receiver < Match::teamPlayerCount)
        aim = _match->GetPlayer(0, receiver)->Place().Position();
    // Measured on the screen, so it depends on the camera. A sideways pass is at 90 degrees and
    // does not count as back.
    return Yaw::Between(ToScreen(aim) - ToScreen(ball), rt::Vec2{0, 1}) > 120;
}

void BallDestInput::HitTest(bool shotCast, rt::Vec3 aim, rt::Vec3 ground) {
    if (!CurrentInput) return;
    rt::Vec3 offset;
    const bool isOut = AngleTest(aim, ground, offset);
    // Both refusals hold only while the limit is switched on. An aim that is too short and outside
    // as well is reported as outside.
    if ((isOut || Length(offset) < 0.5f) && ABTest::BallDestLimit()) {
        rt::Log::Info("Input blink 2, offset.magnitude: {0}, outOfRange: {1}", Length(offset), isOut);
        return Refuse(isOut ? "Aim_Sector" : "Aim_Short");
    }
    const rt::Vec3 ball = _match->GetBallPos();
    _lastInputAngle = InputAngle;
    bool chip = false;
    const Boost &item = Item(), &charge = BoostOf(BuffType);
    const bool bendsFar = item.bendsFar || charge.bendsFar;
    // A shot forced by the item is curved by the bulge of the swipe, and `chip` then stays false.
    // If item or charge bends far, the arc is used instead.
    const float curve = item.forcesShot && !bendsFar
                            ? GetShootCurve(gestures).x
                            : GetArcNormalizedAngle(gestures, shotCast, chip, bendsFar);
    rt::Log::Info("arc: {0}", curve);
    if (chip && ABTest::RemoteAiDribbling())
        EventLog::LogEvent("ai_chip",
                           {{"type", shotCast ? 2 : 1}, {"sublevel", MatchLevels::CurrentLevelId()}});
    // Squared lengths save a root: 35 away gives 1225 and already counts as long.
    const float slideSqr = Dot(aim - ball, aim - ball);
    if (slideSqr >= longKickSqr) KickEffects::ShowBallImpact(*_match, ball);

    // A feint outranks every reason to shoot, both here and in the choice of function below.
    const bool isForcedShot = !item.feints && (item.forcesShot || charge.forcesShot);
    EngineMessages::PzInput kick;
    // A short pass must be both under the long distance and backwards, so a forward pass of 10
    // still goes out as LONGPASS.
    if (isForcedShot || (shotCast && !item.feints))
        kick.set_func(EngineMessages::SHOT);
    else
        kick.set_func(slideSqr < longKickSqr && IsBackPass(ball, aim) ? EngineMessages::SHORTPASS
                                                                      : EngineMessages::LONGPASS);
    AddVector(kick, aim);
    // The second vector is a direction of length 1 from the aim towards the camera.
    AddVector(kick, Normalized(PlayCamera().Place().Position() - aim));
    kick.set_chip(chip);
    kick.set_angle(curve);
    // -1 stands for no chosen mate.
    kick.set_targetid(chosen.mate ? chosen.mate->PlayerId : -1);
    kick.set_playerid(CurrentInput->playerid());
    kick.set_feint(item.feints);
    kick.set_forceshoot(isForcedShot);
    PayForItem(isForcedShot);
    Remember(kick);
    Common::Connection::Instance().WriteMessage(OpCode::CsPzInput, kick);

    FinishInput(slideSqr);
    if (ABTest::AiDribbling()) {
        // Each kick allows dribbling again and clears the flag, so that DrawDribble can draw once
        // more.
        AllowDribble(true);
        RandomAutoDribblePast = false;
    }
    LastHitBallPos = _match->GetBallPos();
    ballPosFrame.reset();
}

/// What came after this decision in an earlier try is forgotten.
void BallDestInput::Remember(const EngineMessages::PzInput& answer) {
    LastInput = std::make_shared<EngineMessages::PzInput>(answer);
    // The current decision itself stays: at number 3, the entries for 4 and 5 go and those up to 3
    // remain.
    answerBefore.erase(answerBefore.upper_bound(InputSequenceId()), answerBefore.end());
}

// The flag and the AI's setting change together here, so that they cannot drift apart.
void BallDestInput::AllowDribble(bool isAllowed) {
    AutoDribblePast = isAllowed;
    Common::VurireMatchAI::ChangeConfigs({{"enable_auto_dribble_past", isAllowed ? "true" : "false"}});
}

void BallDestInput::DrawDribble(const PlayerInfo& first) {
    // The exchange marks the draw as done, so later calls return here until HitTest clears the
    // mark. While dribbling is off, the mark is not touched.
    if (!AutoDribblePast || std::exchange(RandomAutoDribblePast, true)) return;
    const int percent = first.IsHero ? ABTest::AiDribblingHero() : ABTest::AiDribblingOther();
    // A lost draw switches dribbling off; at 0 percent it is always lost.
    AllowDribble(rt::Random::Shared().Int(0, 100) < percent);
}

// The condition picks which of the two fields receives the current number; the other keeps its
// value.
void BallDestInput::NoteStopped(bool byKeeper) {
    (byKeeper ? SavedInputSequenceId : WoodworkInputSequenceId) = InputSequenceId();
}

// --- The dive

void BallDestInput::ResetSave() {
    FlushReplay();   // a rewind comes back to here
    readyTime = rt::Clock::RealTime();
    const auto touches = rt::Input::Playing();
    // Remembers where a finger already rests when the dive begins; empty if none does.
    readyTap = touches.empty() ? std::nullopt : std::optional(touches[0].position);
    StartCoroutine(DelayEnableSavePenalty());
    ScheduleArrow();
    OnAdvice.Invoke(HasHint() ? "Aim_Dive" : "Lesson_Dive");   // a hand shows it before the ball is struck
}

// Keeps the length of the swipe and changes its direction. The angle runs from 0 for straight up
// to 180 for straight down, the same on both sides.
rt::Vec3 BallDestInput::SnapSaveDirection(rt::Vec3 dir) {
    const float length = Length(dir), angle = std::abs(std::atan2(dir.x, dir.y)) / Yaw::Radians;
    if (length == 0) return dir;
    if (angle <= SaveVerticalHalfAngle) return {0, length, 0};
    if (angle >= 180 - SaveVerticalHalfAngle) return {0, -length, 0};
    // Who guesses the side also gets the height.
    const rt::Vec2 shot = GameData::LastPenaltyLevelDropPoint();
    const float side = dir.x > 0 ? 1 : -1;
    // A swipe of (3, 4, 0) has length 5 and leans right by about 37 degrees. If the shot drops at
    // (2, 1), the dive becomes about (3.5, 3.5, 0); if it drops at (-2, 1), it stays level at (5,
    // 0, 0).
    const bool isRight = shot.x * side > 0 && shot.y != 0;
    return Normalized(rt::Vec3{side, isRight ? std::copysign(1.f, shot.y) : 0, 0}) * length;
}

void BallDestInput::SaveTest(rt::Vec3 dir) {
    if (ABTest::GKDirectionRule() == 1) dir = SnapSaveDirection(dir);
    EngineMessages::PzInput dive;
    // The axes are reordered by hand here, without AddVector: z first, then x negated, then y.
    for (const float number : {dir.z, -dir.x, dir.y}) dive.add_vec(number);
    // Must come before the sending, which reads the message from LastInput.
    Remember(dive);
    _match->Resume();
    Common::Connection::Instance().WriteMessage(OpCode::CsPzInput, *LastInput);
    isDiving = false;
    // Where overlapping input is allowed, the step is left as it is.
    if (!ABTest::PenaltyLevelInputOverlap()) _inputStep = INPUT_STATE::INPUT_NONE;
    HideTutorial();
    OnAdvice.Invoke({});
    NoteInputPlace(-Court::GoalCenter);
    LastSaveNormalDir = Normalized(dir);
}

void BallDestInput::NoteInputPlace(rt::Vec3 place) {
    // The cast turns a negative index into a huge number, so one comparison covers both ends.
    if (static_cast<size_t>(MatchLevels::LevelIndex()) < MatchLevels::Entries().size())
        MatchLevels::CurrentEntry().LastInputPos = place;
}

// --- The formation

void BallDestInput::MutateFormationConfig() {
    const GameDataEffective& context = GameDataEffective::Now();
    const LevelView data = MatchLevels::CurrentLevelData();
    const PZLevel::LevelData* level = data.Level();
    // Without level data, or in these modes, the AI's formation settings are left alone.
    if (!level || context.DailyLevels() || GameData::IsTraining(context.MatchSceneId) ||
        context.SavePenalty || context.ScoreMode)
        return;
    // The order of the rows is fixed: each takes the rank's pair at the same position.
    const struct {
        const char* key;
        float value, least, most;
    } lengths[] = {
        {"formationDefXLength", level->FormationDefXLength(), 20, 110},
        {"formationDefYLength", level->FormationDefYLength(), 30, 60},
        {"formationDefYLengthMin", level->FormationDefYLengthMin(), 20, 60},
        {"formationDefDCToBall", level->FormationDefDCToBall(), 10, 30},
        {"formationOffXLength", level->FormationOffXLength(), 25, 30},
    };
    const GameData::RankFormation& rank = GameData::GetCurrentPlayerRankFormConfig();
    std::vector<std::pair<std::string, std::string>> configs;
    for (const auto& [key, value, least, most] : lengths) {
        // The number of settings collected so far is the row's index: 0 for the first, 4 for the
        // last. Adding any setting before or within the loop would shift the pairs.
        const auto [type, change] = rank.pairs[configs.size()];
        configs.emplace_back(key,
                             rt::Format("{0}", MutateFormationByLimit(value, type, change, least, most)));
    }
    // This one is only capped by the rank, and it comes after the loop because it has no pair.
    configs.emplace_back("formationOffFCLineMax",
                         rt::Format("{0}", std::min(level->FormationOffFCLineMax(), rank.frontLineMax)));
    Common::VurireMatchAI::ChangeConfigs(configs);
}

}   // namespace PZ
