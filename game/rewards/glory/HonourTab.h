#pragma once

#include <string>
#include <vector>

#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"

/// One page of the glory room: its tab, its list, and the dots on what is new in it.
///
/// Whoever grants an honour sets `flag` in the save, and a setting named `flag` + the honour's key. A dot
/// goes 2 s after it has been on the screen; with the last one the flag goes.
class HonourTab : public rt::Component {
public:
    static void Describe(rt::Fields<HonourTab>& saved);

    void Init();
    rt::Toggle& Toggle() const { return *Get<rt::Toggle>(); }
    /// A copy of a template at the end of the list, shown.
    rt::Object& AddRow(const rt::Object& origin) const;
    /// Shows the dot when that honour is new.
    void AddMarker(const std::string& key, rt::Object& dot);

    /// Once the list is laid out: scrolls to the first new honour.
    void LocateNotification();
    /// All dots go in 2 s, seen or not.
    void ClearRedDots() { StartCoroutine(RemoveNotifications(markers)); }

private:
    struct Marker {
        std::string setting;
        rt::Ref<rt::Object> dot;
        bool isSeen = false;
    };

    void OnToggled(bool isOn);
    void CheckNotification();
    static bool GetUIVisable(const rt::Object& dot);   // sic
    rt::Routine RemoveNotifications(std::vector<Marker> seen);

    std::string flag;
    rt::Ref<rt::ScrollView> scroll;
    rt::Ref<rt::Object> notification;   // the tab's own dot
    std::vector<Marker> markers;
    bool isLaidOut = false;
};
