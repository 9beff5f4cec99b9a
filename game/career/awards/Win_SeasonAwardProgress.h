#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

/// How near the player is to the golden globe and the golden boot of a season.
class Win_SeasonAwardProgress : public Common::WindowBase {
public:
    // Where it was opened from.
    static constexpr int SourceTourPitch = 0, SourcePlayerInfo = 1, SourceLevelTour = 2;

    struct OpenParam {
        int seasonId = 0;   // below 1: the current one
        int source = SourceTourPitch;
    };

    static void Describe(rt::Fields<Win_SeasonAwardProgress>& saved);
    /// None when windows cannot be opened.
    static Common::WindowBase* Open(int seasonId, int source);

    void OnOpen(const std::any& parameter) override;

private:
    static void RefreshAward(rt::Slider& bar, rt::UiText& value, rt::Object& highlight, float ratio,
                             int current, int target);

    rt::Ref<rt::Button> closeBtn, infoBtn;
    rt::Ref<StringID> title;
    rt::Ref<rt::Slider> goldenGlobeProgress, goldenBootProgress;
    rt::Ref<rt::UiText> goldenGlobeValue, goldenBootValue;
    rt::Ref<rt::Object> goldenGlobeHighlight, goldenBootHighlight;
};
