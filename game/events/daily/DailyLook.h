#pragma once

#include "game/avatar/collection/ChestRecords.h"
#include "game/ui/Inks.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiImage.h"

/// Prints what it names in the ink of the daily challenge's theme.
class DailyLook : public rt::Component {
public:
    static void Describe(rt::Fields<DailyLook>& saved);

    static Ink ThemeInk();
    /// A badge, a pack of cards or the theme's bag. The first two stand on the sibling "light".
    static void ShowReward(rt::UiImage& image, const DailyChallengeBonus& step, bool isLocked);

private:
    void Created() override;

    std::vector<rt::Ref<rt::UiGraphic>> fields, shades, letters;   // letters: those on a field
    rt::Ref<rt::UiGraphic> lightFans, darkFans;                    // on a field; may be none
};
