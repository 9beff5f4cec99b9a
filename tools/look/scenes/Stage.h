#pragma once

#include <memory>
#include <string>

#include "runtime/assets/TemporaryFolder.h"
#include "runtime/draw/View.h"
#include "runtime/scene/Ref.h"

namespace rt {
class Camera;
class RenderTarget;
class Scene;
}   // namespace rt

/// A ground dressed for a match, with a camera in it: what pictures, benchmarks and tests are staged on.
/// It needs a game that has its components, a save and the tables; `StagedGame` is one.
class Stage {
public:
    struct Match {
        std::string ground = "s2";
        int climate = 1;   // 1 day, 2 cloud, 3 night, 4 rain, 5 snow, 6 rain by night, 7 snow by night
        int grass = 2;
        std::string hosts = "Club_EnglishA_HarwickTown", guests = "Club_EnglishA_RavenseyCity";
        bool isHome = true;   // the player is among the hosts
    };

    explicit Stage(const Match& match);
    ~Stage();

    rt::Scene& Ground() const;
    rt::Camera& Lens() const;
    /// Place, direction and field of view; its size counts for `Take` only.
    void Look(const rt::View& view);
    /// Lets time pass without drawing.
    void Wait(float seconds);
    std::shared_ptr<rt::RenderTarget> Take(const rt::View& view);

private:
    rt::Ref<rt::Scene> ground;
    rt::Ref<rt::Camera> camera;
};

/// The game without its first scene, on a save that is thrown away, with the flags that are served.
class StagedGame {
public:
    StagedGame();
    ~StagedGame();

    /// The same within a game that has its folders and clocks already, as in a test.
    static void Prepare();
    /// Chooses the mode of the players' textures as a developer does: 0 none, 1 ASTC, 2 ETC2. It counts only
    /// before the first match of a game.
    static void CompressTextures(int mode);
    /// The level as a match would set it, with all that follows it.
    static void SetQuality(int level);

private:
    rt::TemporaryFolder folder;
};

/// From `position` to `target`.
rt::View Towards(rt::Vec3 position, rt::Vec3 target, float fieldOfView, rt::Vec2 size = {720, 1280});
