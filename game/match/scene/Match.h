#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/engine/EngineFrame.h"
#include "game/engine/LoadLevelData.h"
#include "game/foundation/Event.h"
#include "game/level/RunningMatch.h"
#include "game/match/scene/MatchPicture.h"
#include "runtime/scene/Component.h"

class AdBoardEffect;
class Ball;
class CelebrationCamera;
class CineCameraGroup;
class GoalNet;
class ReplayCameraGroup;
namespace EngineMessages {
class PlayerData;
}
namespace rt {
class RigidBody;
class Template;
class VirtualCamera;
}   // namespace rt

namespace PZ {

class BallDestInput;
class GameView;
class MatchDress;
class MatchHair;
class PitchTools;
class RemoteMatch;

/// The 3D scene of a match: ball, 28 men, goal nets and whatever a level puts on the pitch. There is one, in
/// the scene "Scenes/UI/InGame"; everybody else reaches the match through it.
///
/// It makes its objects once and dresses and places them anew for every level. Its update is the step of the
/// whole match: touch input, controller, camera, driver. `docs/match.md` tells how the five work together.
class Match : public rt::Component, public RunningMatch {
public:
    static void Describe(rt::Fields<Match>& saved);

    Match();
    ~Match() override;

    /// None while no match scene is loaded.
    static Match* GetMatch() { return static_cast<Match*>(current); }

    // ---- The others; all but the driver are linked by the scene ----

    std::unique_ptr<RemoteMatch> remoteMatch;   // from `StartRemote` until `Stop`
    rt::Ref<GameView> gameView;
    rt::Ref<BallDestInput> ballDestInput;
    rt::Ref<PitchTools> tools;
    rt::Ref<rt::VirtualCamera> mainVCam, failVCam;
    rt::Ref<CelebrationCamera> celebrationCamera;
    rt::Ref<ReplayCameraGroup> replayCameraGroup;
    rt::Ref<CineCameraGroup> cineCameraGroup;
    MatchPicture picture{*this};   // who of them films

    // ---- Life and time: Match.cpp ----

    /// Once, before the first `Restart`.
    void StartRemote();
    /// Begins the controller's current level. When the engine is ready, it has the level before this returns.
    /// `switchScene`: with the opening cutscenes. `startOver`: it is the first level of an attempt.
    void Restart(bool switchScene, bool startOver);
    /// For good. May be called from within the driver.
    void Stop();
    void DestroyMatch();
    /// There will be no level: `what` goes to the log, and the player is told and led back.
    void GiveUp(const std::string& what);

    /// While it does not run, only the touch input is updated.
    bool Running() const { return _Running; }
    void Pause() { _Running = false; }
    void Resume() { _Running = true; }
    /// While it is frozen, nothing at all is: a duel waits for its server.
    bool freezeSimulation() const { return freezeSimulationActive; }
    void SetFreezeSimulation(bool freeze);

    /// Game time for each second of real time, unless play is slowed.
    float DefaultTimeScale() const;

    // Each raises its event.
    void OnMatchStart() { OnMatchStartEvent.Invoke(); }
    void OnMatchOver() { OnMatchSucceedEvent.Invoke(); }
    void OnMatchRetry() { OnMatchRetryEvent.Invoke(); }
    void OnMatchQuit();
    void OnLevelFinish(int levelId) { OnLevelSucceedEvent.Invoke(levelId); }
    void OnMatchFailed(int levelId) { OnLevelFailedEvent.Invoke(levelId); }

    Common::Event<> OnMatchStartEvent, OnMatchSucceedEvent, OnMatchRetryEvent, OnMatchInterrupt;
    Common::Event<int> OnLevelStartEvent, OnLevelSucceedEvent, OnLevelFailedEvent;   // with the level's id
    Common::Event<float> OnUpdateFrame;   // once for each new frame on show

    // ---- The level: Match_Setup.cpp ----

    /// Dresses and places everything, whatever was there before. Completes `config` for the engine and keeps
    /// it.
    void InitMatch(std::shared_ptr<EngineMessages::MatchConfig> config, const LevelView& data, bool bReplay);
    /// The short form, for looking at a recorded failure.
    void InitMatchForTestFailureCine(std::shared_ptr<EngineMessages::MatchConfig> config,
                                     const PZLevel::CineData& cineData);

    std::shared_ptr<EngineMessages::MatchConfig> matchConfig;   // empty before the first level, never none
    const EngineMessages::MatchConfig& GetMatchConfig() const { return *matchConfig; }
    /// Nobody plays this level: its mode is `PlayCine` or its state `Cinematics`.
    bool IsCinematic() const;
    bool IsReplay = false;

    float KickAngle = -1, KickHeight = -1, KickTan = -1;   // the camera's start; negative: free
    rt::Vec3 CineCameraPos;
    float CineCameraFOV = 0;
    rt::Color MyTeamColor, MyTeam2ndColor, OppoTeamColor, OppoTeam2ndColor;   // of their chips
    std::array<float, teamCount> TeamAverageProp{};
    bool OppoLegend = false;   // the opponents field a legend
    std::vector<rt::Ref<AdBoardEffect>> AdBoardEffects;

    // Database ids, as goals name their men.
    int HeroDatabaseId = 0;
    int LastScorePlayerId = -1, LastAssistPlayerId = -1;
    int HatterPlayerId = -1;   // the hero's, from his third goal on
    int LastScoreTeamId = 0;
    bool LastOwnGoal = false;

    /// What everybody was doing at each decision, by side and slot.
    using Animations = std::array<std::array<std::string, teamPlayerCount>, teamCount>;
    std::map<int, Animations> CurrentAnimsBySequenceId;

    // ---- Frames and ball: Match_Frames.cpp ----

    /// Shows a frame, or the moment that lies by `share` between it and the next one.
    void UpdateFrame(const EngineFrame& frame, const EngineFrame& next = {}, float share = 0);
    /// Everything stands as in that frame, and play does not notice: nothing is counted, touched or turned.
    void ShowStill(const EngineFrame& frame);
    /// One man, as frames count them.
    void ShowMan(int man, const EngineFrame& frame);
    void RecordOrRelease(const EngineFrame& frame);
    /// Shows the recorded frame with this number, if there is one.
    void Flashback(int tick);
    static float ExtractFloat(const uint8_t* bytes, int index);

    int FrameCount = 0;   // the frame on show
    int PreFrame = 0;     // differs from it only until a level's first frame

    rt::Object& Root() const override { return Owner(); }
    rt::Object* GetBall() const override { return _ball.Get(); }
    rt::Vec3 GetBallPos() const override;
    void SetBallPos(rt::Vec3 position);
    /// To where the level begins.
    void ResetBall();
    /// Its trails. None for a ball without any.
    ::Ball* BallLook() const;
    /// True: it rolls on by the scene's physics. False: it follows the frames again.
    void TakeOverBallWithPhysics(bool usePhysics);

    // ---- Finding and posing men: Match_Players.cpp ----

    Common::PlayerBoneHolder* GetPlayer(int team, int slot) const override;
    Common::PlayerBoneHolder* GetSubstitute(int index) const override;
    Common::PlayerBoneHolder* GetOfficial(int index) const override;
    /// None for a slot that the level leaves empty.
    PlayerInfo* GetPlayerInfo(int team, int slot) const;
    Common::PlayerBoneHolder* GetPlayerById(int playerId) const override;
    PlayerInfo* GetPlayerInfoByDatabaseId(int databaseId, int teamId) const override;
    PlayerInfo* LastScorePlayerInfo() const override;
    PlayerInfo* LastAssistPlayerInfo() const override;
    PlayerInfo* HatterPlayerInfo() const override;
    rt::Object* GetNearestPlayerToBall(int teamId) const override;
    rt::Object* GetNearestPlayerToPosition(int teamId, rt::Vec3 position) const;
    void ShowAverageProperty(int team, int slot, float average);
    /// His average property in tenths.
    int GetPlayerProperty(int team, int slot) const;

    bool CheckPlayerOffside(int id) const;
    /// How many of side 0 stand in the sector.
    int GetInAnglePlayers(bool& isHeroIn) const;
    /// Mates in the sector, onside and out of the picture; the one nearest to the edge comes first.
    struct UnseenMates {
        std::vector<rt::Object*> left, right;
    };
    UnseenMates GetCantSeeButInAnglePlayers(int& canSeeCount) const;

    void ShowAllPlayers();
    /// A swipe may end on every mate but this one; -1 for all.
    void EnablePlayerCollision(int exceptId);
    /// Everybody stands where the level begins.
    void ResetPlayersPose();
    void ResetPlayersRotation() override;

    rt::Camera* PlayCamera() const override;
    bool IsPlayCameraFollowing() const override;
    float PlayCameraHeight() const override;
    rt::Camera* CineCamera() const override;
    bool IsHeroAiming() const override;

    // ---- Marks and labels: Match_Marks.cpp ----

    void ShowHeroMark() {}   // the hero's star has taken its place
    void ShowSelectingMark(int exceptId);
    void ShowSelectedMark(int playerId);
    void ShowHintMarkExcept(int playerId);
    void ClearAllMark();
    void ShowBallMark(int playerId, rt::Quat rotation);
    void HideBallMark();
    void ShowHeroNameInReplay();
    void HideHeroName();
    /// Only in a formal match that is not played for a score; in any other it is hidden.
    void ShowHeroName();
    bool IsHeroNameShown() const;

    // ---- Vests, flags and textures: Match_Dress.cpp ----

    void InitTeamVest();
    void InitCaptainFlag();
    void InitRefereeFlag(bool closedFlag);
    /// For the developer's overlay.
    static std::string DescribeHairTextures();
    /// On leaving the match: textures, looks and effects go.
    void ClearCache();
    void ClearLoadingTextureCache();

    // ---- Fireworks and weather: Match_Fireworks.cpp ----

    void PlayFireworks();
    void StopFireworks();

    // Weather does not follow the camera.
    void PauseClimate() {}
    void PlayClimate(float /*deltaX*/, float /*deltaY*/) {}
    void SlidePlayClimate(float /*deltaX*/) {}
    void ZoomPlayClimate(float /*deltaY*/) {}

private:
    template <class T>
    using BySlot = std::array<std::array<rt::Ref<T>, teamPlayerCount>, teamCount>;

    // Life and time
    void Created() override;
    void Start() override;
    void Update() override;
    void Paused(bool paused) override;
    void Disabled() override;
    void Destroyed() override;

    void CreateMatch();
    Common::PlayerBoneHolder* CreateMan(const std::string& name);
    void CreateBall();
    rt::Routine RestartRoutine(bool switchScene, bool startOver);
    void LeaveAfterFailure();

    std::shared_ptr<rt::Template> _goalnet, _playerinfo, _skinOrign, _skinTemplate;
    rt::Ref<rt::Object> _ball;
    rt::Ref<rt::RigidBody> _ballRigidbody;
    std::vector<rt::Ref<GoalNet>> _goalNets;   // at x = 55, then at -55
    BySlot<Common::PlayerBoneHolder> _players;
    std::array<rt::Ref<Common::PlayerBoneHolder>, teamSubstituteCount> _substitutes;
    std::array<rt::Ref<Common::PlayerBoneHolder>, officialCount> _officials;

    std::unique_ptr<RemoteMatch> stoppedDriver;   // it may still be on the stack
    rt::RoutineHandle restarting;
    Common::Listening slideListening, zoomListening;
    double currentTime = 0;   // real time of the last step
    bool _Running = false;
    bool freezeSimulationActive = false, freezeSavedKinematic = false;

    // The level
    void ReadCameraAndLegends(const PZLevel::LevelData& level);
    void ReadCameraAndLegends(const PZLevel::CineData& cine);
    void PlaceTeams();
    void NoteProperties();
    void CastRoles(int namedHero, MatchDress& dress);
    void FinishForReplay(const LevelView& data);
    void PlaceBall();
    std::array<float, teamCount> LastMenOfSides() const;
    void PlaceOfficials(bool areNeeded, std::array<float, teamCount> linesmenX);
    void BeginCounting();
    void FadeOwnNet(bool faint);

    BySlot<PlayerInfo> _playerInfos;

    // Frames and ball
    rt::Vec3 BallStart() const;
    void Pose(const EngineMessages::FrameDetail& frame, const EngineMessages::FrameDetail* next, float share);
    void UpdatePlayerTransform(const EngineMessages::FrameDetail& frame,
                               const EngineMessages::FrameDetail* next, float share);
    void UpdateOfficials(const EngineMessages::FrameDetail& frame, const EngineMessages::FrameDetail* next,
                         float share);
    void UpdateBall(const EngineMessages::FrameDetail& frame, const EngineMessages::FrameDetail* next,
                    float share);
    void UpdateNets(const EngineMessages::FrameDetail& frame, const EngineMessages::FrameDetail* next,
                    float share);
    void StirSand();
    void StirSand(Common::PlayerBoneHolder& man);

    EngineFrame shownFrame;   // the last one
    rt::Vec3 _ballVelocity;
    int _AiFPS = 30;
    bool isOnSand = false;

    // Men and their marks
    static rt::Vec3 StartPosition(const EngineMessages::PlayerData& player, int team);
    bool IsInSector(int slot) const;
    enum class Mark { Hero, Selecting, Selected, Hinted };
    void SetMark(int team, int slot, std::optional<Mark> mark);
    template <class Rule>
    void MarkMates(Rule markOf);
    static void ResetMarks(Common::PlayerBoneHolder& man);
    void AddHeroLabels();

    /// The children of the template "headMark", by `Mark`.
    static constexpr const char* markSprites[] = {"icon_hero_selected", "icon_mate_selecting",
                                                  "icon_mate_selected", "icon_mate_hinted"};
    rt::Ref<rt::Object> _ballMark;

    // Textures
    void CompleteMatchHairAtlas();
    void ReleaseMatchHairAtlas();

    rt::Ref<MatchHair> hair;

    // Fireworks
    void ChooseFireworks();
    void InitFireworks(const std::vector<rt::Color>& stadiumColors);
    rt::Routine RepeatConfetti();
    void DestroyFireworks();

    rt::Ref<rt::Object> fireworks;   // a root of the stadium
    std::vector<rt::Ref<rt::Object>> fireworksVfx;
    rt::RoutineHandle confetti;
};

}   // namespace PZ
