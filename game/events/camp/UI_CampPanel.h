#pragma once

#include <array>

#include "game/events/camp/CampSides.h"
#include "game/events/daily/DailyOffer.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// The camp match on the poster of the daily challenge: today's totals in the place of the title, and a look
/// at yesterday's winner or, once he has played, at tomorrow's pair.
class UI_CampPanel : public rt::Component {
public:
    static void Describe(rt::Fields<UI_CampPanel>& saved);
    void Show(const DailyOffer& offer);

private:
    void RefreshScore();
    void ShowNext(int day);
    void ShowPrevious(int day);
    void OnRecord();

    rt::Ref<rt::Object> competition;   // the poster's own title
    rt::Ref<rt::UiText> title, campA, campB, videoCount;
    rt::Ref<rt::Slider> slider;   // camp A fills it from the left
    std::array<rt::Ref<rt::UiGraphic>, 2> colors;
    rt::Ref<rt::Object> select0, select1;
    rt::Ref<rt::Button> infoBtn, next, previous;
    std::array<rt::Ref<UI_CampSign>, 2> nextSides;
    rt::Ref<UI_CampSign> winner;
    rt::Ref<StringID> nextText, previousText;
    rt::Ref<rt::Object> nextInfo, nextLoading;
};
