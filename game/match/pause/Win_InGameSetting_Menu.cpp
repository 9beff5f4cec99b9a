/*
 * Dresses the settings window for the menus and lets it change places with windows it opens.
 * ShowMenuFace takes the switches and the close button over from the pause's face, then shows the
 * links that the experiments and `Links` allow. StepAsideFor also serves the pause's questions: it
 * hides whichever face is in use until the other window has closed.
 */
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/match/WindowID.h"
#include "game/match/pause/Win_InGameSetting.h"
#include "game/platform/help/Links.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "runtime/device/Profile.h"
#include "runtime/services/Analytics.h"

using Common::ViewManager;
namespace WindowID = Common::WindowID;

void Win_InGameSetting::ShowMenuFace() {
    if (rt::Profile::Current().isMobile && EventLog::FirebaseID().empty())
        EventLog::LoadID();   // for the mail
    menuFace->SetActive(true);
    // Each row goes to the front of the list, so the last one moved ends up first: music, sound,
    // vibration.
    for (const auto& row : {vibrateBtn, soundBtn, musicBtn}) {
        row->Owner().SetParent(*menuRows, false);
        row->Owner().SetAsFirstSibling();
    }
    pauseFace->SetActive(false);
    closeBtn->Owner().SetParent(*menuCorner, false);
    rt::UiBox::Of(closeBtn->Owner()).Fill();
    TweenClose = nullptr;   // it moves the pause's sheet
    version->SetString("settings_version", {rt::Profile::Current().appVersion});

    ui::Show(fbLoginBtn, PZ::ABTest::FacebookLogin());
    // Mail and FAQ exclude each other: both need ContactUs, and the FAQ switch picks one. Without
    // a mailbox and with FAQ off, neither shows.
    ui::Show(contactBtn, PZ::ABTest::ContactUs() && !PZ::ABTest::FAQ() && Links::Has(Links::Place::MailBox));
    ui::Show(feedbackBtn, Links::Has(Links::Place::StorePage));
    ui::Show(socialBtn, Links::Has(Links::Place::SocialPages));
    ui::Show(faqBtn, PZ::ABTest::ContactUs() && PZ::ABTest::FAQ());
    fbLoginBtn->Clicked.Add(this, &Win_InGameSetting::OpenLogin);
    faqBtn->Clicked.Add(this, &Win_InGameSetting::OpenHelp);
    contactBtn->Clicked.Add({this, [] { Links::WriteFeedback(0); }});
    feedbackBtn->Clicked.Add(
        {this, [this] {
             StepAsideFor(ViewManager::Instance().OpenWindow(WindowID::Win_ReviewSimple, std::any(false)));
         }});
    socialBtn->Clicked.Add({this, [] {
                                EventLog::LogEvent("social_click");
                                ViewManager::Instance().OpenWindow(WindowID::Win_Social);
                            }});
    // The buttons are matched to pages by position, so with any other number none gets a link.
    // Each handler captures its own page by value: 0, 1, 2.
    if (socialBtns.size() == 3)
        for (int page = 0; const auto& button : socialBtns)
            button->Clicked.Add({this, [page = Links::Social(page++)] { Links::OpenSocial(page); }});
    privacyBtn->Clicked.Add(Links::OpenPrivacyPolicy);
    privacyBtn1->Clicked.Add(Links::OpenTermsOfService);
}

void Win_InGameSetting::OpenHelp() {
    const bool isArabic = LanguageSetting::Language() == LanguageSetting::AR;
    ViewManager::Instance().OpenWindow(isArabic ? WindowID::Win_FAQArabic : WindowID::Win_FAQ);
}

void Win_InGameSetting::OpenLogin() {
    ViewManager& views = ViewManager::Instance();
    // Until the service is ready a notice asks for patience; the menu stays, and no login window
    // is logged.
    if (!rt::SocialEvents::IsReady()) {
        views.OpenWindow(WindowID::Win_AlertBox,
                         std::any(Win_AlertBox::AlertBoxParameter{.Content = "please_wait"}));
        return;
    }
    StepAsideFor(views.OpenWindow(WindowID::Win_LoginSimple));
    EventLog::LogEvent("facebook_login_window");
}

/// One shade serves both: nothing behind them lights up while they change places.
void Win_InGameSetting::StepAsideFor(Common::WindowBase* window) {
    // Callers pass on what OpenWindow returned, so null has to be harmless: this window then
    // simply stays visible.
    if (!window) return;
    if (auto* shade = window->Get<rt::UiGraphic>()) shade->SetAlpha(0);
    StartCoroutine(HideUntilClosed(window));
}

rt::Routine Win_InGameSetting::HideUntilClosed(rt::Ref<Common::WindowBase> window) {
    rt::Object& face = inGame ? *pauseFace : *menuFace;
    face.SetActive(false);
    co_await UntilClosed(window);
    // The answer may have closed this window as well, as Leave does; its face must not come back
    // then.
    if (IsOpen()) face.SetActive(true);
}
