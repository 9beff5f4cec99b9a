#include "game/stadium/stands/TifoPic.h"

#include "game/foundation/Later.h"
#include "game/foundation/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/stadium/stands/Flag.h"
#include "game/stadium/stands/MatchDay.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/Renderer.h"

static rt::Static<int> tifoPictures;

/// A square with nothing round the emblem. None without hosts.
static std::shared_ptr<rt::Texture> HostsEmblem() {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const PZ::GameData::Club* hosts = MatchDay::IsHome() ? match.GetMyClub() : match.OppoClub;
    if (!hosts) return nullptr;
    rt::RenderTarget emblem(256, 256, {.depth = false, .mips = true});
    emblem.Clear({0, 0, 0, 0});
    if (hosts->IsNationalTeam()) {
        const auto [mine, theirs] = Flag::GetNationFlags();
        rt::PixelDrawing(emblem).Add(MatchDay::IsHome() ? *mine : *theirs, {4, 42, 248, 172});
    } else {
        const std::string& club = hosts->MotherClubId.empty() ? hosts->Id : hosts->MotherClubId;
        const auto [atlas, place] = Common::ResourcesManager::Instance().GetSpriteTexture(
            "AdLogo", "crest_" + club.substr(club.find('_') + 1));
        if (atlas) rt::PixelDrawing(emblem).Add(*atlas, {14, 2, 228, 251}, place);
    }
    emblem.UpdateMips();
    return emblem.Picture();
}

int TifoPic::Index() {
    return *tifoPictures;
}

void TifoPic::Refresh(bool instance) {
    const int poseId = (*tifoPictures)++ % 5 + 1;
    Common::Later("ProfilePicGenerater::GetProfilePic", poseId, instance);
    SetImage(HostsEmblem());
}

void TifoPic::SetImage(std::shared_ptr<const rt::Texture> texture) {
    const auto* cloth = Get<rt::MeshRenderer>();
    if (cloth && !cloth->materials.empty())
        cloth->materials.front()->values.SetTexture("_MainTex", std::move(texture));
}
