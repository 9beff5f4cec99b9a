/*
 * Runs the treasure bag's screen from the fall of the bag to the way back. What to pay is left in
 * static state before the scene loads, and Start takes the look and the offer of more bags from
 * there. Nothing is paid until the bag is opened; the claim's own result is then dealt as cards.
 * `isOpened` tells the two jobs of the main button apart and keeps the single opening and the
 * opening of all from both happening.
 */
#include "game/rewards/chests/OpenChest.h"

#include "game/level/SceneHelper.h"
#include "game/rewards/chests/UI_Bag.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"

namespace {

struct TreasureClaim {
    std::function<BaseRewardConfig()> claim;
    bool isForStars = false;
    WaitingBags all;
};
rt::Static<TreasureClaim> treasureClaim;

}   // namespace

void OpenChest::SetLevelChestConfig(std::function<LevelChestConfig()> claim) {
    *treasureClaim = {std::move(claim)};
}

void OpenChest::SetHeroStarConfig(std::function<HeroStarConfig()> claim) {
    *treasureClaim = {std::move(claim), true};
}

// Only the item's id goes onto a plate. The rest of the config is dropped here, so it is not
// shown.
void OpenChest::SetTourChestConfig(std::function<std::pair<TourChestConfig, int>()> claim) {
    *treasureClaim = {[claim] { return BaseRewardConfig{.avatar = claim().second}; }};
}

// Each of the setters above assigns a whole new TreasureClaim and so empties `all`; an offer made
// before them would be lost.
void OpenChest::OfferAll(WaitingBags bags) {
    treasureClaim->all = std::move(bags);
}

void OpenChest::Describe(rt::Fields<OpenChest>& saved) {
    saved("renders", &OpenChest::renders);
    saved("claimBtn", &OpenChest::claimBtn);
    saved("allBtn", &OpenChest::allBtn);
    saved("title", &OpenChest::title);
    saved("bagRenderer", &OpenChest::bagRenderer);
    saved("bagShadow", &OpenChest::bagShadow);
    saved("burst", &OpenChest::burst);
}

void OpenChest::Start() {
    claimBtn->Clicked.Add(this, &OpenChest::OnButton);
    allBtn->Button().Clicked.Add(this, &OpenChest::OnAll);
    allBtn->Offer(treasureClaim->all.Count);
    bagRenderer->SetLook(treasureClaim->isForStars ? "bag_black" : "bag_white");
    title->SetString(treasureClaim->isForStars ? "starchest" : "levelChest");
    bagRenderer->Get<rt::Animator>()->Play("bag_fall");
    bagShadow->Play("bag_fall");
    SoundEffect::Instance().Play(SoundID::ui_bag_fall);
}

/// Who goes back from a bag that is closed still has it.
void OpenChest::Update() {
    // The button is hidden while a bag opens, so a press of back is not taken then and cannot cut
    // the show short.
    if (!claimBtn->Owner().IsActive() || !rt::Input::TakeBack()) return;
    isOpened ? claimBtn->Click() : SceneHelper::SwitchToMainMenu();
}

void OpenChest::OnButton() {
    // Hidden before the routine starts, so no second tap can land during the opening; Open shows
    // it again with the word for claiming.
    ui::Show(claimBtn, false);
    allBtn->Hide();
    if (!std::exchange(isOpened, true))
        StartCoroutine(Open());
    else
        SceneHelper::SwitchToMainMenu();
}

void OpenChest::OnAll() {
    if (std::exchange(isOpened, true)) return;
    ui::Show(claimBtn, false);
    allBtn->Hide();
    StartCoroutine(OpenAll());
}

rt::Routine OpenChest::Open() {
    const auto claim = std::exchange(treasureClaim->claim, {});   // it pays once
    const std::vector<Card> cards = Card::Of(claim ? claim() : BaseRewardConfig());
    // With five cards and three plates three are dealt, though the claim has run for the whole
    // bundle.
    const int dealt = static_cast<int>(std::min(cards.size(), renders.size()));
    for (int index = 0; index < dealt; ++index) {
        cards[index].SetCardContent(*renders[index]);
        // The flights are set up before the bag plays. Their delay of 0.4 s equals the first wait
        // in PlayBag, so the cards leave as the burst goes off; change both together.
        renders[index]->FlyIn({0, -270}, UI_CollectionCell::PlaceInRow(index, dealt), true, 0.4f,
                              UI_CollectionCell::ScaleInRow(dealt));
    }
    co_await PlayBag();
    ui::Show(claimBtn, true);
    claimBtn->Owner().GetBelow<StringID>()->SetString("claim");
}

rt::Routine OpenChest::OpenAll() {
    co_await UI_OpenAll::Open(std::exchange(treasureClaim->all, {}), [this] { return PlayBag(); });
    SceneHelper::SwitchToMainMenu();
}

rt::Routine OpenChest::PlayBag() {
    bagRenderer->Get<rt::Animator>()->Play("bag_open");
    bagShadow->Play("bag_open");
    SoundEffect::Instance().Play(SoundID::Zipper);
    co_await rt::Seconds(0.4f);
    burst->Play();
    SoundEffect::Instance().Play(SoundID::BonusAquire);
    co_await rt::Seconds(0.9f);
}
