#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/net/link/GameMsgListener.h"
#include "game/online/boards/UI_BoardList.h"
#include "game/ui/controls/ISwitchedPanel.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

enum class RankingMode { Players, Guilds };
enum class RankingRegion { Global, Local };

/// The main menu's tab of boards: players by their legendary matches of this week, guilds by their members'
/// levels. The last answer for each board is kept for the whole run and shown until a new one comes.
class UI_Ranking : public rt::Component, public ISwitchedPanel, public IReceiveGameMessage {
public:
    static void Describe(rt::Fields<UI_Ranking>& saved);

    void OnSwitchOn() override;
    void OnSwitchLeave() override;
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void Start() override;
    void Update() override;
    void Request();
    void CacheData(RankingMode mode, RankingRegion region, Board board);
    void ShowColumns(bool areScores);
    void RefreshAllItems(Board board);
    void RefreshAllGuildItems(const Board& board);
    void OnClick(const BoardRow& row);
    void ShowOwnPanel();

    rt::Ref<rt::Toggle> players, guilds, global, local;
    rt::Ref<StringID> seasonEndsText;
    rt::Ref<UI_BoardList> list;
    rt::Ref<UI_BoardRow> myRankPanel;   // also for his guild
    rt::Ref<rt::Object> loading, noGuilds;
    rt::Ref<rt::Object> scoreColumns;   // heads of level and score,
    rt::Ref<rt::Object> levelColumn;    // or of the level alone: a guild counts its members'
    bool awaitsSeason = false;          // the server has yet to tell of it
    RankingMode currentMode = RankingMode::Players;
    RankingRegion currentRegion = RankingRegion::Global;
};

/// Beside a toggle that is a tab: its words follow its plate.
class UI_RankingTab : public rt::Component {
public:
    static void Describe(rt::Fields<UI_RankingTab>& saved);

private:
    void Start() override;
    void ChangeLabelColor(bool isOn);

    rt::Ref<rt::UiText> label;
    bool enable = true;
};

/// Opens where a player's row was tapped. Whoever opened it acts when it closes, by whatever means.
class Win_RankPlayerMenu : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_RankPlayerMenu>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> showGuildDetail;
    rt::Ref<rt::UiBox> bg;
};
