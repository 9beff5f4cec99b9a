#include "game/ui/graphics/StillPicture.h"

#include "runtime/draw/Camera.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiImage.h"

void KeepStillPicture(rt::Object& canvas) {
    rt::Gpu* gpu = rt::Gpu::Current();
    if (!gpu) return;
    const rt::RenderTarget& screen = gpu->Screen();
    const auto picture = std::make_shared<rt::RenderTarget>(screen.Width(), screen.Height());
    for (rt::Camera* camera : rt::Camera::All()) {
        if (camera->target) continue;
        camera->target = picture;
        camera->Render();
        camera->target = nullptr;
    }
    rt::Object& still = rt::Object::Create("Still", canvas);
    still.Add<rt::UiBox>().Fill();
    still.Add<rt::UiRawImage>().SetTexture(picture->Picture());
}
