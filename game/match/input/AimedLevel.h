#pragma once

#include <map>
#include <memory>
#include <optional>

#include "game/level/boosts/Boost.h"
#include "game/match/input/Framing.h"
#include "runtime/math/Vec.h"
#include "runtime/scene/Ref.h"

namespace EngineMessages {
class PzInput;
}

namespace PZ {

class PlayerInfo;

/// What the player's hand holds of one level. The next begins with a new one, so what is noted here is never
/// left over. It outlives a decision: after a rewind the engine asks the same one again, and what was bought
/// for it still counts.
class AimedLevel {
public:
    enum class INPUT_STATE {
        INPUT_NONE,
        WAITING_INPUT,         // near the ball a touch begins a swipe, elsewhere it turns the camera
        WAITING_TARGET_MATE,   // the next tap picks a mate
        SLIDE_CAMERA,
        KICK_BALL,
        SAVE_PENALTY,                  // the swipe is the keeper's dive
        WAITING_INPUT_WITH_NO_SLIDE,   // asked ahead of its frame: the camera is busy
    };

    std::shared_ptr<const EngineMessages::PzInput> CurrentInput;   // the request; none before the first
    bool Waitinput = false;                                        // a decision is open
    int heroTimeFrameCount = 0;                                    // its engine frame
    float InputAngle = -1;                                         // middle of the sector
    bool AIForceShoot = false;                                     // the engine expects a shot
    BallCharge BuffType = BallCharge::NoCharge;                    // of the ball
    bool AutoDribblePast = false;         // after the kick his men may run past opponents by themselves
    bool RandomAutoDribblePast = false;   // drawn anew for the first man who has touched the ball

    // The decisions at which something happened; -1: at none
    int SavedInputSequenceId = -1, WoodworkInputSequenceId = -1, AngleExpansionInputSequenceId = -1;
    int ActivatedBuff0InputSequenceId = -1, ActivatedBuff1InputSequenceId = -1;
    int ActivatedBuff2InputSequenceId = -1, ActivatedBuff3InputSequenceId = -1;

protected:
    void BeginLevel() { *this = {}; }

    /// Where the player may aim, in degrees.
    struct Sector {
        float middle = 0, half = 0;
        bool holdsGoal = false;   // a shot makes sense
    };
    /// For the coming kick; nothing of it outlives the question.
    struct Chosen {
        std::optional<GameData::ItemID> item;
        rt::Ref<PlayerInfo> mate;   // picked
        bool showsGoal = false;
        std::optional<Framing> viewBefore;   // to go back to
    };

    struct KickedView {
        Framing view;
        std::optional<float> sun;
    };

    INPUT_STATE _inputStep = INPUT_STATE::INPUT_NONE;
    bool isHeroTime = false;
    bool isDiving = false;                   // a finger has come down for it
    int framedDecision = -1;                 // that the camera was sent to
    float framedShape = 0;                   // of the picture then
    std::map<int, KickedView> kickedViews;   // by decision, as the player saw it when he kicked
    /// By decision: the answer before it. After a rewind that is the last one again.
    std::map<int, std::shared_ptr<EngineMessages::PzInput>> answerBefore;
    int updateTime = 0;   // frames
    std::optional<rt::Vec3> ballPosFrame;

    std::optional<int> chargedDecision;   // that the ball was charged for; none: the next one

    // Of the decision
    Chosen chosen;
    Sector usualSector;         // without boosts
    bool preInput = false;      // asked ahead of its frame
    bool isTakenBack = false;   // the next question counts, also when it equals the last
    int refusals = 0;           // swipes that have kicked nothing
    rt::Vec3 ballPos;
    float distanceLimit = 0;
    double heroStartTime = 0;
    float _lastInputAngle = 0;
};

}   // namespace PZ
