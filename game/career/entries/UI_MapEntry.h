#pragma once

#include <string>

#include "game/career/entries/MapRules.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// The way into a feature, at the edge of the career map. Any of its marks may be missing.
class UI_MapEntry : public rt::Component {
public:
    static void Describe(rt::Fields<UI_MapEntry>& saved);

    void Show(bool shown) { Owner().SetActive(shown); }
    bool IsShown() const { return Owner().IsActive(); }
    rt::Callbacks<>& Clicked() const { return Get<rt::Button>()->Clicked; }

    /// A time that is over reads "end".
    void ShowRemain(const std::string& remain, const char* over = "end");
    /// Asks for missing packs; a ball turns while they come.
    void ShowLoading(PZ::MapRules::Packs packs);

    /// Bars use the middle 64 % of their picture.
    static float BarFill(float share) { return rt::Clamp01(share) * 0.64f + 0.18f; }

    rt::Ref<rt::UiText> title;
    rt::Ref<rt::Object> loading, notification;
    rt::Ref<rt::Object> notPlayed;   // today's challenge
    rt::Ref<rt::UiImage> trough, progress;
};

/// A few words over a button that go away by themselves.
class UI_TipBubble : public rt::Component {
public:
    void Show(std::string_view id, std::vector<StringArg> values);

private:
    void Disabled() override { Owner().SetActive(false); }
    rt::Routine FadeOut();
};
