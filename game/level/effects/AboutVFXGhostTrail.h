#pragma once

#include <deque>

#include "runtime/draw/Renderer.h"

/// One after-image.
struct AboutVFXGhostItem {
    rt::Ref<rt::MeshRenderer> shown;   // its baked form, where the model was, with a material of its own
    float Age = 0;
    float FadeLerp = 0;
};

/// Leaves after-images behind the skinned mesh on its object, for the camera of live play.
class AboutVFXGhostTrail : public rt::Component {
public:
    static void Describe(rt::Fields<AboutVFXGhostTrail>& saved);

    bool openGhostTrail = false;
    float intervalTime = 0.2f;   // seconds between two
    float lifeTime = 0.2f;       // before one begins to fade
    float fadeTime = 0.3f;

private:
    void Start() override;
    void LateUpdate() override;
    void Disabled() override;
    void LeaveGhost();

    std::shared_ptr<rt::Material> ghostMaterial;
    rt::Ref<rt::SkinnedMeshRenderer> skinnedMesh;
    rt::Color orignColor;   // sic
    float updateTime = 0;
    std::deque<AboutVFXGhostItem> ghostList;   // oldest first
};
