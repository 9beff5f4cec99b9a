#pragma once

#include <deque>
#include <functional>
#include <memory>

namespace rt {
class RenderTarget;
}

/// The textures of the figures of one still picture. They are handed out blank and painted later, one at a
/// time, so that no frame is long. They have no mips and stay out of the cache.
class StillSheets {
public:
    /// Whoever is dressed during the call wears one of these, unless his texture is cached.
    void Collect(const std::function<void()>& dress);
    /// False when none was left. Those that nobody wears any more are dropped unpainted.
    bool PaintNext();

    bool areSmall = false;   // from now on at half the size

private:
    friend class PlayerAppearanceTool;
    struct Blank {
        std::shared_ptr<rt::RenderTarget> sheet;
        std::function<void(rt::RenderTarget&)> paint;
    };
    std::deque<Blank> blanks;
};
