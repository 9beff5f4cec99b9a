/*
 * Connects the avatar code to the rest of the program by handing over types, start steps and
 * callbacks under agreed names. Components are registered first; then come two steps of the start,
 * two calls that other code makes through `ContextCalls`, and the reactions to changed flags.
 * Those reactions mostly mark or drop cached data, so that it is made anew under the new setting.
 */
#include "game/avatar/Register.h"

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/compression/MatchAvatarCompressionControls.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/ChangeJersy.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/hair/BraidRenderer.h"
#include "game/avatar/hair/MatchHair.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/light/CastPlaneShadowFixed.h"
#include "game/avatar/light/PlaneShadow.h"
#include "game/avatar/light/PlayerLightingAmbientColor.h"
#include "game/avatar/light/PlayerLightingFieldLightmap.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/lockerroom/LockerScreen.h"
#include "game/avatar/model/IKLookAtCamera.h"
#include "game/avatar/model/PlayerLODController.h"
#include "game/avatar/model/PlayerLODMatch.h"
#include "game/avatar/model/PlayerLODTimeline.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/avatar/name/Win_EnterName.h"
#include "game/avatar/portrait/ProfilePic.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/avatar/poster/OwnShadows.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/avatar/poster/SmoothEdges.h"
#include "game/avatar/selection/SelectRole.h"
#include "game/avatar/selection/UI_SelectRole.h"
#include "game/foundation/start/StartSteps.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/copies/SaveDumps.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"

void RegisterAvatar() {
    // The string is the name a component is known by, separate from its C++ type:
    // `Common::PlayerBoneHolder` is plain "PlayerBoneHolder". Renaming a class therefore need not
    // change its string, and the odd spellings have to stay.
    rt::Register<PosterCamera>("PosterCamera");
    rt::Register<SmoothEdges>("SmoothEdges");
    rt::Register<OwnShadows>("OwnShadows");

    rt::Register<PlayerRenderers>("PlayerRenderers");
    rt::Register<Common::PlayerBoneHolder>("PlayerBoneHolder");
    rt::Register<PlayerLODController>("PlayerLODController");
    rt::Register<PlayerLODMatch>("PlayerLODMatch");
    rt::Register<PlayerLODTimeline>("PlayerLODTimeline");
    rt::Register<IKLookAtCamera>("IKLookAtCamera");

    rt::Register<BraidRenderer>("BraidRenderer");
    rt::Register<BraidSphereCollider>("BraidSphereCollider");
    rt::Register<PZ::MatchHair>("MatchHair");
    rt::Register<RuntimeTextureCompression::MatchAvatarCompressionControls>("MatchAvatarCompressionControls");

    rt::Register<AppearanceData>("AppearanceData");
    rt::Register<ChangeJersy>("ChangeJersy");   // sic
    rt::Register<RenderTextToTexture>("RenderTextToTexture");
    rt::Register<HeroAvatarConfig>("HeroAvatarConfig");
    rt::Register<Win_EnterName>("Win_EnterName");
    rt::Register<LockerScreen>("LockerScreen");
    rt::Register<SelectRole>("SelectRole");
    rt::Register<UI_SelectRole>("UI_SelectRole");

    rt::Register<ProfilePicGenerater>("ProfilePicGenerater");   // sic
    rt::Register<ProfilePic>("ProfilePic");

    rt::Register<CastPlaneShadow>("CastPlaneShadow");
    rt::Register<CastPlaneShadowFixed>("CastPlaneShadowFixed");
    rt::Register<PlaneShadow>("PlaneShadow");
    rt::Register<PlayerLightingAmbientColor>("PlayerLightingAmbientColor");
    rt::Register<PlayerLightingFieldLightmap>("PlayerLightingFieldLightmap");

    Common::StartSteps::Provide("TeamAvatarHelper::Initialize", TeamAvatarHelper::Initialize);
    // The lambda puts off `Instance()` until the step runs, so registering does not touch the
    // manager.
    Common::StartSteps::Provide("AvatarManager::Init", [] { AvatarManager::Instance().Init(); });
    // Picks the number of the national shirt or of the club shirt by the argument, and reads it
    // from the save at each call.
    PZ::ContextCalls().wornNumber = [](bool national) {
        return AvatarSave::GetAvatarID(national ? Srv::national_coat_number : Srv::coat_number, false);
    };

    PZ::ContextCalls().kitsOfDuel = TeamAvatarHelper::KitsOfDuel;

    using Flag = PZ::Flags::CONFIG_NAME;
    // These five share one reaction that only sets a mark. Several changes in a row thus ask for
    // one reload, not one each.
    for (const Flag flag : {Flag::LockerPlan, Flag::DailyChallengeVariant, Flag::DailyChallengeCountStep,
                            Flag::DailyChallengeUIPlan, Flag::CollectionAvatarNewPlan})
        PZ::ABTest::OnChanged(flag, [] { TourChestManager::Instance().NeedReload = true; });
    // Unlike the flags above, this sets the chests up again at once. The plus sign turns the
    // lambda into a plain function pointer.
    SaveDumps::OnChestPlanChanged().Add(+[] { TourChestManager::Instance().Init(); });
    PZ::ABTest::OnChanged(Flag::AchivementPlan, [] { TourChestManager::Instance().InitAchievement(); });
    // Asks `Exists` first, so a change of the flag does nothing when there is no generater and
    // hence no pictures to clear.
    PZ::ABTest::OnChanged(Flag::JerseyModelNew, [] {
        if (ProfilePicGenerater::Exists()) ProfilePicGenerater::Instance().ClearClubPicCaches();
    });
    // Both logo flags drop the tool's assets, whereas the number style below clears just its
    // texture cache. A new flag that changes how shirts look needs a matching line here, or what
    // was cached under the old value stays in use.
    PZ::ABTest::OnChanged(Flag::JerseyFrontLogo, PlayerAppearanceTool::ClearAssets);
    PZ::ABTest::OnChanged(Flag::JerseySleevesLogo, PlayerAppearanceTool::ClearAssets);
    PZ::ABTest::OnChanged(Flag::JerseyNumberStyle, PlayerAppearanceTool::ClearTexCache);
}
