/*
 * Runs one chapter: a row for each match, the reward with its rule, and one button to play, play
 * after a video, or restart. The rows are made once on opening; RefreshInfos and RefreshRemain
 * then bring them and the buttons in line with ChampionRoad::NextMatch. While the window is open
 * the shared game context is in instance mode, and closing resets it unless a match follows. Due
 * rewards are handed out last, one after another, with chests continuing through a callback.
 */
#include "game/events/road/Win_MatchInfoInstance.h"

#include "game/avatar/collection/BadgeList.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/events/WindowID.h"
#include "game/events/ladder/Ladder.h"
#include "game/events/road/UI_RoadClub.h"
#include "game/events/road/Win_ChapterInfoInstance.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/events/ChampionRoad.h"
#include "game/net/save/GameProgress.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/LayoutParts.h"

void Win_MatchInfoInstance::Describe(rt::Fields<Win_MatchInfoInstance>& saved) {
    using Self = Win_MatchInfoInstance;
    saved.Inherit<EventScreen>();
    saved("infoBtn", &Self::infoBtn);
    saved("playBtn", &Self::playBtn);
    saved("videoPlayBtn", &Self::videoPlayBtn);
    saved("restartBtn", &Self::restartBtn);
    saved("bag", &Self::bag);
    saved("subTitle", &Self::subTitle);
    saved("rule", &Self::rule);
    saved("timeText", &Self::timeText);
    saved("scrollRect", &Self::scrollRect);
    saved("sliderContent", &Self::sliderContent);
    saved("template", &Self::rowTemplate);
    saved("slider", &Self::slider);
    saved("reward", &Self::reward);
    saved("badge", &Self::badge);
    saved("picture", &Self::picture);
}

void Win_MatchInfoInstance::OnOpen(const std::any& parameter) {
    EventScreen::OnOpen(parameter);
    seasonId = ParameterAs<int>(parameter);
    PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    context.InInstance = true;   // chests are looked up by the mode
    context.InstanceJustFinished = context.InstanceQuit = false;

    subTitle->SetString("champion_road_chap" + std::to_string(seasonId));
    picture->Show(seasonId);
    // Has to precede RefreshInfos, PlaceRoad and RefreshRemain, which all take the number of
    // matches from infos.
    AddRows();
    RefreshInfos();
    PlaceRoad();
    ShowReward();
    infoBtn->Clicked.Add(
        this, [] { Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_InstanceInfo); });
    playBtn->Clicked.Add(this, &Win_MatchInfoInstance::StartMatch);
    videoPlayBtn->Get<RewardWithVideo>()->OnVideoSucceed.Add({this, [this](bool) { StartMatch(); }});
    restartBtn->Clicked.Add(this, &Win_MatchInfoInstance::Restart);
    RefreshRemain();
    CollectBonus();
}

void Win_MatchInfoInstance::OnClose() {
    // StartMatchWhenIdle sets the flag before closing, so the context prepared for the match
    // survives. On any other way out it is set up again for the player's career progress.
    if (!leadsToMatch) {   // the map looks scenes up, too
        PZ::GameDataEffective::Now().InInstance = false;
        (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());
    }
    EventScreen::OnClose();
}

void Win_MatchInfoInstance::AddRows() {
    for (const PZ::GameData::Scene* scene : ChampionRoad::ScenesOf(seasonId)) {
        rt::Object& row = rowTemplate->Owner().Copy(sliderContent->Owner());
        // Recorded before the clubs are checked: a scene that lacks one still has its row, so
        // positions in infos keep agreeing with match numbers.
        infos.emplace_back(row);
        row.SetName("Match" + std::to_string(infos.size()));
        row.SetActive(true);
        row.Find("level/Text")->Get<rt::UiText>()->SetText(std::to_string(infos.size()));
        ui::SetWritten(row.FindBelow("CompetitionInfo")->Get<rt::UiText>(),
                       PZ::GameData::GetString(scene->InfoStr));
        const auto* own = ChampionRoad::ClubOf(*scene, scene->MyClubOrderId);
        const auto* opponent = ChampionRoad::ClubOf(*scene, scene->ClubOrderId);
        if (!own || !opponent) continue;
        // The visiting side gets the kit id raised by this interval. At home that is the opponent;
        // away, the own club's id is raised and the opponent's stays bare.
        const int away = TeamAvatarHelper::AVATAR_INTERVAL;
        const auto [ownKit, opponentKit] = TeamAvatarHelper::FixTeamMyOppClothColor(   // as in the match
            own->AvatarId + (scene->IsHome ? 0 : away), opponent->AvatarId + (scene->IsHome ? away : 0),
            false);
        row.FindBelow("Club1")->Get<UI_RoadClub>()->Show(*own, ownKit);
        row.FindBelow("Club2")->Get<UI_RoadClub>()->Show(*opponent, opponentKit);
    }
}

void Win_MatchInfoInstance::RefreshInfos() {
    // With match 3 of 5 next, rows 1 and 2 are checked, row 3 is marked as current, and 4 and 5
    // are locked.
    const int next = ChampionRoad::NextMatch(seasonId), count = static_cast<int>(infos.size());
    for (int match = 1; match <= count; ++match) {
        const rt::Object& row = *infos[static_cast<size_t>(match - 1)];
        row.FindBelow("check")->SetActive(match < next);
        row.FindBelow("locker")->SetActive(match > next);
        row.FindBelow("Card")->SetActive(match <= next);
        row.Find("level/Won")->SetActive(match < next);
        row.Find("level/Now")->SetActive(match == next);
        row.FindBelow("Rim")->SetActive(match == next);
    }
    // Match 3 of 5 gives 2 / 4, half the line. A single match has no line to divide, so it takes 1
    // instead of dividing by zero.
    slider->SetValue(count > 1 ? static_cast<float>(next - 1) / static_cast<float>(count - 1) : 1);
}

/// With the next match in view.
void Win_MatchInfoInstance::PlaceRoad() {
    constexpr float gap = 20;
    const float step = rowTemplate->Size().y + gap, length = step * static_cast<float>(infos.size());
    // The line joins the rows, so it is one step shorter than they are: four steps for five rows.
    rt::UiBox::Of(slider->Owner()).SetHeight(std::max(length - step, 0.f));
    scrollRect->content->SetHeight(length + gap);
    const float farthest = std::max(length + gap - rt::UiBox::Of(scrollRect->Owner()).Size().y, 0.f);
    // Puts the match before the next one at the top: with match 4 next, two steps are scrolled
    // away and match 3 leads. For match 1 the value is negative, and the clamp brings it to 0.
    const float wanted = step * static_cast<float>(ChampionRoad::NextMatch(seasonId) - 2);
    scrollRect->content->SetAnchoredPosition({0, std::clamp(wanted, 0.f, farthest)});
}

void Win_MatchInfoInstance::ShowReward() {
    TourChestManager& chests = TourChestManager::Instance();
    int item = 0;
    if (ChampionRoad::IsRotation(seasonId)) {
        const auto offer =
            chests.IsChestAvailable(seasonId, false, 0, chests.GetConfig(1, ChestType::InstanceRotation));
        // An offer without items leaves item at 0, which hides the bag.
        if (!offer.items.empty()) item = offer.items.front().Id;
    } else {
        // Bonuses are stored from index 0, chapters count from 1. The sign is turned because a
        // bonus id above 0 means a badge, as in CollectBonus: an id of -7 becomes item 7 and shows
        // the bag, an id of 7 becomes -7 and hides it.
        item = -chests.InstanceBonuses[static_cast<size_t>(seasonId - 1)].Id;
    }
    ShowItem(reward, item);
    ui::Show(bag, item > 0);
    const bool isCollected = ChampionRoad::IsCollected(seasonId);
    bag->FindBelow("check")->SetActive(isCollected);
    const auto [paid, whole] = chests.PiecesOf(
        ChampionRoad::IsRotation(seasonId) ? ChestType::InstanceRotation : ChestType::Instance, item);
    // The pieces are mentioned only while some are missing and the reward is not yet collected,
    // for example 3 of 10.
    if (isCollected || paid >= whole)
        rule->SetString(isCollected ? "champion_road_rule_won" : "champion_road_rule");
    else
        rule->SetString("champion_road_rule_pieces", {paid, whole});
}

void Win_MatchInfoInstance::OnUpdate(float deltaTime) {
    if ((timer += deltaTime) <= 0.5f) return;
    timer = 0;
    RefreshRemain();
}

void Win_MatchInfoInstance::RefreshRemain() {
    // NextMatch runs one past the end when all are won: 6 for five rows.
    const bool isComplete = ChampionRoad::NextMatch(seasonId) > std::ssize(infos);
    // His bag is won: another run is for the glory alone, and waits for nothing.
    const int cooldown = ChampionRoad::IsCollected(seasonId) ? -1 : ChampionRoad::Cooldown();
    ui::Show(restartBtn, isComplete);
    // Exactly one of the three buttons shows. A cooldown of 0 still counts as waiting; only a
    // negative one frees the plain play button.
    ui::Show(playBtn, !isComplete && cooldown < 0);
    ui::Show(videoPlayBtn, !isComplete && cooldown >= 0);
    if (cooldown >= 0) timeText->SetParam({PZ::Utils::FormatRemainSeconds(cooldown, true, false)});
}

void Win_MatchInfoInstance::StartMatch() {
    // Further taps, or a video ending meanwhile, start no second routine while the first one
    // waits.
    if (!std::exchange(isStarting, true)) StartCoroutine(StartMatchWhenIdle());
}

rt::Routine Win_MatchInfoInstance::StartMatchWhenIdle() {
    co_await rt::Until([] { return !UI_ChapterPicture::IsInWork(); });
    // Cleared before the checks, so a match that could not be prepared can be tried again.
    isStarting = false;
    // The window may have been closed during the wait, so this is asked only now.
    if (!IsOpen() || !ChampionRoad::PrepareMatch(seasonId)) co_return;
    // Must be set before CloseWithoutAnim, because OnClose decides by it whether to reset the
    // context.
    leadsToMatch = true;
    Win_ChapterInfoInstance::CloseBothLayouts();
    CloseWithoutAnim();
    SceneHelper::StartMatch();
}

void Win_MatchInfoInstance::Restart() {
    rt::Animate(*scrollRect->content, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition,
                rt::Vec2{}, 0.5f);
    // Comes before both refreshes, which read the next match from the run.
    ChampionRoad::ResetRun(seasonId);
    RefreshInfos();
    RefreshRemain();
}

// Works through all due rewards of this chapter's kind, so one may belong to another chapter;
// hence due->Level and not seasonId.
void Win_MatchInfoInstance::CollectBonus() {
    const bool rotation = ChampionRoad::IsRotation(seasonId);
    while (const auto due = ChampionRoad::PendingReward(rotation)) {
        // Leaves the loop, as a chest takes its time on screen. The callback calls CollectBonus
        // again for whatever remains.
        if (due->Id <= 0)
            return OpenChest({.sceneId = due->Level,
                              .type = rotation ? ChestType::InstanceRotation : ChestType::Instance,
                              .afterwards = [this] {
                                  // Set again first, since ShowReward looks chests up by the mode.
                                  PZ::GameDataEffective::Now().InInstance = true;
                                  ShowReward();
                                  CollectBonus();
                              }});
        // Marked before the loop asks again, or the same badge would still be due.
        ChampionRoad::SetInstanceCollectedRotation(due->Level, rotation);
        CollectBadge(due->Id);
    }
}

void Win_MatchInfoInstance::CollectBadge(int id) {
    // Granted before the honour mark is refreshed, so that the mark can take the new badge into
    // account.
    BadgeList::Grant(id);
    PZ::UI_LevelTour::RefreshHonourMark();
    badge->Show(Ladder::BadgeSprite(id, false), "badge_won", {});
}
