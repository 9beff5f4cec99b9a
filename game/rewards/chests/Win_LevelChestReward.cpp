#include "game/rewards/chests/Win_LevelChestReward.h"

#include "game/level/SceneHelper.h"
#include "game/remoteconfig/RewardPlans.h"
#include "game/rewards/chests/Card.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Format.h"
#include "runtime/tween/Tween.h"

static std::string AmountOfCard(const Card& card) {
    switch (card.type) {
        case Card::CardType::Coin:
            return rt::Format("+{0}", card.number);
        case Card::CardType::Energy:
            return rt::Format("+{0}{1}", card.number, StringLoader::Instance().GetString("minute"));
        case Card::CardType::Avatar:
            return "×1";
        default:
            return rt::Format("×{0}", card.number);
    }
}

void Win_LevelChestReward::Describe(rt::Fields<Win_LevelChestReward>& saved) {
    saved("icon", &Win_LevelChestReward::icon);
    saved("closeBtn", &Win_LevelChestReward::closeBtn);
    saved("lockerBtn", &Win_LevelChestReward::lockerBtn);
}

BaseRewardConfig Win_LevelChestReward::RewardOf(const std::any& parameter) const {
    return ParameterAs<LevelChestConfig>(parameter);
}

void Win_LevelChestReward::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    lockerBtn->Clicked.Add(this, &Win_LevelChestReward::GoToLockerRoom);
    const std::vector<Card> cards = Card::Of(RewardOf(parameter));
    const int count = static_cast<int>(cards.size());
    for (int index = 0; index < count; ++index) {
        rt::Object& copy = icon->Copy(icon->Parent());
        copy.SetActive(true);
        auto& plate = *copy.Get<UI_CollectionCell>();
        cards[index].SetCardContent(plate);
        plate.ShowCount(AmountOfCard(cards[index]));
        rt::UiBox& box = rt::UiBox::Of(copy);
        box.SetAnchoredPosition({(150 - 150.f * count) / 2 + 150 * index, box.AnchoredPosition().y});
        rt::Sequence()
            .Insert(0.1f + 0.15f * index, rt::ScaleTo(copy, 1.5f, 0.2f).SetEase(rt::Ease::InExpo))
            .Append(rt::ScaleTo(copy, 1, 0.1f))
            .SetTarget(copy);
    }
}

void Win_LevelChestReward::GoToLockerRoom() {
    Close();
    SceneHelper::SwitchToLockerRoom();
}
