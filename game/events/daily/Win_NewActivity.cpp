/*
 * Fills one window for two messages, the start and the end of the event, with words that depend on
 * the theme plan. Both buttons go through `Leave`, which closes the window and then runs what its
 * opener asked for. Continue leads to the match only at the start; at the end it merely closes.
 */
#include "game/events/daily/Win_NewActivity.h"

#include "game/events/ladder/Ladder.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "game/ui/ThemeManager.h"
#include "game/ui/controls/Optional.h"

/// Ids of the words at its start and at its end, and of its title.
struct Announcement {
    // A plan that gives two ids keeps this title; only the default case brings its own.
    const char *begins, *ends, *title = "event_title_start";
};

static Announcement AnnouncementOf(ThemeManager::Theme plan) {
    switch (plan) {
        using enum ThemeManager::Theme;
        case Thanksgiving2026:
            return {"thanksgiving2026_event_start", "thanksgiving2026_event_end"};
        case Christmas2026:
            return {"christmas2026_event_start", "christmas2026_event_end"};
        case PlaceHolde:
            return {"cyberpunk2026_event_start", "cyberpunk2026_event_end"};
        case PlaceHolder1:
            return {"easter2024_event_start", "easter2024_event_end"};
        default:
            return {"challenge_start", "challenge_end", "challenge_name19"};
    }
}

void Win_NewActivity::Describe(rt::Fields<Win_NewActivity>& saved) {
    saved("closeBtn", &Win_NewActivity::closeBtn);
    saved("continueBtn", &Win_NewActivity::continueBtn);
    saved("continueText", &Win_NewActivity::continueText);
    saved("title", &Win_NewActivity::title);
    saved("desc", &Win_NewActivity::desc);
    saved("countdown", &Win_NewActivity::countdown);
    saved("countdownBg", &Win_NewActivity::countdownBg);
    saved("picture", &Win_NewActivity::picture);
}

void Win_NewActivity::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const bool start = ParameterAs<bool>(parameter);
    // The lambdas read the delegates at the click, not now, so the opener may still set them after
    // this method has run.
    closeBtn->Clicked.Add({this, [this] { Leave(AfterClose); }});
    continueBtn->Clicked.Add({this, [this, start] { Leave(start ? ShowMatch : rt::Delegate<>()); }});

    const Announcement words = AnnouncementOf(PZ::ABTest::DailyChallengeUIPlan());
    title->SetString(start ? words.title : "event_title_end");
    desc->SetString(start ? words.begins : words.ends);
    if (!start) continueText->SetString("ok");
    countdown->SetText(PZ::DailyFlags::DailyChallengeRemain());
    ui::Show(countdownBg, start);
    picture->SetSprite(Ladder::Sprite("challenge_picture"));
    // A theme without a picture leaves the sprite null, and the empty frame is hidden.
    ui::Show(picture, picture->Sprite() != nullptr);
}

// The check on `IsOpen` lets a second click pass without effect. `next` is a copy, so it does not
// depend on the window's members after `Close`.
void Win_NewActivity::Leave(rt::Delegate<> next) {
    if (!IsOpen()) return;
    Close();
    next();
}
