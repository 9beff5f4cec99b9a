/*
 * Goes through the renderers and keeps the world boxes of active meshes that pass tests of size,
 * place and owner. Each renderer is measured alone, so a thing built of several meshes may give
 * several boxes, or none for its small parts.
 */
#include "game/match/cameras/Things.h"

#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/level/Court.h"
#include "game/level/effects/Ball.h"
#include "game/match/stars/HeroStar.h"
#include "runtime/draw/Renderer.h"

std::vector<rt::Bounds> PZ::ThingsOnGrass() {
    constexpr float lowest = 0.4f, widest = 4,
                    highest = 2.5f;   // m; what hangs higher is no thing on the grass
    std::vector<rt::Bounds> things;
    for (const rt::Renderer* part : rt::Renderer::All()) {
        const rt::Object& object = part->Owner();
        if (!dynamic_cast<const rt::MeshRenderer*>(part) || !object.IsActiveInScene()) continue;
        const rt::Bounds box = part->WorldBounds();
        const rt::Vec3 size = box.Size(), middle = box.Center();
        // Height is judged from the underside: a pole from 0 to 6 stays, a box that begins at 2.6
        // goes.
        if (size.y < lowest || std::max(size.x, size.z) > widest || box.least.y > highest) continue;
        // Only the middle has to lie inside, so a box may reach over the boards.
        if (std::abs(middle.x) > Court::Boards.x || std::abs(middle.z) > Court::Boards.z) continue;
        if (object.GetAbove<Common::PlayerBoneHolder>() || object.GetAbove<::Ball>() ||
            object.GetAbove<HeroStar>())
            continue;
        things.push_back(box);
    }
    return things;
}
