#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/online/boards/Board.h"
#include "game/ui/lists/ScrollCircleHelper.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class ProfilePic;

/// One row of a board, in a list or pinned below it. Shows only what its entry has.
class UI_BoardRow : public rt::Component {
public:
    static void Describe(rt::Fields<UI_BoardRow>& saved);

    /// `place`: from 0; none: not listed.
    void Show(const BoardRow& row, std::optional<int> place, bool isOwn);

private:
    void ShowRewards(const RewardAmounts& reward, bool hasRibbon);

    rt::Ref<rt::Object> ownPlate, rankImage, profileFrame, levelGroup;
    rt::Ref<rt::UiText> rankText, nameText, guildText, scoreText, levelText;
    rt::Ref<ProfilePic> profilePic;
    rt::Ref<rt::UiImage> guildFlag;
    std::vector<rt::Ref<rt::Object>> rewards;   // by `RewardAmounts::Kind`
};

/// The rows of a board, on a scroll view. Only those that are seen exist.
class UI_BoardList : public rt::Component {
public:
    static void Describe(rt::Fields<UI_BoardList>& saved);

    void Show(Board shown);
    /// Then the own row needs no place below the list.
    bool ShowsOwn() const { return board.own && superScrollView && superScrollView->IsSeen(*board.own); }

    rt::Callbacks<BoardRow> Tapped;
    /// After each move, and with another board.
    rt::Callbacks<> Moved;

private:
    void Start() override;
    class GlobalRankingItem;

    rt::Ref<rt::Object> itemTemplate;
    std::unique_ptr<ScrollCircleHelper> superScrollView;
    Board board;
};
