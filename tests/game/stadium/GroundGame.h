#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/level/RunningMatch.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/Renderer.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Scene.h"
#include "tests/TestGame.h"
#include "tools/look/scenes/Stage.h"

/// A game in which a `Stage` can be set up, with the flags' defaults.
class GroundGame : public TestGame {
public:
    explicit GroundGame(bool draws = false) : gpu(draws ? rt::Gpu::Offscreen(64, 64) : nullptr) {
        StagedGame::Prepare();
    }
    bool Draws() const { return gpu != nullptr; }

private:
    std::unique_ptr<rt::Gpu> gpu;
};

/// From behind the penalty area, small.
inline rt::View AtTheGoal() {
    return Towards({22.5f, 6.2f, 0}, {49.4f, 0, 0}, 50, {180, 320});
}

inline int DifferentPixels(const rt::Image& a, const rt::Image& b) {
    int different = 0;
    for (int y = 0; y < a.height; ++y)
        for (int x = 0; x < a.width; ++x) different += a.Pixel(x, y) != b.Pixel(x, y);
    return different;
}

/// By path from the ground's roots; also inactive ones.
inline rt::Object& PartOf(const Stage& stage, std::string_view path) {
    const size_t slash = path.find('/');
    rt::Object* part = stage.Ground().FindRoot(path.substr(0, slash));
    if (part && slash != path.npos) part = part->Find(path.substr(slash + 1));
    if (!part) throw rt::Error("the ground has no " + std::string(path));
    return *part;
}

inline rt::MeshRenderer& RendererOf(const Stage& stage, std::string_view path) {
    return *PartOf(stage, path).Get<rt::MeshRenderer>();
}
