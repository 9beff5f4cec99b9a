#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/match/LevelFrames.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

class LevelObjects;
class MatchPicture;
class ScoreGates;
namespace EngineMessages {
class PzInput;
}

/// One level of the match engine, played by tapping: the ball goes where the player taps. Stands in for the
/// match until that has a screen of its own.
class LevelWatch : public rt::Component {
public:
    static void Describe(rt::Fields<LevelWatch>& saved);

    LevelWatch();
    ~LevelWatch() override;

    /// The next level to open; 11000 is plain open play.
    static int& NextLevel();
    /// Nobody has to tap: for looking at play.
    static bool& PlaysItself();
    /// How the next level is seen at first.
    static bool& StartsAbove();

    /// What the player sees: what to do, or how it ended.
    enum class Stage { Loading, Playing, Asking, Won, Lost };
    Stage CurrentStage() const { return stage; }

private:
    void Created() override;
    void Update() override;
    void Destroyed() override;

    rt::Routine Open();
    void Hear(OpCode op, std::span<const std::byte> body);
    void Ask(std::span<const std::byte> body);
    void End(std::span<const std::byte> body);
    void Show(Stage next);
    template <class Change>
    void FollowScore(Change change);

    void ReadTaps();
    void AnswerTap(rt::Vec2 pixel);
    void AnswerAlone();
    void Answer(rt::Vec3 aim, bool isShot);
    void Dive(rt::Vec2 way);
    void Again();

    struct Look {
        rt::Vec3 eye;
        rt::Quat turn;
    };
    void ChooseAimView();
    void MoveCamera();
    Look LookFromAbove() const;
    Look LookFromPlace() const;
    Look LookAtAim() const;
    Look LookAtPlay() const;
    rt::Vec3 Watched() const;
    void SwitchView() { fromAbove = !fromAbove; }
    void DrawSwipe(const rt::View& view);
    void Draw(rt::Camera& camera, const rt::View& view);

    rt::Ref<rt::Camera> camera;
    rt::Ref<rt::UiText> words;
    rt::Ref<rt::Object> plate;   // below the words
    rt::Ref<rt::Button> viewButton;

    Stage stage = Stage::Loading;
    bool fromAbove = false;
    int level = 0;
    rt::Vec3 ball;
    rt::Vec3 way{1, 0, 0};                 // where the camera looks, level
    float aimAngle = 0;                    // the same while asked, degrees; a drag turns it
    float aimSide = 0;                     // m the eye stands to the right of the ball's line
    float dragged = 0;                     // pixels since the finger came down
    rt::Vec3 aimedAt;                      // by the last tap
    float swipeSeconds = 0;                // it is still shown
    int mates = 0;                         // players on our side
    int lastMate = 0;                      // of them on the ball
    bool isOver = false;                   // a goal, or the end: he is watched
    std::optional<rt::Vec3> cameraPlace;   // of a cutscene, or behind the keeper
    bool savesPenalty = false;             // the player is the keeper
    rt::Vec2 shot;                         // that he has to save
    rt::Vec3 sunWay;                       // the same when the sun was last turned
    float stageSeconds = 0;
    std::unique_ptr<EngineMessages::PzInput> question;
    std::unique_ptr<MatchPicture> picture;
    std::unique_ptr<ScoreGates> gates;       // none in a cutscene
    std::unique_ptr<LevelObjects> objects;   // likewise
    LevelFrames frames;
};
