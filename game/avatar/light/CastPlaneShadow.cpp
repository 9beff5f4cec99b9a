/*
 * Turns the state of the stadium into a list of lights, makes one shared shadow material for each
 * light, and appends these materials to the renderers below a component when it starts. A change
 * of status or stadium name rebuilds the shared list, which later starts then pick up. The choice
 * of lights reads the current stadium and its target status directly, so both must be up to date
 * before a setter is called.
 */
#include "game/avatar/light/CastPlaneShadow.h"

#include <algorithm>
#include <utility>

#include "game/level/CurrentStadium.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/core/Statics.h"

namespace {

constexpr const char* planeShadowShader = "Pz/PlaneShadow";

struct SharedShadows {
    CastPlaneShadow::Materials _shadowMaterials;
    std::string _stadiumName;
    std::optional<int> _status;
};
rt::Static<SharedShadows> sharedShadows;

// Matches parts of names, so "hair_01" is left out as well. A renderer without materials must be
// refused here, because `Start` repeats the last one.
bool ThrowsNoShadow(const rt::Renderer& renderer) {
    const std::string& name = renderer.Name();
    for (const char* part : {"hair", "shoes", "selected", "captain", "cloth", "property", "name"})
        if (name.find(part) != std::string::npos) return true;
    return name == "target coin animation" || name == "light 2" || name == "light" ||
           renderer.materials.empty();
}

// Keeps `Start` from adding the shadows twice when a renderer already carries them, for instance
// from another component higher up.
bool HasPlaneShadow(const rt::Renderer& renderer) {
    return std::ranges::any_of(renderer.materials, [](const auto& material) {
        return material && material->GetShader()->Name() == planeShadowShader;
    });
}

}   // namespace

const CastPlaneShadow::ShadowInfo& CastPlaneShadow::GetShadowInfoFromStadium() {
    // The last two numbers are `HFallOff` and then `VFallOff`, so night has 2 and 0.1. Three
    // directions mean three materials and three shadows; day and cloudy have one.
    static const ShadowInfo night{
        0.375f, {{1.8f, 1.8f, -1, 0}, {-1, 1.8f, -1.8f, 0}, {-1, 1.8f, 1.8f, 0}}, {}, 2, 0.1f};
    static const ShadowInfo day{0.753f, {{0, 0.94205f, 0.33547f, 0}}, {}, 1, 1};
    static const ShadowInfo cloudy{0.4f, {{0, 0.99996f, 0.00918f, 0}}, {}, 2, 0.1f};
    constexpr int nightStatus = 2, cloudyStatus = 3;
    const int status = StadiumStatus::TargetStatus(), light = PZ::ABTest::PlayerLightModified();
    // The order decides: floodlight or cloud wins over everything, then whatever is not night
    // counts as day. Only a real night gets as far as the test setting, where 1 and 3 replace its
    // three lights with the single cloudy one.
    if (CurrentStadium().isFloodlit || status == cloudyStatus) return cloudy;
    if (status != nightStatus) return day;
    return light == 1 || light == 3 ? cloudy : night;
}

void CastPlaneShadow::SetShadowValues(rt::ShaderValues& values, const ShadowInfo& info) {
    values.SetVector("_ShadowColor",
                     {info.shadowColor.x, info.shadowColor.y, info.shadowColor.z, info.shadowAlpha});
    values.SetNumber("_ShadowFalloff", info.VFallOff);
    values.SetNumber("_ShadowHFalloff", info.HFallOff);
}

void CastPlaneShadow::InitShadowMaterials(const ShadowInfo& info) {
    const auto shader = rt::Shader::Find(planeShadowShader);
    Materials materials;
    // Without the shader the loop runs over an empty list, so the shared materials end up empty
    // and the next `Start` tries to make them again.
    for (const rt::Vec4& light : shader ? info.lightDirs : std::vector<rt::Vec4>()) {
        rt::ShaderValues& values = materials.emplace_back(std::make_shared<rt::Material>(shader))->values;
        values.SetVector("_LightDir", light);
        SetShadowValues(values, info);
    }
    SetShadowMaterials(std::move(materials));
}

void CastPlaneShadow::SetShadowMaterials(Materials materials) {
    sharedShadows->_shadowMaterials = std::move(materials);
}

const CastPlaneShadow::Materials& CastPlaneShadow::shareMaterials() {
    return sharedShadows->_shadowMaterials;
}

std::optional<int> CastPlaneShadow::Status() {
    return sharedShadows->_status;
}

void CastPlaneShadow::SetStatus(std::optional<int> status) {
    // The exchange stores the new value and returns the old one, so setting the same status twice
    // keeps the materials. The value itself only serves to notice a change; the lights are chosen
    // from `StadiumStatus::TargetStatus`.
    if (std::exchange(sharedShadows->_status, status) != status)
        InitShadowMaterials(GetShadowInfoFromStadium());
}

const std::string& CastPlaneShadow::StadiumName() {
    return sharedShadows->_stadiumName;
}

void CastPlaneShadow::SetStadiumName(const std::string& scenePath) {
    if (std::exchange(sharedShadows->_stadiumName, scenePath) != scenePath)
        InitShadowMaterials(GetShadowInfoFromStadium());
}

void CastPlaneShadow::SetShadowY(float height) {
    // Written into the shared materials, so it reaches the renderers that use the current ones,
    // but not those that kept an older set.
    for (const auto& material : shareMaterials()) material->values.SetNumber("_ShadowY", height);
}

void CastPlaneShadow::Start() {
    if (shareMaterials().empty()) InitShadowMaterials(GetShadowInfoFromStadium());
    for (rt::MeshRenderer* renderer :
         Owner().AllBelow<rt::MeshRenderer>(true)) {   // trails and labels have no form
        if (ThrowsNoShadow(*renderer) || HasPlaneShadow(*renderer)) continue;
        auto& materials = renderer->materials;
        while (std::ssize(materials) < renderer->Parts()) materials.push_back(materials.back());
        materials.insert(materials.end(), shareMaterials().begin(), shareMaterials().end());
    }
}
