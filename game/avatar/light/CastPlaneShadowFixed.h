#pragma once

#include "game/avatar/light/CastPlaneShadow.h"

/// The shadow of a match player: one coarse body, the child "shadow", drawn flat for all lights in one call.
class CastPlaneShadowFixed : public CastPlaneShadow {
public:
    static void Describe(rt::Fields<CastPlaneShadowFixed>& saved);

    // Where its bounds hang: a cutscene moves his bones and leaves his root, a match moves the root.
    void SetupShadowRootBoneForTimeline();
    void SetupShadowRootBoneForMatch();
    /// As from the other end of the pitch, and back.
    void SetupShadowDirectionForCelebration() { SetLights(-1); }
    void SetupShadowDirectionForMatch() { SetLights(1); }

private:
    void Start() override;
    void SetLights(float side);

    rt::Ref<rt::SkinnedMeshRenderer> targetRenderer;
    std::string shadowLayer = "GamePlayer";
    rt::Ref<rt::SkinnedMeshRenderer> shadow;
    std::vector<rt::Vec4> lightDirs;
    bool isInTimeline = false;
};
