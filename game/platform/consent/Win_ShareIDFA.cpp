/*
 * Shows either a picture of people or the player's own club kit, and reports a yes through
 * OnAllow. A refusal closes the window without raising anything.
 */
#include "game/platform/consent/Win_ShareIDFA.h"

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"

void Win_ShareIDFA::Describe(rt::Fields<Win_ShareIDFA>& saved) {
    saved("people", &Win_ShareIDFA::people);
    saved("uniform", &Win_ShareIDFA::uniform);
    saved("closeDlg", &Win_ShareIDFA::closeDlg);
    saved.Method("OnAllowIDFA", &Win_ShareIDFA::OnAllowIDFA);
    saved.Method("OnDenyIDFA", &Win_ShareIDFA::OnDenyIDFA);
    saved.Method("HideClose", &Win_ShareIDFA::HideClose);
}

void Win_ShareIDFA::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const bool showsKit = PZ::ABTest::IDFAUniform();
    people->SetActive(!showsKit);
    ui::Show(ui::ParentOf(uniform), showsKit);
    if (!showsKit) return;
    const auto& match = PZ::GameDataEffective::Now();
    // Both teams go in, and the first of the returned pair is the kit drawn.
    const int kit =
        TeamAvatarHelper::FixTeamMyOppClothColor(match.MyTeamAvatarId, match.OppoTeamAvatarId, false).first;
    // The callback holds the image, not the window, and tests it before use in case it is gone
    // when the picture arrives.
    ProfilePicGenerater::Instance().GetClubPic(kit, [image = uniform](const auto& picture) {
        if (image) image->SetTexture(picture);
    });
}

void Win_ShareIDFA::OnAllowIDFA() {
    // Listeners hear of the yes before the window closes.
    OnAllow.RaiseGuarded();
    Close();
}

void Win_ShareIDFA::HideClose() {
    ui::Show(closeDlg, false);
}
