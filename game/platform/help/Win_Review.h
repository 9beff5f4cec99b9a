#pragma once

#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// Asks for a rating, and knows when that is due. Parameter: true when the game asks by itself, false when
/// the player came from the settings.
class Win_Review : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_Review>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    /// At the levels of "rating_level.csv", at most once a day, and never after he has rated. `needDecrease`:
    /// the progress has moved on already. Asking at any other level makes the next prompt possible.
    static bool CheckPopReview(bool needDecrease);
    static void InAppReview();   // the store's own form
    static void MarkReviewed();

    bool Closed = false;

private:
    void Review();

    rt::Ref<rt::Button> closeBtn, reviewBtn;
    std::vector<rt::Ref<rt::UiImage>> stars;
    bool isAutomatic = false;
};
