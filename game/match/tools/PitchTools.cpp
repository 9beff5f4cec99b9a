/*
 * Builds the props, score gates and pick-ups of a level, and runs and undoes them during the
 * match. TouchGatesAndBuffs and OperateGateOf try the gates; a gate that is passed calls back into
 * OnScoreChanged, which sets CurrentScore and opens or shuts the goal against TargetScore. Passed
 * gates and taken pick-ups are noted with their frame, so that TakeBack can undo them from a given
 * frame on. ShowFrame poses the props from the engine's frames and finds them by id, which is
 * their index in physicsObjects.
 */
#include "game/match/tools/PitchTools.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/Layers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/level/SceneSetting.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/tools/BrokenTool.h"
#include "game/match/tools/BuffTool.h"
#include "game/match/tools/GoalBlock.h"
#include "game/match/tools/OperatorTool.h"
#include "game/match/tools/ToolBodies.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/ui/texts/StringID.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Renderer.h"
#include "runtime/draw/Texture.h"
#include "runtime/scene/FieldTypes.h"
#include "runtime/scene/Template.h"

namespace PZ {
namespace {

constexpr float goalTargetSize = 0.4f;   // of a duel's ring; its radius is twice that

rt::Vec3 VectorOf(const PZLevel::Vector3* point) {
    return point ? rt::Vec3{point->X(), point->Y(), point->Z()} : rt::Vec3{};
}

struct ToolPose {
    rt::Vec3 position;
    rt::Quat rotation;
};

/// None for one that is broken.
std::optional<ToolPose> PoseOf(const EngineMessages::PhysicsObject& object) {
    const auto* at = object.Trans();
    // A pose is seven numbers, three for the place and four for the rotation. Fewer, or none, is
    // how a frame tells that the prop is broken.
    if (!at || at->size() < 7) return std::nullopt;
    return ToolPose{Common::Extentions::ToSceneVector({at->Get(0), at->Get(1), at->Get(2)}),
                    Common::Extentions::ToSceneQuaternion({at->Get(3), at->Get(4), at->Get(5), at->Get(6)})};
}

/// A mark is four numbers for where it lies, and perhaps three for its colour.
bool IsMarked(const PZLevel::TrainingTool& tool) {
    return tool.Mark() && tool.Mark()->size() > 3;
}

// Reads the first four numbers unchecked, so the caller has to ask IsMarked first.
void PaintMark(const rt::Object& prop, const flatbuffers::Vector<float>& mark, const ToolSetting& setting) {
    const auto picture =
        setting.markTextures.empty()
            ? nullptr
            : Common::ResourcesManager::Instance().Load<rt::Texture>(setting.markTextures[0]);
    if (!picture) return;
    for (rt::MeshRenderer* renderer : prop.AllBelow<rt::MeshRenderer>(true)) {
        renderer->SetKeyword("MARKED", true);
        renderer->block.SetTexture("_Detail", picture);
        renderer->block.SetVector("_DetailDimension", {mark[0], mark[1], mark[2], mark[3]});
        // The colour sits at 4 to 6, so it takes at least seven numbers; with fewer, no colour is
        // set here.
        if (mark.size() > 6) renderer->block.SetColor("_DetailColor", {mark[4], mark[5], mark[6], 1});
    }
}

}   // namespace

void PitchTools::Describe(rt::Fields<PitchTools>& saved) {
    saved("toolSettings", &PitchTools::toolSettings);
    saved("operatorTool", &PitchTools::operatorTool);
    saved("operatorToolPlayer", &PitchTools::operatorToolPlayer);
    saved("goalBlockGreen", &PitchTools::goalBlockGreen);
    saved("goalBlockRed", &PitchTools::goalBlockRed);
}

void PitchTools::InitLevel(EngineMessages::MatchConfig& config, const PZLevel::LevelData& level,
                           int levelId) {
    // Has to come first: it clears everything from the level before, and would also remove gates
    // and pick-ups made ahead of it.
    InitTools(config, level);
    InitOperatorTools(level);
    AppendRealPvPOperatorTools(levelId);
    InitBuffTools(level);
}

// Each list of objects is emptied before its objects are destroyed, so the members hold none that
// is going away. The scores are left alone; StartScore sets them.
void PitchTools::Clear() {
    for (const auto& prop : std::exchange(physicsObjects, {}))
        if (prop) prop->Destroy();
    brokenTools.clear();
    passedGates.clear();
    for (const auto& gate : std::exchange(operatorObjs, {}))
        if (gate) gate->Owner().Destroy();
    for (const PickUp& pickUp : std::exchange(pickUps, {}))
        if (pickUp.tool) pickUp.tool->Owner().Destroy();
}

// ---- Props ----

void PitchTools::InitTools(EngineMessages::MatchConfig& config, const PZLevel::LevelData& level) {
    InitToolsForReplay(config, level);
    // Only this path writes the bodies into the config; the replay path takes it as const. Tools
    // whose model did not load are passed over.
    for (int id = 0; id < config.tools_size(); ++id)
        if (const rt::Object* prop = GetTool(id)) DescribeToolBody(*prop, *config.mutable_tools(id));
}

void PitchTools::InitToolsForReplay(const EngineMessages::MatchConfig& config,
                                    const PZLevel::LevelData& level) {
    Clear();
    // The same id indexes the config and the level's own list, so both must have the tools in the
    // same order and the level at least as many.
    for (int id = 0; id < config.tools_size(); ++id)
        CreateTool(config.tools(id), *level.TrainingTools()->Get(id));
}

void PitchTools::CreateTool(const EngineMessages::TrainingTool& tool, const PZLevel::TrainingTool& designed) {
    const ToolSetting& setting = toolSettings.LoadToolSetting(SceneSetting::currentStadiumName());
    const std::string path = setting.GetRes(tool.type(), tool.touchable() || IsMarked(designed));
    if (path.empty()) rt::Log::Error("there is no training tool {0}", tool.type());
    const auto model = path.empty() ? nullptr : Common::ResourcesManager::Instance().LoadPrefab(path);
    rt::Object* prop = model ? &model->Copy(Owner()) : nullptr;
    // Both lists grow even when no model was found. Skipping the entry would shift all later tools
    // away from their ids, on which GetTool and ShowFrame rely.
    physicsObjects.emplace_back(prop);
    brokenTools.emplace_back(prop ? prop->Get<BrokenTool>() : nullptr);
    if (!prop) return;
    // Ten numbers: place at 0 to 2, rotation at 3 to 6, scale at 7 to 9.
    const auto& at = tool.trans();
    prop->Place().SetLocalPosition({at[0], at[1], at[2]});
    prop->Place().SetLocalRotation({at[3], at[4], at[5], at[6]});
    prop->Place().SetLocalScale({at[7], at[8], at[9]});
    prop->GetOrAdd<CastPlaneShadow>();
    prop->SetLayerBelow(Common::Layers::Number("Tool"));
    if (IsMarked(designed)) PaintMark(*prop, *designed.Mark(), setting);
}

void PitchTools::ShowFrame(const EngineMessages::FrameDetail& frame, const EngineMessages::FrameDetail* next,
                           float share) {
    const auto* objects = frame.PhysicsObjs();
    const auto* later = next ? next->PhysicsObjs() : nullptr;
    for (unsigned index = 0; objects && index < objects->size(); ++index) {
        const EngineMessages::PhysicsObject& object = *objects->Get(index);
        rt::Object* prop = GetTool(object.Id());
        if (!prop) continue;
        std::optional<ToolPose> pose = PoseOf(object);
        // Called for each frame on show, which is harmless because Reset and Broken return at once
        // when the prop is already in that state. Going back to a frame with a pose mends the
        // prop.
        if (const auto& breakable = brokenTools[object.Id()]) pose ? breakable->Reset() : breakable->Broken();
        if (!pose) continue;
        // The next frame's object is found by its position in the list, not by id, so both frames
        // must list them in the same order. Without a pose there, the prop stays at this frame's
        // pose. A share of 0.25 between x 2 and x 4 gives 2.5.
        if (const auto to = later && index < later->size() ? PoseOf(*later->Get(index)) : std::nullopt)
            pose = {rt::Lerp(pose->position, to->position, share),
                    rt::Lerp(pose->rotation, to->rotation, share)};
        prop->Place().SetLocalPosition(pose->position);
        prop->Place().SetLocalRotation(pose->rotation);
    }
}

// Null both for an id outside the list and for a tool whose model is missing, so callers need just
// one test.
rt::Object* PitchTools::GetTool(int id) const {
    return id >= 0 && id < std::ssize(physicsObjects) ? physicsObjects[id].Get() : nullptr;
}

int PitchTools::GetNearestToolsId(rt::Vec3 place) const {
    int nearest = -1;
    // The square of about 141 m; with no active prop nearer than that the answer is -1. Of two
    // equally near, the lower id wins.
    float least = 20000;   // squared metres
    for (int id = 0; id < std::ssize(physicsObjects); ++id) {
        const rt::Object* prop = GetTool(id);
        if (!prop || !prop->IsActive()) continue;
        const rt::Vec3 way = prop->Place().Position() - place;
        if (Dot(way, way) >= least) continue;
        least = Dot(way, way);
        nearest = id;
    }
    return nearest;
}

// ---- Gates and pick-ups ----

void PitchTools::InitOperatorTools(const PZLevel::LevelData& level) {
    if (!level.OperatorTools()) return;
    for (const PZLevel::OperatorTool* gate : *level.OperatorTools()) {
        // An id from 0 up names the player who carries the gate; negative ids lie free on the
        // pitch. A gate whose carrier is absent is left out and the rest are still made.
        const bool isCarried = gate->Id() >= 0;
        Common::PlayerBoneHolder* carrier = isCarried ? Match::GetMatch()->GetPlayer(0, gate->Id()) : nullptr;
        if (isCarried && !carrier) {
            rt::Log::Error("there is no player {0} to carry a gate", gate->Id());
            continue;
        }
        // A carried gate becomes a child of its player, at no offset, and so moves with him.
        OperatorTool& made = carrier ? CreateGate(*operatorToolPlayer, carrier->Owner(), {})
                                     : CreateGate(*operatorTool, Owner(), VectorOf(gate->Position()));
        made.InitText(gate->Id(), gate->Param(), gate->OperatorType(), gate->OperatorValue(),
                      VectorOf(gate->Rotation()));
    }
}

void PitchTools::AppendRealPvPOperatorTools(int levelId) {
    const auto& context = GameDataEffective::Now();
    const auto found = context.RealPvPLevelTargets.find(levelId);
    if (!context.RealPvP || found == context.RealPvPLevelTargets.end()) return;
    const DuelLevel& target = found->second;
    if (target.targetType == 0 || !std::isfinite(target.targetValue)) return;
    // Rounded, then held to the range of int before the cast, since casting a double outside it is
    // undefined. 2.6 gives 3, and 1e12 gives INT32_MAX.
    const auto value =
        static_cast<int>(std::clamp<double>(std::nearbyint(target.targetValue), INT32_MIN, INT32_MAX));
    const auto type =
        target.targetType == 2 ? PZLevel::OperatorType::Multiplication : PZLevel::OperatorType::Addition;
    CreateGate(*operatorTool, Owner(), GetRealPvPGoalTargetPosition(target.targetPosition))
        .InitText(-1, goalTargetSize, type, value, {0, 90, 90});
}

/// In its cell of the goal's three rows of four, but never so near the frame that a ball through the ring
/// could miss.
rt::Vec3 PitchTools::GetRealPvPGoalTargetPosition(int position) {
    constexpr float height = Court::goalHeight, width = 2 * Court::goalHalfWidth;
    constexpr float gap = 2 * goalTargetSize + Court::ballRadius;   // from the ring's middle to the frame
    // Positions count from 1 along the top row; others are pulled to 1 or 12. Position 6 is cell
    // 5, so row 1 and column 1: half the goal's height, and an eighth of its width to the negative
    // side of the middle.
    const int cell = std::clamp(position, 1, 12) - 1;
    const auto row = static_cast<float>(cell / 4), column = static_cast<float>(cell % 4);
    return {54.5f, rt::Clamp(height - (row + 0.5f) * height / 3, gap, height - gap),
            rt::Clamp((column + 0.5f) * width / 4 - width / 2, gap - width / 2, width / 2 - gap)};
}

OperatorTool& PitchTools::CreateGate(const rt::Template& model, rt::Object& parent, rt::Vec3 place) {
    OperatorTool& gate = *model.Copy(parent).Get<OperatorTool>();
    // Placed before the caller runs InitText, which takes the world position for the gate's area.
    gate.Place().SetLocalPosition(place);
    gate.OnScoreChanged.Add(this, &PitchTools::OnScoreChanged);
    operatorObjs.emplace_back(gate);
    return gate;
}

// Gives the first match. Free gates can share an id, so this only singles out a gate by its
// carrier.
OperatorTool* PitchTools::GetOperator(int id) const {
    for (const auto& gate : operatorObjs)
        if (gate->Id == id) return gate.Get();
    return nullptr;
}

std::vector<PitchTools::Gate> PitchTools::OpenGates(rt::Vec3 ball) const {
    const rt::Vec3 now = Match::GetMatch()->GetBallPos();
    std::vector<Gate> gates;
    for (const auto& gate : operatorObjs)
        if (!gate->Operated && gate->RaisesScore() && !gate->IsCrossed(now, ball))
            gates.push_back({std::max(gate->Id, -1), gate->Place().Position()});
    return gates;
}

std::vector<rt::Vec3> PitchTools::GatesToPass(rt::Vec3 ball, int kicker,
                                              std::span<const rt::Vec3> mates) const {
    std::vector<rt::Vec3> places;
    if (!IsGoalLocked()) return places;
    // The kicker's own gate is left out. For a carrier listed in `mates` that place is used
    // instead of where the gate is now. The result is sorted by distance from `ball`, nearest
    // first.
    for (const auto& [carrier, place] : OpenGates(ball))
        if (carrier < 0 || carrier != kicker)
            places.push_back(carrier >= 0 && carrier < std::ssize(mates) ? mates[static_cast<size_t>(carrier)]
                                                                         : place);
    std::ranges::sort(places, {}, [ball](rt::Vec3 place) { return Length(place - ball); });
    return places;
}

void PitchTools::OperateGateOf(int playerId, bool withSound) {
    if (OperatorTool* gate = GetOperator(playerId)) TryGate(*gate, withSound);
}

void PitchTools::TryGate(OperatorTool& gate, bool withSound) {
    const Match& match = *Match::GetMatch();
    // Read before TryOperate, because the event raised in there already changes CurrentScore
    // through OnScoreChanged. TakeBackGates needs the old value.
    const int scoreBefore = CurrentScore;
    if (!gate.Operated && !match.IsReplay && gate.TryOperate(scoreBefore, withSound))
        passedGates.push_back({gate, match.FrameCount, scoreBefore});
}

void PitchTools::TakeBack(int frame) {
    TakeBackGates(frame);
    for (PickUp& pickUp : pickUps) {
        // The given frame itself is undone too: with 120, a pick-up taken at 119 stays taken and
        // one taken at 120 comes back. One not taken counts as -1.
        if (pickUp.taken.value_or(-1) < frame) continue;
        pickUp.taken.reset();
        pickUp.tool->Owner().SetActive(true);
        OnPickUpTakenBack.Invoke(pickUp.type);
    }
}

void PitchTools::TakeBackGates(int frame) {
    if (passedGates.empty() || passedGates.back().frame < frame) return;
    // Undone from the newest back, so the score ends at what it was before the oldest gate undone.
    // With +3 passed at frame 100 from 0 and ×2 at 140 from 3, going back to 100 sets 3, then 0.
    for (; !passedGates.empty() && passedGates.back().frame >= frame; passedGates.pop_back()) {
        passedGates.back().gate->TakeBack();
        CurrentScore = passedGates.back().scoreBefore;
    }
    OnGatesTakenBack.Invoke();
    // Switches only if the restored score disagrees with the goal's state, so signs do not fade
    // again without need.
    if (const bool good = CurrentScore >= TargetScore; good != isGoalOpened) SwitchGoalBlock(good);
}

void PitchTools::TouchGatesAndBuffs() {
    const Match& match = *Match::GetMatch();
    // Only gates on the pitch are tried by the ball's way; carried ones come through
    // OperateGateOf. Inactive gates, such as those put away by HideOperators, are skipped.
    for (const auto& gate : operatorObjs)
        if (gate->Id < 0 && gate->Owner().IsActive()) TryGate(*gate, true);
    for (PickUp& pickUp : pickUps) {
        // A collected pick-up is inactive, which keeps it from being taken twice until TakeBack
        // shows it again.
        if (!pickUp.tool->Owner().IsActive() || !pickUp.tool->TryCollect(match.GetBallPos())) continue;
        pickUp.taken = match.FrameCount;
        const rt::Vec3 pixel = rt::Camera::Main()->WorldToPixels(pickUp.tool->Place().Position());
        OnPickUp.Invoke(pickUp.type, {pixel.x, pixel.y});
    }
}

void PitchTools::OnScoreChanged(int score, rt::Object* sign) {
    // Taken before CurrentScore is overwritten, as the goal has to shut only when the score falls
    // from the target or above to below it. With a target of 10, going from 12 to 8 shuts it,
    // while 8 to 9 switches nothing.
    const bool wasOpen = CurrentScore >= TargetScore;
    DecreaseScore = score < CurrentScore;
    CurrentScore = score;
    OnGatePassed.Invoke(sign);
    if (score >= TargetScore)
        SwitchGoalBlock(true);
    else if (wasOpen)
        SwitchGoalBlock(false);
}

void PitchTools::InitBuffTools(const PZLevel::LevelData& level) {
    if (!level.BuffTools()) return;
    for (const PZLevel::BuffTool* designed : *level.BuffTools()) {
        const PZLevel::BuffType type = designed->BuffType();
        const auto model = Common::ResourcesManager::Instance().LoadPrefab(rt::Format(
            "Assets/GameData/Effects/fx_{0}_buff02", type == PZLevel::BuffType::Curve ? "curve" : "power"));
        if (!model) continue;
        BuffTool& pickUp = *model->Copy(Owner()).Get<BuffTool>();
        const rt::Vec3 place = VectorOf(designed->Position());
        // The level's own height is ignored; each pick-up lies at 0.3.
        pickUp.Place().SetLocalPosition({place.x, 0.3f, place.z});
        pickUps.push_back({pickUp, type, {}});
    }
}

void PitchTools::HideOperators() {
    for (const auto& gate : operatorObjs) gate->Owner().SetActive(false);
    // Starts from the sign's present alpha, so a hidden one fades from 0 to 0 and does not flash
    // up.
    for (const auto& block : {goalBlockGreen, goalBlockRed}) block->Fade(block->Alpha(), 0);
}

void PitchTools::HideBuffs() {
    for (const PickUp& pickUp : pickUps) pickUp.tool->Owner().SetActive(false);
}

// ---- The goal of a score level ----

void PitchTools::StartScore() {
    const PZLevel::LevelData* level = MatchLevels::PlayableLevel();
    CurrentScore = level ? level->OriScore() : 0;
    // Without a playable level, or in PvPMode 1, the target equals the starting score, so there is
    // nothing to gain first. Call this before ResetGoalBlock, which writes the target on the
    // signs.
    TargetScore = CurrentMode().PvPMode == 1 || !level ? CurrentScore : level->TarScore();
}

bool PitchTools::IsGoalLocked() const {
    const auto& context = GameDataEffective::Now();
    return context.ScoreMode && !context.RealPvP && !isGoalOpened;
}

bool PitchTools::WillOpenGoal(rt::Vec3 ball) const {
    const rt::Vec3 now = Match::GetMatch()->GetBallPos();
    int score = CurrentScore;
    for (const auto& gate : operatorObjs)
        if (!gate->Operated && gate->IsCrossed(now, ball)) score = gate->ScoreAfter(score);
    return IsGoalLocked() && score >= TargetScore;
}

void PitchTools::ResetGoalBlock() {
    const auto& context = GameDataEffective::Now();
    isGoalOpened = false;
    goalBlockGreen->Reset(false, TargetScore);
    goalBlockRed->Reset(context.ScoreMode && !context.RealPvP, TargetScore);
}

/// Each hit gives a twentieth of the level's target.
void PitchTools::HitClosedGoal() {
    const PZLevel::LevelData* level = MatchLevels::PlayableLevel();
    if (!level) return;
    // Taken from the level's target, not the lowered one, so each hit is worth the same. Dividing
    // by 20.0 keeps the fraction for rounding up: a target of 50 falls by 3 a hit.
    TargetScore -= static_cast<int>(std::ceil(level->TarScore() / 20.0));
    BlinkGoalBlock(TargetScore, CurrentScore < TargetScore);
    if (CurrentScore >= TargetScore) SwitchGoalBlock(true);
}

void PitchTools::BlinkGoalBlock(int score, bool anim) {
    if (CurrentMode().RealPvP) return;
    // Both signs get the number, so the green one is right when SwitchGoalBlock fades it in.
    goalBlockGreen->ShowScore(score);
    goalBlockRed->ShowScore(score);
    if (anim) goalBlockRed->Blink();
}

void PitchTools::SwitchGoalBlock(bool good) {
    const bool isDuel = CurrentMode().RealPvP;
    // The new state is stored even when this returns. A goal already open needs nothing more,
    // which lets OnScoreChanged ask for it after every gate; in a duel the config below is sent
    // each time.
    if (std::exchange(isGoalOpened, good) && good && !isDuel) return;
    Common::VurireMatchAI::ChangeConfigs({{"goal_shootable", good ? "true" : "false"}});
    if (isDuel) return;   // its goal has no signs
    (good ? goalBlockRed : goalBlockGreen)->Fade(1, 0);
    (good ? goalBlockGreen : goalBlockRed)->Fade(0, 1);
    OnGoalSwitched.Invoke(good);
}

}   // namespace PZ
