/*
 * Swaps the first material of a player's skin and uniform meshes for that of a skill, and back. A
 * component on the player keeps the replaced materials, while `TrailEffect` decides when they
 * change and lists the players dressed by `OpenTrailEffect`. The automatic shot uses the same
 * component without that list, so clearing the list does not undress a player who wears only that
 * print.
 */
#include "game/level/effects/TrailEffect.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/model/PlayerLODMatch.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/draw/Renderer.h"

namespace {

/// Keeps a player's own materials while he wears those of a skill.
class SkillLook : public rt::Component {
public:
    void Wear(std::string_view ending) {
        // His own materials go back first; otherwise a second look would store the first skill's
        // material as his own.
        TakeOff();
        const auto skill = Common::ResourcesManager::Instance().Load<rt::Material>(
            rt::Format("Assets/Models/player/Materials/match_skill/new_uniform_match_skill{0}.mat", ending));
        const auto* levels = Get<PlayerLODMatch>();
        if (!skill || !levels) return;
        for (const rt::Ref<rt::Object>& level : levels->LodObjects())
            for (const rt::Object* part : level ? level->Children() : std::span<rt::Object* const>{}) {
                auto* renderer = part->Get<rt::SkinnedMeshRenderer>();
                const auto has = [&](const char* word) {
                    return part->Name().find(word) != std::string::npos;
                };
                if (!renderer || renderer->materials.empty() || !(has("skin") || has("uniform"))) continue;
                own.emplace_back(renderer, renderer->materials[0]);
                // Each renderer gets a copy, because `Change` writes that part's texture into the
                // material.
                Change(*renderer, std::make_shared<rt::Material>(*skill));
            }
    }

    void TakeOff() {
        // The exchange empties the list, so taking off twice does nothing the second time.
        for (auto& [renderer, material] : std::exchange(own, {}))
            if (renderer) Change(*renderer, std::move(material));
    }

private:
    /// His composed texture stays; he may have been dressed anew meanwhile.
    static void Change(rt::Renderer& renderer, std::shared_ptr<rt::Material> material) {
        // Read from the material still worn, so this has to come before the replacement below.
        RuntimeTextureCompression::MatchAvatarCompression::SetMainTexture(
            *material, renderer.materials[0]->values.GetTexture("_MainTex"));
        renderer.materials[0] = std::move(material);
    }

    std::vector<std::pair<rt::Ref<rt::Renderer>, std::shared_ptr<rt::Material>>> own;
};

void TakeOffSkillLook(rt::Object& player) {
    if (auto* look = player.Get<SkillLook>()) look->TakeOff();
}

}   // namespace

void TrailEffect::OpenTrailEffect(Common::PlayerBoneHolder& player, SkillManager::SkillID skill) {
    // A listed player keeps the print he has, even when the new skill is another one.
    if (std::ranges::count(openedTrails, rt::Ref(player.Owner()))) return;
    player.Owner().GetOrAdd<SkillLook>().Wear(SkillManager::LookOf(skill).print);
    openedTrails.emplace_back(player.Owner());
}

void TrailEffect::CloseTrailEffect(Common::PlayerBoneHolder& player) {
    if (std::erase(openedTrails, rt::Ref(player.Owner()))) TakeOffSkillLook(player.Owner());
}

void TrailEffect::ClearAllOpendEffect() {
    for (const rt::Ref<rt::Object>& player : std::exchange(openedTrails, {}))
        if (player) TakeOffSkillLook(*player);
}

void TrailEffect::OpenAutoShootTrailEffect(Common::PlayerBoneHolder& player) {
    player.Owner().GetOrAdd<SkillLook>().Wear(SkillManager::LookOf(SkillManager::SkillID::ForceShoot).print);
}

void TrailEffect::CloseAutoShootTrailEffect(Common::PlayerBoneHolder& player) {
    TakeOffSkillLook(player.Owner());
}
