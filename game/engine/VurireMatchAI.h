#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/engine/EngineLibrary.h"
#include "game/foundation/Event.h"
#include "game/protocol/OpCode.h"
#include "runtime/math/Vec.h"

namespace EngineMessages {
class AllFatigues;
class BallOverSideEvent;
class FoulEvent;
struct FrameDetail;
class GameOver;
class InputData;
class IntValues;
class MatchConfig;
class MatchPenaltiesChanged;
class MatchPhaseChanged;
class MatchScoreChanged;
class MatchStatistics;
class PrepareSetPieceEvent;
class RestartBallTaker;
class SwtichPlayer;   // sic
}   // namespace EngineMessages

namespace Common {

class GameMessage;

/// How a team plays.
struct TacticsData {
    float Dribble_Centermagnet = 0;
    float Dribble_Offensiveness = 0;
    float Position_Defense_Depth_Factor = 0;
    float Position_Defense_Microfocus_Strength = 0;
    float Position_Defense_Midfieldfocus = 0;
    float Position_Defense_Sidefocus_Strength = 0;
    float Position_Defense_Width_Factor = 0;
    float Position_Offense_Depth_Factor = 0;
    float Position_Offense_Microfocus_Strength = 0;
    float Position_Offense_Midfieldfocus = 0;
    float Position_Offense_Sidefocus_Strength = 0;
    float Position_Offense_Width_Factor = 0;
};

/// The game's one bridge to the match engine: starts it on a thread of its own, sends it commands, tells its
/// events, stops it. Whoever talks to the engine first waits for `IsReady`.
///
/// Main thread, except the three callbacks that the engine gets.
class VurireMatchAI {
public:
    // ---- Life ----

    struct Start {
        std::string fileCopy;                      // a second file that must be there; empty: none
        std::function<void()> onFileCopy;          // runs when it is
        std::function<bool()> until;               // the engine waits until this is true
        std::function<std::string()> parameters;   // the engine's start text
    };
    /// Makes the engine's data ready and starts it as soon as `until` allows. Once per run.
    static void StartEngine(Start start);
    /// True from the moment the engine takes messages, until the end of the run.
    static bool IsReady() { return state.isReady; }
    /// Whoever waits for that longer tells the player and leads him back.
    static constexpr float LongestStart = 30;   // s
    /// Why the engine can't start; the game shows it and offers to quit.
    static Event<const std::string&> OnStartFailed;
    /// Asks the engine to end and waits for it, at most 3 s.
    static void ShutDownEngine();
    /// Another engine for tests and tools; before `StartEngine`.
    static void UseLibrary(const EngineLibrary& library);

    // ---- Commands ----

    static void StartMatch(const EngineMessages::MatchConfig& matchConfig);
    /// Without input: one more frame.
    static void DoStep(const EngineMessages::InputData* inputData = nullptr);
    static void StopMatch();
    static void SetRuningState(bool play);   // sic
    static void RequestSwitchPlayer(int teamId, int quitPlayerDatabaseId, int enterPlayerDatabaseId);
    static void ChangeFormation(int teamId, std::string_view formationXml);
    static void RestoreStamina(float value);
    static void RestoreStamina(int playerId, float value);
    static void SetBallPosition(rt::Vec3 ballPos);   // in the scene
    static void RequestStatistics();
    static void QueryFatigue();
    static void ChangeRestartBallTaker(const EngineMessages::RestartBallTaker& taker);
    static void ChangeTactics(int teamId, std::string_view tacticsXml);
    static void ChangeTactics(int teamId, const TacticsData& tactics);
    /// Engine settings, at once.
    static void ChangeConfigs(const std::vector<std::pair<std::string, std::string>>& configs);
    static void ChangeGoalKickTacticConfig(int id, int teamId);
    static void ChangeCornerKickTacticConfig(int id, int teamId);

    // ---- Events, in the order of the engine's messages ----

    static Event<const EngineMessages::MatchScoreChanged&> OnMatchScoreChanged;
    static Event<const EngineMessages::MatchPenaltiesChanged&> OnMatchPenaltiesChanged;
    static Event<const EngineMessages::SwtichPlayer&> OnSwitchedPlayer;
    static Event<const EngineMessages::GameOver&> OnGameOver;
    static Event<const EngineMessages::MatchPhaseChanged&> OnMatchPhaseChanged;
    static Event<const EngineMessages::FrameDetail&> OnGetServerFrame;   // valid during the call
    static Event<const EngineMessages::MatchStatistics&> OnGetStatistics;
    static Event<> OnMatchCreated;
    static Event<const EngineMessages::FoulEvent&> OnFoulEvent;
    static Event<const EngineMessages::BallOverSideEvent&> OnBallOverSideEvent;
    static Event<> OnOffsideEvent;
    static Event<const EngineMessages::PrepareSetPieceEvent&> OnPrepareSetPieceOver;
    static Event<const EngineMessages::AllFatigues&> OnPushFatigue;
    static Event<const EngineMessages::IntValues&> OnTeamOffDefTransition;
    static Event<OpCode, const EngineMessages::IntValues*> OnSfx;   // none for sounds without values

    /// The engine's number for the running match; 0 until it has confirmed it.
    static int EngineMatchId() { return state.engineMatchId; }

    static void SendMessage(OpCode opCode, std::string_view body);

private:
    struct State {
        bool isReady = false;
        bool isPathSet = false;
        int engineMatchId = 0;
    };
    static State state;

    static void CopyFile(const std::string& name, std::function<void(bool, const std::string&)> done);
    static void SetupNativePath(const std::string& folder);
    static void StartEngineCode(const std::string& parameters);
    static void StartEnginThread(const std::string& matchconfig);   // sic
    static void StartNetWork();
    static void UpdateNet();
    static void ForgetRun();
    static void ClearEvents();
    static void ReceiveEngineMessage(const GameMessage& message);

    // Called by the engine, on its thread
    static void OnNotifyPort(uint16_t port);
    static void ReadMessage(uint16_t opCode, const void* body, int size);
    static void LogMessage(const char* text);
};

}   // namespace Common
