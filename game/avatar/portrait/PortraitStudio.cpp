/*
 * Photographs a dressed man in a temporary room and returns the picture as a texture. `Take`
 * builds the room, dresses and poses him, sets up the camera and leaves the drawing to `CutOut`,
 * which goes through a pooled texture and a material that corrects the alpha. The room's
 * destructor removes the man and restores the light, also when a dresser throws.
 */
#include "game/avatar/portrait/PortraitStudio.h"

#include <cmath>

#include "game/avatar/dressing/GraphicsUtils.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/foundation/Layers.h"
#include "game/ui/graphics/AutoRecycleRenderTexturePool.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/gpu/Gpu.h"

namespace {

rt::Static<std::shared_ptr<rt::Material>> correctRTAlphaMat;

/// A room in plain daylight. The game's light is as before when it is gone.
class StudioRoom {
public:
    // `light` is initialised before this body runs, so it already holds the game's light when the
    // line below replaces it.
    StudioRoom() {
        rt::SceneLight::Current() = {};
        root.SetLayer(Common::Layers::Number(Common::Layers::ProfilePicModel));
    }
    ~StudioRoom() {
        // Removed at once, not at the end of the frame: the next room uses the same layer and its
        // camera would see this man too.
        root.DestroyNow();
        rt::SceneLight::Current() = light;
    }

    rt::Object& root = rt::Object::Create("PortraitStudio");

private:
    const rt::SceneLight light = rt::SceneLight::Current();
};

// The angle is about 17.5 degrees and fits the distance, so the picture spans about `metres` at
// the man. For 2 m the camera stands 6.5 m away and 0.2 m below `middle`, looking slightly up.
rt::Camera& SetUpStudioCamera(rt::Object& room, float middle, float metres) {
    constexpr float distancePerMetre = 3.25f;
    rt::Object& tripod = rt::Object::Create("Camera", room);
    tripod.Place().SetPosition({0, middle - 0.1f * metres, -distancePerMetre * metres});
    tripod.Place().LookAt({0, middle, 0});
    auto& camera = tripod.Add<rt::Camera>();
    // Switched off, it draws when `CutOut` calls `Render` and not with the frame.
    camera.SetEnabled(false);
    camera.layers = 1 << room.Layer();
    camera.fieldOfView = 2 * std::atan(0.5f / distancePerMetre) * 57.29578f;
    auto& print = tripod.Add<PosterCamera>();
    print.grain = 0;
    print.smoothsAll = true;
    return camera;
}

}   // namespace

rt::Material* PortraitStudio::CorrectRTAlphaMat() {
    // A material that could not be made is tried again at the next call.
    if (!*correctRTAlphaMat) *correctRTAlphaMat = GraphicsUtils::NewMaterial("CorrectRT_Alpha");
    if (!*correctRTAlphaMat)
        rt::Log::Error("[ProfilePicGenerater] Cannot load shader CorrectRT_Alpha.shader");
    return correctRTAlphaMat->get();
}

void PortraitStudio::Rehearse(const Dresser& dress) {
    if (!rt::Gpu::Current()) return;
    const StudioRoom room;
    dress(MenuFigure::Create(room.root));
}

std::shared_ptr<rt::Texture> PortraitStudio::Take(const Shot& shot, const Dresser& dress) {
    rt::RenderTarget picture(shot.width, shot.height, {.depth = false, .mips = true});
    if (!rt::Gpu::Current()) return picture.Picture();

    const StudioRoom room;
    rt::Object& man = MenuFigure::Create(room.root);
    dress(man);
    MenuFigure::Strike(man, shot.pose);
    man.Place().SetLocalEuler({0, shot.turn, 0});
    // `middle` is meant for a man of normal height and grows with his scale: 1 m becomes 1.05 m at
    // a scale of 1.05. The scale is read after dressing, so one that the dresser sets counts.
    rt::Camera& camera = SetUpStudioCamera(room.root, shot.middle * man.Place().LocalScale().y, shot.metres);
    CutOut(camera, picture);
    // The smaller levels are made from the finished picture, so this has to follow the drawing.
    picture.UpdateMips();
    return picture.Picture();
}

void PortraitStudio::CutOut(rt::Camera& camera, rt::RenderTarget& picture) {
    auto& pool = Common::CommonAutoRecycleRenderTexturePool::Instance();
    const auto drawn = pool.GetRenderTexture({picture.Width(), picture.Height(), {.depth = false}}, camera);
    camera.background = {0, 0, 0, 0};
    camera.target = drawn;
    camera.Render();
    rt::Material* cutOut = CorrectRTAlphaMat();
    {
        // The block ends the drawing into `picture` before the pooled texture is given back.
        const GraphicsUtils::Into drawing(picture);
        GraphicsUtils::DrawTexture({0, 0, float(picture.Width()), float(picture.Height())}, drawn->Picture(),
                                   cutOut);
    }
    if (cutOut) cutOut->values.Remove("_MainTex");   // it would keep the texture alive
    pool.Release(drawn);
    camera.target = nullptr;
}
