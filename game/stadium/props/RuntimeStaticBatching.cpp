/*
 * Works in two steps that share `staticBatchingDatas`: `GroupChildren` sorts renderers into groups
 * by material, and `Start` merges each group into a new child of its root and switches the
 * original renderers off. The groups are saved, so `Start` can work from stored ones.
 */
#include "game/stadium/props/RuntimeStaticBatching.h"

#include <algorithm>

#include "runtime/draw/Renderer.h"

// Only the first material is looked at, here and in the grouping.
static bool CanBeJoined(const rt::MeshRenderer* renderer) {
    return renderer && renderer->mesh && !renderer->materials.empty() && renderer->materials.front();
}

void RuntimeStaticBatching::StaticBatchingData::Describe(rt::Fields<StaticBatchingData>& saved) {
    saved("staticBatchRoot", &StaticBatchingData::staticBatchRoot);
    saved("gos", &StaticBatchingData::gos);
}

void RuntimeStaticBatching::Describe(rt::Fields<RuntimeStaticBatching>& saved) {
    saved("staticBatchingDatas", &RuntimeStaticBatching::staticBatchingDatas);
}

void RuntimeStaticBatching::GroupChildren() {
    staticBatchingDatas.clear();
    for (const rt::MeshRenderer* renderer : Owner().AllBelow<rt::MeshRenderer>(true)) {
        if (!CanBeJoined(renderer)) continue;
        // Materials match only if they are the same instance. The first prop found with one
        // becomes the group's root and also its first member, so props with materials A, A, B give
        // groups of two and one, and the latter is dropped below.
        const auto group = std::ranges::find(
            staticBatchingDatas, renderer->materials.front(), [](const StaticBatchingData& data) {
                return data.staticBatchRoot->Get<rt::MeshRenderer>()->materials.front();
            });
        if (group == staticBatchingDatas.end())
            staticBatchingDatas.push_back({renderer->Owner(), {renderer->Owner()}});
        else
            group->gos.push_back(renderer->Owner());
    }
    std::erase_if(staticBatchingDatas, [](const StaticBatchingData& data) { return data.gos.size() < 2; });
}

void RuntimeStaticBatching::Start() {
    for (auto& [root, gos] : staticBatchingDatas) {
        if (!root) continue;
        std::erase_if(gos, [](const auto& prop) { return !prop; });
        const rt::Matrix toRoot = root->Place().WorldToLocal();
        rt::MeshData joined;
        std::shared_ptr<rt::Material> material;
        for (const auto& prop : gos) {
            auto* renderer = prop->Get<rt::MeshRenderer>();
            // A prop that is hidden at this moment is left out and keeps its own renderer.
            if (!CanBeJoined(renderer) || !renderer->IsActiveAndEnabled()) continue;
            // From the prop's space to the world and on into the root's, because the batch hangs
            // below the root.
            joined.Append(renderer->mesh->Data(), toRoot * prop->Place().LocalToWorld());
            material = renderer->materials.front();
            // Only the renderer goes off. The objects stay active, which the root must, as the
            // batch is its child.
            renderer->SetEnabled(false);
        }
        // Still null if nothing was joined, and then no empty batch is made.
        if (!material) continue;
        joined.parts.clear();
        auto& batch = rt::Object::Create("Batch", *root).Add<rt::MeshRenderer>();
        batch.mesh = std::make_shared<rt::Mesh>(std::move(joined));
        batch.materials = {material};
    }
}
