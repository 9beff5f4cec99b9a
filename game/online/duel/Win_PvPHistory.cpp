/*
 * Fills a window with the player's totals and a list of past duels. On opening it listens for two
 * answers, shows the totals already known, and then sends both requests. The totals are simply
 * overwritten when theirs arrives. The history answer rebuilds the whole list: old rows are
 * destroyed, the entries sorted and cut, and each one becomes a copy of a template row, filled by
 * the helpers at the top.
 */
#include "game/online/duel/Win_PvPHistory.h"

#include <algorithm>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/duel/PvPTierInfo.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpProtoUtil.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/BlockedWordManager.h"
#include "game/ui/texts/StringID.h"
#include "runtime/draw/PageTurn.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"

namespace {

// Serves both as the number asked of the server and as the limit on rows shown.
constexpr int historyLength = 20;

// Nothing is checked for null, so the template row must hold a child of each name used below, with
// a text in it.
rt::UiText& FindText(const rt::Object& row, std::string_view name) {
    return *row.Find(name)->GetBelow<rt::UiText>(true);
}

/// `side`: "my" or "oppo".
void SetTier(const rt::Object& row, const std::string& side, int tier, int subTier, int stars) {
    // Without a sprite the template's own picture stays.
    if (const auto sprite = PvPTierInfo::GetTierSprite(tier, subTier))
        row.Find(side + "Tier")->Get<rt::UiImage>()->SetSprite(sprite);
    const std::string plain = side + "SubTier", elite = plain + "Elite";
    // Just one of the two labels is visible: the sub-tier below EliteTier, the star count from
    // EliteTier upwards. Both are filled either way.
    row.Find(plain)->SetActive(tier < PvPTierInfo::EliteTier);
    row.Find(elite)->SetActive(tier >= PvPTierInfo::EliteTier);
    FindText(row, plain).SetText(PvPTierInfo::GetSubTierText(tier, subTier));
    FindText(row, plain).SetColor(PvPTierInfo::TextColor(tier));
    FindText(row, elite).SetText(PvPTierInfo::EliteCount(stars));
}

/// The computer, and whoever cannot be drawn here, stay grey.
void ShowOpponent(ProfilePic& picture, const Srv::PvpHistoryEntry& entry) {
    if (entry.opponent_is_bot() && !entry.has_opponent_profile()) return;
    if (!entry.has_opponent_profile()) return picture.Refresh(nullptr, true);
    auto profile = PvpProtoUtil::TryToLocalProfile(entry.opponent_profile());
    if (!profile) return;
    if (profile->NationNumber < 1) profile->NationNumber = -1;
    const int ownKit = PZ::GameDataEffective::DefaultTeamAvatarId();
    // A missing club becomes the player's own kit and so also gets the away version below. With
    // own kit 7, an opponent with 0 or 7 wears 7 + AVATAR_INTERVAL, while one with 9 keeps 9.
    if (profile->NationClub < 1) profile->NationClub = ownKit;
    if (profile->NationClub > 0)   // a countryman wears the away kit, as he did in the duel
        profile->ClubChoice = profile->NationClub +
                              (profile->NationClub == ownKit ? PZ::GameDataEffective::AVATAR_INTERVAL : 0);
    picture.Refresh(nullptr, false, &*profile);
}

}   // namespace

void Win_PvPHistory::Describe(rt::Fields<Win_PvPHistory>& saved) {
    saved("closeBtn", &Win_PvPHistory::closeBtn);
    saved("totalWinsText", &Win_PvPHistory::totalWinsText);
    saved("totalScoreText", &Win_PvPHistory::totalScoreText);
    saved("scrollRect", &Win_PvPHistory::scrollRect);
    saved("scrollContent", &Win_PvPHistory::scrollContent);
    saved("recordOrigin", &Win_PvPHistory::recordOrigin);
    saved("empty", &Win_PvPHistory::empty);
}

void Win_PvPHistory::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    // Both subscriptions are made before the requests go out, so no answer can slip by unheard.
    totals = {PvpNet::OnLoadInfo(), this, &Win_PvPHistory::HandleLoadInfo};
    history = {PvpNet::OnHistory(), this, &Win_PvPHistory::HandleHistory};
    const Srv::PvpPlayerStats* known = PvpNet::MyStats();
    // With nothing known yet, the default message shows zeros until the server answers.
    ShowTotals(known ? *known : Srv::PvpPlayerStats::default_instance());
    PvpNet::LoadInfo();
    PvpNet::History(historyLength);
}

void Win_PvPHistory::OnUpdate(float /*deltaTime*/) {
    // Runs until the first history answer, even an empty one, sets hasHistory.
    if (!hasHistory) rt::PageTurn::Wait();
}

void Win_PvPHistory::HandleLoadInfo(const Srv::PvpLoadInfoResponse& answer) {
    ShowTotals(answer.stats());
}

void Win_PvPHistory::ShowTotals(const Srv::PvpPlayerStats& stats) {
    ui::SetText(totalWinsText, std::to_string(stats.total_wins()));
    ui::SetText(totalScoreText, std::to_string(stats.total_match_score()));
}

void Win_PvPHistory::HandleHistory(const Srv::PvpHistoryResponse& answer) {
    // The loop below relies on DestroyNow removing the child at once, as it ends only when the
    // count reaches 0. Clearing first also keeps a second answer from doubling the list.
    hasHistory = true;
    while (scrollContent->ChildCount() > 0) scrollContent->Child(0).DestroyNow();
    // Sorts pointers instead of copying messages; they point into the answer and must not outlive
    // this call.
    std::vector<const Srv::PvpHistoryEntry*> entries;
    for (const Srv::PvpHistoryEntry& entry : answer.entries()) entries.push_back(&entry);
    // Latest end time first, the higher match id breaking ties: (1000, 5), (2000, 3), (2000, 4)
    // come out as (2000, 4), (2000, 3), (1000, 5).
    std::ranges::sort(entries, std::greater(),
                      [](const auto* entry) { return std::pair(entry->end_time_ms(), entry->match_id()); });
    // Cut after sorting, so it is the oldest that drop out.
    if (std::ssize(entries) > historyLength) entries.resize(historyLength);
    for (const auto* entry : entries) CreateRecord(*entry);
    ui::Show(empty, entries.empty());
    // The layout must take in the new rows before the scroll position is set.
    rt::Ui::Rebuild();
    scrollRect->SetPosition({0, 1});
}

void Win_PvPHistory::CreateRecord(const Srv::PvpHistoryEntry& entry) {
    // The template must live outside scrollContent, or HandleHistory would destroy it with the old
    // rows.
    rt::Object& row = recordOrigin->Copy(*scrollContent);
    // The copy is already counted, so the first row is Record1.
    row.SetName(rt::Format("Record{0}", scrollContent->ChildCount()));
    row.SetActive(true);

    BlockedWordManager& words = BlockedWordManager::Instance();
    ui::SetWritten(FindText(row, "myName"), words.MaskBlockedWords(PZ::GameData::HeroName()));
    ui::SetWritten(FindText(row, "oppoName"), entry.opponent_is_bot()
                                                  ? StringLoader::Instance().GetString("pvp_computer")
                                                  : words.MaskBlockedWords(entry.opponent_name()));
    FindText(row, "score").SetText(rt::Format("{0}-{1}", entry.my_score(), entry.opponent_score()));

    const bool isWon = entry.result() == Srv::PVP_RESULT_WIN, isLost = entry.result() == Srv::PVP_RESULT_LOSS;
    // Anything that is neither win nor loss counts as a draw. Only one mark is switched on and
    // none off, so the template needs all three hidden.
    row.Find(isWon ? "win" : isLost ? "lose" : "draw")->SetActive(true);
    if (isLost) row.Find("lose/text")->Get<StringID>()->SetString(PvpProtoUtil::WordsForLoss(entry.reason()));

    // The player's rank is the one held before that duel, not today's.
    SetTier(row, "my", entry.tier_before(), entry.sub_tier_before(), entry.stars_before());
    SetTier(row, "oppo", entry.opponent_tier(), entry.opponent_sub_tier(), entry.opponent_stars());
    row.Find("myProfile")->Get<ProfilePic>()->Refresh();
    ShowOpponent(*row.Find("oppoProfile")->Get<ProfilePic>(), entry);
}
