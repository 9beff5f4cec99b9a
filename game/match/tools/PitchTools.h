#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "game/foundation/Event.h"
#include "game/match/tools/ToolSettings.h"
#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

class BrokenTool;
class BuffTool;
class OperatorTool;
namespace rt {
class Template;
}
namespace EngineMessages {
struct FrameDetail;
class MatchConfig;
class TrainingTool;
}   // namespace EngineMessages
namespace PZLevel {
struct LevelData;
struct TrainingTool;
enum class BuffType : int8_t;
}   // namespace PZLevel

namespace PZ {

class GoalBlock;

/// What a level puts on the pitch besides its men: training props, the gates and goal blocks of a score
/// level, buffs to pick up. A child of the match, which lays it out anew for every level and shows it every
/// frame.
class PitchTools : public rt::Component {
public:
    static void Describe(rt::Fields<PitchTools>& saved);

    /// Also writes the props' bodies into `config`, so it comes before the engine gets that.
    void InitLevel(EngineMessages::MatchConfig& config, const PZLevel::LevelData& level, int levelId);
    void InitToolsForReplay(const EngineMessages::MatchConfig& config, const PZLevel::LevelData& level);
    void Clear();

    // Each frame
    /// By `share` of the way to `next`, which may be none.
    void ShowFrame(const EngineMessages::FrameDetail& frame, const EngineMessages::FrameDetail* next,
                   float share);
    void TouchGatesAndBuffs();

    // Props
    rt::Object* GetTool(int id) const;
    int GetNearestToolsId(rt::Vec3 place) const;   // -1 for none

    // Gates and pick-ups
    OperatorTool* GetOperator(int id) const;
    /// One through which a ball still scores more.
    struct Gate {
        int carrier = -1;   // the mate over whom it hangs
        rt::Vec3 place;
    };
    /// Those that are still to come when the ball has rolled there.
    std::vector<Gate> OpenGates(rt::Vec3 ball) const;
    /// Where those are that still have to open the goal, the nearest first. The kicker's own is none: it
    /// counts as soon as he has the ball. `mates`: where they stand, unless now.
    std::vector<rt::Vec3> GatesToPass(rt::Vec3 ball, int kicker, std::span<const rt::Vec3> mates = {}) const;
    /// This player of side 0 has touched the ball.
    void OperateGateOf(int playerId, bool withSound);
    /// Play has gone back to that frame: gates that were passed later count again, the score is as it was,
    /// and what the ball picked up lies there again.
    void TakeBack(int frame);
    void HideOperators();
    void HideBuffs();
    Common::Event<rt::Object*> OnGatePassed;               // with its sign, which is the listener's now
    Common::Event<> OnGatesTakenBack;                      // and the score
    Common::Event<PZLevel::BuffType, rt::Vec2> OnPickUp;   // and the pixel where it was
    Common::Event<PZLevel::BuffType> OnPickUpTakenBack;
    /// The middle of a cell of the 4 x 3 grid over the goal, from 1.
    static rt::Vec3 GetRealPvPGoalTargetPosition(int position);

    // The goal of a score level, and the score that opens it
    /// To what the current level gives and asks for.
    void StartScore();
    int CurrentScore = 0;         // gates change it
    int TargetScore = 0;          // from here on the goal is open
    bool DecreaseScore = false;   // the last gate has cost points
    bool IsGoalOpened() const { return isGoalOpened; }
    /// Until the gates have brought the score there.
    bool IsGoalLocked() const;
    /// By those on the ball's way there.
    bool WillOpenGoal(rt::Vec3 ball) const;
    void ResetGoalBlock();
    void HitClosedGoal();
    Common::Event<bool> OnGoalSwitched;   // open, with signs that say so

private:
    void InitTools(EngineMessages::MatchConfig& config, const PZLevel::LevelData& level);
    void CreateTool(const EngineMessages::TrainingTool& tool, const PZLevel::TrainingTool& designed);
    void InitOperatorTools(const PZLevel::LevelData& level);
    void AppendRealPvPOperatorTools(int levelId);
    OperatorTool& CreateGate(const rt::Template& model, rt::Object& parent, rt::Vec3 place);
    void TryGate(OperatorTool& gate, bool withSound);
    void OnScoreChanged(int score, rt::Object* sign);
    void BlinkGoalBlock(int score, bool anim);
    void SwitchGoalBlock(bool good);
    void InitBuffTools(const PZLevel::LevelData& level);
    void TakeBackGates(int frame);

    ToolSettings toolSettings;
    std::shared_ptr<rt::Template> operatorTool, operatorToolPlayer;
    rt::Ref<GoalBlock> goalBlockGreen, goalBlockRed;

    std::vector<rt::Ref<rt::Object>> physicsObjects;   // by the engine's id; none where a model is missing
    std::vector<rt::Ref<BrokenTool>> brokenTools;      // the same; none for one that cannot break
    std::vector<rt::Ref<OperatorTool>> operatorObjs;
    struct PassedGate {
        rt::Ref<OperatorTool> gate;
        int frame = 0;
        int scoreBefore = 0;
    };
    std::vector<PassedGate> passedGates;   // in their order
    struct PickUp {
        rt::Ref<BuffTool> tool;
        PZLevel::BuffType type;
        std::optional<int> taken;   // in that frame
    };
    std::vector<PickUp> pickUps;
    bool isGoalOpened = false;   // as the engine was last told
};

}   // namespace PZ
