#pragma once

/// A panel that is one of several behind a row of tabs.
struct ISwitchedPanel {
    virtual ~ISwitchedPanel() = default;
    virtual void OnSwitchOn() {}      // it has become the shown one
    virtual void OnSwitchLeave() {}   // another has taken its place
};
