/*
 * Offers the clubs for the coming season, or presents the national team if the scene calls for it.
 * OnOpen picks one of the two; only ShowOffer creates `offer`, and its absence later tells
 * ConfirmClub that the nation called. InitClub fills, orders and locks the list, then settles the
 * selection. From there on a changed toggle runs RefreshButtons, which shows either the confirm
 * button or the video offer still open. A bought video is stored as a flag before the list is
 * refreshed, since OpenOffer and ShowLocks read those flags.
 */
#include "game/career/transfer/Win_ChooseSeasonClub.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/career/transfer/UI_ClubSlice.h"
#include "game/career/transfer/UI_VideoOffer.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/match/windows/UI_Crest.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/ClickExtension.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/WindowShape.h"

static bool AreFlagsReady() {
    return PZ::UI_LevelTour::Shared().LevelTourExtraReady;
}

void Win_ChooseSeasonClub::Describe(rt::Fields<Win_ChooseSeasonClub>& saved) {
    saved("Title", &Win_ChooseSeasonClub::Title);
    saved("seasonText", &Win_ChooseSeasonClub::seasonText);
    saved("chooseBtn", &Win_ChooseSeasonClub::chooseBtn);
    saved("videoBtn", &Win_ChooseSeasonClub::videoBtn);
    saved("refreshBtn", &Win_ChooseSeasonClub::refreshBtn);
    saved("addBtn", &Win_ChooseSeasonClub::addBtn);
    saved("hint", &Win_ChooseSeasonClub::hint);
    saved("scrollRect", &Win_ChooseSeasonClub::scrollRect);
    saved("content", &Win_ChooseSeasonClub::content);
    saved("clubOrigin", &Win_ChooseSeasonClub::clubOrigin);
    saved("returnClubToggle", &Win_ChooseSeasonClub::returnClubToggle);
    saved("stayClubToggle", &Win_ChooseSeasonClub::stayClubToggle);
    saved("Nation", &Win_ChooseSeasonClub::Nation);
    saved("nationUniform", &Win_ChooseSeasonClub::nationUniform);
    saved("nationFlag", &Win_ChooseSeasonClub::nationFlag);
    saved("nationName", &Win_ChooseSeasonClub::nationName);
    saved("targetsLevel", &Win_ChooseSeasonClub::targetsLevel);
}

// Progress 21 is still reported; from 22 on it takes the ExtraLog test.
void Win_ChooseSeasonClub::AddNewbieTransferLog(std::string_view step) {
    if (PZ::ABTest::ExtraLog() || GameProgress::Progress() <= 21)
        EventLog::LogEvent("debuglogin", "step", "transfer." + std::string(step));
}

void Win_ChooseSeasonClub::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // The parameter is the career's progress as an int; scene and season are both looked up by it.
    const int progress = ParameterAs<int>(parameter);
    const PZ::GameData::Scene* scene = PZ::GameData::GetSceneById(progress, {});
    season = PZ::GameData::GetSeasonByProgress(progress, {});
    if (!scene || !season) throw rt::Error(rt::Format("scene {0} has no season to sign for", progress));
    SoundEffect::Instance().Play(SoundID::LevelStartPopup);
    AddNewbieTransferLog("open_choose_club");

    seasonText->SetParam({season->Id});
    chooseBtn->Clicked.Add(this, &Win_ChooseSeasonClub::ConfirmClub);
    scene->IsFirstSeasonNationalMatch ? ShowNation() : ShowOffer();
    // Sets the confirm button at once instead of leaving it as it was until the first update.
    OnUpdate(0);
}

// Asked anew on every update, because scrolling can bring a slice into sight whose shirt is still
// on its way, and a shirt can arrive without any input.
void Win_ChooseSeasonClub::OnUpdate(float) {
    chooseBtn->SetInteractable(!AwaitsShirtInSight());
}

void Win_ChooseSeasonClub::ShowNation() {
    const PZ::GameData::Club& team = *PZ::GameData::GetNationalTeam(PlayerSetting::Nationality(), false);
    Title->SetString("national_team");
    chooseBtn->Owner().GetBelow<StringID>()->SetString("national_team_accept");
    chooseBtn->costs = false;   // it takes him from no club
    ui::Show(scrollRect, false);
    ui::Show(Nation, true);

    const Ink ink = UI_ClubSide::InkOf(team);
    Nation->SetColor(ink.color);
    for (rt::UiText* label : Nation->Owner().AllBelow<rt::UiText>())
        label->SetColor(inks::LettersOn(ink).color);
    ui::SetWritten(nationName, PZ::GameData::GetString(team.NameStr));
    nationFlag->Show(&team);
    ui::Show(ui::ParentOf(nationFlag), AreFlagsReady());
    // Set before the request: if the picture were delivered at once, setting it afterwards would
    // keep the confirm button locked for good.
    awaitsNationsShirt = true;
    ProfilePicGenerater::Instance().GetClubPic(
        team.AvatarId, [self = rt::Ref(this)](const ProfilePicGenerater::Picture& picture) {
            // The picture may come after the window is gone. An empty picture ends the wait as
            // well and merely hides the shirt, so the player can still accept.
            if (!self) return;
            self->awaitsNationsShirt = false;
            self->nationUniform->SetTexture(picture);
            ui::Show(self->nationUniform, picture != nullptr);
        });
}

void Win_ChooseSeasonClub::ShowOffer() {
    const int past = GameProgress::SeasonID();
    EventLog::LogEvent("season_end_award",
                       {{"season_id", past},
                        {"stars", PZ::Utils::GetCurrentSeasonStarRecordCount()},
                        {"goal_count", PZ::Utils::GetSeasonHeroGoalRecordCount(past)},
                        {"assist_count", PZ::Utils::GetSeasonHeroAssistRecordCount(past)}});
    Title->SetString(season->Id == 1 ? "choose_club" : "transfer");
    // The flag is the numeric value of a Plan, so the order of that enum matters: 3 gives
    // LegendThenAdd. In season 1, or with a flag outside 1 to 4, the plan stays None and no video
    // is offered.
    if (const int flag = PZ::ABTest::TransferChooseClubNew(); season->Id != 1 && flag >= 1 && flag <= 4)
        plan = static_cast<Plan>(flag);
    videoBtn->Sell(VideoTunnel::transfer, {this, &Win_ChooseSeasonClub::OnUnlocked});
    refreshBtn->Sell(VideoTunnel::transfer_refresh, {this, &Win_ChooseSeasonClub::OnRefreshed});
    addBtn->Sell(VideoTunnel::transfer_add_club, {this, &Win_ChooseSeasonClub::OnAdded});
    // These two slices exist from the start and are hooked up once here; the copied ones are
    // hooked up in ShowSlots.
    Listen(*returnClubToggle);
    Listen(*stayClubToggle);
    FitList();
    rt::WindowShape::Changed().Add(this, &Win_ChooseSeasonClub::FitList);
    // The plan has to be settled by now, as HasLegend derives from it.
    offer.emplace(*season, HasLegend());
    InitClub(false, false);
    // Counted on the first draw, before a bought refresh or addition is replayed. Four slots and a
    // return club give "5" on the refresh button and "+5" on the other.
    const std::string count = std::to_string(offer->Slots().size() + (offer->ReturnClub() ? 1 : 0));
    refreshBtn->SetAmount(count);
    addBtn->SetAmount("+" + count);
    // Brings back what was bought before a restart, with the same arguments as OnRefreshed and
    // OnAdded. If both flags are set, the refresh wins.
    if (LocalDataBase::ChooseClubRefreshed() || LocalDataBase::ChooseClubAdded())
        InitClub(true, !LocalDataBase::ChooseClubRefreshed());
    if (const UI_VideoOffer* open = OpenOffer()) open->LogTicketShown();
}

// --- The list

/// Half a slice invites to scroll. A sliver looks like a fault, and so does a slice without its lower edge.
/// A short list stands in the middle of the sheet.
void Win_ChooseSeasonClub::FitList() {
    rt::UiBox& list = rt::UiBox::Of(scrollRect->Owner());
    const float slice = rt::UiBox::Of(clubOrigin->Owner()).Size().y;
    const float step = slice + content->Get<rt::ColumnLayout>()->spacing;
    // Adding the old cutOff gives the uncut height, so repeated calls do not add up. With slices
    // of 200 and a spacing of 20, the step is 220. A height of 680 leaves a rest of 40, below 55,
    // and shrinks to 640, exactly three slices. A height of 600 gives -40 and grows to 640. At 760
    // the rest is -100, so the half slice stays.
    const float rest = std::remainder(list.Size().y + cutOff - slice, step);
    const float before = std::exchange(cutOff, std::abs(rest) < step / 4 ? rest : 0);
    list.SetOffsets(list.OffsetMin() + rt::Vec2{0, cutOff - before}, list.OffsetMax());
    content->Get<rt::LayoutItem>()->least.y = list.Size().y;
}

void Win_ChooseSeasonClub::InitClub(bool refresh, bool add) {
    // The order matters. The old choice goes first, or it would pass to whatever club its slot
    // shows next. OrderList and ShowLocks need the slices that ShowSlots makes, and LetChoose
    // picks by their order and locks.
    content->SetAllOff();
    offer->InitClub(refresh, add);
    ShowSlots();
    OrderList();
    ShowLocks();
    LetChoose();
    ScrollToTop();
}

void Win_ChooseSeasonClub::ScrollToTop() {
    // The layout is rebuilt first, so that the position is set on the new height and not on the
    // old one.
    rt::Layout::RebuildNow(content->Owner());
    scrollRect->Stop();
    rt::UiBox::Of(content->Owner()).SetAnchoredPosition({});
}

void Win_ChooseSeasonClub::ShowSlots() {
    const auto& slots = offer->Slots();
    // Slices are kept and reused; the list of them grows but never shrinks. Listen runs just once
    // for each copy, so a refresh adds no second listener.
    while (clubToggle.size() < slots.size()) {
        rt::Object& item = clubOrigin->Owner().Copy(content->Owner());
        item.SetName("Club" + std::to_string(clubToggle.size()));
        Listen(*clubToggle.emplace_back(item.Get<UI_ClubSlice>()));
    }
    // Hides the spare slices too when there are fewer slots than last time.
    ui::Show(clubToggle, false);
    for (size_t slot = 0; slot < slots.size(); ++slot) {
        const PZ::GameData::Club& club = *slots[slot].club;
        if (!clubToggle[slot]->Show(club, AreFlagsReady()))
            EventLog::LogEvent("transfer_clubs", "compId_exception",
                               rt::Format("season {0}|choice {1}|clubId {2}|compId {3}", season->Id, slot,
                                          club.Id, club.CompId));
        if (slots[slot].isAdded) clubToggle[slot]->ShowBadge("transfer_badge_new");
    }
    if (const auto legend = offer->LegendSlot()) clubToggle[*legend]->ShowBadge("transfer_badge_legend");

    ui::Show(returnClubToggle, false);
    if (const PZ::GameData::Club* mother = offer->ReturnClub()) {
        returnClubToggle->Show(*mother, false);
        returnClubToggle->ShowNote("transfer_return");
    }
    ui::Show(stayClubToggle, false);
    if (const PZ::GameData::Club* stayed = offer->StayedClub()) {
        stayClubToggle->Show(*ClubOffer::SeniorOf(stayed), false);   // nobody stays in the reserves
        // A stayed club with a mother club is a reserve side, so the slice shows the senior club
        // and speaks of a step up.
        stayClubToggle->ShowNote(stayed->MotherClubId.empty() ? "transfer_stay" : "transfer_step_up");
    }
}

void Win_ChooseSeasonClub::Listen(UI_ClubSlice& item) {
    item.Choice().Changed.Add({this, [this](bool) { RefreshButtons(); }});
    item.Get<ClickExtension>()->uninteractiveAction = [this] {
        // The selection is cleared first, because RefreshButtons hides the video button while a
        // club is chosen.
        content->SetAllOff();
        ScrollToTop();   // to the one button that opens them all
        videoBtn->DrawAttention();
    };
}

/// The legend first, then a stay that the season does not grant by itself.
std::vector<UI_ClubSlice*> Win_ChooseSeasonClub::LockedItems() const {
    std::vector<UI_ClubSlice*> locked;
    if (const auto legend = offer->LegendSlot()) locked.push_back(clubToggle[*legend].Get());
    // The stay is locked only together with a legend; without one, nothing is locked.
    if (!locked.empty() && !season->CanStay && offer->StayedClub()) locked.push_back(stayClubToggle.Get());
    return locked;
}

void Win_ChooseSeasonClub::OrderList() {
    // Each slice moves to the end in turn, so the list reads in the given order: 2, 0, 1 stands as
    // 2, 0, 1.
    for (const int slot : offer->ListOrder()) clubToggle[slot]->Owner().SetAsLastSibling();
    // Under display plan 2 the stay and the return keep their place ahead of the slots that have
    // just moved behind them.
    if (PZ::ABTest::TransferDisplayPlan() != 2)
        for (const auto& item : {stayClubToggle, returnClubToggle}) item->Owner().SetAsLastSibling();
    int place = 0;
    // Done last, so that the locked slices take the top whatever came before: the legend at 0, a
    // locked stay at 1.
    for (UI_ClubSlice* item : LockedItems()) item->Owner().SetSiblingIndex(place++);
}

void Win_ChooseSeasonClub::ShowLocks() {
    if (LocalDataBase::ChooseClubWatchedVideo()) return;
    const std::vector<UI_ClubSlice*> locked = LockedItems();
    if (locked.empty()) return;
    // Just the first slice carries the text, the note and the button, whose amount tells how many
    // slices one video opens: 2 for legend and stay.
    for (UI_ClubSlice* item : locked) item->Lock(item == locked.front() ? "legend_club" : "");
    locked.front()->ShowNote("legend_club_note");
    videoBtn->Owner().SetParent(locked.front()->Owner(), false);
    videoBtn->SetAmount(std::to_string(locked.size()));
}

/// Nobody signs for a club that he has not chosen. An empty selection is only the way back to the video; once
/// all is bought, the best of it is chosen.
void Win_ChooseSeasonClub::LetChoose() {
    content->allowsAllOff = OpenOffer() != nullptr;
    // Under Plan::None nothing is selected for the player; he has to tap a club himself.
    if (!content->allowsAllOff && plan != Plan::None) SelectFirst();
    RefreshButtons();
}

void Win_ChooseSeasonClub::SelectFirst() {
    // Slices that cannot be tapped are passed over. If none can be, the selection stays empty.
    for (rt::Toggle* item : content->Owner().AllBelow<rt::Toggle>())
        if (item->IsInteractable()) return item->SetOn(true);
}

// --- The videos

/// The one that can be bought now.
UI_VideoOffer* Win_ChooseSeasonClub::OpenOffer() const {
    // The refresh plan stands alone. Under LegendThenAdd the legend's video comes first, then the
    // addition, then nothing; without a legend slot the addition is open at once.
    if (plan == Plan::Refresh) return LocalDataBase::ChooseClubRefreshed() ? nullptr : refreshBtn.Get();
    if (offer->LegendSlot() && !LocalDataBase::ChooseClubWatchedVideo()) return videoBtn.Get();
    const bool canAdd =
        (plan == Plan::Add || plan == Plan::LegendThenAdd) && !LocalDataBase::ChooseClubAdded();
    return canAdd ? addBtn.Get() : nullptr;
}

void Win_ChooseSeasonClub::RefreshButtons() {
    const bool hasChosen = std::ranges::any_of(content->Owner().AllBelow<rt::Toggle>(), &rt::Toggle::IsOn);
    // A chosen club hides the offers, so at most one of the confirm button and the three video
    // buttons is shown.
    const UI_VideoOffer* open = hasChosen ? nullptr : OpenOffer();
    ui::Show(chooseBtn, hasChosen);
    for (const auto& button : {videoBtn, refreshBtn, addBtn}) ui::Show(button, button.Get() == open);
    ui::Show(hint, !hasChosen && (!open || open == videoBtn.Get()));
}

void Win_ChooseSeasonClub::OnUnlocked(bool byTicket) {
    LocalDataBase::SetChooseClubWatchedVideo(true);
    if (!byTicket) EventLog::LogEvent("video_transfer_success", "season", season->Id);
    // ShowLocks is not needed here, as it returns at once when the flag is set. Draw and order
    // stay as they are.
    ShowSlots();
    LetChoose();
}

void Win_ChooseSeasonClub::OnRefreshed(bool /*byTicket*/) {
    // Stored before the rebuild, so that LetChoose finds no open offer and selects a club.
    LocalDataBase::SetChooseClubRefreshed(true);
    InitClub(true, false);
}

void Win_ChooseSeasonClub::OnAdded(bool /*byTicket*/) {
    LocalDataBase::SetChooseClubAdded(true);
    InitClub(true, true);
}
