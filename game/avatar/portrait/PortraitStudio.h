#pragma once

#include <functional>
#include <memory>
#include <string>

namespace rt {
class Camera;
class Material;
class Object;
class RenderTarget;
class Texture;
}   // namespace rt

/// Where every picture of a player for a window is taken: a man is made, dressed, posed, photographed and
/// sent away, all within the call. Windows ask `ProfilePicGenerater`, which waits and remembers.
class PortraitStudio {
public:
    struct Shot {
        int width = 256, height = 256;
        std::string pose = "stand";   // see `MenuFigure`
        float middle = 1;             // m above the ground, of a man of 1.8
        float metres = 2;             // from the picture's lower edge to its upper one
        float turn = 0;               // degrees; above 0 he faces the left of the picture
    };
    using Dresser = std::function<void(rt::Object& man)>;

    /// Clear round the man. Without a driver nobody is dressed and the picture is empty.
    static std::shared_ptr<rt::Texture> Take(const Shot& shot, const Dresser& dress);

    /// Dresses a man and takes no picture. His textures are known then, so `Take` has half the work left.
    static void Rehearse(const Dresser& dress);

    /// What the camera sees now, clear round it. Needs a driver.
    static void CutOut(rt::Camera& camera, rt::RenderTarget& picture);

    /// Draws what was taken over nothing. None, with an error line, when the shader is missing.
    static rt::Material* CorrectRTAlphaMat();
};
