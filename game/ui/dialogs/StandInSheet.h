#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/services/Script.h"
#include "runtime/ui/Controls.h"

/// What the player sees where a phone would show an advert, a payment or a web page. Only the service script
/// asks for it. A cover: it takes every touch and the back key, and runs in real time. Sheets that are asked
/// for meanwhile follow one by one.
class StandInSheet : public Common::WindowBase {
public:
    static constexpr const char* Id = "UI/Windows/StandInSheet";
    static constexpr const char* StripId = "UI/Windows/StandInStrip";

    static void Describe(rt::Fields<StandInSheet>& saved);
    /// At start: from now on the script's sheets are shown.
    static void Install();
    static StandInSheet* Shown();   // may be none
    /// What the store calls a product, for the question whether he takes it.
    static std::function<std::string(std::string_view product)>& NameOfProduct();

    void OnOpen(const std::any& parameter) override;

private:
    static void Ask(rt::ServiceSheet sheet);
    static void ShowNext();
    void Update() override;
    /// By the back key or a tap beside it: takes nothing. A video runs to its end.
    void PutAway();
    void Answer(bool isYes);

    rt::Ref<StringID> title, words, yesWords;
    rt::Ref<rt::Button> yes, no;
    rt::Ref<rt::Object> timeBar;
    rt::Ref<rt::UiBox> timeFill;
    rt::ServiceSheet sheet;
    double openedAt = 0;   // real seconds
};
