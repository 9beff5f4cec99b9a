/*
 * Recommends another game and keeps the highlight banner hidden while the window is open. A
 * download click opens the address, notes the click and closes the window; OnClose then brings the
 * banner back.
 */
#include "game/shop/store/Win_Promote.h"

#include "game/foundation/DeviceUtil.h"
#include "game/foundation/log/EventLog.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopSettings.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "runtime/assets/Settings.h"
#include "runtime/scene/Fields.h"

void Win_Promote::Describe(rt::Fields<Win_Promote>& saved) {
    saved("btnClose", &Win_Promote::btnClose);
    saved("btnDownload", &Win_Promote::btnDownload);
}

void Win_Promote::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    Win_HighlightBanner::HideBanner();
    CloseOnClick(btnClose);
    btnDownload->Clicked.Add(this, &Win_Promote::Download);
}

void Win_Promote::Download() {
    Common::Util::OpenURL(ShopSettings::Get("address.promotion"));
    // Set on each click, without asking whether the address opened; the event below depends on
    // RemoteSponsor.
    rt::Settings::SetInt("promote_click", 1);
    if (PZ::ABTest::RemoteSponsor()) EventLog::LogEvent("sponsor_button", "pos", 3);
    Close();
}

void Win_Promote::OnClose() {
    WindowBase::OnClose();
    Win_HighlightBanner::ShowBanner("promote");
}
