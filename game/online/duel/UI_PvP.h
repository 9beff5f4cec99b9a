#pragma once

#include <any>
#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Event.h"
#include "game/protocol/DuelVersion.h"
#include "runtime/scene/Component.h"

class PvPTierInfo;
class SpecialPic;
class StringID;
class Win_PvPMatching;
namespace rt {
class Button;
class UiGroup;
class UiText;
}   // namespace rt
namespace Srv {
class PvpGameState;
class PvpHistoryEntry;
class PvpHistoryResponse;
class PvpLoadInfoResponse;
class PvpMatchFound;
class PvpMatchResponse;
class PvpMatchResult;
class PvpNextLevelResponse;
}   // namespace Srv

/// The lobby of the duels: rank, tickets, the search for an opponent, and the way into the match.
///
///     idle -- StartMatch --> searching -- found --> the two meet --> the match's scenes replace the lobby
///
/// Whatever ends a search or a meeting leads through `ReturnToIdle`. The lobby lives as long as its scene: a
/// duel or a chest ends it, and a new one begins idle. What must outlive it is in `PvpTickets` and
/// `PvpLobbyLink`.
class UI_PvP : public rt::Component {
public:
    static constexpr int PvpRuleVersion = DuelVersion::Rules, PvpLevelPoolVersion = DuelVersion::Levels;
    static constexpr float MatchAckTimeoutSeconds = 8;

    static void Describe(rt::Fields<UI_PvP>& saved);

    /// False when there is no lobby.
    static bool TryOpenPvpDebriefing();

private:
    enum class LobbyPendingAction { None, Match, History };

    // The screen: UI_PvP.cpp
    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;
    void Subscribe();
    void Refresh();
    void OnBackKey();
    void OnExit();
    void NameTheLoss();
    void ReturnToMainMenu();
    void OpenHistory();
    bool NotifyPendingAbnormalLoss();
    void TellOfUnseenEnd(const Srv::PvpHistoryEntry& duel);
    void SettleStakedTicket(const Srv::PvpHistoryResponse& history);
    void UpdateLobbyData();
    void HandleLoadInfo(const Srv::PvpLoadInfoResponse& answer);
    void CollectBonus();
    bool OpenChildWindow(std::string_view id, std::any parameter = {}, bool matchWidth = false);
    void Alert(std::string title, std::string content);
    void UpdateChildWindowVisibility();

    // From the search to the result: UI_PvP_Search.cpp
    void StartMatch();
    void SendMatchRequest();
    rt::Routine CoMatchAckTimeout();
    void OpenMatchingWindow();
    static void SetMatchingWeakUi(bool isOn);
    void LogSearchEnd(int type) const;
    void HandleMatchResponse(const Srv::PvpMatchResponse& answer);
    void HandleMatchSendFailed();
    void OnMatchingCancelledByPlayer();
    void ReturnToIdle();
    void Withdraw();
    void DropDuel();
    void HandleMatchFound(const Srv::PvpMatchFound& match);
    void OnMatchSplashOver();
    bool OnRealPvPScenesLoaded(const std::vector<std::string>& scenes, int64_t matchId);
    void HandleGameState(const Srv::PvpGameState& state);
    void HandleNextLevel(const Srv::PvpNextLevelResponse& answer);
    void HandleMatchResult(const Srv::PvpMatchResult& result);
    void OpenDebriefing();
    void OpenDebriefingWindow();

    // Without a link: UI_PvP_Connection.cpp
    void EnsureLobbyCheckConnection();
    void ResolveCheckConnection();
    void HandleServerDisconnected();
    void UpdateNetworkDialog();
    void OnLobbyRetry();
    rt::Routine CoWaitLobbyReconnect();
    void CompleteLobbyRetry();
    void RestartSearch();
    void OnLobbyBackHome();
    void HandleConnectionRestoredAfterResume();
    void HandleReconnectTimedOut();

    rt::Ref<rt::UiGroup> canvasGroup;
    rt::Ref<rt::Button> closeBtn, startBtn, videoStartBtn, tipsBtn, historyBtn;
    rt::Ref<rt::Object> tips;
    rt::Ref<StringID> remain;
    rt::Ref<StringID> refresh;   // its parent shows while a ticket is on its way; the one above is tinted
    rt::Ref<rt::UiText> countText;
    rt::Ref<SpecialPic> pic;
    rt::Ref<PvPTierInfo> tierInfo;

    bool matching = false;       // a request is out, and nobody is found yet
    int64_t foundMatchId = 0;    // from the pairing on
    bool splashActive = false;   // the two meet; the scenes have not been asked for
    bool localMatchCancel = false;
    double startTime = 0;   // of the search; real time
    rt::Ref<Win_PvPMatching> matchingWindow;
    rt::RoutineHandle matchAckTimeout;

    bool checkConnectionShown = false;
    rt::RoutineHandle checkConnectionWait;   // from the retry button until the link is back
    LobbyPendingAction pendingLobbyAction = LobbyPendingAction::None;
    bool returningToMainMenu = false;

    std::set<std::string_view> childWindowIds;
    bool childWindowHidden = false;   // one of them is open, and the panel hidden for it
    bool lobbyDataReady = false;
    double nextLobbyLoadInfoAt = 0;   // real time
    float timer = 0;
    std::vector<Common::Listening> subscriptions;
};
