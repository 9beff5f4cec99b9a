#pragma once

namespace rt {

/// How much this device can draw. Which device gets which level is the game's choice.
class Quality {
public:
    /// 0 suits the weakest device, 5 the best.
    static int Level();
    static void SetLevel(int level);

    /// That figures throw on themselves. With `None` only those that fill the picture do.
    enum class Shadows { None, All };
    static Shadows OwnShadows();
    static void SetOwnShadows(Shadows shadows);

    /// Along each side: how many of the screen's pixels cameras draw. The picture is enlarged, the interface
    /// on top of it is not.
    static float Sharpness();
    static void SetSharpness(float share);

    /// Mip levels left out of all textures that are loaded from now on.
    static int TextureLimit();
    static void SetTextureLimit(int levels);
};

}   // namespace rt
