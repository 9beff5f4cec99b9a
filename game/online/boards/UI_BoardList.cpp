/*
 * Draws boards: one widget fills itself from a single row, and the list feeds such widgets through
 * a scroll helper. The helper is given only row numbers; each item looks its row up in the list's
 * current board when it is updated or tapped. The board and the helper's items therefore have to
 * change together, which is why showing another board clears the old items first. Listeners hear
 * of movement last, when they can ask whether the own row is in view.
 */
#include "game/online/boards/UI_BoardList.h"

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/portrait/ProfilePic.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "runtime/scene/Fields.h"

void UI_BoardRow::Describe(rt::Fields<UI_BoardRow>& saved) {
    saved("ownPlate", &UI_BoardRow::ownPlate);
    saved("rankImage", &UI_BoardRow::rankImage);
    saved("rankText", &UI_BoardRow::rankText);
    saved("profileFrame", &UI_BoardRow::profileFrame);
    saved("profilePic", &UI_BoardRow::profilePic);
    saved("guildFlag", &UI_BoardRow::guildFlag);
    saved("nameText", &UI_BoardRow::nameText);
    saved("guildText", &UI_BoardRow::guildText);
    saved("levelGroup", &UI_BoardRow::levelGroup);
    saved("levelText", &UI_BoardRow::levelText);
    saved("scoreText", &UI_BoardRow::scoreText);
    saved("rewards", &UI_BoardRow::rewards);
}

void UI_BoardRow::Show(const BoardRow& row, std::optional<int> place, bool isOwn) {
    Owner().SetActive(true);
    ownPlate->SetActive(isOwn);
    // Places count from 0, so these are ranks 1 to 3. Without a place this is false, and the text
    // below reads "9999+".
    const bool isOnPodium = place && *place < 3;
    rankImage->SetActive(isOnPodium);
    rankText->SetColor((isOnPodium ? inks::Chalk : inks::Night).color);
    rankText->SetText(place ? std::to_string(*place + 1) : "9999+");

    ui::Show(guildFlag, row.flag.has_value());
    profileFrame->SetActive(!row.flag);
    if (row.flag) {
        guildFlag->SetSprite(FlagHelper::GetGuildBadge(*row.flag));
    } else {
        profilePic->SetImage(nullptr);   // the face of the row's last entry
        profilePic->Refresh(row.portrait.get());
    }
    guilds::ShowName(nameText, row.name);
    guilds::ShowName(guildText, row.guild);
    ui::Show(guildText, !row.guild.empty());
    scoreText->SetText(std::to_string(row.score));
    levelGroup->SetActive(row.level.has_value());
    // The level shown is capped at the highest scene: with a maximum of 1000, level 1200 reads
    // 1000. The row itself keeps its value.
    if (row.level)
        levelText->SetText(std::to_string(std::min<int64_t>(*row.level, PZ::ABTest::MaxSceneId())));
    ShowRewards(row.reward.value_or(RewardAmounts()), place && *place < 2);
}

void UI_BoardRow::ShowRewards(const RewardAmounts& reward, bool hasRibbon) {
    for (int kind = 0; kind < RewardAmounts::Count; ++kind) {
        rt::Object& item = *rewards.at(kind);
        item.SetActive(reward[kind] > 0);
        // Hidden kinds are left as they are, so whatever a reused item showed before must be set
        // again once its kind is back.
        if (reward[kind] == 0) continue;
        // An avatar's entry is an item id and not an amount: 57 shows "×1" with the picture of
        // item 57. Medals show their bare number.
        const bool isMedal = kind == RewardAmounts::Medal, isAvatar = kind == RewardAmounts::Avatar;
        rt::UiText& amount = *item.Find("Amount")->Get<rt::UiText>();
        amount.SetText((isMedal ? "" : "×") + std::to_string(isAvatar ? 1 : reward[kind]));
        amount.SetColor((isMedal && hasRibbon ? inks::Chalk : inks::Night).color);
        item.Find("Ribbon")->SetActive(isMedal && hasRibbon);
        if (!isAvatar) continue;
        rt::UiImage& image = *item.Find("Image")->Get<rt::UiImage>();
        const AvatarManager& items = AvatarManager::Instance();
        // An id the catalogue does not know gives no sprite, and the image is then switched off.
        image.SetSprite(items.GetInfoById(reward[kind]) ? items.GetSpriteById(reward[kind]) : nullptr);
        image.SetEnabled(image.Sprite() != nullptr);
    }
}

class UI_BoardList::GlobalRankingItem : public ItemBase {
public:
    explicit GlobalRankingItem(UI_BoardList& list) : list(list) {}

    void InitComponents() override {
        // The place is read at the tap, since an item can be given another row later. Listeners
        // get a copy, which stays valid even if they show another board.
        if (auto* btn = self->Get<rt::Button>())
            btn->Clicked.Add({btn, [this] { list.Tapped.Raise(BoardRow(list.board.rows.at(place))); }});
    }
    void UpdateView(const std::any& data) override {
        // The cast has to match the int that the list adds, or it throws.
        place = std::any_cast<int>(data);
        self->SetName("Row" + std::to_string(place + 1));
        // An empty `own` equals no place, so on a board without him no row is marked.
        self->Get<UI_BoardRow>()->Show(list.board.rows.at(place), place, place == list.board.own);
    }

private:
    UI_BoardList& list;
    int place = 0;
};

void UI_BoardList::Describe(rt::Fields<UI_BoardList>& saved) {
    saved("itemTemplate", &UI_BoardList::itemTemplate);
}

void UI_BoardList::Start() {
    Get<rt::ScrollView>()->Moved.Add({this, [this](rt::Vec2) { Moved.Raise(); }});
}

void UI_BoardList::Show(Board shown) {
    // The old items hold places in the old board, which may lie beyond the end of a shorter one,
    // so they go before it is replaced.
    if (superScrollView) superScrollView->Clear();
    board = std::move(shown);
    rt::Layout::RebuildAll();   // the helper counts its rows by the window's height
    // The old helper is destroyed before the new one is built on the same object; assignment alone
    // would do it the other way round.
    superScrollView.reset();
    superScrollView = std::make_unique<ScrollCircleHelper>(
        Owner(), *itemTemplate, [this] { return std::make_unique<GlobalRankingItem>(*this); });
    for (int place = 0; place < std::ssize(board.rows); ++place) superScrollView->Add(place);
    superScrollView->Start();
    rt::ScrollView& scrollRect = *Get<rt::ScrollView>();
    scrollRect.Stop();
    // Back to the top, with the horizontal position kept.
    scrollRect.content->SetAnchoredPosition({scrollRect.content->AnchoredPosition().x, 0});
    Moved.Raise();
}
