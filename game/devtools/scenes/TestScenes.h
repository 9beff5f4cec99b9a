#pragma once

#include <vector>

#include "runtime/draw/Mesh.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiText.h"

namespace rt {
class Material;
}

// What the scenes below "Scenes/Tools/" are made of. `game --tool NAME` opens one.

/// Puts the ground s2 beside its own scene.
class LoadStadiumTest : public rt::Component {
private:
    void Start() override;
};

/// Does the banner cost frames? One switch for it, one for the frame rate.
class BannerTest : public rt::Component {
public:
    static void Describe(rt::Fields<BannerTest>& saved);

    void SwitchBanner(bool on);
    void SwitchHighFrame(bool on);

private:
    void Start() override;

    rt::Ref<rt::Toggle> banner, highFrame;
};

/// A player who bursts into his triangles at the space key, and is whole again when they have fallen.
class TestExplode : public rt::Component {
public:
    static void Describe(rt::Fields<TestExplode>& saved);

    /// The posed meshes below `model` as one, in the world: a part for each material, and no corner shared by
    /// two triangles.
    static rt::MeshData Combine(const rt::Object& model,
                                std::vector<std::shared_ptr<rt::Material>>& materials);

private:
    void Start() override;
    void Update() override;
    rt::Routine Explode();

    float minSpeed = 1, maxSpeed = 4;                      // m/s
    float minRotationSpeed = 90, maxRotationSpeed = 540;   // degrees a second
    bool useGravity = true;
    std::shared_ptr<rt::Mesh> combinePlayer;
    bool isBurst = false;
};
