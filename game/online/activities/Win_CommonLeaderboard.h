#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "game/online/boards/UI_BoardList.h"
#include "game/ui/Inks.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

struct ActivityConfig;
namespace Srv {
enum OpCode : int;
}

struct CommonLeaderboardParam {
    std::string tag;   // also the id of its title
    std::string themeSprite, scoreSprite;
    Ink themeColor;
    Srv::OpCode leaderboardCode{}, claimCode{}, forceSettleCode{};
    bool bTeam = false;

    int id = 0;
    bool settled = false;
    std::chrono::sys_seconds endTime;
    rt::Delegate<> onClaimed;
};
/// For the round that runs.
CommonLeaderboardParam GetLeaderboardParam(const ActivityConfig& config);

/// The board of one round of an activity. When that has ended, it is where the player claims his rank's
/// reward.
class Win_CommonLeaderboard : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CommonLeaderboard>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;

private:
    void ShowTheme();
    void OnAnswer(const Srv::CommonActivityLeaderboard& answer);
    void ShowPodium();
    void ShowOwnPanel();
    void ShowRows(const Board& board);
    void RefreshLeaderboard();
    void RefreshSubLeaderboard();
    rt::Routine AutoRefresh();
    void Claim();
    void SendClaim() const;
    void OnCloseButton();
    void ForceSettle();

    rt::Ref<StringID> title, note, joinHint;
    rt::Ref<rt::UiGraphic> bgImage;
    rt::Ref<rt::UiImage> themeImage, itemImage;
    rt::Ref<rt::Button> closeBtn, claimBtn, debugSettle;
    rt::Ref<rt::Object> tabs, settledUI, header, rewardTitle, notListed, loading;
    std::vector<rt::Ref<rt::Toggle>> tab;   // guilds, players
    std::vector<rt::Ref<rt::UiText>> top3;
    std::vector<rt::Ref<rt::UiImage>> top3Badge;
    rt::Ref<rt::UiText> debugId;
    rt::Ref<UI_BoardList> content;
    rt::Ref<UI_BoardRow> myRankPanel;

    CommonLeaderboardParam Param;
    std::optional<Board> LeaderBoard;   // none until it has arrived
    Board members;                      // of his guild
};

struct CommonRewardParam {
    std::string tag;
    RewardAmounts rewardPack;
};

/// Shows what a rank has paid.
class Win_CommonReward : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CommonReward>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void GoToLockerRoom();

    std::vector<rt::Ref<rt::UiBox>> icons;   // both by `RewardAmounts::Kind`
    std::vector<rt::Ref<rt::UiText>> texts;
    rt::Ref<rt::UiImage> avatarImage;
    rt::Ref<StringID> source;
    rt::Ref<rt::Button> closeButton, lockerBtn;
};
