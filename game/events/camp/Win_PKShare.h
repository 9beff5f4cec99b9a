#pragma once

#include <optional>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/draw/Image.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

class ProfilePic;
class UI_Crest;

/// A card with the player and today's totals of both camps, to be shared as a picture. Needs the day's match
/// set up. No screen leads here.
class Win_PKShare : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_PKShare>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    void ShowCamps();
    void OnSave();
    void ShowPreview(bool isShown);

    rt::Ref<rt::Button> btnSave, btnShare;
    rt::Ref<rt::Button> btnClose;   // of the preview
    rt::Ref<rt::Button> leaveBtn;
    rt::Ref<rt::Object> preview;
    rt::Ref<rt::UiBox> bg;                // what the picture holds
    rt::Ref<UI_Crest> nation0, nation1;   // 0 is camp A
    rt::Ref<rt::UiGraphic> team0, team1;
    rt::Ref<rt::UiText> score0, score1;
    rt::Ref<rt::Slider> slider;
    rt::Ref<ProfilePic> pic;
    std::optional<rt::Image> tex;
};
