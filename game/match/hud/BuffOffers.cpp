/*
 * Offers the player help before a kick, free or for a video, and puts it into effect once he takes
 * it. Offer runs for each question of the touch input: an A/B value chooses between one power
 * button, a row of buttons and a single button taken from a plan. Created must have wired the
 * buttons before, so that a tap or a finished video leads to the effect. What was offered is
 * booked by level and input number, and what was taken for a kick is remembered by input number,
 * so a question asked again after a rewind looks as it did.
 */
#include "game/match/hud/BuffOffers.h"

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/engine/Connection.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/Layers.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/level/effects/Effects.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/controls/PlateButton.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

namespace PZ {
namespace {

using GameData::VideoBuff;
// TakeSignsOff finds the effects by the names of this list, so an effect attached elsewhere under
// another id would stay on the players.
constexpr EffectID capabilityEffects[] = {EffectID::fx_buff_capability, EffectID::fx_buff_capability_state};

BallDestInput& TouchInput() {
    return *Match::GetMatch()->ballDestInput;
}

bool IsHerosKick(const EngineMessages::PzInput* kick) {
    // Only team 0 is searched. No kick, or a kicker who is not found, counts as not the hero.
    const PlayerInfo* kicker = kick ? Match::GetMatch()->GetPlayerInfo(0, kick->playerid()) : nullptr;
    return kicker && kicker->IsHero;
}

// Pairs compare by level first and then by input number. Offer relies on this when it drops all
// that came later.
std::pair<int, int> Question() {
    return {MatchLevels::LevelIndex(), TouchInput().InputSequenceId()};
}

bool IsFirstDecisionOfMatch() {
    return TouchInput().InputSequenceId() < 1 && MatchLevels::LevelIndex() == 0;
}

bool LevelAllowsKickBuffs() {
    const auto& context = GameDataEffective::Now();
    return GameData::IsFormalMatch(context.MatchSceneId) && !context.ScoreMode && !context.SavePenalty &&
           !context.RealPvP;
}

// The count is saved for each level by its id, so tries of different levels do not add up.
std::string MinigameTriesKey() {
    return rt::Format("minigame_skip_open_{0}", MatchLevels::CurrentLevelId());
}

bool AsksForShot() {
    return TouchInput().CurrentInput && TouchInput().CurrentInput->func() == EngineMessages::SHOT;
}

/// The touch input starts it, when it sets up the aim.
void HideBuffHint(const rt::Button& button) {
    if (auto* hint = button.Get<LoadClickhint>()) hint->Hide();
}

}   // namespace

void BuffOffers::Describe(rt::Fields<BuffOffers>& saved) {
    saved("freeBuffBtn", &BuffOffers::freeBuffBtn);
    saved("videoBuffBtn", &BuffOffers::videoBuffBtn);
    saved("minigameSkipBtn", &BuffOffers::minigameSkipBtn);
    saved("freeBuffBtns1", &BuffOffers::freeBuffBtns1);
    saved("videoBuffBtns1", &BuffOffers::videoBuffBtns1);
    saved("activatedBuffBtns1", &BuffOffers::activatedBuffBtns1);
    saved("freeBuffBtns2", &BuffOffers::freeBuffBtns2);
    saved("videoBuffBtns2", &BuffOffers::videoBuffBtns2);
}

void BuffOffers::Created() {
    // Connects one button with its reward. A button with a RewardWithVideo pays out when the video
    // succeeds, one without it on the tap.
    const auto wire = [this](rt::Ref<rt::Button> button, auto reward, bool isForKick = false) {
        const rt::Delegate<> take(this, [this, button, reward, isForKick] {
            HideBuffHint(*button);
            // Help for one kick stays visible and pressed. Other help hides its button as soon as
            // it is taken.
            isForKick ? SetArmed(*button, true) : button->Owner().SetActive(false);
            // Kept under the input number, so that Offer can show the button pressed again when
            // the same kick is asked for anew.
            if (isForKick) armed[TouchInput().InputSequenceId()].push_back(button);
            reward();
        });
        auto* video = button->Get<RewardWithVideo>();
        if (!video)
            return button->Clicked.Add({this, [this, take] {
                                            // The free one is used up. If this question comes
                                            // again after a rewind, the booking says not free and
                                            // the video is offered instead.
                                            for (auto& [counter, isFree] : booked[Question()]) isFree = false;
                                            take();
                                        }});
        // True from the start of the video until it is aborted or succeeds.
        video->OnVideoStart.Add({this, [this] { videoPlaying = true; }});
        video->OnVideoAbort.Add({this, [this] { videoPlaying = false; }});
        video->OnVideoSucceed.Add({this, [this, take](bool) {
                                       videoPlaying = false;
                                       take();
                                   }});
    };
    wire(
        freeBuffBtn,
        [this] {
            EventLog::LogEvent("free_power_up");
            EnablePowerBuff();
        },
        true);
    wire(
        videoBuffBtn, [this] { EnablePowerBuff(); }, true);
    wire(minigameSkipBtn, [this] { SkipMinigameLevel(); });
    for (const Buttons* row : {&freeBuffBtns1, &videoBuffBtns1, &freeBuffBtns2, &videoBuffBtns2})
        for (int index = 0; index < std::ssize(*row); ++index) {
            // The position in a row is the value of VideoBuff, so both must keep the same order.
            // In the second pair of rows the buffs from powerful_shoot on are bound to a kick,
            // while those before it last longer.
            const bool isForKick = (row == &freeBuffBtns2 || row == &videoBuffBtns2) &&
                                   index >= static_cast<int>(VideoBuff::powerful_shoot);
            wire((*row)[index], [this, index] { EnableBuffByIndex(index); }, isForKick);
        }
}

/// It stays pressed until the kick that it is for.
void BuffOffers::SetArmed(rt::Button& button, bool isArmed) {
    // Also used to release a button, with false. Each button passed in must carry a PlateButton,
    // which is used unchecked.
    SwitchBuff1(button, !isArmed);
    button.Get<PlateButton>()->SetChosen(isArmed);
}

// ---- Offers ----

void BuffOffers::OfferVideo(rt::Button& button) {
    button.Owner().SetActive(true);
    // The button must have a RewardWithVideo, so the free buttons must not come here.
    button.Get<RewardWithVideo>()->RefreshAdLoaded();
}

// The counter is a purse: 100 buys a free turn, and every call pays in. With 200 at first and 30
// added, the calls give free (130 left), free (60), not free (90), not free (120), free (50). With
// onlyAdd it pays in but never buys.
bool BuffOffers::HasFreeVideoBuffCount(std::string_view saveName, int initial, int add, bool onlyAdd) {
    constexpr int price = 100;
    const int counter = EasySave::GetInt(saveName, initial);
    const bool isFree = !onlyAdd && counter >= price;
    EasySave::SetInt(saveName, counter - (isFree ? price : 0) + add);
    return isFree;
}

/// A question that is asked again offers what it offered before, and books nothing.
bool BuffOffers::IsFree(const std::string& counter, int initial, int add, bool onlyAdd) {
    // A new entry starts as not free and is filled in at once. An entry already there is returned
    // as it is, so a rewind neither pays in nor spends a second time.
    const auto [offer, isNew] = booked[Question()].try_emplace(counter);
    if (isNew) offer->second = HasFreeVideoBuffCount(counter, initial, add, onlyAdd);
    return offer->second;
}

void BuffOffers::Offer(bool withPickup) {
    // Kept for EnableShootBuff, which offers no power shot together with a pickup.
    hasPickup = withPickup;
    // After a rewind from (2,5) to (2,3), the bookings for (2,4) and (2,5) go and the one for
    // (2,3) stays.
    booked.erase(booked.upper_bound(Question()), booked.end());   // they followed another kick
    videoBuff = ABTest::VideoBuff();
    videoBuff == 0 ? OfferPowerBuff() : OfferVideoBuffs();
    const int decision = TouchInput().InputSequenceId();
    // Here the key is the input number alone, without the level. That is why StartLevel has to
    // clear the map.
    armed.erase(armed.upper_bound(decision), armed.end());
    for (const auto& button : armed[decision]) {
        button->Owner().SetActive(true);
        SetArmed(*button, true);
    }
}

void BuffOffers::OfferPowerBuff() {
    if (GameProgress::Progress() <= ABTest::VideoShootBuff() || !EnableShootBuff()) return;
    // The first look starts the counter at 200, which is enough for a free turn.
    if (IsFree("free_power_up", 200, ABTest::VideoShootBuffAdd(), false))
        freeBuffBtn->Owner().SetActive(true);
    else
        OfferVideo(*videoBuffBtn);
}

void BuffOffers::OfferVideoBuffs() {
    if (CurrentMode().DailyLevels()) return;
    const BallDestInput& input = TouchInput();
    const bool isRow = videoBuff == 1;
    bool gaveOneFree = false;
    // The order of the plan matters: the first buff that can be free gets the free turn, and
    // outside the row the first one that fits is the only one offered.
    for (const auto& [buff, plan] : GameData::VideoBuffPlan()) {
        const bool isShot = buff == VideoBuff::powerful_shoot, isAngle = buff == VideoBuff::anlge_expansion;
        const bool isActive = isShot    ? input.BuffType == BallCharge::PowerByVideo
                              : isAngle ? static_cast<bool>(input.AngleExpansion)
                                        : BallDestInput::EnableCapabilityUp();
        const std::string counter(NamesOf(buff)[static_cast<size_t>(buff)]);
        // Asked before IsFree, which writes the counter and so ends the newness.
        const bool isNew = !EasySave::HasInt(counter);   // who has had it once keeps it
        // The first number of a plan is the progress he must have passed, and -1 turns the buff
        // off. With 12 it appears from progress 13 on, or earlier if its counter is already saved.
        // The other two numbers are the start of the counter and what is added.
        if (plan.size() < 3 || plan[0] == -1 || isActive || (plan[0] >= GameProgress::Progress() && isNew))
            continue;
        const bool enable = isShot ? EnableShootBuff() : isAngle ? EnableAnlgeBuff() : EnableCapabilityBuff();
        // In the row a buff that does not fit is still shown, but switched off. Outside it the
        // next one gets its chance.
        if (!enable && !isRow) continue;

        // Counters move only for a buff he can really take. The capability buffs stand in the row
        // at every decision, so they count only at the first of the match.
        const bool isCounted = enable && (isShot || isAngle || IsFirstDecisionOfMatch());
        // After one free buff the others just pay in, so one question gives at most one new free
        // turn.
        const bool isFree = isCounted && IsFree(counter, plan[1], plan[2], gaveOneFree);
        gaveOneFree |= isFree;

        const Buttons& row =
            isRow ? (isFree ? freeBuffBtns1 : videoBuffBtns1) : (isFree ? freeBuffBtns2 : videoBuffBtns2);
        rt::Button& button = *row.at(static_cast<size_t>(buff));
        isFree ? button.Owner().SetActive(true) : OfferVideo(button);
        if (isRow) SwitchBuff1(button, enable);
        // The hint points at a buff the first time it is given free. Later its counter exists, and
        // isNew is false.
        if (isFree && isNew)
            button.Owner().GetOrAdd<LoadClickhint>().SetupTarget(button, LoadClickhint::From::Above, true,
                                                                 true);
        // Without the row one button is enough.
        if (!isRow) return;
    }
}

void BuffOffers::SwitchBuff1(rt::Button& btn, bool enable) {
    auto* video = btn.Get<RewardWithVideo>();
    // A button with a video is not switched directly. It is told to stay disabled and then works
    // out its own state again.
    if (!video) return btn.SetInteractable(enable);
    video->ForceDisable = !enable;
    video->RefreshAdLoaded();
}

bool BuffOffers::EnableShootBuff() const {
    if (hasPickup || ItemBoard::Holds(GameData::ItemID::ForceShoot)) return false;
    const BallDestInput& input = TouchInput();
    const bool isHero = IsHerosKick(input.CurrentInput.get());
    // With value 2 a question that is already a shot is decided by the kicker alone: the hero must
    // take this kick or have taken the last one.
    if (videoBuff == 2 && AsksForShot()) return isHero || IsHerosKick(input.LastInput.get());
    // With value 1 anyone may get the stronger shot, otherwise only the hero. A ball that is
    // already charged gets no second charge.
    return (videoBuff == 1 || isHero) && LevelAllowsKickBuffs() && input.BuffType == BallCharge::NoCharge &&
           input.IsOffered(BallCharge::PowerByVideo);
}

/// Who can shoot, or has many mates before him, needs no wider aim.
bool BuffOffers::EnableAnlgeBuff() const {
    // Filled in by GetInAnglePlayers, so the last line may read it only after that call.
    bool isHeroIn = false;
    if (TouchInput().HoldsGoal()) return false;
    if (Match::GetMatch()->GetInAnglePlayers(isHeroIn) > 3 || (videoBuff == 2 && AsksForShot())) return false;
    // If the hero is within the angle, a wider one is offered only when he has the ball himself.
    return (!isHeroIn || IsHerosKick(TouchInput().CurrentInput.get())) && LevelAllowsKickBuffs();
}

bool BuffOffers::EnableCapabilityBuff() const {
    const auto& context = GameDataEffective::Now();
    if (!GameData::IsFormalMatch(context.MatchSceneId) || context.SavePenalty || context.RealPvP)
        return false;
    const PZLevel::LevelData* level = MatchLevels::PlayableLevel();
    // Without a playable level it does not count as a penalty.
    const bool isPenalty = level && level->MatchState() == PZLevel::MatchStateEnum::PlacementPenalty;
    return videoBuff == 1 || (IsFirstDecisionOfMatch() && !isPenalty);
}

/// The row of four stays in its place, switched off.
void BuffOffers::Withdraw() {
    const auto hide = [](rt::Button& button) {
        // Released before it is hidden, so that the next offer does not find it still pressed.
        SetArmed(button, false);
        button.Owner().SetActive(false);
    };
    for (const auto& button : {videoBuffBtn, minigameSkipBtn, freeBuffBtn}) hide(*button);
    for (const Buttons* row : {&freeBuffBtns1, &videoBuffBtns1, &freeBuffBtns2, &videoBuffBtns2})
        for (const auto& button : *row) {
            HideBuffHint(*button);
            if (row == &freeBuffBtns1 || row == &videoBuffBtns1)
                SwitchBuff1(*button, false);
            else
                hide(*button);
        }
    // The signs go too. ShowActivatedBuff can put them back without giving the buff again.
    for (const auto& sign : activatedBuffBtns1) sign->SetActive(false);
}

void BuffOffers::LockPowerShot(bool isLocked) {
    if (TouchInput().BuffType != BallCharge::NoCharge) return;   // it is on, and waits for the kick
    constexpr auto shot = static_cast<size_t>(VideoBuff::powerful_shoot);
    // The free and the video button of the power shot are locked alike, also those that are hidden
    // now. The row is left alone.
    for (const auto& button : {freeBuffBtn, videoBuffBtn, freeBuffBtns2.at(shot), videoBuffBtns2.at(shot)})
        SwitchBuff1(*button, !isLocked);
}

// Goes further than Withdraw, which leaves the row in its place.
void BuffOffers::Hide() {
    Withdraw();
    for (const Buttons* row : {&freeBuffBtns1, &videoBuffBtns1})
        for (const auto& button : *row) button->Owner().SetActive(false);
}

void BuffOffers::StartLevel() {
    // The input numbers say nothing about the level, so buttons from the last one could otherwise
    // appear pressed here.
    armed.clear();
    if (!CurrentMode().Minigame) return;
    // Counted at the start, so the running try is included when ShowMinigameSkip reads it.
    EasySave::SetInt(MinigameTriesKey(), EasySave::GetInt(MinigameTriesKey(), 0) + 1);
    MinigameSkippedThisLevel = false;
}

/// From the third try of a level on, but never in the first.
void BuffOffers::ShowMinigameSkip() {
    if (!CurrentMode().Minigame || MatchLevels::LevelIndex() <= MatchLevels::FirstPlayableLevelIndex())
        return;
    const int tries = EasySave::GetInt(MinigameTriesKey(), 0);
    // The third start has made the count 3, the first value above 2. The skip is offered at the
    // first input only.
    if (TouchInput().InputSequenceId() == 0 && tries > 2) OfferVideo(*minigameSkipBtn);
}

void BuffOffers::SkipMinigameLevel() {
    // Set first, so that it already holds while the input is finished and the message goes out.
    MinigameSkippedThisLevel = true;
    // An open question is closed before the win is reported, so that no kick is left waiting.
    if (TouchInput().CurrentInput) TouchInput().FinishInput(0);
    Common::Connection::Instance().WriteMessage(OpCode::CsPzQuickWin);
}

// ---- What they do ----

void BuffOffers::EnableBuffByIndex(int index) {
    switch (static_cast<VideoBuff>(index)) {
        case VideoBuff::capability_up:
            // The flag must be set before EnableCapabilityUp, which reads it to decide who gets a
            // sign: with it the whole team, without it only the hero.
            BallDestInput::EnableCapabilityUp0() = true;
            EnableCapabilityUp();
            break;
        case VideoBuff::capability_up_hero:
            BallDestInput::EnableCapabilityUp1() = true;
            EnableCapabilityUp();
            Common::VurireMatchAI::ChangeConfigs(
                {{"ai_skill_followup_shoot_radius", rt::Format("{0}", ABTest::VideoCapabilityBuff1())},
                 {"ai_skill_hero_tackle_radius", rt::Format("{0}", ABTest::VideoCapabilityBuff2())}});
            break;
        case VideoBuff::powerful_shoot:
            EnablePowerBuff();
            break;
        case VideoBuff::anlge_expansion:
            TouchInput().ExpandAngle();
            break;
    }
    TouchInput().NoteVideoBuff(index);
    // Only the row has such signs, and its index is again the value of VideoBuff.
    if (videoBuff == 1) activatedBuffBtns1.at(index)->SetActive(true);
}

void BuffOffers::ShowActivatedBuff(int index) {
    if (videoBuff == 1) activatedBuffBtns1.at(index)->SetActive(true);
}

/// Whom it makes better wears its sign until a goal.
void BuffOffers::EnableCapabilityUp() {
    const Match& match = *Match::GetMatch();
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        Common::PlayerBoneHolder* man = match.GetPlayer(0, slot);
        // Empty places are passed over. Once the flag for the whole team is on, the hero's own
        // buff signs all of them again.
        if (!man || (man != match.heroBoneHolder.Get() && !BallDestInput::EnableCapabilityUp0())) continue;
        for (const EffectID id : capabilityEffects) {
            // One effect is attached to stay, the other is not.
            const bool stays = id == EffectID::fx_buff_capability_state;
            rt::Object* effect =
                Effects::Instance().AttachEffect(id, man->Owner(), stays, 1, false, true, true);
            if (!effect) continue;
            // TakeSignsOff finds the effect by this name among the children of the player.
            effect->SetName(Effects::NameOf(id));
            effect->SetLayerBelow(Common::Layers::Number(Common::Layers::GameWidget));   // not in cutscenes
            effect->Place().SetRotation({});
            effect->Place().SetLocalPosition({0, 0.2f, 0});   // round his hips it would be a hoop
        }
    }
    // Once for the whole team, after all the signs are on.
    OnTeamStronger.Invoke();
    SoundEffect::Instance().Play(SoundID::sfx_buff_upgrade);
}

void BuffOffers::EnablePowerBuff() {
    TouchInput().ChargeBall(BallCharge::PowerByVideo);
    OnPowerShot.Invoke();
}

void BuffOffers::StopAll() {
    // The flags end the buff itself, and TakeSignsOff removes what is seen of it.
    BallDestInput::EnableCapabilityUp0() = BallDestInput::EnableCapabilityUp1() = false;
    TakeSignsOff();
}

// Leaves the capability flags as they are, so the signs can go while the buff lasts. StopAll is
// the one that ends both.
void BuffOffers::TakeSignsOff() {
    KickEffects::StopCharges();
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        const Common::PlayerBoneHolder* man = Match::GetMatch()->GetPlayer(0, slot);
        if (!man) continue;
        for (const EffectID id : capabilityEffects)
            for (rt::Object* child : man->Owner().Children())
                if (child->Name() == Effects::NameOf(id)) child->Destroy();
    }
}

}   // namespace PZ
