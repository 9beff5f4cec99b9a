/*
 * Runs the lobby's screen: tickets, rank, season, history and the windows over it. `Start`
 * subscribes to the server's messages and asks for the rank; the answer sets `lobbyDataReady`, on
 * which chests and the settling of a staked ticket wait. `Update` does the slow work at every
 * `lobbyTick`, but checks covering windows, the back key and chests in each frame. `matching` and
 * `foundMatchId` say how far a duel has come, and decide what is shown and what leaving means.
 */
#include "game/online/duel/UI_PvP.h"

#include <algorithm>

#include "game/avatar/collection/TourChestManager.h"
#include "game/duel/PvPTierInfo.h"
#include "game/duel/PvpFlags.h"
#include "game/duel/PvpLobbyLink.h"
#include "game/duel/PvpLocalResume.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpTickets.h"
#include "game/duel/Win_QuitPvPConfirm.h"
#include "game/foundation/windows/BackKey.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/link/ServerLink.h"
#include "game/online/WindowID.h"
#include "game/online/duel/PvPMatchTimelinePlayer.h"
#include "game/online/duel/SpecialPic.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"
#include "runtime/ui/Canvas.h"

namespace {

constexpr float lobbyTick = 0.5f, lobbyAsksEvery = 3;   // seconds
constexpr int duelsInHistory = 20;                      // that the server keeps

rt::Static<rt::Ref<UI_PvP>> activeInstance;

}   // namespace

void UI_PvP::Describe(rt::Fields<UI_PvP>& saved) {
    saved("canvasGroup", &UI_PvP::canvasGroup);
    saved("closeBtn", &UI_PvP::closeBtn);
    saved("startBtn", &UI_PvP::startBtn);
    saved("videoStartBtn", &UI_PvP::videoStartBtn);
    saved("tipsBtn", &UI_PvP::tipsBtn);
    saved("tips", &UI_PvP::tips);
    saved("historyBtn", &UI_PvP::historyBtn);
    saved("remain", &UI_PvP::remain);
    saved("refresh", &UI_PvP::refresh);
    saved("countText", &UI_PvP::countText);
    saved("pic", &UI_PvP::pic);
    saved("tierInfo", &UI_PvP::tierInfo);
}

bool UI_PvP::TryOpenPvpDebriefing() {
    if (!*activeInstance || !(*activeInstance)->IsActiveAndEnabled()) return false;
    (*activeInstance)->OpenDebriefingWindow();
    return true;
}

// --- Life

void UI_PvP::Created() {
    // The lobby that is already active stays the registered one; `Destroyed` of the second then
    // leaves the shared state alone.
    if (*activeInstance && (*activeInstance)->IsActiveAndEnabled()) {
        rt::Log::Warning("[PvP] duplicate UI_PvP detected, disable the new one");
        return Owner().SetActive(false);
    }
    *activeInstance = this;
    Common::ViewManager::Instance().CloseAllWindow(false);
}

void UI_PvP::Start() {
    std::ignore = PZ::GameDataEffective::SetupForPvP();   // for the nation's kit and the music
    closeBtn->Clicked.Add(this, &UI_PvP::OnExit);
    rt::AppLife::Closing().Add(this, &UI_PvP::NameTheLoss);
    startBtn->Clicked.Add(this, &UI_PvP::StartMatch);
    tipsBtn->Clicked.Add({this, [this] { ui::Show(tips, true); }});
    historyBtn->Clicked.Add(this, &UI_PvP::OpenHistory);
    videoStartBtn->Get<RewardWithVideo>()->OnVideoSucceed.Add({this, [this](bool) {
                                                                   PvpTickets::AddForVideo();
                                                                   Refresh();
                                                               }});
    // Comes before `Refresh`, so the first count shown includes the ticket given back.
    PvpTickets::RefundPendingMatchTicket();   // the game was closed during a search
    Refresh();
    pic->Refresh();
    ui::Show(tierInfo, false);
    Subscribe();

    // With a ticket still staked the server's history decides first, and `TellOfUnseenEnd` speaks
    // of the loss, if there was one.
    if (PvpTickets::StakedMatch() == 0) NotifyPendingAbnormalLoss();
    // Taken and cleared in one step, so that the next lobby does not tell it again.
    if (std::exchange(PvpLobbyLink::Now().HasServerFailed, false)) Alert("pvp_title", "pvp_server_failed");
    nextLobbyLoadInfoAt = rt::Clock::RealTime() + lobbyAsksEvery;
    // Held until the rank arrives in `HandleLoadInfo`, or until the lobby is destroyed without it.
    PvpNet::SetWeakHintHold(true);
    PvpNet::LoadInfo();
    SoundEffect::Instance().PlayBGM();
    if (const std::string toast = std::exchange(PvpLobbyLink::Now().PendingToast, {}); !toast.empty())
        Win_NoConnection::Show(toast, true);
}

void UI_PvP::Subscribe() {
    const auto listen = [this](auto& event, auto handler) {
        subscriptions.emplace_back(event, this, handler);
    };
    listen(PvpNet::OnMatchResponse(), &UI_PvP::HandleMatchResponse);
    listen(PvpNet::OnMatchFound(), &UI_PvP::HandleMatchFound);
    listen(PvpNet::OnGameState(), &UI_PvP::HandleGameState);
    listen(PvpNet::OnNextLevel(), &UI_PvP::HandleNextLevel);
    listen(PvpNet::OnMatchResult(), &UI_PvP::HandleMatchResult);
    listen(PvpNet::OnReconnectTimedOut(), &UI_PvP::HandleReconnectTimedOut);
    listen(PvpNet::OnLoadInfo(), &UI_PvP::HandleLoadInfo);
    listen(PvpNet::OnHistory(), &UI_PvP::SettleStakedTicket);
    listen(PvpNet::OnMatchSendFailed(), &UI_PvP::HandleMatchSendFailed);
    listen(ServerLink::GameServerDisconnected(), &UI_PvP::HandleServerDisconnected);
    listen(ServerLink::ConnectionRestoredAfterResume(), &UI_PvP::HandleConnectionRestoredAfterResume);
}

void UI_PvP::Destroyed() {
    if (activeInstance->Get() != this) return;
    SetMatchingWeakUi(false);
    PvpNet::SetWeakHintHold(false);
}

void UI_PvP::Update() {
    if ((timer += rt::Clock::DeltaTime()) > lobbyTick) {
        timer = 0;
        Refresh();
        UpdateNetworkDialog();
        UpdateLobbyData();
    }
    const bool wasCovered = childWindowHidden;   // that window may have taken this frame's back key
    UpdateChildWindowVisibility();
    // Neither searching nor paired, yet not interactable: the lobby is on its way to another
    // scene, and the back key must not start a second switch.
    const bool isBusy = foundMatchId == 0 && !matching && !canvasGroup->isInteractable;
    // `TakeBackBelow` is asked last, so the key is taken only when the lobby will act on it.
    if (!wasCovered && !isBusy && Common::TakeBackBelow()) OnBackKey();
    // A chest waits until the player is at leisure: it takes the lobby away.
    if (lobbyDataReady && canvasGroup->isInteractable && canvasGroup->blocksRays) CollectBonus();
}

void UI_PvP::Refresh() {
    const std::string seasonLeft = PZ::PvpFlags::PvpRemain();
    ui::Show(ui::ParentOf(remain), !seasonLeft.empty());
    // A leading minus marks a season that is over, and then neither start button shows. An empty
    // text hides the whole line.
    const bool isOver = seasonLeft.starts_with('-');
    remain->SetString(isOver ? "end" : "event_ends_in", {seasonLeft});
    const std::string wait = PZ::PvpFlags::PvpCDRemain();   // before the count: it may add a ticket
    refresh->SetString(wait.starts_with('-') ? "pvp_next_ticket_online" : "pvp_next_ticket", {wait});

    const int count = PvpTickets::Count(), cap = PZ::ABTest::PvpPlayLimitMaxCount();
    countText->SetText(rt::Format("{0}/{1}", count, cap));
    rt::Object& refill = *refresh->Owner().Parent();
    // Example with a cap of 5: at 2 the wait for the next ticket shows on orange, and at 5 it is
    // hidden and the plate is mint.
    refill.SetActive(count < cap);
    refill.Parent()->Get<rt::UiGraphic>()->SetColor((count < cap ? inks::Orange : inks::Mint).color);
    // At most one of the two shows: the start button from one ticket on, the video button at none.
    ui::Show(startBtn, count > 0 && !matching && !isOver);
    ui::Show(videoStartBtn, count < 1 && !matching && !isOver);
    // Only the button is locked during a search; the back key still reaches `OnExit` and cancels
    // it.
    closeBtn->SetInteractable(!matching);
}

// --- Leaving

void UI_PvP::OnBackKey() {
    // The first press only closes the tips, if they are open.
    ui::IsShown(tips) ? ui::Show(tips, false) : OnExit();
}

// What leaving means depends on the state: once paired it asks first, and `Withdraw` runs only
// through that window; during a search it ends the search and stays in the lobby; otherwise it
// goes to the main menu.
void UI_PvP::OnExit() {
    if (foundMatchId != 0) {
        OpenChildWindow(Common::WindowID::Win_QuitPvPConfirm, rt::Delegate<>(this, &UI_PvP::Withdraw), true);
        return;
    }
    if (matching) {
        OnMatchingCancelledByPlayer();
        return LogSearchEnd(0);
    }
    PvPMatchTimelinePlayer::UnloadIfAny();
    ReturnToMainMenu();
}

/// Closing the window costs the ticket, too.
void UI_PvP::NameTheLoss() {
    // The game closes unhindered when nobody is paired, when the question is already open, or when
    // withdrawing costs nothing.
    if (foundMatchId == 0 || Win_QuitPvPConfirm::Current() || !PvpNet::WithdrawingCosts()) return;
    OnExit();
    Win_QuitPvPConfirm* question = Win_QuitPvPConfirm::Current();
    // `KeepOpen` comes only after this check: if the question could not be opened, the player
    // would be kept in a game that asks him nothing.
    if (!question) return;
    question->endsGame = true;
    rt::AppLife::KeepOpen();
}

void UI_PvP::ReturnToMainMenu() {
    returningToMainMenu = true;
    PZ::GameDataEffective::Now().RealPvP = false;
    // Makes `Update` treat the lobby as busy: no back key and no chest until the scene has
    // changed.
    canvasGroup->isInteractable = false;
    ResolveCheckConnection();
    PvpNet::ClearWeakNetwork();
    SceneHelper::SwitchToMainMenu();
    SoundEffect::Instance().Play(SoundID::cancel);
    SoundEffect::Instance().PlayBGM();
}

// --- Rank, chests and history

/// Whoever looks on while the server is started anew has his link again before he taps.
void UI_PvP::UpdateLobbyData() {
    // Looked at once per `lobbyTick`, so the 3 seconds can become about 3.5.
    if (matching || foundMatchId != 0 || PvpNet::Session().IsOpen() ||
        rt::Clock::RealTime() < nextLobbyLoadInfoAt)
        return;
    nextLobbyLoadInfoAt = rt::Clock::RealTime() + lobbyAsksEvery;
    // With a dead link this turn only mends it; the rank is asked for at a later one. Once the
    // rank is there, later turns just keep the link alive.
    if (!ServerLink::IsConnectionAlive()) return ServerLink::EnsureConnection();
    if (!lobbyDataReady) PvpNet::LoadInfo();
}

void UI_PvP::HandleLoadInfo(const Srv::PvpLoadInfoResponse& answer) {
    // `lobbyDataReady` stays as it was, so if no rank has come yet, `UpdateLobbyData` asks again.
    if (!answer.has_stats()) return;
    const Srv::PvpPlayerStats& stats = answer.stats();
    ui::Show(tierInfo, true);
    tierInfo->Set(stats.tier_id(), stats.sub_tier(), stats.stars(), stats.reward_points(),
                  stats.reward_points_per_star());
    lobbyDataReady = true;
    PvpNet::SetWeakHintHold(false);
    PZ::GameDataEffective::Now().PvPQuit = false;
    // Only now, for `SettleStakedTicket` compares the history with the number of duels in these
    // stats.
    if (PvpTickets::StakedMatch() != 0) PvpNet::History(duelsInHistory);
}

/// Of a duel whose end this game has not heard. The server ends it when a lobby asks for the rank, and lists
/// all that count: what is missing was void.
void UI_PvP::SettleStakedTicket(const Srv::PvpHistoryResponse& history) {
    const int64_t duel = PvpTickets::StakedMatch();
    const Srv::PvpPlayerStats* stats = PvpNet::MyStats();
    if (duel == 0 || !lobbyDataReady || matching || foundMatchId != 0) return;
    const int played = stats->total_wins() + stats->total_draws() + stats->total_losses();
    // Example: after 7 duels all 7 must be listed, after 50 only the last 20. In a shorter list
    // the duel might be missing merely because fewer were asked for, and would wrongly pass as
    // void.
    if (history.entries_size() < std::min(played, duelsInHistory))
        return;   // the answer to a shorter question
    const auto entry = std::ranges::find(history.entries(), duel, &Srv::PvpHistoryEntry::match_id);
    const bool isVoid = entry == history.entries().end();
    PvpTickets::SettleStakedTicket(duel, isVoid);
    if (!isVoid) return TellOfUnseenEnd(*entry);
    // A void duel is no loss: the one noted on this device is dropped, or it would be told of
    // later.
    std::ignore = PvpLocalResume::ConsumePendingLoss();
    Alert("pvp_title", "pvp_server_failed");
    Refresh();
}

/// The chest's screen comes back to a new lobby, which asks for the next one.
void UI_PvP::CollectBonus() {
    if (!TourChestManager::Instance().HasPvpRankBonus()) return;
    // Also keeps `Update` from coming here again in the next frames, before the scene has changed.
    canvasGroup->isInteractable = false;
    UI_OpenTourChest::Prepare(
        {.SceneId = 1, .ChestType = ChestType::PvPSpecial, .TourChestCallback = [](bool isBonus) {
             return TourChestManager::Instance().ClaimChallengeReward(1, isBonus, ChestType::PvPSpecial);
         }});
    SceneHelper::SwitchToOpenTourChest();
}

// True when the player was told. The loss is consumed, so it is told once, whoever asks first.
bool UI_PvP::NotifyPendingAbnormalLoss() {
    PvpLocalResume::CheckOnLaunch();
    const auto loss = PvpLocalResume::ConsumePendingLoss();
    if (!loss) return false;
    rt::Log::Warning("PvP: previous match {0} was interrupted, counted as local loss", loss->matchId);
    Alert("pvp_title", "pvp_abnormal_exit_loss");
    return true;
}

/// Whoever has given up knows it.
void UI_PvP::TellOfUnseenEnd(const Srv::PvpHistoryEntry& duel) {
    // The server's result outweighs the loss noted on this device, which is dropped without a
    // word.
    if (duel.result() != Srv::PVP_RESULT_LOSS) {   // near the whistle the score decides, also without him
        std::ignore = PvpLocalResume::ConsumePendingLoss();
        return;
    }
    // The device's own note comes first, so one duel does not bring two messages. Without it, only
    // a loss by a broken link is told, and the text depends on whether a star was lost.
    if (NotifyPendingAbnormalLoss()) return;
    if (duel.reason() == Srv::PVP_END_DISCONNECT || duel.match_id() == PvpLobbyLink::Now().LeftCutOff)
        Alert("pvp_title", duel.star_delta() < 0 ? "pvp_line_loss_star" : "pvp_line_loss");
}

void UI_PvP::OpenHistory() {
    if (ServerLink::IsConnectionAlive()) {
        OpenChildWindow(Common::WindowID::Win_PvPHistory);
    } else {
        // Remembered while the link is being restored, so that the retry knows what the player
        // wanted.
        pendingLobbyAction = LobbyPendingAction::History;
        EnsureLobbyCheckConnection();
    }
}

// --- Windows over the panel

bool UI_PvP::OpenChildWindow(std::string_view id, std::any parameter, bool matchWidth) {
    // An id is remembered only if its window did open. The set keeps views, not copies, so `id`
    // must outlive the lobby, as a constant does.
    if (!Common::ViewManager::Instance().OpenWindow(
            id, {.parameter = std::move(parameter), .alwaysMatchWidth = matchWidth}))
        return false;
    childWindowIds.insert(id);
    // Hides the panel at once, not only at the next `Update`.
    UpdateChildWindowVisibility();
    return true;
}

void UI_PvP::Alert(std::string title, std::string content) {
    OpenChildWindow(
        Common::WindowID::Win_AlertBox,
        Win_AlertBox::AlertBoxParameter{.Title = std::move(title), .Content = std::move(content)});
}

void UI_PvP::UpdateChildWindowVisibility() {
    // Ids stay in the set after their windows close; the panel comes back when none of them is
    // open.
    childWindowHidden = std::ranges::any_of(
        childWindowIds, [](std::string_view id) { return Common::ViewManager::Instance().IsWindowOpen(id); });
    const bool isVisible = !childWindowHidden && !matching && foundMatchId == 0;
    // `isInteractable` is left alone here: it is what marks a change of scene, and setting it
    // would undo that.
    canvasGroup->alpha = isVisible ? 1 : 0;
    canvasGroup->blocksRays = isVisible;
}
