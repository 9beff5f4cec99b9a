/*
 * Shows one page while its toggle is on and takes its dots away once they have been in view. Call
 * `Init` first, then add rows and markers, and call `LocateNotification` after the layout; until
 * then `isLaidOut` holds back the check. Scrolling and switching tabs both lead to
 * `CheckNotification`, which hands newly seen markers to the delayed `RemoveNotifications`.
 */
#include "game/rewards/glory/HonourTab.h"

#include <algorithm>
#include <utility>

#include "game/net/save/EasySave.h"
#include "runtime/assets/Settings.h"
#include "runtime/ui/Canvas.h"

static rt::Vec3 PlaceOfDot(const rt::Object& dot) {
    return rt::UiBox::Of(dot).WorldCorners()[0];
}

void HonourTab::Describe(rt::Fields<HonourTab>& saved) {
    saved("flag", &HonourTab::flag);
    saved("scroll", &HonourTab::scroll);
    saved("notification", &HonourTab::notification);
}

void HonourTab::Init() {
    notification->SetActive(EasySave::GetInt(flag, 0) == 1);
    Toggle().Changed.Add(this, &HonourTab::OnToggled);
    scroll->Moved.Add({this, [this](rt::Vec2) { CheckNotification(); }});
    // Takes up the toggle's present state, since `Changed` tells only of later ones. No marker
    // exists yet, so without the `isLaidOut` guard the empty list could already clear the flag.
    OnToggled(Toggle().IsOn());
}

rt::Object& HonourTab::AddRow(const rt::Object& origin) const {
    rt::Object& row = origin.Copy(scroll->content->Owner());
    row.SetActive(true);
    return row;
}

void HonourTab::AddMarker(const std::string& key, rt::Object& dot) {
    dot.SetActive(rt::Settings::Has(flag + key));
    if (dot.IsActive()) markers.push_back({flag + key, dot});
}

void HonourTab::OnToggled(bool isOn) {
    auto& page = *scroll->Get<rt::UiGroup>();
    page.alpha = isOn;
    page.isInteractable = page.blocksRays = isOn;
    CheckNotification();
}

void HonourTab::LocateNotification() {
    isLaidOut = true;
    scroll->Stop();
    rt::UiBox& list = *scroll->content;
    float depth = 0;   // below the list's upper edge; the dots are in the order of the list
    if (!markers.empty()) depth = -list.WorldToLocal(PlaceOfDot(*markers.front().dot)).y - 200;
    const float furthest = list.Size().y - rt::UiBox::Of(scroll->Owner()).Size().y;
    // With a list of 2000 in a window of 800, a depth of 1500 stops at 1200. A list shorter than
    // the window makes `furthest` negative, and the outer max then gives 0.
    list.SetAnchoredPosition({list.AnchoredPosition().x, std::max(std::min(depth, furthest), 0.f)});
    CheckNotification();
}

bool HonourTab::GetUIVisable(const rt::Object& dot) {
    const rt::UiBox& window = rt::UiBox::Of(dot.GetAbove<rt::ScrollView>()->Owner());
    return window.Area().Contains(window.WorldToLocal(PlaceOfDot(dot)));
}

void HonourTab::CheckNotification() {
    if (!isLaidOut || !Toggle().IsOn()) return;
    std::vector<Marker> seen;
    // Visibility is tested first, so `isSeen` is set only for a dot in view, and a marker is
    // queued here just once.
    for (Marker& marker : markers)
        if (GetUIVisable(*marker.dot) && !std::exchange(marker.isSeen, true)) seen.push_back(marker);
    // Without any dot the flag stands for something that is not shown here, and would stay for ever.
    if (!seen.empty() || (markers.empty() && notification->IsActive()))
        StartCoroutine(RemoveNotifications(seen));
}

rt::Routine HonourTab::RemoveNotifications(std::vector<Marker> seen) {
    co_await rt::Seconds(2);
    for (const Marker& marker : seen) {
        marker.dot->SetActive(false);
        rt::Settings::Delete(marker.setting);
    }
    // Dots of a later batch keep the flag alive; the batch that removes the last one clears it.
    if (std::ranges::any_of(markers, [](const Marker& marker) { return marker.dot->IsActive(); })) co_return;
    notification->SetActive(false);
    EasySave::SetInt(flag, 0);
}
