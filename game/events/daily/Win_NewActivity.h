#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// Tells that the daily challenge has begun (parameter true) or is over (false).
class Win_NewActivity : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_NewActivity>& saved);
    void OnOpen(const std::any& parameter) override;

    // Set by the opener
    rt::Delegate<> AfterClose;   // only by the close button
    rt::Delegate<> ShowMatch;    // opens the poster of today's match

private:
    void Leave(rt::Delegate<> next);

    rt::Ref<rt::Button> closeBtn, continueBtn;
    rt::Ref<StringID> title, desc, continueText;
    rt::Ref<rt::UiText> countdown;
    rt::Ref<rt::Object> countdownBg;
    rt::Ref<rt::UiImage> picture;
};
