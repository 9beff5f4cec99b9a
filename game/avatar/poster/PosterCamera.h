#pragma once

#include <memory>
#include <optional>

#include "runtime/draw/Camera.h"
#include "runtime/draw/CutWatch.h"

/// Makes its camera print like a poster; every camera that shows the world carries one.
///
/// It hands the `InkTable` to the shaders, keeps the sun behind the camera's left shoulder so that faces are
/// lit from every side, lets near figures throw shadows on themselves, and ends the picture with smooth edges
/// and grain.
class PosterCamera : public rt::Component {
public:
    static void Describe(rt::Fields<PosterCamera>& saved);

    float grain = 0.85f;       // in a picture 1280 pixels high; smaller ones get less
    bool smoothsAll = false;   // else only what has `SmoothEdges`

    /// The next picture begins a new shot. Leaps of the camera are noticed without this.
    void Cut() {
        sunYaw.reset();
        heldSun.reset();
    }
    /// For a picture that will be seen again; none before the first.
    std::optional<float> Sun() const { return sunYaw; }
    /// The sun goes there, and stays until the next `Cut`. None: it turns again, from where it is.
    void HoldSun(std::optional<float> sun) { heldSun = sun; }
    /// Also smooths this part of the next picture: pixels of the camera's `View`, from the bottom left.
    void Smooth(const rt::Rect& part);
    /// The same along a line of the world that is `radius` metres thick.
    void SmoothAlong(const rt::View& view, rt::Vec3 from, rt::Vec3 to, float radius);

private:
    class Print;

    void Enabled() override;
    void Disabled() override;
    void Prepare(rt::Camera& camera);
    void TurnSun(const rt::View& view);

    std::shared_ptr<Print> print;
    bool isSmooth = false;         // the weakest machines can't afford it
    std::optional<float> sunYaw;   // degrees: of the view that the sun was turned for
    std::optional<float> heldSun;
    rt::CutWatch cuts;
};
