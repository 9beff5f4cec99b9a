#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"

/// For developers: a button that asks for an interstitial, and can be pressed while one is loaded.
class ShowInterstitial : public rt::Component {
public:
    static void Describe(rt::Fields<ShowInterstitial>& saved);

private:
    void Start() override;
    void Refresh();
    void Show();

    rt::Ref<rt::Button> button;
};
