#pragma once

#include "game/ui/lists/ScrollCircleHelper.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class StringID;

/// The card of one season in the glory journey. Its entry is the season's id.
class GloryJourneyItem : public ItemBase, public rt::Referable {
public:
    void InitComponents() override;
    void UpdateView(const std::any& data) override { Refresh(std::any_cast<int>(data)); }

private:
    void Refresh(int season);
    void ShowFigures(int season);

    int shownSeason = 0;               // a picture that comes for another one is late
    rt::Ref<StringID> sesaonNumText;   // sic, as the next
    rt::Ref<rt::UiText> sesaonText, levelRange, starCount;
    rt::Ref<rt::UiRawImage> bg;
    rt::Ref<rt::UiGraphic> seasonTexBg, outBg;
    rt::Ref<rt::Object> lockImage, bottomPart;
};
