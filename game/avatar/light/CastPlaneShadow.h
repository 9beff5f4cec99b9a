#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "runtime/draw/Renderer.h"

/// Lets a prop, the ball or a figure of a cutscene throw shadows: its renderers draw once more for each
/// light, flat on the grass. The class also holds the light of the stadium and the materials that all share.
class CastPlaneShadow : public rt::Component {
public:
    using Materials = std::vector<std::shared_ptr<rt::Material>>;
    struct ShadowInfo {
        float shadowAlpha = 0;
        std::vector<rt::Vec4> lightDirs;   // towards the lights; the shader turns +z to the sun
        rt::Vec3 shadowColor;
        float HFallOff = 0, VFallOff = 0;
    };

    /// A change of either makes new materials; renderers keep those they have.
    static std::optional<int> Status();
    static void SetStatus(std::optional<int> status);
    static const std::string& StadiumName();
    static void SetStadiumName(const std::string& scenePath);

    /// The height of the ground, until the materials are made anew.
    static void SetShadowY(float height);
    /// One for each light; empty before the first stadium.
    static const Materials& shareMaterials();
    /// By `StadiumStatus::TargetStatus`.
    static const ShadowInfo& GetShadowInfoFromStadium();
    static void InitShadowMaterials(const ShadowInfo& info);
    static void SetShadowMaterials(const ShadowInfo& info) { InitShadowMaterials(info); }
    static void SetShadowMaterials(Materials materials);

protected:
    static void SetShadowValues(rt::ShaderValues& values, const ShadowInfo& info);

private:
    void Start() override;
};
