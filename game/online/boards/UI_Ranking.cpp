/*
 * Shows the rankings of players and guilds, global or local. Choosing a tab shows its cached board
 * at once, if there is one, and asks the server for a newer one in either case; both ways end in
 * the same function, which files the board and draws it if its tabs are still chosen. Nothing is
 * loaded until the season's config is there, which is checked on each update. A tap on a row asks
 * for guild details, for a player only after his menu has closed.
 */
#include "game/online/boards/UI_Ranking.h"

#include <algorithm>
#include <map>

#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameData.h"
#include "game/level/activities/Activities.h"
#include "game/net/link/GameConnection.h"
#include "game/net/link/PlayerCenter.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/GameProgress.h"
#include "game/online/WindowID.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/online/guilds/members/Win_GuildDetailInfo.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"

using Common::ViewManager;
namespace WindowID = Common::WindowID;

namespace {

// Boards are kept as the server sent them, without the player's newer values, which are placed
// anew at each showing. Being static, they outlast the window.
rt::Static<std::map<std::pair<RankingMode, RankingRegion>, Board>> rankingCache;

// Null without a guild. The pointer leads into the guild manager's own data, so it is fetched anew
// for each use and not stored.
const Srv::GuildBaseInfo* OwnGuild() {
    return GuildManger::HaveGuild() ? &GuildManger::GetMyGuildInfo()->baseinfo() : nullptr;
}

/// As this device knows him, which may be newer than the server's row.
BoardRow OwnPlayerRow() {
    return {.id = PlayerCenter::MyPlayerId(),
            .name = PZ::GameData::HeroName(),
            .guild = OwnGuild() ? OwnGuild()->name() : "",
            .score = LegendaryMatchManager::Instance().GetTotalScore(),
            .level = GameProgress::Progress()};
}

bool IsScored(const BoardRow& row) {
    return row.score > 0;
}

/// Until somebody has won a legendary match, the level stands where the score would.
void CountByLevel(BoardRow& row) {
    // The level is moved out of the row, which also hides its level group. A level of 1200 with a
    // maximum of 1000 becomes a score of 1000; no level counts as 0.
    row.score =
        std::min<int64_t>(std::exchange(row.level, std::nullopt).value_or(0), PZ::ABTest::MaxSceneId());
}

}   // namespace

void UI_Ranking::Describe(rt::Fields<UI_Ranking>& saved) {
    saved("players", &UI_Ranking::players);
    saved("guilds", &UI_Ranking::guilds);
    saved("global", &UI_Ranking::global);
    saved("local", &UI_Ranking::local);
    saved("seasonEndsText", &UI_Ranking::seasonEndsText);
    saved("list", &UI_Ranking::list);
    saved("myRankPanel", &UI_Ranking::myRankPanel);
    saved("loading", &UI_Ranking::loading);
    saved("noGuilds", &UI_Ranking::noGuilds);
    saved("scoreColumns", &UI_Ranking::scoreColumns);
    saved("levelColumn", &UI_Ranking::levelColumn);
}

void UI_Ranking::Start() {
    const auto chooses = [this](rt::Toggle& tab, auto& current, auto value) {
        tab.Changed.Add({this, [this, &current, value](bool isOn) {
                             // A toggle also reports when it goes off, and only the one that goes
                             // on counts. The exchange stores the new value and yields the old
                             // one, so choosing the current tab again loads nothing.
                             if (isOn && std::exchange(current, value) != value) OnSwitchOn();
                         }});
    };
    chooses(*players, currentMode, RankingMode::Players);
    chooses(*guilds, currentMode, RankingMode::Guilds);
    chooses(*global, currentRegion, RankingRegion::Global);
    chooses(*local, currentRegion, RankingRegion::Local);
    list->Tapped.Add(this, &UI_Ranking::OnClick);
    list->Moved.Add(this, &UI_Ranking::ShowOwnPanel);
    OnSwitchOn();
}

void UI_Ranking::OnSwitchOn() {
    rt::Log::Info("ui_ranking switch on");
    const Activity& season = LegendaryMatchManager::Instance();
    ui::Show(seasonEndsText, false);
    // Without a config this returns before any request, and Update calls it again once the config
    // has come.
    awaitsSeason = !season.HasConfig();
    if (awaitsSeason) return rt::Log::Info("Currnet ranking  cant get config");   // sic
    seasonEndsText->SetString("event_ends_in",
                              {PZ::Utils::FormatRemainingTime(season.Config.endTime, true, false)});

    if (const auto cached = rankingCache->find({currentMode, currentRegion}); cached != rankingCache->end()) {
        // The cached rows bridge the wait; the request below replaces them.
        CacheData(currentMode, currentRegion, cached->second);
    } else {   // the rows of the last tab would pass for those of this one
        list->Show({});
        ui::Show(myRankPanel, false);
        scoreColumns->SetActive(false);
        levelColumn->SetActive(false);
        noGuilds->SetActive(false);
        loading->SetActive(true);
    }
    Request();
}

void UI_Ranking::Update() {
    if (awaitsSeason && LegendaryMatchManager::Instance().HasConfig()) OnSwitchOn();
}

void UI_Ranking::OnSwitchLeave() {
    rt::Log::Info("ui_ranking switch leave");
}

void UI_Ranking::Request() {
    PlayerCenter::TellName();
    // The tabs are captured as they are now, because others may be chosen by the time the answer
    // comes. The type of the answer picks the matching Board::Of.
    const auto file = [this, mode = currentMode, region = currentRegion](const auto& answer) {
        CacheData(mode, region, Board::Of(answer));
    };
    if (currentMode == RankingMode::Players)
        ServerLink::RankingLoadAsync({this, file}, currentRegion == RankingRegion::Global);
    else
        ServerLink::GuildRankingLoadAsync({this, file}, currentRegion == RankingRegion::Global);
}

/// Shows it too, while its tabs are chosen.
void UI_Ranking::CacheData(RankingMode mode, RankingRegion region, Board board) {
    (*rankingCache)[{mode, region}] = board;
    // A late answer is only cached. If the player asked for global players and has moved on to
    // local guilds, his current view is left alone.
    if (mode != currentMode || region != currentRegion) return;
    loading->SetActive(false);
    noGuilds->SetActive(mode == RankingMode::Guilds && board.rows.empty());
    mode == RankingMode::Players ? RefreshAllItems(std::move(board)) : RefreshAllGuildItems(board);
}

/// Only legendary matches score, and only their round has an end.
void UI_Ranking::ShowColumns(bool areScores) {
    scoreColumns->SetActive(areScores);
    levelColumn->SetActive(!areScores);
    ui::Show(seasonEndsText, areScores);
}

void UI_Ranking::RefreshAllItems(Board board) {
    BoardRow player = OwnPlayerRow();
    // This must come before the levels are turned into scores, since placing compares both values.
    board.Place(player);
    // One positive score, his own or that of a row, is enough to show scores for the whole board.
    const bool areScores = player.score > 0 || std::ranges::any_of(board.rows, IsScored);
    ShowColumns(areScores);
    if (!areScores) {
        CountByLevel(player);
        std::ranges::for_each(board.rows, CountByLevel);
    }
    // The panel comes before the list: showing it switches it on, and the list then raises Moved,
    // which hides it again if the own row is in view. It also needs `own` before the board is
    // moved away.
    myRankPanel->Show(player, board.own, true);
    list->Show(std::move(board));
}

void UI_Ranking::RefreshAllGuildItems(const Board& board) {
    ShowColumns(false);
    // Without a guild the panel keeps its old contents, and ShowOwnPanel hides it. A guild that is
    // not listed shows a score of 0.
    if (const Srv::GuildBaseInfo* guild = OwnGuild())
        myRankPanel->Show({.name = guild->name(),
                           .flag = guild->flag(),
                           .score = board.own ? board.rows[*board.own].score : 0},
                          board.own, true);
    list->Show(board);
}

void UI_Ranking::ShowOwnPanel() {
    // Runs at each move of the list, so the pinned row appears as soon as his own scrolls out of
    // view.
    ui::Show(myRankPanel, !list->ShowsOwn() && (currentMode == RankingMode::Players || OwnGuild()));
}

void UI_Ranking::OnClick(const BoardRow& row) {
    // Rows whose board came without ids keep -1, and there is nobody to ask about.
    if (row.id == -1) return;
    if (row.flag) {
        Srv::QueryGuildInfoById query;
        query.set_guildid(row.id);
        return GameConnection::Default().Send(Srv::QUERY_GUILD_INFO_BY_GID, query);
    }
    Common::WindowBase* menu = ViewManager::Instance().OpenWindow(WindowID::Win_RankPlayerMenu);
    if (!menu) return;
    // The id is copied, as the row is gone by the time the menu closes.
    menu->OnWindowClose.Add({this, [playerId = row.id] {
                                 Srv::QueryPlayerGuildInfo query;
                                 query.set_playerid(playerId);
                                 GameConnection::Default().Send(Srv::QUERY_PLAYER_GUILD_INFO, query);
                             }});
}

// Takes up the answers to the query that is sent when a player's menu closes; other messages are
// ignored.
void UI_Ranking::ReceiveGameMessage(const Common::GameMessage& message) {
    if (message.OpCode == Srv::QUERY_PLAYER_GUILD_INFO_FAILED) {
        guilds::Alert("noteaminfo", {.closeOther = true});
    } else if (message.OpCode == Srv::QUERY_PLAYER_GUILD_INFO) {
        Win_GuildDetailInfo::Show(message.Parse<Srv::GuildAllInfo>(), true);
    }
}

// --- Its tabs

void UI_RankingTab::Describe(rt::Fields<UI_RankingTab>& saved) {
    saved("label", &UI_RankingTab::label);
    saved("enable", &UI_RankingTab::enable);
}

void UI_RankingTab::Start() {
    rt::Toggle& toggle = *Get<rt::Toggle>();
    toggle.SetInteractable(enable);
    // A disabled tab gets its shaded label once and no listener, so its color stays.
    if (!enable) return label->SetColor(inks::Chalk.shade);
    toggle.Changed.Add(this, &UI_RankingTab::ChangeLabelColor);
    // The toggle reports changes only, so its first state is applied by hand.
    ChangeLabelColor(toggle.IsOn());
}

void UI_RankingTab::ChangeLabelColor(bool isOn) {
    constexpr rt::Vec2 onItsShadow{10, -10};
    label->SetColor((isOn ? inks::Night : inks::Chalk).color);
    label->Box().SetAnchoredPosition(isOn ? onItsShadow : rt::Vec2{});
}

// --- The menu of a row

void Win_RankPlayerMenu::Describe(rt::Fields<Win_RankPlayerMenu>& saved) {
    saved("showGuildDetail", &Win_RankPlayerMenu::showGuildDetail);
    saved("bg", &Win_RankPlayerMenu::bg);
}

void Win_RankPlayerMenu::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(showGuildDetail);
    const rt::UiBox& screen = *bg->ParentBox();
    // The pointer is measured from the middle of the parent, to match the range below, which is
    // symmetric around 0.
    const rt::Vec2 pointer = screen.PixelToLocal(rt::Input::Pointer()) - screen.Area().Center();
    // On a parent 1080 wide, a menu of 400 has (1080 - 400) / 2 - 24 = 316 to either side, so a
    // pointer at 500 puts it at 316. The lower bound of 0 keeps the limits of the clamp in order
    // when the menu is too wide, and it is then centered.
    const float room = std::max(0.f, (screen.Size().x - bg->Size().x) / 2 - 24);   // it stays on the screen
    bg->SetAnchoredPosition({std::clamp(pointer.x, -room, room), pointer.y});
}
