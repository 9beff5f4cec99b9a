#pragma once

#include <string_view>

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiGraphic.h"

/// A notice that rises, fades and closes itself.
class Win_NoConnection : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_NoConnection>& saved);

    /// At most one a second, and only while none is open. "warning_can_not_connect" names the server, if the
    /// player has named one.
    static void Show(std::string_view stringId, bool alwaysMatchWidth = false);
    /// A text is the id to show; a number tells where the network was missed: 0 = there is no ad.
    void OnOpen(const std::any& parameter) override;

private:
    void Update() override;
    void ShowSign(const rt::Ref<rt::UiGraphic>& sign);
    void FadeOut();

    rt::Ref<StringID> text;
    rt::Ref<rt::UiGraphic> bg, icon, opponentIcon;
};
