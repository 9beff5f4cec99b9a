/*
 * Renders the cameras once more into one shared picture and hangs it in the canvas as a raw image,
 * stretched past both side edges.
 */
#include "game/ui/graphics/StillPicture.h"

#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiImage.h"

namespace {

/// The window goes on showing what it has shown.
class AsWideAsWorld : public rt::Component {
    rt::Screen::Widened widened;
};

}   // namespace

void KeepStillPicture(rt::Object& canvas) {
    rt::Gpu* gpu = rt::Gpu::Current();
    if (!gpu) return;
    const rt::RenderTarget& screen = gpu->Screen();
    const auto picture = std::make_shared<rt::RenderTarget>(screen.Width(), screen.Height());
    for (rt::Camera* camera : rt::Camera::All()) {
        // A camera with a target of its own does not draw to the screen, and its target must stay.
        if (camera->target) continue;
        camera->target = picture;
        camera->Render();
        camera->target = nullptr;
    }
    rt::Object& still = rt::Object::Create("Still", canvas);
    // Pixels become canvas units: 100 pixels at scale 2 widen the picture by 50 on each side.
    const float beside = rt::Screen::Current().Beside() / rt::Canvas::Above(canvas)->Scale();
    still.Add<rt::UiBox>().Fill();
    still.Get<rt::UiBox>()->SetOffsets({-beside, 0}, {beside, 0});
    still.Add<rt::UiRawImage>().SetTexture(picture->Picture());
    still.Add<AsWideAsWorld>();
}
