// The hero on show in a scene.

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "game/foundation/Layers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/effects/Ball.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"
#include "runtime/device/Input.h"
#include "runtime/draw/Camera.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Physics.h"
#include "runtime/physics/RigidBody.h"
#include "runtime/scene/Scene.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"

// Keeps the hero and his ball on show, and lets a finger turn them. Created settles which figure
// is used and notes how it stands. Start dresses it if that is still to be done, and Enabled
// dresses it again whenever a kept scene comes back. RefreshBall swaps the ball for a fresh copy,
// here and after a new choice, and Update turns drags into rotation and taps into a spin.
static bool ShowsBall() {
    return PZ::ABTest::BallAvatar() || PZ::ABTest::CompetitionBall();
}

void HeroAvatarConfig::Describe(rt::Fields<HeroAvatarConfig>& saved) {
    saved("player", &HeroAvatarConfig::player);
    saved("femaleHero", &HeroAvatarConfig::femaleHero);
    saved("ballAnchor", &HeroAvatarConfig::ballAnchor);
    saved("mainCamera", &HeroAvatarConfig::mainCamera);
}

// Goes by the scene's name, which is not asked for until Created has run.
bool HeroAvatarConfig::IsInLockerRoom() const {
    return isInScene && Owner().InScene().Name().find("locker_room") != std::string::npos;
}

void HeroAvatarConfig::Created() {
    isInScene = true;
    if (!player) return;
    if (!player->GetBelow<PlayerRenderers>(true)) player = MenuFigure::Create(*player);
    // Taken after a possible swap, so it belongs to the figure that Enabled will turn back.
    playerRotation = player->Place().LocalRotation();
}

/// These scenes are kept while they are hidden; club and look may have changed since.
void HeroAvatarConfig::Enabled() {
    if (!IsInLockerRoom() && Owner().InScene().Name() != "PvP") return;
    if (player) {
        PrepareMatchContext();
        femaleHero = false;
        // Needs the match context from above. On the first visit init is not set yet and Start
        // does this instead.
        if (init) Init(*player, false, true, false);
        MenuFigure::Strike(*player, "idle_highpoly");
        // Drags from the last visit would otherwise still show in how he stands.
        if (PZ::ABTest::ListAutoLocate() == 1) player->Place().SetLocalRotation(playerRotation);
    }
    RefreshBall();
}

// Call it only with a player, as the flags are set on him unchecked.
void HeroAvatarConfig::PrepareMatchContext() {
    using PZ::GameDataEffective;
    // When that fails he wears the kit of the match before.
    (void)(IsInLockerRoom() ? GameDataEffective::SetupForSeason(GameProgress::Progress())
                            : GameDataEffective::SetupForPvP());
    // Both cases are set, because the same figure may have worn the armband before. Without a
    // scene he is no captain.
    const auto& scene = GameDataEffective::Now().Scene;
    if (scene && scene->Captain)
        PlayerAppearanceTool::ShowCaptainFlag(*player);
    else
        PlayerAppearanceTool::DisableCaptainFlag(*player);
    PlayerAppearanceTool::DisableRefereeFlag(*player);
}

void HeroAvatarConfig::Start() {
    if (player && !init) Init(*player, false, true, false);
}

void HeroAvatarConfig::Update() {
    const auto touches = rt::Input::Playing();
    if (touches.empty()) return;
    const rt::Touch& touch = touches.front();
    if (touch.phase == rt::Touch::Phase::Began) {
        // Kept for the whole drag: one that began on a control never turns him, wherever it goes.
        startOnUI = touch.isOverUi;
        if (!startOnUI) SpinBallAt(touch.position);
    }
    // In the locker room a drag also pauses while it is over the controls; in other scenes it goes
    // on.
    if (!player || startOnUI || (touch.isOverUi && IsInLockerRoom())) return;
    // A drag across the whole screen makes half a turn. On a screen 2000 wide, 500 to the right
    // gives -45 degrees.
    player->Place().Rotate({0, touch.movement.x / rt::Canvas::ScreenSize().x * -180, 0});
}

void HeroAvatarConfig::SpinBallAt(rt::Vec2 pixel) {
    rt::RayHit hit;
    // The tap has to meet the anchor's collider, since RefreshBall switches off the ball's own.
    if (!ball || !mainCamera || rt::Physics::RayCast(mainCamera->PixelRay(pixel), 100, {&hit, 1}) == 0 ||
        hit.collider != ballAnchor.Get())
        return;
    // A second tap would otherwise leave two tweens turning the ball at once.
    rt::Tweens::KillOf(*ball);
    rt::Turn(*ball, {0, 720, 0}, 2).SetEase(rt::Ease::OutCubic);
}

void HeroAvatarConfig::RefreshBall() {
    if (!ShowsBall() || !ballAnchor) return;
    if (ball) ball->Destroy();
    // The competition's ball goes before his own when both tests are on.
    const auto model = PZ::ABTest::CompetitionBall()
                           ? GetCompetitionBall(false)
                           : LoadBall(rt::ToText(AvatarManager::Instance().GetMyBallInfo(femaleHero).Id));
    if (!model) return;
    ball = model->Copy(ballAnchor->Owner());
    ball->SetLayerBelow(Common::Layers::Number(Common::Layers::GamePlayer));
    // This is a match ball: its body could carry it off the anchor, and its collider could catch
    // the tap meant for the anchor. Not every model needs to have all three.
    for (rt::Component* part : std::initializer_list<rt::Component*>{
             ball->Get<rt::Collider>(), ball->Get<rt::RigidBody>(), ball->Get<CastPlaneShadow>()})
        if (part) part->SetEnabled(false);
    if (Ball* trails = ball->Get<Ball>()) {
        trails->Init();
        trails->EnableTrail(false, false);
    }
}
