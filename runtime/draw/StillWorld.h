#pragma once

namespace rt {

class Batch;
class RenderTarget;

/// While one lives, the world stands still on the screen: its cameras draw once, and anew only when the
/// window changes its shape. The interface above it goes on, and costs no more than on a page without a
/// world.
class StillWorld {
public:
    StillWorld();
    ~StillWorld();
    StillWorld(const StillWorld&) = delete;

    // For the frame's camera step
    static bool Any();
    /// Whether the cameras may rest: the picture has been taken and fits.
    static bool Fits(const RenderTarget& screen);
    /// Of what they have drawn.
    static void Take(const RenderTarget& screen);
    /// Below all else, once it has been taken.
    static void Paint(Batch& batch);
};

}   // namespace rt
