/*
 * Asks for a portrait in the right kit and the next pose each time the tifo is enabled, and hangs
 * it once it is delivered. The count of requests is shared by all tifos.
 */
#include "game/stadium/stands/TifoPic.h"

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/gamedata/GameDataEffective.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Renderer.h"

static rt::Static<int> tifoPictures;

static int KitOnTifo(bool instance) {
    if (instance) return ProfilePicGenerater::KitOnChampionRoad();
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    // The kit after clashes are fixed, so the portrait matches what the team wears on the pitch.
    return TeamAvatarHelper::FixTeamMyOppClothColor(match.MyTeamAvatarId, match.OppoTeamAvatarId, false)
        .first;
}

int TifoPic::Index() {
    return *tifoPictures;
}

void TifoPic::Enabled() {
    Refresh(HeroAvatarConfig::PlaysHeroine());
}

void TifoPic::Refresh(bool instance) {
    ProfilePicInfo hero = ProfilePicGenerater::DescribeHero(instance);
    hero.ClubChoice = KitOnTifo(instance);
    // Counts 0 to 4 give poses 1 to 5, and count 5 starts again at 1.
    hero.PoseId = (*tifoPictures)++ % 5 + 1;
    // The tifo may be gone when the portrait arrives, so the callback holds a reference that it
    // can test.
    const auto hang = [self = rt::Ref<TifoPic>(this)](const auto& portrait) {
        if (self) self->SetImage(portrait);
    };
    ProfilePicGenerater::Instance().GetProfilePic(hero, hang, true);
}

void TifoPic::SetImage(std::shared_ptr<const rt::Texture> texture) {
    const auto* cloth = Get<rt::MeshRenderer>();
    if (cloth && !cloth->materials.empty())
        cloth->materials.front()->values.SetTexture("_MainTex", std::move(texture));
}
