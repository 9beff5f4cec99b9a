/*
 * Builds one plane shadow material for each light direction, in the order given; no directions
 * give an empty list.
 */
#include "game/stadium/props/ShadowMaterialsSupplier.h"

#include "runtime/draw/shading/Material.h"

ShadowMaterialsSupplier::Materials ShadowMaterialsSupplier::CreateMaterialStatic(const ShadowInfo& info) {
    const auto shadowShader = rt::Shader::Find("Pz/PlaneShadow");
    Materials materials;
    for (const rt::Vec4 direction : info.lightDirs) {
        // The reference points into the material itself, not into the vector, so it stays valid
        // when the vector grows.
        rt::ShaderValues& values =
            materials.emplace_back(std::make_shared<rt::Material>(shadowShader))->values;
        values.SetVector("_LightDir", direction);
        // The shadow is black; only its strength varies.
        values.SetColor("_ShadowColor", {0, 0, 0, info.shadowAlpha});
        values.SetNumber("_ShadowFalloff", info.VFallOff);
        values.SetNumber("_ShadowHFalloff", info.HFallOff);
    }
    return materials;
}
