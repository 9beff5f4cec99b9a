#pragma once

#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

class UI_ClubSlice;

/// Which of next season's clubs the stars of this one have won over.
class Win_TransferTargets : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_TransferTargets>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn;
    rt::Ref<StringID> currentStars, desc;
    std::vector<rt::Ref<UI_ClubSlice>> clubToggles;
};
