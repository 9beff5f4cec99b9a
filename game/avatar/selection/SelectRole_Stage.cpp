// The ground, the five and the extras.

#include <algorithm>
#include <cmath>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/model/PlayerLODTimeline.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "game/avatar/selection/SelectRole.h"
#include "game/avatar/selection/UI_SelectRole.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/start/StartError.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/SceneHelper.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/Splash.h"
#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/core/Error.h"
#include "runtime/core/Random.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/shading/Shader.h"
#include "runtime/motion/VirtualCamera.h"
#include "runtime/scene/Registry.h"
#include "runtime/scene/Scene.h"
#include "runtime/tween/Tween.h"

namespace {

// The colour counts only while the training vest is available. `GetKit` asks the same test, so a
// change to the condition here needs the same change there, or vest and kit no longer fit
// together.
void WearVest(rt::Object& man, rt::Color color) {
    if (PZ::ABTest::TrainingVestAvailable())
        PlayerAppearanceTool::ShowVest(man, color);
    else
        PlayerAppearanceTool::DisableVest(man);
}

// A skin without heads gives head 0 instead of failing. The hair, beard and shoe lists must not be
// empty, since their picks are dereferenced at once.
AvatarMap RandomLook(SkinType skin) {
    const AvatarManager& items = AvatarManager::Instance();
    rt::Random& chance = rt::Random::Shared();
    const HairInfo* hair = chance.Pick(items.All<HairInfo>());
    const HeadInfo* head = chance.Pick(items.GetHeadInfoBySkin(skin));
    return {{Srv::head, head ? head->Id : 0},
            {Srv::hair, hair->Id},
            {Srv::haircolor_index, hair->RandomHairColorIndex(false)},
            {Srv::hairspeccolor_index, hair->RandomHairSpecColorIndex(false)},
            {Srv::beard, chance.Pick(items.All<BeardInfo>())->Id},
            {Srv::shoe, chance.Pick(items.All<ShoeInfo>())->Id},
            {Srv::hero_height, 180}};
}

// The loading window goes by its plain id or by that id with the number of the splash plan after
// it, so both names are closed.
void CloseLoadingScreens() {
    const std::string id = Common::WindowID::Win_Loading;
    for (const std::string& window : {id, id + std::to_string(Splash::SplashPlan())})
        Common::ViewManager::Instance().CloseWindow(window);
}

}   // namespace

// `planB` has to be known before `Instance_OnInitialized`, which chooses the candidates by it.
// When the game data is unusable, the loading windows are closed first so that the error can be
// seen, and the rest is left out. Otherwise `Open` closes them a frame later.
void SelectRole::Start() {
    planB = SyncIntData::GetInt(Srv::select_role) == 0;
    try {
        Instance_OnInitialized();
    } catch (const rt::DataError& error) {
        CloseLoadingScreens();
        return Common::ShowStartError(Common::StartTrouble::NoFiles, error.what());
    }
    TidyStadium();
    if (RemoteAssetLoader* loader = RemoteAssetLoaderCommon::CurrentRemoteAssetLoader())
        loader->Load("leveltour", Common::RemotePackType::on_demand);   // the map follows one match later
    Splash::SendStartUpEvent();
    Win_HighlightBanner::HideBanner();
    EventLog::LogEvent("choose_player_ab_available");
}

// The order matters. The candidates must be parsed before `ApplyAllPlayerApp` takes a group from
// them, and the five must have their models before `SpareGraphics` looks at the first one and
// before they are dressed. `DressExtras` comes after that, because the extras wear the vest colour
// that was drawn for the first man.
void SelectRole::Instance_OnInitialized() {
    selectRole->Init();
    allCandidates = Candidates::ParseCadinate(!planB);
    selectRole->OnBackEvent.Add(this, &SelectRole::SelectRole_OnBackEvent);
    selectRole->OnConfirmEvent.Add(this, &SelectRole::SelectRole_OnConfirmEvent);
    selectRole->OnSelectNextGroupAvatar.Add(this, &SelectRole::SelectRole_OnSelectNextGroupAvatar);
    // Ids run from 1 while places count from 0: the man on `PlayerObjs[0]` has id 1 and plays the
    // poses named "Choose1".
    for (int slot = 0; SelectedPlayer & player : players) {
        player.Init(*PlayerObjs.at(slot), slot + 1);
        ++slot;
    }
    SpareGraphics();
    ApplyAllPlayerApp();
    // Each starts at a random point of his loop, so that the five do not move in step.
    for (SelectedPlayer& player : players)
        player.PlayAnimation(SelectedPlayer::AnimationId::pose1_loop, rt::Random::Shared().Float());
    DressExtras();
    StartCoroutine(Open());
}

void SelectRole::TidyStadium() const {
    const rt::Scene* stadium = rt::Scenes::Find(ScenePath::stadium_training);
    if (!stadium) return;
    if (rt::Object* adverts = stadium->FindRoot("AD")) adverts->SetActive(false);
    // This light goes out for the champion road alone; the career's choice keeps it.
    if (rt::Object* light = stadium->FindRoot("Directional light player 1"); light && !planB)
        light->SetActive(false);
}

/// Faces are seen from near, so they get their whole pictures; a weak device pays for that with plain
/// shaders.
void SelectRole::SpareGraphics() {
    // A value in `savedShadows` also tells `Destroyed` that there is something to put back, so
    // both settings are read before either is changed.
    savedShadows = rt::Quality::OwnShadows();
    savedTextureLimit = rt::Quality::TextureLimit();
    rt::Quality::SetOwnShadows(rt::Quality::Shadows::None);
    rt::Quality::SetTextureLimit(0);
    if (Common::AutoGraphicQuality::EstimateQualityLevel() > 0) return;
    // The limit is set on the shader, so it reaches other materials that use it too. Taking just
    // those still at -1 puts a shader shared by two materials on the list once, and lets
    // `Destroyed` write back -1 without a stored value for each.
    for (const rt::Renderer* renderer : players[0].model->AllBelow<rt::Renderer>(true))
        for (const auto& material : renderer->materials)
            if (material && material->GetShader()->maximumLod == -1)
                limitedShaders.emplace_back(material->GetShader())->maximumLod = 100;
}

// Without saved shadows the start failed before `SpareGraphics`, and the settings are still those
// from before.
void SelectRole::Destroyed() {
    if (!savedShadows) return;
    rt::Quality::SetOwnShadows(*savedShadows);
    rt::Quality::SetTextureLimit(savedTextureLimit);
    for (const auto& shader : limitedShaders) shader->maximumLod = -1;
}

// Done every frame, so that the lenses follow when the picture changes its size.
void SelectRole::Update() {
    FitCameras();
}

/// A narrow screen shows more sky and grass, and still all five.
void SelectRole::FitCameras() {
    const rt::Vec2 picture = camera->PictureSize();
    // `halfWidth` times height over width gives the half height at one metre. With 0.26, a picture
    // of 1080 x 1920 gives 0.462 and an angle of about 49.6 degrees; 1080 x 2400 gives 0.578 and
    // about 60. Anything wider than 9:16 keeps the 49.6, so it shows more at the sides rather than
    // cutting off heads and feet. The last factor turns radians into degrees.
    const float halfHeight = halfWidth * std::max(picture.y / picture.x, 16 / 9.f);
    for (const auto& lens : {startCamera, groupAllCamera, focusCamera})
        lens->fieldOfView = 2 * std::atan(halfHeight) * 57.29578f;
}

PlayerKitPathInfo SelectRole::GetKit(bool oppo, int number) {
    // While the vest is available, `oppo` makes no difference: both sides get the kit of one team.
    const int team = PZ::ABTest::TrainingVestAvailable() ? 998 : oppo ? 19999 : 9999;
    PlayerKitPathInfo kit = TeamAvatarHelper::GetTeamKitPathInfo(team);
    TeamAvatarHelper::ApplyNationNumber(kit, team, number);
    return kit;
}

void SelectRole::ApplyAllPlayerApp() {
    constexpr int mostOfOneColour = 3;
    constexpr int numbers[Candidates::GroupSize] = {7, 10, 9, 8, 11};
    constexpr rt::Color womensVest = rt::Color::Hex(0xF87177);
    // Starts at -1, so the first call shows group 0. With ten candidates the calls go 0, 1, 0 and
    // so on. Candidates beyond the last full group are not shown, and there must be at least one
    // full group, as their number is the divisor.
    pickIndex = (pickIndex + 1) % static_cast<int>(allCandidates.size() / players.size());
    int worn[2] = {};
    for (size_t slot = 0; slot < players.size(); ++slot) {
        int& vest = playerVestColor[slot] = rt::Random::Shared().Int(0, 2);
        // `vest` refers into `playerVestColor`, so the change is kept for `DressExtras`. If the
        // first three draw 1 and the fourth does too, he gets 0. The other colour cannot be full
        // as well, since five men never fill two colours of three.
        if (worn[vest] == mostOfOneColour) vest = 1 - vest;
        ++worn[vest];

        SelectedPlayer& player = players[slot];
        player.AvatarData = allCandidates[pickIndex * players.size() + slot];
        const auto look = HeroAvatarConfig::ConvertAvatarDataToInfo(player.AvatarData, !planB);
        player.female = look.IsFemale();
        // Slots 0 and 3, numbers 7 and 8, wear the home kit; 10, 9 and 11 wear the opponents'.
        MenuFigure::Dress(*player.model, GetKit(slot != 0 && slot != 3, numbers[slot]), look);
        WearVest(*player.model, player.female && PZ::ABTest::SelectRoleChangeColor()
                                    ? womensVest
                                    : LevelTimeLineConfig::TeamVestColors[vest].first);
    }
}

void SelectRole::DressExtras() {
    // Raised before use, so the extras wear 2, 3, 4 and so on.
    int number = 1;
    for (rt::Object* place : timelineTeam1->Children()) {
        rt::Object& man = MenuFigure::Create(*place);
        man.Get<PlayerLODTimeline>()->ManualLod = false;
        man.Add<CastPlaneShadow>();
        MenuFigure::Dress(man, GetKit(false, ++number),
                          AvatarManager::Instance().AppearanceOf(RandomLook(SkinType::skin_southeuropean)));
        WearVest(man, LevelTimeLineConfig::TeamVestColors[playerVestColor[0]].first);
        MenuFigure::Strike(man, "jog_past", 0.3f);
    }
}

rt::Routine SelectRole::Open() {
    constexpr float dollySeconds = 2.5f;
    // The stage gets one frame beneath the loading window before that is taken away.
    co_await rt::NextFrame();
    CloseLoadingScreens();
    const rt::Tween dolly = rt::AnimateNumber(this, 0, 1, dollySeconds, [this](float share) {
                                startCamera->wayShare = share;
                            }).SetEase(rt::Ease::InOutQuad);
    co_await rt::Until([&dolly] { return !dolly.IsAlive(); });
    startCamera->Owner().SetActive(false);   // it has arrived where the group's camera stands
    // One more frame passes before the blend time changes, so the switch away from the start
    // camera is met with the old time, and the one second holds for later moves.
    co_await rt::NextFrame();
    blender->blendTime = 1;
    OfferChoice(true);
    // Cleared after `OfferChoice`, so that it is false during the pause whatever that call has
    // set.
    userCanSelect = false;   // a late press still means the way on from the match's result
    co_await rt::Seconds(0.5f);
    userCanSelect = true;
}
