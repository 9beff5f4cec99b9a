/*
 * Wires the buttons when the window opens. A click on a page button only hands its Links::Social
 * value to Links::OpenSocial, so addresses and the report of the click stay out of the window.
 */
#include "game/platform/help/Win_Social.h"

#include "game/platform/help/Links.h"

void Win_Social::Describe(rt::Fields<Win_Social>& saved) {
    saved("closeBtn", &Win_Social::closeBtn);
    saved("fbBtn", &Win_Social::fbBtn);
    saved("insBtn", &Win_Social::insBtn);
    saved("tiktokBtn", &Win_Social::tiktokBtn);
}

void Win_Social::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    fbBtn->Clicked.Add({this, [] { Links::OpenSocial(Links::Social::SocialNetwork); }});
    insBtn->Clicked.Add({this, [] { Links::OpenSocial(Links::Social::PhotoPlatform); }});
    tiktokBtn->Clicked.Add({this, [] { Links::OpenSocial(Links::Social::VideoPlatform); }});
}
