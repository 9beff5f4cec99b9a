#pragma once

#include <optional>
#include <vector>

#include "game/career/transfer/NumberCards.h"
#include "game/foundation/windows/WindowBase.h"
#include "game/gamedata/career/Club.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

class UI_Confetti;
class UI_Crest;
class UI_NumberCard;
class UI_VideoOffer;

struct ChooseClubNumberParam {
    std::vector<int> numberChoice;   // in the order in which they come to light
    const PZ::GameData::Club* chosenClub = nullptr;
    int legendaryNumber = 0;   // the captain's
    bool stay = false;
};

/// The player picks his shirt number from nine lockers. Three open for free, videos open more. The first
/// confirmation shows the shirt, the second raises `OnNumberChosen`; the opener closes the window.
class Win_ChooseClubNumber : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_ChooseClubNumber>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    rt::Callbacks<int> OnNumberChosen;

private:
    enum class Step { Choosing, Presenting, Done };

    void PrintInClubInks();
    void LayOutCards();
    void Reveal(const NumberCards::Places& places);
    rt::Routine ShowDraw(NumberCards::Places places);
    void RefreshButtons();
    void RefreshCaptain();
    UI_NumberCard* SelectedCard() const;

    void OnMoreBought(bool byTicket);
    void OnRefreshBought(bool byTicket);
    void OnAllCaptainBought(bool byTicket);
    void LogVideo(bool byTicket, int pos) const;

    void OnConfirm();
    rt::Routine Present(rt::Ref<UI_NumberCard> chosen);
    void Finish();

    rt::Ref<UI_NumberCard> cardOrigin;
    rt::Ref<rt::ToggleGroup> grid;
    rt::Ref<UI_VideoOffer> randomBtn, refreshBtn, allCapBtn;
    rt::Ref<rt::Button> chooseBtn, bg;
    rt::Ref<rt::Object> choosing, lights, stage;
    rt::Ref<rt::UiText> legendaryNumberText, desc;
    rt::Ref<StringID> legendaryNumberString;
    rt::Ref<UI_Confetti> confetti;
    // Printed in the club's inks
    std::vector<rt::Ref<rt::UiGraphic>> fields, shades, letters;
    std::vector<rt::Ref<UI_Crest>> crests;

    ChooseClubNumberParam param;
    std::optional<NumberCards> cards;
    std::vector<rt::Ref<UI_NumberCard>> numberToggle;
    Step step = Step::Choosing;
    bool animating = false;
    int chosenNumber = 0;
    rt::RoutineHandle drawing;
};
