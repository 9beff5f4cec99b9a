/*
 * Shows the day's two camps with their totals and takes a picture of the card. OnSave opens the
 * preview and captures bg once; the picture is kept in tex, which the share button hands on and
 * which ShowPreview consults. The banner is away while the window is open and comes back in
 * OnClose.
 */
#include "game/events/camp/Win_PKShare.h"

#include "game/avatar/portrait/ProfilePic.h"
#include "game/events/camp/CampSides.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/match/windows/UI_Crest.h"
#include "game/net/link/CampScore.h"
#include "game/platform/recording/ScreenRecorder.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/ImageShareHelper.h"
#include "game/ui/pictures/ScreenshotHelper.h"

void Win_PKShare::Describe(rt::Fields<Win_PKShare>& saved) {
    saved("btnSave", &Win_PKShare::btnSave);
    saved("btnShare", &Win_PKShare::btnShare);
    saved("btnClose", &Win_PKShare::btnClose);
    saved("leaveBtn", &Win_PKShare::leaveBtn);
    saved("preview", &Win_PKShare::preview);
    saved("bg", &Win_PKShare::bg);
    saved("nation0", &Win_PKShare::nation0);
    saved("nation1", &Win_PKShare::nation1);
    saved("team0", &Win_PKShare::team0);
    saved("team1", &Win_PKShare::team1);
    saved("score0", &Win_PKShare::score0);
    saved("score1", &Win_PKShare::score1);
    saved("slider", &Win_PKShare::slider);
    saved("pic", &Win_PKShare::pic);
}

void Win_PKShare::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    Win_HighlightBanner::HideBanner();
    ScreenRecorder::Instance().Init();
    CloseOnClick(leaveBtn);
    btnSave->Clicked.Add(this, &Win_PKShare::OnSave);
    btnClose->Clicked.Add({this, [this] { ShowPreview(false); }});
    // Before a picture is taken there is none to point to, and null is passed.
    btnShare->Clicked.Add({this, [this] { ImageShareHelper::ShareTexture(tex ? &*tex : nullptr, "test"); }});
    ShowCamps();
    pic->Refresh();
}

void Win_PKShare::ShowCamps() {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    if (!match.Scene || !match.MyClub || !match.OppoClub) throw rt::Error("no match is set up");
    // The match knows "mine" and "theirs", the card A and B. When the scene is home, the player's
    // club is A; otherwise clubs and inks are both swapped, so that they stay in line with score0,
    // score1 and the slider.
    const bool isForA = match.Scene->IsHome;
    const auto [mine, theirs] = UI_ClubSide::InksOfTheDay();
    nation0->Show(isForA ? match.MyClub : match.OppoClub);
    nation1->Show(isForA ? match.OppoClub : match.MyClub);
    team0->SetColor((isForA ? mine : theirs).color);
    team1->SetColor((isForA ? theirs : mine).color);
    const PZ::Utils::CampScores& camps = PZ::Utils::Camps();
    score0->SetText(std::to_string(camps.CampAScore));
    score1->SetText(std::to_string(camps.CampBScore));
    slider->SetValue(CampShare(camps.CampAScore, camps.CampBScore));
}

void Win_PKShare::OnSave() {
    ShowPreview(true);
    // Later taps reuse the first picture and just show the preview again.
    if (tex) return;
    StartCoroutine(ScreenshotHelper::CaptureCoroutine(bg, [this](rt::Image taken) {
        // Stored before the button appears, so the preview cannot be closed while the capture is
        // still under way.
        tex = std::move(taken);
        ui::Show(btnClose, true);
    }));
}

void Win_PKShare::ShowPreview(bool isShown) {
    ui::Show(preview, isShown);
    ui::Show(btnSave, !isShown);
    // On the first save tex is still empty, so this keeps the button hidden and the capture brings
    // it up. On the next one it is there at once.
    ui::Show(btnClose, isShown && tex);
}

void Win_PKShare::OnClose() {
    WindowBase::OnClose();
    Win_HighlightBanner::ShowBanner("after_share");
}
