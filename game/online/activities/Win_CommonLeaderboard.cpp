/*
 * Runs an activity's leaderboard window, for a running or an ended round, and the window that
 * afterwards shows what was paid. `GetLeaderboardParam` turns a config into the parameter,
 * `OnOpen` asks the server, and `OnAnswer` builds the board and shows the parts that fit the
 * round. For an ended round `Claim` grants the reward on the device and marks it as paid, and
 * `SendClaim` tells the server once the save is written. The code that shows or pays the player's
 * own row relies on `OnAnswer` having stopped early when there is none.
 */
#include "game/online/activities/Win_CommonLeaderboard.h"

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/SceneHelper.h"
#include "game/net/activities/ActivityConfig.h"
#include "game/net/activities/ActivityRequests.h"
#include "game/net/activities/ActivitySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/online/WindowID.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "runtime/draw/PageTurn.h"
#include "runtime/tween/Tween.h"

CommonLeaderboardParam GetLeaderboardParam(const ActivityConfig& config) {
    struct Look {
        std::string_view tag;
        const char *theme, *score;
        Ink ink;
    };
    // A further activity needs a row here, since the search below counts on finding its tag.
    static constexpr Look looks[] = {
        {"carnival", "theme_carnival", "score_mask", inks::Claret},
        {"legendary_match", "theme_legendarymatch", "score_trophy", inks::Teal},
        {"star_tournament", "theme_startournament", "score_star", inks::Bottle},
        {"team_tournament", "theme_teamtournament", "score_star", inks::Royal},
    };
    const Look& look = *std::ranges::find(looks, config.Tag, &Look::tag);
    // `id` and `endTime` describe the running round. Whoever wants an ended one replaces `id` and
    // sets `settled`, as `UI_Activity` does.
    return {.tag = config.Tag,
            .themeSprite = look.theme,
            .scoreSprite = look.score,
            .themeColor = look.ink,
            .leaderboardCode = config.CodeLeaderboard,
            .claimCode = config.CodeClaim,
            .forceSettleCode = config.CodeForceSettle,
            .bTeam = config.CodeLoad == Srv::TEAM_TOURNAMENT_LOAD,
            .id = config.id,
            .endTime = config.endTime};
}

void Win_CommonLeaderboard::Describe(rt::Fields<Win_CommonLeaderboard>& saved) {
    using Self = Win_CommonLeaderboard;
    saved("title", &Self::title);
    saved("note", &Self::note);
    saved("bgImage", &Self::bgImage);
    saved("themeImage", &Self::themeImage);
    saved("itemImage", &Self::itemImage);
    saved("closeBtn", &Self::closeBtn);
    saved("claimBtn", &Self::claimBtn);
    saved("tabs", &Self::tabs);
    saved("tab", &Self::tab);
    saved("settledUI", &Self::settledUI);
    saved("top3", &Self::top3);
    saved("top3Badge", &Self::top3Badge);
    saved("header", &Self::header);
    saved("rewardTitle", &Self::rewardTitle);
    saved("content", &Self::content);
    saved("myRankPanel", &Self::myRankPanel);
    saved("notListed", &Self::notListed);
    saved("joinHint", &Self::joinHint);
    saved("loading", &Self::loading);
    saved("debugId", &Self::debugId);
    saved("debugSettle", &Self::debugSettle);
}

void Win_CommonLeaderboard::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // Must come before the theme and the request, which both read `Param`.
    Param = ParameterAs<CommonLeaderboardParam>(parameter);
    ShowTheme();
    closeBtn->Clicked.Add(this, &Win_CommonLeaderboard::OnCloseButton);
    claimBtn->Clicked.Add(this, &Win_CommonLeaderboard::Claim);
    debugSettle->Clicked.Add(this, &Win_CommonLeaderboard::ForceSettle);
    content->Moved.Add(this, &Win_CommonLeaderboard::ShowOwnPanel);
    // Listening to the first tab is enough: when it goes off, the other one has been chosen. On
    // shows the teams, off the members of the player's own team.
    tab.at(0)->Changed.Add(
        {this, [this](bool isOn) { isOn ? RefreshLeaderboard() : RefreshSubLeaderboard(); }});
    ActivityRequests::ActivityGetLeaderboardAsync(Param.id, Param.leaderboardCode,
                                                  {this, &Win_CommonLeaderboard::OnAnswer});
}

void Win_CommonLeaderboard::OnUpdate(float /*deltaTime*/) {
    // Asked for again on each update until `OnAnswer` has set the board.
    if (!LeaderBoard) rt::PageTurn::Wait();
}

void Win_CommonLeaderboard::ShowTheme() {
    title->SetString(Param.tag);
    bgImage->SetColor(Param.themeColor.color);
    themeImage->SetColor(Lerp(Param.themeColor.color, Param.themeColor.shade, 0.55f));
    themeImage->SetSprite(FlagHelper::GetSprite("Boards", Param.themeSprite));
    itemImage->SetSprite(FlagHelper::GetSprite("Boards", Param.scoreSprite));
}

void Win_CommonLeaderboard::OnAnswer(const Srv::CommonActivityLeaderboard& answer) {
    // The answer may arrive after the window was closed.
    if (!IsOpen()) return;
    loading->SetActive(false);
    ui::Show(debugSettle, ActivityConfig::DebugMode() == 1);
    debugId->SetText(std::to_string(Param.id));
    LeaderBoard = Param.bTeam ? Board::TeamsOf(answer) : Board::PlayersOf(answer, false);
    const std::optional<int> own = LeaderBoard->own;
    // Only a running round stores its rank, with -1 for none. An ended round has the same tag and
    // would overwrite it. The countdown is likewise only for a running round, since an ended one
    // uses `note` for the rank.
    if (!Param.settled) {
        ActivitySave::SaveLeaderboardRank(Param.tag, own.value_or(-1));
        StartCoroutine(AutoRefresh());
    }
    // Everything further down reads the player's own row. Without one no tabs, list or claim
    // button are switched on, and closing the window does the claiming.
    if (!own) {
        notListed->SetActive(true);
        return joinHint->SetString("join_" + Param.tag);
    }

    header->SetActive(true);
    tabs->SetActive(Param.bTeam);
    if (Param.bTeam) members = Board::PlayersOf(answer, true);
    if (Param.settled) {
        ShowPodium();
        // `own` counts from 0, so the top row reads as rank 1.
        note->SetString(Param.bTeam ? "your_team_rank" : "your_rank", {*own + 1});
        ui::Show(claimBtn, true);
    }
    RefreshLeaderboard();
}

void Win_CommonLeaderboard::ShowPodium() {
    settledUI->SetActive(true);
    // With fewer rows than places the remaining places are left as they are: two rows fill two of
    // three.
    for (size_t place = 0; place < std::min(top3.size(), LeaderBoard->rows.size()); ++place) {
        const BoardRow& row = LeaderBoard->rows[place];
        guilds::ShowName(top3[place], row.name);
        ui::Show(top3Badge.at(place), row.flag.has_value());
        if (row.flag) top3Badge[place]->SetSprite(FlagHelper::GetGuildBadge(*row.flag));
    }
}

/// A row of his own needs no place below the list while the list shows it.
void Win_CommonLeaderboard::ShowOwnPanel() {
    ui::Show(myRankPanel, LeaderBoard && LeaderBoard->own && !content->ShowsOwn());
}

void Win_CommonLeaderboard::ShowRows(const Board& board) {
    // The heading appears as soon as one row pays something; a row without a reward counts like
    // one whose amounts are all empty.
    rewardTitle->SetActive(std::ranges::any_of(board.rows, [](const BoardRow& row) {
        return row.reward.value_or(RewardAmounts()) != RewardAmounts();
    }));
    content->Show(board);
}

/// Of a guild's reward each member gets what stands there.
void Win_CommonLeaderboard::RefreshLeaderboard() {
    // `own` is the player's rank and at the same time the index of his row. It is set whenever
    // this runs, because `OnAnswer` returns before the tabs are shown and before its own call when
    // there is no rank.
    myRankPanel->Show(LeaderBoard->rows[*LeaderBoard->own], LeaderBoard->own, true);
    ShowRows(*LeaderBoard);
}

void Win_CommonLeaderboard::RefreshSubLeaderboard() {
    ShowRows(members);
}

rt::Routine Win_CommonLeaderboard::AutoRefresh() {
    // Has no end of its own; it runs as a routine of this window.
    for (;;) {
        note->SetString("event_ends_in", {PZ::Utils::FormatRemainingTime(Param.endTime, true, false)});
        co_await rt::Seconds(1);
    }
}

/// Pays without waiting for the server. When the claim is lost the round is offered again, and pays nothing.
void Win_CommonLeaderboard::Claim() {
    if (!IsOpen()) return;
    // A copy, because it is still needed after `Close`.
    std::optional<RewardAmounts> reward = LeaderBoard->rows[*LeaderBoard->own].reward;
    // If round 7 was paid but its claim got lost, it is offered again. Then `isDue` is false:
    // nothing is granted and no reward window opens, but the claim is sent once more.
    const bool isDue = reward && !ActivitySave::IsRankPaid(Param.tag, Param.id);
    if (isDue) {
        reward->Grant(Param.tag);
        // Follows the grant without a wait in between and before `SendClaim`, whose routine waits
        // for the save, so that reward and mark are written before the server hears of the claim.
        ActivitySave::SetRankPaid(Param.tag, Param.id);
    }
    SendClaim();
    // Copied for the next window, since `Param` belongs to this one, which closes first.
    const std::string tag = Param.tag;
    Close();
    if (isDue)
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_CommonReward,
                                                   CommonRewardParam{tag, *reward});
}

/// The server never offers a round again that it knows as claimed. So the disk has the reward first;
/// otherwise it is silent, and the round comes back.
static rt::Routine ClaimOnceWritten(std::string tag, int id, Srv::OpCode claimCode) {
    co_await PlayerSetting::UntilWritten();
    if (PlayerSetting::IsWriteFailing()) co_return;
    const auto log = [tag, id](const Srv::CommonActivityClaimResult& result) {
        rt::Log::Info("{0} {1} claim result {2}", tag, id, result.success());
    };
    ActivityRequests::ActivityClaim(id, claimCode, {nullptr, log});
}

/// Also when the window has closed by then.
void Win_CommonLeaderboard::SendClaim() const {
    rt::StartRoutine(ClaimOnceWritten(Param.tag, Param.id, Param.claimCode));
    // Takes the round off the menu entry's list at once, without waiting for the disk or the
    // server.
    Param.onClaimed();
}

/// Without a rank there is nothing to come back for.
void Win_CommonLeaderboard::OnCloseButton() {
    if (!IsOpen()) return;
    // Before the answer has come nobody knows whether there is a rank, so nothing is claimed. A
    // player who has a rank and closes without claiming keeps the round, and the menu entry can
    // open it again.
    if (Param.settled && LeaderBoard && !LeaderBoard->own) SendClaim();
    Close();
}

void Win_CommonLeaderboard::ForceSettle() {
    ActivityRequests::ActivityForceSettle(Param.id, Param.forceSettleCode);
    Close();
}

// --- The reward

void Win_CommonReward::Describe(rt::Fields<Win_CommonReward>& saved) {
    saved("icons", &Win_CommonReward::icons);
    saved("texts", &Win_CommonReward::texts);
    saved("avatarImage", &Win_CommonReward::avatarImage);
    saved("source", &Win_CommonReward::source);
    saved("closeButton", &Win_CommonReward::closeButton);
    saved("lockerBtn", &Win_CommonReward::lockerBtn);
}

// For an avatar `amount` is its id and not a number of pieces, hence the fixed text: avatar 12
// gives "×1", while 12 medals give "+12".
static std::string AmountAsText(int kind, int amount) {
    if (kind == RewardAmounts::Medal) return rt::Format("+{0}", amount);
    if (kind == RewardAmounts::Energy)
        return rt::Format("+{0}{1}", amount, StringLoader::Instance()["minute"]);
    return kind == RewardAmounts::Avatar ? "×1" : rt::Format("×{0}", amount);
}

void Win_CommonReward::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto [tag, paid] = ParameterAs<CommonRewardParam>(parameter);
    source->SetString(tag);
    CloseOnClick(closeButton);
    lockerBtn->Clicked.Add(this, &Win_CommonReward::GoToLockerRoom);
    ui::Show(lockerBtn, paid[RewardAmounts::Avatar] > 0);
    // The value is the avatar's id, and 0 means that none was won.
    if (const int avatar = paid[RewardAmounts::Avatar])
        avatarImage->SetSprite(AvatarManager::Instance().GetSpriteById(avatar));

    std::vector<rt::UiBox*> shown;
    // `icons` and `texts` are indexed by kind, so both need an entry for each, also for those that
    // stay hidden here.
    for (int kind = 0; kind < RewardAmounts::Count; ++kind) {
        ui::Show(icons.at(kind), paid[kind] > 0);
        texts.at(kind)->SetText(AmountAsText(kind, paid[kind]));
        if (paid[kind] > 0) shown.push_back(icons[kind].Get());
    }
    constexpr float step = 150;
    // Centres the icons around 0: two stand at -75 and 75, three at -150, 0 and 150. They pop up
    // one after the other, at 0.1, 0.25 and 0.4 seconds. Each takes 0.3 seconds, so the next
    // begins while the last is still shrinking back.
    float x = step / 2 * (1 - static_cast<float>(shown.size())), delay = 0.1f;
    for (rt::UiBox* icon : shown) {
        icon->SetAnchoredPosition({x, 0});
        rt::Sequence()
            .AppendPause(delay)
            .Append(rt::ScaleTo(icon->Owner(), 1.5f, 0.2f).SetEase(rt::Ease::InExpo))
            .Append(rt::ScaleTo(icon->Owner(), 1, 0.1f));
        x += step;
        delay += 0.15f;
    }
    // Up to three icons are enlarged. The scale goes to the parent, because the animations above
    // set that of the icons themselves, and this way the gaps grow too, from 150 to 255. All icons
    // must therefore share the parent of the first.
    const float size = shown.size() > 3 ? 1 : 1.7f;   // a few may be larger
    icons[0]->Owner().Parent()->Place().SetLocalScale({size, size, 1});
}

void Win_CommonReward::GoToLockerRoom() {
    if (!IsOpen()) return;
    Close();
    SceneHelper::SwitchToLockerRoom();
}
