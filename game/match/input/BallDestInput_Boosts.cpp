// The boosts of the coming kick: an item that is switched on, and what the ball is charged with.

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/level/Court.h"
#include "game/level/effects/Effects.h"
#include "game/level/effects/TrailEffect.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/protocol/game.pb.h"
#include "game/shop/ItemManager.h"
#include "game/ui/sound/SoundEffect.h"

namespace PZ {

// --- What is offered

ComingKick BallDestInput::KickAfter(const EngineMessages::PzInput& request) const {
    using Common::Extentions::ToXZVector;
    const rt::Vec3 ball = _match->GetBallPos(), view = ball - PlayCamera().Place().Position();
    ComingKick kick{
        .mayFeint = request.feint(),
        .mayForceShot = request.forceshoot(),
        .isSetPiece =
            _match->GetMatchConfig().matchstate() != EngineMessages::Playing && request.sequenceid() == 0,
        .isPowerShot = BoostOf(ChargeFor(static_cast<int>(request.sequenceid()))).forcesShot,
        .hasMateInReach = HasMateInReach(request),
        .isEasyBall = GameData::CheckPowerAnim(KickersLastMove()),
        .looksAtGoal = Dot(ToXZVector(view), ToXZVector(Court::GoalCenter - ball)) > 0,
        .x = ball.x,
    };
    // Without a kicker asideOfGoal keeps its default. DeltaAngle takes the short way round, so a
    // request angle of 350 against a goal at 10 counts as 20 degrees aside.
    if (const PlayerInfo* kicker = _match->GetPlayerInfo(0, request.playerid()))
        kick.asideOfGoal = std::abs(
            rt::DeltaAngle(request.angle(), Yaw::Of(Court::GoalCenter - kicker->Place().Position())));
    return kick;
}

bool BallDestInput::IsOffered(BallCharge charge) const {
    return CurrentInput && BoostOf(charge).isOffered(KickAfter(*CurrentInput));
}

/// Somebody to pick.
bool BallDestInput::HasMateInReach(const EngineMessages::PzInput& request) const {
    const rt::Vec3 ball = _match->GetBallPos();
    // The empty frame makes MenOf take the places of the moment. With a half of 30 and a
    // besideEdge of 5, a mate 34 degrees aside still counts.
    const Sector reach = SectorOf(request, ball, MenOf({}));
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        const PlayerInfo* mate = _match->GetPlayerInfo(0, slot);
        if (!mate || mate->PlayerId == request.playerid()) continue;
        const float aside = rt::DeltaAngle(reach.middle, Yaw::Of(mate->Place().Position() - ball));
        if (std::abs(aside) < reach.half + besideEdge) return true;
    }
    return false;
}

// --- Switched on

const Boost& BallDestInput::Item() const {
    // With nothing chosen this is the boost of NoCharge, so callers read its fields without asking
    // first whether an item is on.
    return chosen.item ? BoostOf(*chosen.item) : BoostOf(BallCharge::NoCharge);
}

/// Also one that was switched on and never kicked with.
void BallDestInput::ForgetItem() {
    // The hint type goes back to hintType because PickMate and ShowSuggestion may have set it to
    // Normal.
    chosen = {};
    _tutorialHint->Type = static_cast<TutorialHint::HintType>(hintType);
}

// WearLook reads chosen through Item() and BoostedMan(), so the old look comes off before chosen
// changes and the new one goes on after. For an item that picks a mate the second call finds
// nobody yet, and PickMate repeats it. Just item and mate are reset, so that AimWithBoosts can
// still return to chosen.viewBefore when the item is switched off.
void BallDestInput::UseItem(GameData::ItemID item, bool active) {
    if (!active) WearLook(false);
    chosen.item = active ? std::optional(item) : std::nullopt;
    chosen.mate = nullptr;
    if (active) WearLook(true);
    // Asked of the parameter, not of Item(): on switching off, chosen.item is already empty.
    if (BoostOf(item).picksMate)
        _inputStep = active ? INPUT_STATE::WAITING_TARGET_MATE : INPUT_STATE::WAITING_INPUT;
    // Works out angle and sector from the new choice. The true keeps ApplyCapabilityUp from
    // playing its start effects again at decision 0.
    SetupHeroTime(_match->GetBallPos(), true);
    if (!active) return HideItemArrow();
    if (Item().widens > 0) StartBlink();
    if (!IsPickingMate()) return;
    if (_tutorialHint->Type == TutorialHint::Normal) HideTutorial();   // its hand draws a kick
    ShowMates();
}

/// Whom he can pick.
void BallDestInput::ShowMates() {
    std::vector<rt::Vec3> mates;
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        const PlayerInfo* mate = _match->GetPlayerInfo(0, slot);
        if (!mate || slot == CurrentInput->playerid() || _match->CheckPlayerOffside(slot)) continue;
        if (!AngleTest(mate->Place().Position())) mates.push_back(mate->Place().Position());
    }
    const auto& view = PlayCamera().Framed();
    const auto isWhole = [&](rt::Vec3 mate) { return view && ShowsWhole(mate, *view, PlayCamera().Shape()); };
    // Moves the camera when one of them isn't wholly in view or nothing is framed yet. all_of is
    // true of an empty list, so Show gets at least one place from here.
    if (!std::ranges::all_of(mates, isWhole)) Show(mates);
}

// The mate has to be noted before WearLook, which dresses the man BoostedMan() returns.
// HideItemArrow has to come before the type becomes Normal, since it acts on the type Item alone.
void BallDestInput::PickMate(PlayerInfo& mate) {
    chosen.mate = mate;
    _inputStep = INPUT_STATE::WAITING_INPUT;
    WearLook(true);
    HideItemArrow();
    OnMateTargeted.Invoke(mate.PlayerId);
    _tutorialHint->Type = TutorialHint::Normal;   // the pass is still his to play
    const rt::Vec3 ball = _match->GetBallPos();
    ShowArrow({ball.x, 0.02f, ball.z}, mate.Place().Position());
}

void BallDestInput::AutoShoot() {
    chosen.item = GameData::ItemID::ForceShoot;
    WearLook(true);
    if (isHeroTime) SetupHeroTime(_match->GetBallPos(), true);
}

bool BallDestInput::ShootsByHimself() const {
    return BuffManager::Instance().AutoForceShootAvailable() && IsHeroKicking() &&
           MatchLevels::LevelIndex() == MatchLevels::FirstPlayableLevelIndex();
}

/// Whose boost it is: the kicker, or the mate who is picked.
Common::PlayerBoneHolder* BallDestInput::BoostedMan() const {
    return !Item().picksMate ? Kicker()
           : chosen.mate     ? chosen.mate->Get<Common::PlayerBoneHolder>()
                             : nullptr;
}

// The ball trail is switched the opposite way, off while the item's look is on. That comes before
// the early return, so it also applies to a shot he already plays by himself. Without a man or a
// skill nothing changes.
void BallDestInput::WearLook(bool isOn) {
    Common::PlayerBoneHolder* man = BoostedMan();
    if (!man || !Item().skill) return;
    const SkillManager::Look& look = SkillManager::LookOf(*Item().skill);
    if (look.ball != EffectID::None) KickEffects::EnableBallTrail(*_match, !isOn);
    if (Item().forcesShot && ShootsByHimself()) return;   // he wears it already
    if (isOn) {
        TrailEffect::Instance().OpenTrailEffect(*man, *Item().skill);
        Effects::Instance().AttachEffect(look.aiming, man->Owner());
    } else {
        TrailEffect::Instance().CloseTrailEffect(*man);
        Effects::Instance().Stop(look.aiming);
    }
}

// --- On the ball

void BallDestInput::ChargeBall(BallCharge charge) {
    // Charged while waiting for input, the ball keeps the number of that decision. Otherwise
    // chargedDecision stays empty until ShowCharge ties the charge to the decision being set up.
    BuffType = charge;
    chargedDecision = Waitinput ? std::optional(InputSequenceId()) : std::nullopt;
    if (Waitinput) SetupHeroTime(_match->GetBallPos(), true);
}

/// It lasts until the decision after its kick: a rewind finds it again.
BallCharge BallDestInput::ChargeFor(int decision) const {
    // With 3 noted, decisions 2 and 3 get BuffType and 4 gets NoCharge. With none noted, value_or
    // compares the decision with itself, and the charge holds for whichever is asked.
    return decision > chargedDecision.value_or(decision) ? BallCharge::NoCharge : BuffType;
}

// SetupHeroTime may come here several times in one decision, so a charge already playing is left
// alone and neither effect nor loop starts anew. StopCharges runs before the NoCharge return to
// end what an earlier charge left.
void BallDestInput::ShowCharge() {
    const int decision = InputSequenceId();
    BuffType = ChargeFor(decision);
    chargedDecision = decision;
    const EffectID effect = BoostOf(BuffType).onBall;
    if (KickEffects::IsPlaying(effect)) return;
    KickEffects::StopCharges();
    if (BuffType == BallCharge::NoCharge) return;
    Effects::Instance().AttachEffect(effect, *_match->GetBall(), true);
    SoundEffect::Instance().Play(SoundID::sfx_buff_power_loop, {.loop = true});
}

// --- Aimed and kicked with

/// Where he may aim, and what he sees of it.
void BallDestInput::AimWithBoosts(rt::Vec3 ball) {
    // The wider of the two sectors counts, or the usual one when both are 0; the widenings of both
    // are added and the sum is capped. Sectors of 0 and 30 with widenings of 10 and 0 give 40
    // degrees to each side, if MaxSlideAngle allows it.
    const Boost &item = Item(), &charge = BoostOf(BuffType);
    const float half = std::max(item.sector, charge.sector);
    slideAngle = std::min((half > 0 ? half : usualSector.half) + item.widens + charge.widens, MaxSlideAngle);
    const bool showsGoal = item.aimsAtGoal || charge.aimsAtGoal;
    InputAngle = showsGoal ? Yaw::Of(Court::GoalCenter - ball) : usualSector.middle;
    // The camera moves just on a change of showsGoal; a repeated setup would otherwise pull it
    // back again.
    if (std::exchange(chosen.showsGoal, showsGoal) == showsGoal) return;
    if (showsGoal) {
        const auto& view = PlayCamera().Framed();
        const bool isSeen = view && ShowsGoal(*view, PlayCamera().Shape());   // then he keeps his view
        // Kept before ShowGoal frames something else. It stays empty when the goal was in sight
        // already, as there is then nothing to return to.
        chosen.viewBefore = isSeen ? std::nullopt : view;
        if (!isSeen) ShowGoal();
    } else if (chosen.viewBefore) {
        PlayCamera().Frame(*chosen.viewBefore, 0.4f);
    }
}

// The automatic shot is used up first, and if the chosen item forces a shot too, no item is spent.
// An item still waiting for its mate costs nothing. This has to run before EndItem, which empties
// chosen. spentItem lasts until the next SetupHeroTime.
void BallDestInput::PayForItem(bool isForcedShot) {
    BuffManager& buffs = BuffManager::Instance();
    if (isForcedShot && IsHeroKicking() && buffs.AutoForceShootAvailable()) {
        buffs.SetAutoForceShootAvailable(false);
        TrailEffect::Instance().CloseAutoShootTrailEffect(*_match->heroBoneHolder);
        Effects::Instance().DetachAutoShootEffect();
        if (Item().forcesShot) return;   // it was that one
    }
    if (!chosen.item || IsPickingMate()) return;
    spentItem = chosen.item;
    ItemManager::Instance().UseItem(*chosen.item);
}

/// Its effects fly on with the kick, until play moves on.
void BallDestInput::EndItem() {
    slideAngle = BuffManager::Instance().DefaultSightAngle;
    if (const auto* man = BoostedMan(); man && Item().skill) {
        const SkillManager::Look& look = SkillManager::LookOf(*Item().skill);
        SkillManager::Instance().RegisterNeedCleanSkill(*Item().skill);
        Effects::Instance().AttachEffect(look.kicking, man->Owner());
        Effects::Instance().AttachEffect(look.ball, *_match->GetBall());
    }
    chosen = {};
}

}   // namespace PZ
