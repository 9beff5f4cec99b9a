/*
 * Fills in the marks of a map entry and fades the tip bubble over a button; both work on the scene
 * objects they are attached to.
 */
#include "game/career/entries/UI_MapEntry.h"

#include "game/ui/controls/Optional.h"
#include "runtime/core/Clock.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"

void UI_MapEntry::Describe(rt::Fields<UI_MapEntry>& saved) {
    saved("title", &UI_MapEntry::title);
    saved("loading", &UI_MapEntry::loading);
    saved("notification", &UI_MapEntry::notification);
    saved("notPlayed", &UI_MapEntry::notPlayed);
    saved("trough", &UI_MapEntry::trough);
    saved("progress", &UI_MapEntry::progress);
}

void UI_MapEntry::ShowRemain(const std::string& remain, const char* over) {
    // A leading minus means that the time is over, and the text named by `over` takes its place.
    ui::SetText(title, remain.starts_with('-') ? StringLoader::Instance().GetString(over) : remain);
}

void UI_MapEntry::ShowLoading(PZ::MapRules::Packs packs) {
    // Fetch is reached only when packs are missing, and the ball turns only if Fetch returns true.
    ui::Show(loading, !PZ::MapRules::AreLoaded(packs) && PZ::MapRules::Fetch(packs));
}

void UI_TipBubble::Show(std::string_view id, std::vector<StringArg> values) {
    Owner().SetActive(true);
    Owner().GetBelow<StringID>()->SetString(id, std::move(values));
    // Otherwise the fade of an earlier tip would go on and hide the new one too soon.
    StopAllCoroutines();
    StartCoroutine(FadeOut());
}

rt::Routine UI_TipBubble::FadeOut() {
    constexpr float total = 5, fade = 0.5f;   // time to read it
    for (float left = total; left > 0; left -= rt::Clock::DeltaTime()) {
        // Stays at 1 until the last half second: 3 seconds left give 6, clamped to 1, and 0.25
        // left give 0.5.
        Get<rt::UiGroup>()->alpha = rt::Clamp01(left / fade);
        co_await rt::NextFrame();
    }
    Owner().SetActive(false);
}
