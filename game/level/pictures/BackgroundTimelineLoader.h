#pragma once

#include <functional>
#include <optional>

#include "game/avatar/dressing/StillSheets.h"
#include "game/level/timeline/LevelTimelineLoader.h"

namespace rt {
class RenderTarget;
class Template;
}   // namespace rt

/// Takes one frame of a cutscene as a picture, unseen by the player. Make one for each picture with
/// `std::make_shared`, fill it in, and call `Load`; keep it until it has answered.
///
/// The figures are set up in one frame, painted one in each of the next, and drawn in the last, so that
/// no frame is long.
class BackgroundTimelineLoader : public LevelTimelineLoader,
                                 public std::enable_shared_from_this<BackgroundTimelineLoader> {
public:
    BackgroundTimelineLoader();

    /// Called once, when the cutscene is gone again; with none when it could not be started.
    std::function<void(std::shared_ptr<rt::RenderTarget>)> OnGetSnapShot;
    int SeasonId = -1;   // for the log
    struct {
        int x = 0, y = 0;
    } TextureSize;
    bool ShowPlayer = true;   // else the empty stage
    int Frame = 0;
    std::string Stadium;   // a loaded scene that is the active one meanwhile
    int CameraIndex = 0;   // among the children of "ScreenShotCamera"
    /// How far below the picture's upper edge the hero's face is, of its height. None: where the cutscene has
    /// it.
    std::optional<float> FaceAt;

    /// The scenes stay while another picture is taken of them.
    void StopTimeLine(bool force) override;
    void ApplyPlayerAvatarInfo(rt::Object& player, const PlayerKitPathInfo& kit,
                               const PlayerAppearancePathInfo& appearance, bool manualLod) override;

protected:
    void StartTimeLine() override;

private:
    static rt::Routine WaitOneFrameCapture(std::shared_ptr<BackgroundTimelineLoader> self);
    void Pose();
    bool PaintNextFigure();
    rt::Camera& ChooseCamera();
    void AimAtFace();
    std::shared_ptr<rt::RenderTarget> Capture();

    std::shared_ptr<rt::Template> model;   // held, so that the next picture need not read it again
    StillSheets sheets;
    rt::Ref<rt::Camera> camera;
    std::string usedScene;   // while it counts among that scene's users
};
