#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

class UI_ClubSide;

/// Announces the new season in the classic style, over the last picture of the cutscene that is loaded.
/// Without one the hero stands there in his new kit.
class Win_NewSeasonPrompt : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_NewSeasonPrompt>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::UiRawImage> seasonBg;
    rt::Ref<UI_ClubSide> hero;
    rt::Ref<StringID> seasonText;
    rt::Ref<rt::UiText> seasonTitle;
    rt::Ref<rt::Button> closeBtn;
};
