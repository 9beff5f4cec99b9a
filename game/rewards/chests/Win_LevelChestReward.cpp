/*
 * Turns the opening parameter into cards and lays them out as a centred grid of icons that pop up
 * one after another. `OnOpen` runs the whole course: the virtual `CardsOf` reads the parameter,
 * `GridFor` picks columns and scale, and `AmountOfCard` words each count. A subclass replaces
 * `CardsOf` alone, so the parameter must hold the type that the opened class reads.
 */
#include "game/rewards/chests/Win_LevelChestReward.h"

#include <algorithm>

#include "game/level/SceneHelper.h"
#include "game/remoteconfig/RewardPlans.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/LanguageSetting.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Format.h"
#include "runtime/tween/Tween.h"

namespace {

struct Grid {
    int columns = 0, rows = 0;
    float scale = 1;
    rt::Vec2 cell;
};

}   // namespace

static std::string AmountOfCard(const Card& card) {
    switch (card.type) {
        case Card::CardType::Coin:
            return rt::Format("+{0}", card.number);
        case Card::CardType::Energy:
            return rt::Format("+{0} {1}", card.number, StringLoader::Instance().GetString("minute"));
        case Card::CardType::Avatar:
            // Pieces still lacking show as 3/5; a full set counts as one item, however many are
            // held.
            return card.held < card.needed ? rt::Format("{0}/{1}", card.held, card.needed) : "×1";
        default:
            return rt::Format("×{0}", card.number);
    }
}

/// As large as they can be: rows of four, or of more, down to any size.
static Grid GridFor(int count) {
    constexpr float width = 900, cellHeight = 200, cellWidth = 150, mostHeight = 800;
    // More columns shrink the cells as well as the number of rows, so the loop ends. Eight cards
    // fit 4 columns at scale 1.5, as 2 rows of 300 make 600. Nine would need 3 rows, 900 in all,
    // so they go to 5 columns at scale 1.2 with 2 rows of 240.
    for (int columns = 4;; ++columns) {
        const int rows = std::max(1, (count + columns - 1) / columns);
        const float scale = width / float(columns) / cellWidth;
        if (float(rows) * cellHeight * scale <= mostHeight)
            return {columns, rows, scale, rt::Vec2{cellWidth, cellHeight} * scale};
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
    ui::OnClick(lockerBtn, this, &Win_LevelChestReward::GoToLockerRoom);
    const std::vector<Card> cards = CardsOf(parameter);
    const Grid grid = GridFor(static_cast<int>(cards.size()));
    rt::UiBox& paper = *rt::UiBox::Of(*icon->Parent()).ParentBox();
    paper.SetHeight(paper.Size().y + grid.cell.y * float(grid.rows) - icon->Get<rt::UiBox>()->Size().y);
    // Icons start 0.15 s apart up to 13 cards; from 14 on the gap shrinks to keep the starts
    // within about 2 s, so 20 cards come 0.1 s apart.
    const float pause = std::min(0.15f, 2 / float(std::max<size_t>(cards.size(), 1)));
    for (int index = 0; index < std::ssize(cards); ++index) {
        const int row = index / grid.columns;
        // Cards in this row, so that a short last row is centred too: 6 cards in 4 columns leave
        // 2, placed half a cell to either side of the middle.
        const int besides = std::min(static_cast<int>(cards.size()) - row * grid.columns, grid.columns);
        const int column =
            LanguageSetting::IsRightToLeft() ? besides - 1 - index % grid.columns : index % grid.columns;
        rt::Object& copy = icon->Copy(icon->Parent());
        copy.SetActive(true);
        copy.Place().SetLocalScale({grid.scale, grid.scale, 1});
        auto& plate = *copy.Get<UI_CollectionCell>();
        cards[index].SetCardContent(plate);
        plate.ShowCount(AmountOfCard(cards[index]));
        rt::UiBox& box = rt::UiBox::Of(copy);
        box.SetAnchoredPosition(
            {grid.cell.x * (float(column) - float(besides - 1) / 2),
             grid.cell.y * (float(grid.rows - 1) / 2 - float(row)) + box.AnchoredPosition().y});
        rt::Sequence()
            .Insert(0.1f + pause * float(index),
                    rt::ScaleTo(copy, 1.5f * grid.scale, 0.2f).SetEase(rt::Ease::InExpo))
            .Append(rt::ScaleTo(copy, grid.scale, 0.1f))
            .SetTarget(copy);
    }
}

void Win_LevelChestReward::GoToLockerRoom() {
    Close();
    SceneHelper::SwitchToLockerRoom();
}
