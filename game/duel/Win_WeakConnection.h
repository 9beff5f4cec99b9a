#pragma once

#include "game/foundation/windows/WindowBase.h"

/// The hint that the duel's server is slow to answer. It takes no touch.
class Win_WeakConnection : public Common::WindowBase {
public:
    static bool IsShowing();
    /// Not while the dialog of a lost link is open.
    static void Show();
    static void Hide();
    /// In the layer of the search's window. One that shows moves over.
    static void SetMatchRoot(bool enabled);

private:
    void Update() override;
};
