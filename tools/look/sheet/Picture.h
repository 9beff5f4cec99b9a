#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "tools/common/Limbs.h"

/// Simple shaded figures for judging motions: no models, no window, one PNG.
namespace sheet {

using football::Vec2;
using football::Vec3;

struct Colour {
    float r = 0, g = 0, b = 0;
};

struct Solid : Limb {
    Colour colour;
};

/// Looks at `centre` from `yaw` degrees (0: from -y, towards +y; 90: from +x) and `pitch` degrees above.
struct View {
    Vec3 centre;
    float yaw = 0, pitch = 12;
    float metres = 2.4f;   // height of the picture
};

class Picture {
public:
    Picture(int width, int height) : width(width), height(height), pixels(width * height * 3, 255) {}

    /// Draws grass with a grid of half metres and everything on it into one cell.
    void Draw(int left, int top, int cellWidth, int cellHeight, const View& view,
              const std::vector<Solid>& solids);
    void Save(const std::string& file) const;

private:
    int width, height;
    std::vector<uint8_t> pixels;
};

/// Left limbs are drawn darker than right ones.
void AddMan(std::vector<Solid>& solids, const football::Pose& pose, float height, Colour shirt);
void AddBall(std::vector<Solid>& solids, Vec3 centre);
/// The one at +x or at -x.
void AddGoal(std::vector<Solid>& solids, float side);

}   // namespace sheet
