#pragma once

#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// The screen of the data checks: a button for each, and the report of the last. A check that stops leaves
/// the report as it was.
class UI_CheckTools : public rt::Component {
public:
    static void Describe(rt::Fields<UI_CheckTools>& saved);

private:
    void Start() override;

    rt::Ref<rt::Button> checkLevelsBtn, checkAvatarsBtn, checkCompititionBtn, checkScoresBtn,
        checkOrderIdsBtn, checkSeasonsBtn;
    rt::Ref<rt::UiText> message;
};
