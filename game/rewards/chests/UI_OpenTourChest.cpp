// Coming, the fall of the bag, the tap, and leaving.

#include "game/rewards/chests/UI_OpenTourChest.h"

#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/ChestEffect.h"
#include "game/rewards/chests/UI_Bag.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/JigsawThemeManager.h"
#include "game/ui/ThemeManager.h"
#include "game/ui/controls/ClickExtension.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/motion/Animator.h"
#include "runtime/motion/ClipPlayer.h"

namespace {

// Outlives the scenes, so a request can be left before the screen exists. Begin empties `waiting`,
// so a filled one means a chest that has not been started yet.
struct ChestScreen {
    std::optional<UI_OpenTourChest::Request> waiting;
    rt::Ref<UI_OpenTourChest> instance;
};
rt::Static<ChestScreen> chestScreen;

const char* DailyChallengeBag() {
    switch (PZ::ABTest::DailyChallengeUIPlan()) {
        case ThemeManager::Theme::Thanksgiving2026:
            return "bag_challenge3";
        case ThemeManager::Theme::Christmas2026:
            return "bag_challenge4";
        case ThemeManager::Theme::PlaceHolde:
            return "bag_challenge5";
        default:
            return "bag_worldcup2022";
    }
}

/// The look of the bag, and the id of the words above it; the career's have their season there.
std::pair<const char*, const char*> BagAndOccasion(ChestType type) {
    using enum ChestType;
    if (IsActivityChest(type)) {
        // The theme's number is the index, so the order must follow the enum, and each theme needs
        // an entry here.
        constexpr const char* bags[] = {"bag_activity", "bag_activity1", "bag_activity2", "bag_activity3"};
        return {bags[static_cast<int>(JigsawThemeManager::EffectiveTheme())], "chest_of_jigsaw"};
    }
    if (IsChallengeChest(type)) return {DailyChallengeBag(), "chest_of_challenge"};
    if (IsInstanceChest(type)) return {"bag_instance", "chest_of_road"};
    if (type == OuterBuild) return {"bag_outer_build", "chest_of_building"};
    if (type == Minigame) return {"bag_minigame", "chest_of_minigame"};
    if (type == PvP || type == PvPSpecial) return {type == PvP ? "bag" : "bag_pvp_special", "chest_of_duel"};
    // A null id tells ApplyLook to write the season instead.
    return {type == Player ? "bag_hero" : "bag", nullptr};
}

/// So that the way back leads to the chest's event.
void EnterModeOf(ChestType type) {
    PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    // A challenge that is already set up is kept, so its state is not replaced by this one.
    if (IsChallengeChest(type) && !context.DailyChallenge)
        (void)PZ::GameDataEffective::SetupForDailyChallenge(false, -1, false);   // it pays all the same
    if (IsInstanceChest(type)) context.InInstance = true;
    if (IsActivityChest(type)) context.JigsawActivity = true;
    if (type == ChestType::PvP || type == ChestType::PvPSpecial) context.InPvP = true;
}

}   // namespace

// Holds one request: a second call before Begin takes the first replaces it.
void UI_OpenTourChest::Prepare(Request request) {
    chestScreen->waiting = std::move(request);
}

UI_OpenTourChest* UI_OpenTourChest::Instance() {
    return chestScreen->instance.Get();
}

void UI_OpenTourChest::Describe(rt::Fields<UI_OpenTourChest>& saved) {
    using Self = UI_OpenTourChest;
    saved("bg", &Self::bg);
    saved("allBtn", &Self::allBtn);
    saved("newBG", &Self::newBG);
    saved("tapHint", &Self::tapHint);
    saved("stage", &Self::stage);
    saved("occasion", &Self::occasion);
    saved("bagMesh", &Self::bagMesh);
    saved("chest", &Self::chest);
    saved("chestShadow", &Self::chestShadow);
    saved("vfx", &Self::vfx);
    saved("smoke", &Self::smoke);
    saved("binderBonusFullEffect", &Self::binderBonusFullEffect);
    saved("binderCompleteText", &Self::binderCompleteText);
    saved("lightEffect", &Self::lightEffect);
    saved("cells", &Self::cells);
    saved("cellTemp", &Self::cellTemp);
    saved("bonusObject", &Self::bonusObject);
    saved("bonusContinue", &Self::bonusContinue);
    saved("bonusJigsawImage", &Self::bonusJigsawImage);
    saved("bonusTicketImage", &Self::bonusTicketImage);
    saved("bonusVFXCountText", &Self::bonusVFXCountText);
    saved("bonusJigsawCount", &Self::bonusJigsawCount);
    saved("activityCountdown", &Self::activityCountdown);
    saved("bonusBtn", &Self::bonusBtn);
    saved("bonusContinueBtn", &Self::bonusContinueBtn);
    saved("bonusJigsawBtn", &Self::bonusJigsawBtn);
    saved("bonusJigsawContinueBtn", &Self::bonusJigsawContinueBtn);
    saved("continueBtn", &Self::continueBtn);
}

void UI_OpenTourChest::Created() {
    chestScreen->instance = this;
    bg->Clicked.Add(this, &UI_OpenTourChest::OnTap);
    allBtn->Button().Clicked.Add(this, &UI_OpenTourChest::OnAll);
    bonusBtn->Clicked.Add(this, &UI_OpenTourChest::OnBonus);
    bonusContinueBtn->Clicked.Add(this, &UI_OpenTourChest::OnGiveUp);
    bonusJigsawBtn->Clicked.Add(this, &UI_OpenTourChest::OnJigsawBonus);
    bonusJigsawContinueBtn->Clicked.Add(this, &UI_OpenTourChest::OnClaim);
    continueBtn->Clicked.Add(this, &UI_OpenTourChest::OnClaim);
    // Runs on a tap while the button is disabled, so the player learns why nothing happens.
    bonusJigsawBtn->Get<ClickExtension>()->uninteractiveAction = [] {
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_NoConnection, std::any(0));
    };
}

void UI_OpenTourChest::Start() {
    SoundEffect& sounds = SoundEffect::Instance();
    // If the chest's own music is already on, it must not be noted as the previous one, or
    // Destroyed would bring it back instead of the real one.
    if (sounds.CurrentBgSound != SoundID::BonusChest) prevBgSound = sounds.CurrentBgSound;
    sounds.Play(SoundID::BonusChest, {.loop = true, .isBg = true});
    Begin();
}

// Sets up one chest. It runs from Start, and again from Update when the same screen gets another
// chest, so whatever a chest changes must be put back here; a `hasLeft` left true would make
// OnClaim return at once and lock the player in.
void UI_OpenTourChest::Begin() {
    // Moved out, so that Update does not begin the same chest again. Without a request a default
    // one is used.
    request = std::exchange(chestScreen->waiting, {}).value_or(Request{});
    ui::Show(binderBonusFullEffect, false);
    ui::Show(vfx, false);   // a bag before this one left it running
    AddNewbieChestLog("start_start");
    hasLeft = bonusClaimed = bBonusTicket = watchingVideo = false;
    useTicket = RewindCoinData::Count() > 0;
    ui::Show(cells, false);
    ui::Show(bonusObject, false);
    HideButtons();
    allBtn->Hide();
    // Stays off until ChestFall has let the bag land, so an early tap cannot open it.
    bg->SetInteractable(false);
    ApplyLook();
    StartCoroutine(ChestFall());
    AddNewbieChestLog("start_end");
    Win_HighlightBanner::HideBanner();
}

void UI_OpenTourChest::ApplyLook() {
    const auto [bag, words] = BagAndOccasion(request.ChestType);
    bagMesh->SetLook(bag);
    const PZ::GameData::Season* season =
        IsCardChest() ? nullptr : PZ::GameData::GetSeasonByProgress(request.SceneId, {});
    // Card chests look up no season. When words are missing, the season's id is written, or 1 if
    // none was found.
    words ? occasion->SetString(words) : occasion->SetString("season_n", {season ? season->Id : 1});
    if (request.ChestType == ChestType::Minigame)
        lightEffect->SetLightColors(rt::Color::Hex(0xD0FFF3, 0x3A / 255.f), rt::Color::Hex(0x99FFE5),
                                    rt::Color::Hex(0x40B697));
    ui::Show(lightEffect, false);
    // Plan 1 is the plain screen: no new background, the stage 48 lower, and in ChestFall neither
    // smoke nor light.
    const bool isPlain = PZ::ABTest::UIOpenBagPlan() == 1;
    ui::Show(newBG, !isPlain);
    rt::UiBox::Of(*stage).SetAnchoredPosition({0, isPlain ? -48.f : 0});
    ApplyCardLook();
}

// Smoke comes at 0.35 s, light and taps at 1 s. A preview starts its own routine alongside and
// ends here before taps are allowed, so neither hint nor offer appears for it.
rt::Routine UI_OpenTourChest::ChestFall() {
    const bool isPlain = PZ::ABTest::UIOpenBagPlan() == 1;
    SoundEffect::Instance().Play(SoundID::ui_bag_fall);
    if (IsFullBinderBonus()) SoundEffect::Instance().Play(SoundID::ui_card_mus_award_1);
    Get<rt::ClipPlayer>()->Play("bag_anim");
    PlayBag("bag_fall");
    if (IsPreview()) StartCoroutine(OnPreview());
    co_await rt::Seconds(0.35f);
    if (!isPlain) smoke->Play();
    co_await rt::Seconds(0.65f);
    ui::Show(lightEffect, !isPlain);
    ui::Show(binderBonusFullEffect, IsFullBinderBonus());
    lightEffect->SetSparkling(!IsPreview());
    if (IsPreview()) co_return;
    bg->SetInteractable(true);
    ui::Show(tapHint, true);
    allBtn->Offer(request.All.Count);
    if (!PZ::ABTest::JigsawSkipAnimation()) co_return;
    co_await rt::Seconds(1);
    // Goes through the button, so the automatic opening takes the same path as a tap, one second
    // after taps are allowed.
    bg->Click();
}

// Bag and shadow get the same state in one call, which keeps them in step; both animators need
// each state named here.
void UI_OpenTourChest::PlayBag(const char* state) {
    for (rt::Animator* part : {chest.Get(), chestShadow.Get()}) {
        part->Play(state);
        part->Advance(0);
    }
}

void UI_OpenTourChest::OnAll() {
    // The background's switch is the lock shared with OnTap: the first of the two turns it off, so
    // a chest is not opened both ways.
    if (!bg->IsInteractable()) return;
    bg->SetInteractable(false);
    ui::Show(tapHint, false);
    allBtn->Hide();
    StartCoroutine(OpenAll());
}

rt::Routine UI_OpenTourChest::OpenAll() {
    // The bags are taken out of the request, so their claim cannot be run from it a second time.
    // OnClaim follows only once the list is closed.
    co_await UI_OpenAll::Open(std::exchange(request.All, {}), [this] { return ShowAllOpen(); });
    OnClaim();
}

// The show that UI_OpenAll waits for after claiming and saving; it deals no cards, since the list
// names them.
rt::Routine UI_OpenTourChest::ShowAllOpen() {
    PlayBag("bag_open");
    SoundEffect::Instance().Play(SoundID::Zipper);
    vfx->Play();
    co_await rt::Seconds(1);
}

void UI_OpenTourChest::OnTap() {
    bg->SetInteractable(false);
    ui::Show(tapHint, false);
    allBtn->Hide();
    // The mode is set before OnOpen, so the opening already runs in the chest's event.
    EnterModeOf(request.ChestType);
    OnOpen(false);
}

// Lets one frame pass, opens the bag, gives the show two seconds and only then makes the offer. A
// preview does not play the opening state here.
rt::Routine UI_OpenTourChest::DelayClaim() {
    co_await rt::NextFrame();
    lightEffect->SetSparkling(false);
    if (!IsPreview()) PlayBag("bag_open");
    SoundEffect::Instance().Play(SoundID::Zipper);
    SoundEffect::Instance().MiddleVibrate();
    co_await rt::Seconds(2);
    co_await Offer();
}

void UI_OpenTourChest::HideButtons() {
    ui::Show(std::vector{bonusBtn, bonusJigsawBtn, bonusJigsawContinueBtn, continueBtn}, false);
    ui::Show(bonusContinue, false);
}

void UI_OpenTourChest::OnClaim() {
    // Two buttons, the back key and the end of OpenAll all lead here; only the first call for a
    // chest goes on.
    if (std::exchange(hasLeft, true)) return;
    AddNewbieChestLog("OnClaim");
    // Otherwise a routine still waiting, such as DelayClaim before its offer, would go on after
    // the player has left.
    StopAllCoroutines();
    HideButtons();
    // Taken out of the request, so it runs once and does not depend on a request that Begin may
    // replace meanwhile.
    const SceneHelper::Done closed = std::exchange(request.CloseAction, {});
    // Card chests switch no scene here; the action alone leads on.
    if (IsCardChest()) return closed();
    PZ::CurrentMode().InPvP ? SceneHelper::SwitchToPvP(closed) : SceneHelper::SwitchToLevelSelect(closed);
    AddNewbieChestLog("OnClaimEnd");
}

void UI_OpenTourChest::Update() {
    // The screen is used again without a new Start. Flight and sound of the old chest are stopped
    // first, so they do not run into the new one.
    if (hasLeft && chestScreen->waiting) {   // the way back has led to one more chest
        cardFlySequence.Kill();
        SoundEffect::Instance().Stop(SoundID::BonusChestCard);
        Begin();
    }
    for (const auto& leave : {continueBtn, bonusJigsawContinueBtn})
        if (!watchingVideo && leave->Owner().IsActiveInScene() && leave->IsInteractable() &&
            rt::Input::TakeBack())
            leave->Click();
    t += rt::Clock::DeltaTime();
    if (t >= 0.5f && !watchingVideo) {
        // Buttons are refreshed twice a second, not each frame. Time runs on during a video, and
        // the remainder turns 30.2 s into 0.2 s, so one refresh follows and not sixty.
        t = std::fmod(t, 0.5f);
        RefreshButtons();
    }
    const bool isCounting = countdownTime > PZ::Utils::NetworkNow();
    // The parent is switched, so the frame goes with the text once the time is past.
    ui::Show(ui::ParentOf(activityCountdown), isCounting);
    if (isCounting) activityCountdown->SetText(PZ::Utils::FormatRemainingTime(countdownTime, true, false));
}

void UI_OpenTourChest::Destroyed() {
    SoundEffect& sounds = SoundEffect::Instance();
    sounds.Stop(SoundID::BonusChestCard);
    if (!hasLeft) return;   // the game ends
    if (request.RestoreBannerOnClose) Win_HighlightBanner::ShowBanner("after_chest");
    // Only when the chest's music is still on; if another has begun meanwhile, it is left to play.
    if (sounds.CurrentBgSound == SoundID::BonusChest) sounds.Play(prevBgSound, {.loop = true, .isBg = true});
}

// Steps are logged up to progress 21, or at any progress when the flag for extra logs is set.
void UI_OpenTourChest::AddNewbieChestLog(const char* step) {
    if (PZ::ABTest::ExtraLog() || GameProgress::Progress() <= 21)
        EventLog::LogEvent("debuglogin", "step", std::string("chest.") + step);
}
