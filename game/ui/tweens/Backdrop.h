#pragma once

namespace rt {
class UiGraphic;
}

/// What dims the screen behind a window. As one window follows another, nothing lights up between them: the
/// new backdrop begins as dark as the old one is, which goes at once.
class Backdrop {
public:
    /// Its window closes. None, or one that covers the screen: nothing was dimmed.
    static void Leave(rt::UiGraphic* backdrop);
    /// How dark the new one begins.
    static float TakeOver();
};
