#include "game/level/timeline/TimelineShirt.h"

#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/ChangeJersy.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "runtime/draw/Renderer.h"

namespace {

const rt::Object* PlayerOfRole(const rt::Director& director, std::string_view role) {
    for (int track = 0; track < director.TrackCount(); ++track)
        if (director.TrackAt(track).name == role && director.Bound(track)) return director.Bound(track);
    return nullptr;
}

rt::Renderer* UniformOf(const rt::Object& player) {
    for (rt::Renderer* part : player.AllBelow<rt::Renderer>())
        if (part->Name().find("uniform") != std::string::npos && !part->materials.empty()) return part;
    return nullptr;
}

}   // namespace

void TimelineShirt::LateUpdate() {
    const rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector();
    if (!director) return;
    SetEnabled(false);
    const rt::Object* hero = PlayerOfRole(*director, "hero");
    const rt::Object* lead = hero ? hero : PlayerOfRole(*director, "scorer");
    if (!lead) return;

    rt::Renderer* cloth = Get<rt::MeshRenderer>();
    const bool isPrinted = cloth->OwnMaterial().values.GetTexture("_MainTex") != nullptr;
    auto& changer = Owner().GetOrAdd<ChangeJersy>();
    changer._mesh_shirt = Owner();
    changer.copyRender = isPrinted ? cloth : UniformOf(*lead);
    changer.ChangeShirt();

    if (const auto* worn = hero ? hero->Get<AppearanceData>() : nullptr) {
        auto& own = Owner().GetOrAdd<AppearanceData>();
        if (!isPrinted) own.KitInfo = worn->KitInfo;
        own.AppearanceInfo = worn->AppearanceInfo;
    }
}
