/*
 * Poses a cutscene at one moment and draws it with a single camera into a render target.
 * StartTimeLine sets up and poses the scene, then starts the coroutine WaitOneFrameCapture, which
 * paints the figures frame by frame, calls Capture, stops the cutscene and hands over the picture.
 * A null camera marks a failed start: painting and drawing are skipped, but the answer still
 * comes. Loaders share a count of users by scene name, so a scene in use by several captures is
 * stopped by the last.
 */
#include "game/level/pictures/BackgroundTimelineLoader.h"

#include <cmath>
#include <map>
#include <numbers>

#include "game/avatar/poster/PosterCamera.h"
#include "game/foundation/Layers.h"
#include "game/foundation/MonoHelper.h"
#include "game/level/timeline/MainMenuCameraSwitch.h"
#include "game/level/timeline/TimelineFigure.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Scene.h"

static rt::Static<std::map<std::string, int>> loadSceneRecords;   // running captures by scene

BackgroundTimelineLoader::BackgroundTimelineLoader() : model(TimelineFigure::Model()) {}

void BackgroundTimelineLoader::StartTimeLine() {
    try {
        // The base class starts inside Collect, so that the painting of its figures is gathered in
        // the sheets and left for PaintNextFigure.
        sheets.Collect([this] { LevelTimelineLoader::StartTimeLine(); });
        if (!CurrentDirector()) throw rt::Error("it has no director");
        Pose();
        // The scene is counted only after Pose has succeeded. If something throws earlier,
        // usedScene stays empty and StopTimeLine takes nothing off the count.
        usedScene = CurrentDirector()->Owner().InScene().Name();
        ++(*loadSceneRecords)[usedScene];
    } catch (const std::exception& error) {
        rt::Log::Error("failed to load timeline:{0} (season {1})", error.what(), SeasonId);
        // Pose may have chosen a camera before it threw, so it is cleared to mark the failure.
        camera = nullptr;
    }
    // Started after a failure too, since the coroutine is what answers. The shared pointer keeps
    // the loader alive until then, which is why it must be made with make_shared.
    Common::MonoHelper::StartCoroutine(WaitOneFrameCapture(shared_from_this()));
}

void BackgroundTimelineLoader::Pose() {
    constexpr float framesASecond = 60;
    rt::Director& director = *CurrentDirector();
    if (auto* menu = director.Get<MainMenuCameraSwitch>()) {
        menu->SwitchToSmallLoop();
        menu->SetEnabled(false);
    }
    director.Play();
    director.isManual = true;
    // Frames count at 60 a second, so frame 90 is 1.5 seconds.
    director.SetTime(Frame / framesASecond);
    director.Evaluate();
    // Chosen after Evaluate, because the fallback in ChooseCamera depends on which objects are
    // active at that moment of the cutscene.
    camera = ChooseCamera();
    camera->SetEnabled(false);   // none of them may draw on the screen
    for (const rt::Ref<rt::Camera>& other : allCamera) other->SetEnabled(false);
}

rt::Camera& BackgroundTimelineLoader::ChooseCamera() {
    if (ScreenShotCamera) {
        rt::Object& group = *ScreenShotCamera->Owner().Parent();
        group.SetActive(true);
        // An index out of range takes the nearest child: with three children, 7 gives 2 and -1
        // gives 0. The group holds at least the camera's own object, so the upper bound is never
        // below 0.
        const int chosen = std::clamp(CameraIndex, 0, group.ChildCount() - 1);
        for (int place = 0; place < group.ChildCount(); ++place)
            group.Child(place).SetActive(place == chosen);
        // The chosen child may have no camera below it; then the search goes on among all cameras.
        ScreenShotCamera = group.Child(chosen).GetBelow<rt::Camera>();
        if (ScreenShotCamera) return *ScreenShotCamera;
    }
    for (const rt::Ref<rt::Camera>& one : allCamera)
        if (one->Owner().IsActiveInScene()) return *one;
    // StartTimeLine catches this, and the asker gets no picture.
    throw rt::Error("it has no camera");
}

/// The first of the own team is the one whom the cutscene is about. Seen from the height of his eyes and from
/// as far as in every picture, he and those beside him have their heads in a strip of it, before the stand.
void BackgroundTimelineLoader::AimAtFace() {
    constexpr float away = 7, height = 3.6f;   // metres: of the eye, of what the picture shows there
    const rt::Object* team = CurrentDirector()->Owner().InScene().FindRoot(k_team1NodeName);
    const rt::Object* head =
        team && team->ChildCount() > 0 ? team->Child(0).FindBelow("Bip01 Head") : nullptr;
    if (!head) return;
    rt::Transform& eye = camera->Place();
    const rt::Vec3 face = head->Place().Position();
    rt::Vec3 back = eye.Position() - face;
    // Only the horizontal direction counts, which puts the eye level with the face. A camera
    // almost straight above or below the head has no usable direction and is left as it was.
    back.y = 0;
    if (Length(back) < 0.1f) return;
    back = Normalized(back);
    eye.SetPosition(face + back * away);
    // The camera looks past the face by the share that FaceAt differs from the middle. For 0.55
    // that is 0.05 * 3.6 = 0.18 metres above it, so the face lands slightly below the centre.
    eye.SetRotation(rt::Quat::LookRotation(rt::Vec3{0, (*FaceAt - 0.5f) * height, 0} - back * away));
    // The vertical angle that shows 3.6 metres at a distance of 7: twice the arctangent of 1.8 /
    // 7, about 28.8 degrees.
    camera->fieldOfView = 2 * std::atan(height / 2 / away) * 180 / std::numbers::pi_v<float>;
}

std::shared_ptr<rt::RenderTarget> BackgroundTimelineLoader::Capture() {
    if (!camera) return nullptr;
    if (FaceAt) AimAtFace();
    const rt::Ref<rt::Scene> front = rt::Scenes::Active();
    rt::Scene* stadium = Stadium.empty() ? nullptr : rt::Scenes::Find(Stadium);
    // If the stadium is not named or not loaded, the cutscene's own scene becomes the active one.
    // The former one is restored after drawing.
    rt::Scenes::SetActive(stadium ? *stadium : camera->Owner().InScene());

    const auto* poster = camera->Get<PosterCamera>();   // it draws aside and prints into the picture
    const auto picture = std::make_shared<rt::RenderTarget>(
        TextureSize.x, TextureSize.y,
        rt::RenderTargetOptions{.depth = !poster || !poster->IsEnabled(), .opaque = true});
    const int layers = camera->layers;
    // Clears just the players' layer; the mask is put back after the render.
    if (!ShowPlayer) camera->layers &= ~Common::Layers::Mask({Common::Layers::HighPolyPlayer});
    camera->target = picture;
    camera->Render();
    camera->target = nullptr;
    camera->layers = layers;
    picture->DropDepth();
    rt::Scenes::SetActive(*front);
    return picture;
}

bool BackgroundTimelineLoader::PaintNextFigure() {
    try {   // badly dressed, the picture must still come
        return sheets.PaintNext();
    } catch (const std::exception& error) {
        rt::Log::Error("timeline {0}: {1}", usedScene, error.what());
        // True asks the loop for another turn, so one figure that fails does not keep the others
        // from being painted.
        return true;
    }
}

rt::Routine BackgroundTimelineLoader::WaitOneFrameCapture(std::shared_ptr<BackgroundTimelineLoader> self) {
    // The wait also ensures that a failed start does not answer from within StartTimeLine.
    co_await rt::NextFrame();
    while (self->camera && self->ShowPlayer && self->PaintNextFigure()) co_await rt::NextFrame();
    const std::shared_ptr<rt::RenderTarget> picture = self->Capture();
    self->StopTimeLine(true);
    // The callback is emptied before it is called, so it cannot run twice. The cutscene has been
    // stopped by then.
    if (const auto taker = std::exchange(self->OnGetSnapShot, {}))
        taker(picture);
    else
        rt::Log::Error("get snap shot register count ==0");
}

void BackgroundTimelineLoader::StopTimeLine(bool force) {
    const std::string scene = std::exchange(usedScene, {});
    // With two captures of one scene, the first stop lowers the count to 1 and returns, even when
    // forced; the second reaches 0 and really stops it. The name was taken out above, so a
    // repeated stop by the same loader does not count again.
    if (!scene.empty() && --(*loadSceneRecords)[scene] > 0) return;
    loadSceneRecords->erase(scene);
    LevelTimelineLoader::StopTimeLine(force);
}

void BackgroundTimelineLoader::ApplyPlayerAvatarInfo(rt::Object& player, const PlayerKitPathInfo& kit,
                                                     const PlayerAppearancePathInfo& appearance,
                                                     bool manualLod) {
    sheets.areSmall = true;   // all but the hero stand in the background
    LevelTimelineLoader::ApplyPlayerAvatarInfo(player, kit, appearance, manualLod);
    sheets.areSmall = false;
    for (rt::Animator* animator : player.AllBelow<rt::Animator>()) {
        // The cameras are switched off until Capture, so the figures must animate without being
        // seen. Advancing by 0 applies the pose without moving time.
        animator->animatesUnseen = true;
        animator->Advance(0);
    }
}
