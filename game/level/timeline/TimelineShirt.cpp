#include "game/level/timeline/TimelineShirt.h"

#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/ChangeJersy.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/ui/Inks.h"
#include "runtime/draw/Renderer.h"

using RuntimeTextureCompression::MatchAvatarCompression;

namespace {

rt::Object* PlayerOfRole(const rt::Director& director, std::string_view role) {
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

void TimelineShirt::Describe(rt::Fields<TimelineShirt>& saved) {
    saved("isTakenOff", &TimelineShirt::isTakenOff);
}

void TimelineShirt::LateUpdate() {
    const rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector();
    if (!director) return;
    SetEnabled(false);
    rt::Object* hero = PlayerOfRole(*director, "hero");
    rt::Object* lead = hero ? hero : PlayerOfRole(*director, "scorer");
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
    if (!isTakenOff) return;
    changer.copyRender = cloth;   // has his picture now
    TakeOff(*lead);
}

void TimelineShirt::TakeOff(rt::Object& lead) {
    const auto* dressed = lead.Get<AppearanceData>();
    if (!dressed) return;
    PlayerKitPathInfo bare = dressed->KitInfo;
    const bool isLight = bare.Coat.MainColor && bare.Coat.MainColor->g > 0.5f;
    const rt::Color ink = isLight ? inks::Plum.color : inks::Chalk.color;
    bare.Coat = {bare.Coat.ClothPath, ink, ink};
    for (std::string* print : {&bare.FlagPath, &bare.ShoulderLogoPath, &bare.ChestLogoPath}) print->clear();
    const auto undershirt = PlayerAppearanceTool::GetUniformSkinTex(&bare, &dressed->AppearanceInfo, true);
    for (rt::Renderer* part : lead.AllBelow<rt::Renderer>(true)) {
        if (part->Name().find("uniform") == std::string::npos || part->materials.empty()) continue;
        rt::Material& cloth = part->OwnMaterial();
        worn.emplace_back(*part, cloth.values.GetTexture("_MainTex"));
        MatchAvatarCompression::SetMainTexture(cloth, undershirt);
    }
}

void TimelineShirt::Destroyed() {
    for (const auto& [part, picture] : worn)
        if (part) MatchAvatarCompression::SetMainTexture(part->OwnMaterial(), picture);
}
