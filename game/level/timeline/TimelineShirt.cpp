#include "game/level/timeline/TimelineShirt.h"

#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "runtime/draw/Renderer.h"

namespace {

std::shared_ptr<const rt::Texture> KitOfTheLead(const rt::Director& director) {
    for (int track = 0; track < director.TrackCount(); ++track) {
        const std::string& role = director.TrackAt(track).name;
        if ((role != "hero" && role != "scorer") || !director.Bound(track)) continue;
        for (const rt::Renderer* part : director.Bound(track)->AllBelow<rt::Renderer>()) {
            if (part->Name().find("uniform") == std::string::npos || part->materials.empty()) continue;
            const auto own = part->block.GetTexture("_MainTex");
            return own ? own : part->materials[0]->values.GetTexture("_MainTex");
        }
    }
    return nullptr;
}

}   // namespace

void TimelineShirt::LateUpdate() {
    const rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector();
    if (!director) return;
    rt::Material& cloth = Get<rt::MeshRenderer>()->OwnMaterial();
    if (!cloth.values.GetTexture("_MainTex"))
        RuntimeTextureCompression::MatchAvatarCompression::SetMainTexture(cloth, KitOfTheLead(*director));
    SetEnabled(false);
}
