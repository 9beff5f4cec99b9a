#pragma once

#include <vector>

#include "game/events/jigsaw/UI_JigsawPiece.h"
#include "game/events/ladder/UI_BadgePopup.h"
#include "game/foundation/windows/WindowBase.h"

/// The jigsaw. It first shows what it showed last, then counts the waiting coins in: piece after piece flies
/// into the picture and pays its badge or chest.
///
/// Parameter: an `rt::Delegate<>` that runs when a button has closed it, or nothing.
class Win_JigsawActivity : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_JigsawActivity>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    // Set by the opener
    rt::Delegate<> confirmAction;   // leads to the next match
    int openType = 0;               // 0 a win has reached a piece, 1 the entry, 2 the announcement

private:
    void ShowStreak();
    void RefreshJigsaws(bool first, int coins);
    rt::Routine DelayLightAnim();
    rt::Routine DelayLogEvent();
    void Leave(bool confirms);

    void CountOn() { StartCoroutine(IncreaseProgress(false)); }
    rt::Routine IncreaseProgress(bool first);
    UI_JigsawPiece& CollectingPiece() const;
    void SetAnimating(bool value);

    void ToggleDetail(size_t piece);
    void HideAllDetails();

    rt::Ref<rt::Button> closeBtn, continueBtn, endBtn, infoBtn;
    rt::Ref<StringID> desc;
    std::vector<rt::Ref<UI_JigsawPiece>> jigsaws;   // in the order of the ladder
    std::vector<rt::Ref<rt::Toggle>> winningStreaks;
    rt::Ref<UI_BadgePopup> badge;
    rt::Ref<rt::Object> bg;   // where a piece flies
    rt::Ref<rt::Object> fullPicture, lightAnim;
    rt::Ref<rt::Object> detail;   // what a bag holds; one for all pieces
    rt::Ref<rt::UiImage> detailItem;
    rt::Ref<rt::Object> detailTicket;

    BonusLadder steps;
    rt::Delegate<> start;
    size_t detailOf = 0;
    bool animaing = false;   // sic
};
