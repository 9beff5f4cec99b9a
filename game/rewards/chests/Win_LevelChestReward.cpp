#include "game/rewards/chests/Win_LevelChestReward.h"

#include "game/level/SceneHelper.h"
#include "game/remoteconfig/RewardPlans.h"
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

std::vector<Card> Win_LevelChestReward::CardsOf(const std::any& parameter) const {
    return Card::Of(ParameterAs<LevelChestConfig>(parameter));
}

void Win_LevelChestReward::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    lockerBtn->Clicked.Add(this, &Win_LevelChestReward::GoToLockerRoom);
    constexpr int inRow = 6, mostRows = 4;
    constexpr float width = 150, height = 200;
    const std::vector<Card> cards = CardsOf(parameter);
    const int count = std::min(static_cast<int>(cards.size()), inRow * mostRows);
    const int rows = std::max(1, (count + inRow - 1) / inRow);
    rt::UiBox& paper = *rt::UiBox::Of(*icon->Parent()).ParentBox();
    paper.SetHeight(paper.Size().y + height * float(rows - 1));
    for (int index = 0; index < count; ++index) {
        const int row = index / inRow, column = index % inRow, besides = std::min(count - row * inRow, inRow);
        rt::Object& copy = icon->Copy(icon->Parent());
        copy.SetActive(true);
        auto& plate = *copy.Get<UI_CollectionCell>();
        cards[index].SetCardContent(plate);
        plate.ShowCount(AmountOfCard(cards[index]));
        rt::UiBox& box = rt::UiBox::Of(copy);
        box.SetAnchoredPosition({width * (float(column) - float(besides - 1) / 2),
                                 height * (float(rows - 1) / 2 - float(row)) + box.AnchoredPosition().y});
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
