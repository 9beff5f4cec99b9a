#pragma once

#include "game/level/pictures/SeasonPictures.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// The picture of a chapter of the champion road, below its head: a moment of a cutscene with the player's
/// own team. It is made at the first look, which takes a second or two.
class UI_ChapterPicture : public rt::Component {
public:
    static void Describe(rt::Fields<UI_ChapterPicture>& saved);

    void Show(int chapter);
    /// The ground of a picture in work is loaded: no match may begin until this is over.
    static bool IsInWork();

private:
    void Disabled() override;
    void Destroyed() override;
    void OnTap();

    rt::Ref<rt::UiRawImage> image;
    rt::Ref<rt::Button> clearing;   // for developers
    QuickTaps taps;
};
