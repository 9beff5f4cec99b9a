// The four items, and the hero's shot that comes by itself.

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/level/Court.h"
#include "game/level/effects/Effects.h"
#include "game/level/effects/TrailEffect.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/protocol/game.pb.h"
#include "game/shop/ItemManager.h"
#include "game/ui/Inks.h"

namespace PZ {

namespace {

using Skill = SkillManager::SkillID;
using Item = ItemManager::ItemID;

// Each item has a switch that writes its state into the shared `items` and changes what the player
// sees: the sector, the camera, the trails or the arrow. When a kick goes out, SpendItem reads
// that state to mark the message and take the item from stock. EndItems then leaves the effects to
// be cleaned later, puts the sector back to its defaults and empties `items`, so it has to run
// after SpendItem. ForgetItems empties the same state without paying.
void OpenTrail(Common::PlayerBoneHolder* player, Skill skill) {
    if (player) TrailEffect::Instance().OpenTrailEffect(*player, skill);
}

void CloseTrail(Common::PlayerBoneHolder* player) {
    if (player) TrailEffect::Instance().CloseTrailEffect(*player);
}

void AttachTo(const rt::Component* player, EffectID effect) {
    if (player) Effects::Instance().AttachEffect(effect, player->Owner());
}

}   // namespace

/// Also those that were switched on and never kicked with.
void BallDestInput::ForgetItems() {
    items = {};
    // PickMate may have changed the hint to Normal, so the type the input began with is put back.
    _tutorialHint->Type = static_cast<TutorialHint::HintType>(hintType);
}

void BallDestInput::Feint(bool active) {
    items.feint = active;
    if (active) {
        slideAngle = MaxSlideAngle;
        SetupHeroTime(_match->GetBallPos(), false);
        for (const auto& edge : _slideRange) edge->SetActive(false);
        OpenTrail(Kicker(), Skill::Feint);
    } else {
        CloseTrail(Kicker());
        // Without a pending request there is nothing to wait for, and only the trail and the arrow
        // are cleared.
        if (CurrentInput) StartWaiting({});
        HideItemArrow();
    }
}

// Switching off happens in two ways: the player gives the item up, or PickMate calls this once a
// mate is chosen. `items.mate` tells the two apart.
void BallDestInput::TargetMate(bool active) {
    items.picksMate = active;
    _inputStep = active ? INPUT_STATE::WAITING_TARGET_MATE : INPUT_STATE::WAITING_INPUT;
    if (active) {
        if (_tutorialHint->Type == TutorialHint::Normal) HideTutorial();   // its hand draws a kick
        return ShowSomeMate();
    }
    HideItemArrow();
    // The usual arrow returns only if no mate was picked, and only in hero time at the very first
    // input.
    if (!items.mate && isHeroTime && InputSequenceId() == 0) ScheduleArrow();
}

// Compares directions from the ball, not distances. With a half width of 30 and a besideEdge of 5,
// a mate 34 degrees off the middle counts and one at 35 does not.
bool BallDestInput::HasMateInReach(const EngineMessages::PzInput& request) const {
    const rt::Vec3 ball = _match->GetBallPos();
    const Sector sector = SectorOf(request, ball);
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        const PlayerInfo* mate = _match->GetPlayerInfo(0, slot);
        // Empty slots are skipped, and so is the kicker, who is no mate of his own.
        if (!mate || mate->PlayerId == request.playerid()) continue;
        const float aside = rt::DeltaAngle(sector.middle, Yaw::Of(mate->Place().Position() - ball));
        if (std::abs(aside) < sector.half + besideEdge) return true;
    }
    return false;
}

/// Only who is seen can be picked.
void BallDestInput::ShowSomeMate() {
    int seen = 0;
    // The call also fills `seen`; one mate in view is enough to leave the camera alone.
    const Match::UnseenMates unseen = _match->GetCantSeeButInAnglePlayers(seen);
    if (seen > 0) return;
    // The left side is tried first, and only the first mate of the first side that has one is
    // shown.
    for (const auto& mates : {unseen.left, unseen.right})
        if (!mates.empty()) return Show(std::array{mates.front()->Place().Position()});
}

// The order matters: `items.mate` is set before TargetMate(false), which would otherwise schedule
// the usual arrow, and the new arrow is drawn after it, because that call hides the item arrow.
void BallDestInput::PickMate(PlayerInfo& mate) {
    items.mate = mate;
    OpenTrail(mate.Get<Common::PlayerBoneHolder>(), Skill::TargetMate);
    OnMateTargeted.Invoke(mate.PlayerId);
    TargetMate(false);
    _tutorialHint->Type = TutorialHint::Normal;   // the pass is still his to play
    const rt::Vec3 ball = _match->GetBallPos();
    // The arrow starts at a fixed height of 0.02 under the ball, even when the ball is in the air.
    ShowArrow({ball.x, 0.02f, ball.z}, mate.Place().Position());
}

void BallDestInput::Shoot(bool active) {
    // The hero who shoots by himself wears that look already.
    const bool isAutomatic = BuffManager::Instance().AutoForceShootAvailable() && IsHeroKicking() &&
                             GameView::LevelIndex() == GameView::FirstPlayableLevelIndex();
    if (active) {
        // Angle and view are saved before AutoShoot overwrites both; switching off restores them
        // from here.
        _lastInputAngle = InputAngle;
        items.viewBeforeShoot = PlayCamera().Framed();
        AutoShoot();
        SetupHeroTime(_match->GetBallPos(), false);
        if (isAutomatic) return;
        OpenTrail(Kicker(), Skill::ForceShoot);
        AttachTo(Kicker(), EffectID::VFX_figure_red);
        return;
    }
    items.forceShoot = false;
    InputAngle = _lastInputAngle;
    // The saved view is empty if the shot was not switched on before, and then the camera stays
    // where it is.
    if (items.viewBeforeShoot) PlayCamera().Frame(*items.viewBeforeShoot, 0.4f);
    SetupHeroTime(_match->GetBallPos(), false);
    KickEffects::EnableBallTrail(*_match, true);
    if (!isAutomatic) {
        CloseTrail(Kicker());
        Effects::Instance().Stop(EffectID::VFX_figure_red);
    }
    HideItemArrow();
}

// Turns the aim to the middle of the goal, whatever direction the request gave. The ball trail
// turned off here comes back in Shoot(false).
void BallDestInput::AutoShoot() {
    items.forceShoot = true;
    InputAngle = Yaw::Of(Court::GoalCenter - _match->GetBallPos());
    Show(Court::GoalPosts);
    KickEffects::EnableBallTrail(*_match, false);
}

void BallDestInput::Sight(bool active) {
    // The exchange lets the angle change only when the state does. With a delta of 15, an angle of
    // 30 becomes 45, stays 45 on a second switch-on, and returns to 30.
    if (std::exchange(items.sight, active) != active)
        slideAngle += (active ? 1 : -1) * BuffManager::SightAngleDelta[2];
    const rt::Color ink = active ? inks::Mint.color : inks::Chalk.color;
    SetRangeColors(ink, ink);
    SetupHeroTime(_match->GetBallPos(), false);
    if (active) StartBlink();
}

/// An item is paid with the kick that uses it.
void BallDestInput::SpendItem(EngineMessages::PzInput& kick) {
    ItemManager& stock = ItemManager::Instance();
    // The branches exclude each other, so one kick takes at most one item from stock, with the
    // feint first.
    if (items.feint) {
        kick.set_feint(true);
        stock.UseItem(Item::Feint);
    } else if (items.forceShoot || KickEffects::IsPlaying(KickEffects::Power) ||
               KickEffects::IsPlaying(KickEffects::Curve)) {
        kick.set_forceshoot(true);
        // Replaces whatever function the kick had: a forced shot is not sent as a pass.
        kick.set_func(EngineMessages::SHOT);
        // The hero's automatic shot is used up in place of the item, so the stock is not touched
        // here.
        if (IsHeroKicking() && BuffManager::Instance().AutoForceShootAvailable()) {
            BuffManager::Instance().SetAutoForceShootAvailable(false);
            TrailEffect::Instance().CloseAutoShootTrailEffect(*_match->heroBoneHolder);
            Effects::Instance().DetachAutoShootEffect();
        } else if (items.forceShoot) {   // the other effects come with a buff, which is paid
            stock.UseItem(Item::ForceShoot);
        }
    } else if (items.sight) {
        stock.UseItem(Item::Sight);
    } else if (items.mate) {
        stock.UseItem(Item::TargetMate);
    }
}

/// Their effects fly on with the kick, until play moves on.
void BallDestInput::EndItems() {
    SkillManager& skills = SkillManager::Instance();
    if (items.feint) {
        skills.RegisterNeedCleanSkill(Skill::Feint);
        AttachTo(Kicker(), EffectID::VFX_figure_tail_blue);
    }
    // Set outright rather than undone step by step, so it holds whichever items were on.
    slideAngle = BuffManager::Instance().DefaultSightAngle;
    SetRangeScale(1);
    SetRangeColors(inks::Chalk.color, inks::Chalk.color);
    if (items.mate) {
        skills.RegisterNeedCleanSkill(Skill::TargetMate);
        AttachTo(items.mate.Get(), EffectID::VFX_figure_tail_green);
    }
    if (items.forceShoot) {
        skills.RegisterNeedCleanSkill(Skill::ForceShoot);
        Effects::Instance().AttachEffect(EffectID::real_fire_ball, *_match->GetBall());
    }
    // Comes last because the blocks above still read it. The view saved by Shoot goes with it.
    items = {};
}

}   // namespace PZ
