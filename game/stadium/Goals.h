#pragma once

#include <span>
#include <vector>

#include "game/stadium/StadiumLook.h"
#include "runtime/draw/Mesh.h"
#include "runtime/draw/View.h"

/// Both goals: frames that stand still, and nets whose corners the match engine sends each frame.
class Goals {
public:
    /// Of one net: top 15 x 5, left 5 x 5, right 5 x 5, back 15 x 5.
    static constexpr int NetCorners = 200;

    Goals();
    /// Corners of the net at +x, then of the one at -x, in scene axes.
    void SetNets(std::span<const rt::Vec3> corners);
    /// Hanging still.
    static std::vector<rt::Vec3> RestingNets();

    void DrawFrames(const rt::View& view, rt::Vec3 sun);
    void DrawShadows(const rt::View& view, rt::Vec3 sun, rt::Color ink);
    /// After everything solid.
    void DrawNets(const rt::View& view);

private:
    rt::Mesh frames, nets;
};
