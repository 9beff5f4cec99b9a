/*
 * Lets the player open lockers and choose one of the numbers behind them. `cards` holds the state
 * of the draw, and `numberToggle` holds one card on screen for each of its places, in the same
 * order. A purchase changes `cards` first; `Reveal` then flips the places it returns, and
 * `RefreshButtons` sets what can be bought or confirmed next. `step` runs from Choosing through
 * Presenting to Done: the first confirmation presents the shirt, the second stores the number and
 * raises `OnNumberChosen`. Closing the window is left to the listener.
 */
#include "game/career/transfer/Win_ChooseClubNumber.h"

#include <algorithm>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/avatar/poster/InkTable.h"
#include "game/career/transfer/UI_NumberCard.h"
#include "game/career/transfer/UI_VideoOffer.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/match/windows/UI_Crest.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/ClickExtension.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/tween/Tween.h"

static int SeasonOfTheNumber() {
    return PZ::GameData::GetSeasonByProgress(GameProgress::Progress(), {})->Id;
}

void Win_ChooseClubNumber::Describe(rt::Fields<Win_ChooseClubNumber>& saved) {
    saved("cardOrigin", &Win_ChooseClubNumber::cardOrigin);
    saved("grid", &Win_ChooseClubNumber::grid);
    saved("randomBtn", &Win_ChooseClubNumber::randomBtn);
    saved("refreshBtn", &Win_ChooseClubNumber::refreshBtn);
    saved("allCapBtn", &Win_ChooseClubNumber::allCapBtn);
    saved("chooseBtn", &Win_ChooseClubNumber::chooseBtn);
    saved("bg", &Win_ChooseClubNumber::bg);
    saved("choosing", &Win_ChooseClubNumber::choosing);
    saved("lights", &Win_ChooseClubNumber::lights);
    saved("stage", &Win_ChooseClubNumber::stage);
    saved("legendaryNumberText", &Win_ChooseClubNumber::legendaryNumberText);
    saved("legendaryNumberString", &Win_ChooseClubNumber::legendaryNumberString);
    saved("desc", &Win_ChooseClubNumber::desc);
    saved("confetti", &Win_ChooseClubNumber::confetti);
    saved("fields", &Win_ChooseClubNumber::fields);
    saved("shades", &Win_ChooseClubNumber::shades);
    saved("letters", &Win_ChooseClubNumber::letters);
    saved("crests", &Win_ChooseClubNumber::crests);
}

void Win_ChooseClubNumber::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    param = ParameterAs<ChooseClubNumberParam>(parameter);
    // Everything below relies on both: the colours and the kit come from the club, the cards from
    // the list.
    if (!param.chosenClub || param.numberChoice.empty()) throw rt::Error("no shirt numbers to choose from");
    cards.emplace(param.numberChoice, param.legendaryNumber);
    PrintInClubInks();
    LayOutCards();

    randomBtn->Sell(VideoTunnel::number, {this, &Win_ChooseClubNumber::OnMoreBought});
    randomBtn->SetAmount(cards->IsDoubleDrawOffered() ? "+6" : "+3");
    refreshBtn->Sell(VideoTunnel::number, {this, &Win_ChooseClubNumber::OnRefreshBought});
    allCapBtn->Sell(VideoTunnel::number, {this, &Win_ChooseClubNumber::OnAllCaptainBought});
    chooseBtn->Clicked.Add(this, &Win_ChooseClubNumber::OnConfirm);
    bg->Clicked.Add({this, [this] { grid->SetAllOff(); }});

    if (LocalDataBase::PickNumber3X3Progress() != NumberCards::DoubleDrawCount) randomBtn->LogTicketShown();
    // The last draw is turned over again on opening, so a window opened after a restart also
    // begins with cards being revealed.
    Reveal(cards->RepeatLastDraw());
    Win_HighlightBanner::HideBanner();
}

void Win_ChooseClubNumber::OnClose() {
    WindowBase::OnClose();
    Win_HighlightBanner::ShowBanner("after_choose_number");
}

void Win_ChooseClubNumber::PrintInClubInks() {
    const Ink ink = UI_ClubSide::InkOf(*param.chosenClub);
    for (const auto& field : fields) field->SetColor(ink.color);
    // The shade lies 55 percent of the way to the darker ink: a channel of 0.8 with a shade of 0.4
    // becomes 0.58.
    for (const auto& shade : shades) shade->SetColor(Lerp(ink.color, ink.shade, 0.55f));
    for (const auto& label : letters) label->SetColor(inks::LettersOn(ink).color);
    for (const auto& crest : crests) crest->Show(param.chosenClub);
    // A national team is named after its nation, a club by its own text. The line stays unseen
    // until `Present` shows its parent.
    ui::SetWritten(desc, param.chosenClub->IsNationalTeam()
                             ? PZ::GameData::GetNationName(param.chosenClub->Nation)
                             : PZ::GameData::GetString(param.chosenClub->NameStr));
}

void Win_ChooseClubNumber::LayOutCards() {
    const int kit = param.chosenClub->AvatarId;
    const rt::Color cloth = InkTable::Printed(TeamAvatarHelper::GetTeamCoatColor(kit).first).color;
    // Used only when the kit names no number colour of its own: dark figures on light cloth, chalk
    // on the rest.
    const bool isLight = inks::Luminance(cloth) > 0.3f;
    const Ink ink = UI_ClubSide::InkOf(*param.chosenClub);
    // The model card is dressed before the loop, so the copies come out coloured. The wall is
    // normally 30 percent of the way to the shade; where the club's ink is the same as the cloth
    // it takes the full shade, or the shirt would vanish into it.
    cardOrigin->Dress(TeamAvatarHelper::GetTeamKitPathInfo(kit).CoatNumberColor.value_or(
                          (isLight ? inks::Night : inks::Chalk).color),
                      cloth, Lerp(ink.color, ink.shade, ink.color == cloth ? 1 : 0.3f));
    for (int place = 0; place < cards->Size(); ++place) {
        rt::Object& object = cardOrigin->Owner().Copy(grid->Owner());
        object.SetName("Card" + std::to_string(place));
        object.SetActive(true);
        UI_NumberCard& card = *numberToggle.emplace_back(object.Get<UI_NumberCard>());
        // Places that already have a number open at once, without a flip; the others stay locked
        // until a draw reaches them.
        if (const auto number = cards->NumberAt(place)) card.TurnUp(*number, cards->IsCaptain(*number));
        card.Choice().Changed.Add({this, [this](bool) { RefreshButtons(); }});
        // Answers a tap on a card that cannot be chosen yet. The selection is cleared first,
        // because the button for more numbers is hidden while a card is selected and could not
        // draw attention. After the choice is confirmed such taps do nothing.
        object.Get<ClickExtension>()->uninteractiveAction = [this, &card] {
            if (step != Step::Choosing) return;
            grid->SetAllOff();
            card.Rattle(PZ::ABTest::TransferPickNumberLockAnim());
            randomBtn->DrawAttention();
        };
    }
    // The picture may come late. The callback therefore holds its own copy of the list, does not
    // reach back into the window, and tests each card before using it.
    ProfilePicGenerater::Instance().GetClubPic(
        kit,
        [all = numberToggle](const ProfilePicGenerater::Picture& picture) {
            for (const auto& card : all)
                if (card) card->SetShirt(picture);
        },
        true);
}

// --- Draws

/// The draw is paid and stored by now; this only shows it.
void Win_ChooseClubNumber::Reveal(const NumberCards::Places& places) {
    drawing.Stop();
    // Set before `RefreshButtons`, which hides the offers while cards are turning; otherwise a
    // second draw could be bought during the first.
    animating = true;
    grid->SetAllOff();
    RefreshButtons();
    RefreshCaptain();
    drawing = StartCoroutine(ShowDraw(places));
}

// Takes the places by value, since the routine goes on after the caller's list is gone.
rt::Routine Win_ChooseClubNumber::ShowDraw(NumberCards::Places places) {
    float delay = 0.55f;
    for (const int place : places) {
        const int number = *cards->NumberAt(place);
        numberToggle[place]->Flip(delay, number, cards->IsCaptain(number));
        // The starts are spread over 0.6 s however many cards there are. Three cards start at
        // 0.55, 0.75 and 0.95 s, six at steps of 0.1 s, and in both cases the buttons return after
        // 1.51 s. An empty list skips the division and waits 0.91 s.
        delay += 0.6f / static_cast<float>(places.size());
    }
    co_await rt::Seconds(delay + UI_NumberCard::FlipSeconds);
    animating = false;
    RefreshButtons();
}

UI_NumberCard* Win_ChooseClubNumber::SelectedCard() const {
    const auto found =
        std::ranges::find_if(numberToggle, [](const auto& card) { return card->Choice().IsOn(); });
    return found == numberToggle.end() ? nullptr : found->Get();
}

void Win_ChooseClubNumber::RefreshButtons() {
    // Once a card is being presented, `chooseBtn` belongs to `Present`. A toggle that changes late
    // must not show or hide it.
    if (step != Step::Choosing) return;
    // Offers appear only while nothing is selected and nothing turns. Closed cards left mean that
    // more can be drawn; with all open, the refresh and the captain's offer take over, each until
    // it is used and only if its test is on. Confirming needs just a selected card, even while
    // others still turn.
    const bool isUndecided = !SelectedCard() && !animating, isAllOpen = cards->FaceDownCount() == 0;
    ui::Show(chooseBtn, SelectedCard() != nullptr);
    ui::Show(randomBtn, isUndecided && !isAllOpen);
    ui::Show(refreshBtn, isUndecided && isAllOpen && !cards->IsRefreshed() &&
                             PZ::ABTest::TransferNumberVideoNewRefresh());
    ui::Show(allCapBtn, isUndecided && isAllOpen && !cards->IsAllCaptain() &&
                            PZ::ABTest::TransferNumberVideoNewAllCap());
    for (const auto& card : numberToggle) card->Breathe(isUndecided);
}

void Win_ChooseClubNumber::RefreshCaptain() {
    legendaryNumberText->SetText(std::to_string(cards->LegendaryNumber()));
    // When every number carries the armband there is no single one to name, so the figure goes and
    // the text changes.
    ui::Show(ui::ParentOf(legendaryNumberText), !cards->IsAllCaptain());
    legendaryNumberString->SetString(cards->IsAllCaptain() ? "captain_number_all" : "captain_number");
}

void Win_ChooseClubNumber::OnMoreBought(bool byTicket) {
    if (!byTicket)
        EventLog::LogEvent(std::string("transfer_number_video") +
                           (LocalDataBase::PickNumber3X3Progress() ? "2" : "1"));
    // Kept from before the draw, as the draw may use up the offer and the log still has to tell
    // which one was bought.
    const bool doubled = cards->IsDoubleDrawOffered();
    Reveal(cards->Draw(doubled));
    LogVideo(byTicket, doubled ? 3 : LocalDataBase::PickNumber3X3Progress() != 0 ? 2 : 1);
}

void Win_ChooseClubNumber::OnRefreshBought(bool byTicket) {
    Reveal(cards->Refresh());
    LogVideo(byTicket, 4);
}

void Win_ChooseClubNumber::OnAllCaptainBought(bool byTicket) {
    Reveal(cards->MakeAllCaptain());
    LogVideo(byTicket, 5);
}

void Win_ChooseClubNumber::LogVideo(bool byTicket, int pos) const {
    if (byTicket) return;
    // National picks are told apart by adding 10000: season 3 is reported as 3 for the club and as
    // 10003 for the nation. Purchases by ticket are not reported at all.
    const int season = SeasonOfTheNumber() + (param.chosenClub->IsNationalTeam() ? 10000 : 0);
    EventLog::LogEvent("video_number_success", {{"season", season}, {"pos", pos}});
}

// --- The two confirmations

void Win_ChooseClubNumber::OnConfirm() {
    // The same button serves both confirmations. `Present` hides it during the flight, so the
    // second tap can come only when the shirt has been shown.
    if (step == Step::Presenting) return Finish();
    UI_NumberCard* chosen = SelectedCard();
    if (step != Step::Choosing || !chosen) return;
    step = Step::Presenting;
    // Stored now, because `Finish` runs on a later tap and reads only this.
    chosenNumber = chosen->Number();
    // Otherwise the end of the draw would still be waited for while the shirt is on stage.
    drawing.Stop();
    StartCoroutine(Present(chosen));
}

rt::Routine Win_ChooseClubNumber::Present(rt::Ref<UI_NumberCard> chosen) {
    constexpr float flight = 0.4f;
    ui::Show(chooseBtn, false);
    ui::Show(lights, true);
    // Out of the group first, so that the grid no longer governs this card's toggle.
    chosen->Choice().SetGroup(nullptr);
    chosen->Present(PlayerSetting::HeroNameInputted() ? PZ::GameData::HeroName() : "");
    // Moved to the stage before `choosing` is switched off, so that the card does not disappear
    // with the rest.
    chosen->Owner().SetParent(stage.Get(), true);
    choosing->SetActive(false);
    rt::MoveTo(chosen->Owner(), {}, flight).SetEase(rt::Ease::OutCubic);
    rt::ScaleTo(chosen->Owner(), 2.3f, flight).SetEase(rt::Ease::OutBack);
    co_await rt::Seconds(flight);

    SoundEffect::Instance().Play(SoundID::NumberWin);
    confetti->Play();
    ui::Show(ui::ParentOf(desc), true);
    co_await rt::Seconds(0.5f);
    // The label is changed while the button is still hidden, so the player never sees the old
    // words on the second confirmation.
    chooseBtn->Owner().GetBelow<StringID>(true)->SetString("choose_number_go_on");
    ui::Show(chooseBtn, true);
}

void Win_ChooseClubNumber::Finish() {
    // With Done neither branch of `OnConfirm` applies any more, so the number cannot be handed
    // over twice.
    step = Step::Done;
    chooseBtn->SetInteractable(false);
    const bool isNational = param.chosenClub->IsNationalTeam();
    // The captaincy is saved per season, the key ending in the season's id, and clubs and nations
    // have separate keys. It is stored before the event, because the listener moves the transfer
    // on at once.
    cards->Confirm(chosenNumber, (isNational ? saveKey::isNationalCaptainS : saveKey::isClubCaptainS) +
                                     std::to_string(SeasonOfTheNumber()));
    OnNumberChosen.Raise(chosenNumber);
    EventLog::LogEvent(std::string("chosen_number_") + (isNational ? "nation" : "club"), "number",
                       chosenNumber);
}
