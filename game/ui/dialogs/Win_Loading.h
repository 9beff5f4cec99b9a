#pragma once

#include <memory>
#include <optional>

#include "game/foundation/loading/LoadingSceneProgress.h"
#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// The screen between two scenes. Who opens it sets `loadingProgress`.
class Win_Loading : public Common::WindowBase {
public:
    /// The parameter on the way to the duels. Without it the match that is set up comes next.
    struct ToDuels {};

    static void Describe(rt::Fields<Win_Loading>& saved);
    void OnOpen(const std::any& parameter) override;

    std::shared_ptr<LoadingSceneProgress> loadingProgress;

private:
    void Update() override;
    void ShowNextTip(bool isBeforeDuel);

    rt::Ref<rt::Object> player;
    rt::Ref<StringID> tip;
    rt::Ref<rt::Slider> slider;
    double shownFrom = 0;
    std::optional<int> turnAfterThis;   // until this tip has been seen
};
