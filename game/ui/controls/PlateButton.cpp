/*
 * Moves and tints a button's plate to match its state. `Created` notes the plate's place, drop and
 * inks; these are the rest state that everything later is reckoned from. Each `LateUpdate` reads
 * the control beside it, recolours only when the off state changes, and moves `depth` towards 0 or
 * 1.
 */
#include "game/ui/controls/PlateButton.h"

#include "runtime/core/Clock.h"
#include "runtime/tween/Ease.h"

namespace {

constexpr float pressTime = 0.06f, releaseTime = 0.1f;   // seconds
constexpr float outline = 8;
constexpr rt::Color dusk = rt::Color::Hex(0xB9A9B0);   // not now
constexpr rt::Color sun = rt::Color::Hex(0xFFC01E), night = rt::Color::Hex(0x1B1A3A);

}   // namespace

void PlateButton::Describe(rt::Fields<PlateButton>& saved) {
    saved("plate", &PlateButton::plate);
    saved("isChosen", &PlateButton::isChosen);
}

void PlateButton::Created() {
    home = plate->Box().AnchoredPosition();
    drop = plate->drop;
    ink = plate->Color();
    for (rt::UiGraphic* graphic : plate->Owner().AllBelow<rt::UiGraphic>(true))
        if (graphic != plate.Get()) contents.emplace_back(graphic, graphic->Color());
    depth = isChosen ? 1 : 0;
    if (isChosen) Colour();
}

void PlateButton::SetChosen(bool chosen) {
    if (isChosen == chosen) return;
    isChosen = chosen;
    Colour();
}

void PlateButton::Colour() {
    plate->line = isOff ? outline : 0;
    plate->SetColor(isOff ? dusk : isChosen ? sun : ink);
    for (const auto& [graphic, own] : contents)
        if (graphic) graphic->SetColor(isOff ? dusk : isChosen ? night : own);
}

void PlateButton::LateUpdate() {
    const auto* button = Get<rt::Control>();
    // Chosen wins over off, so a chosen button that takes no taps keeps its look.
    const bool isOffNow = button && button->IsDark() && !isChosen;
    if (isOffNow != isOff) {
        isOff = isOffNow;
        Colour();
    }
    const bool isDown = isChosen || (button && button->IsPressed());
    const float step = rt::Clock::UnscaledDeltaTime() / (isDown ? pressTime : releaseTime);
    depth = rt::Clamp01(depth + (isDown ? step : -step));
    // Down is linear. On release the ease overshoots, so `way` dips below 0 and the plate springs
    // a little past `home` before it settles. With a drop of 10, a press at depth 0.5 puts it 5
    // right and 5 down.
    const float way = isDown ? depth : 1 - rt::Eased(rt::Ease::OutBack, 1 - depth);
    const rt::Vec2 place = home + rt::Vec2{drop * way, -drop * way};
    if (plate->Box().AnchoredPosition() != place) plate->Box().SetAnchoredPosition(place);
    plate->drop = drop * (1 - depth);   // the shadow's end stays where it is. Unseen, it still takes taps
}
