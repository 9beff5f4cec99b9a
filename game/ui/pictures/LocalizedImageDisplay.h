#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Whose picture the start shows, by the language of the device.
enum class SplashStyle { Default, Player09, Player10, Player11, Player12, Player13 };

/// Shows its object only to players with this style.
class LocalizedImageDisplay : public rt::Component {
public:
    static void Describe(rt::Fields<LocalizedImageDisplay>& saved) {
        saved("style", &LocalizedImageDisplay::style);
    }

    static SplashStyle CurrentStyle();
    static void SetCurrentStyle(SplashStyle style);

private:
    void Created() override;

    SplashStyle style = SplashStyle::Default;
};
