/*
 * Slides a plate graphic diagonally towards its shadow while the button is pressed or chosen, and
 * back on release. Created reads the rest position, drop and colours once, and later frames
 * compute from those saved values, so nothing accumulates. LateUpdate moves depth between 0 (up)
 * and 1 (down) and calls ShowState when the control starts or stops being interactable.
 */
#include "game/ui/PlateButton.h"

#include "runtime/core/Clock.h"
#include "runtime/tween/Ease.h"

namespace {

constexpr float pressTime = 0.06f, releaseTime = 0.1f;   // seconds
constexpr rt::Color dusk = rt::Color::Hex(0xB9A9B0);     // not now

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
}

void PlateButton::LateUpdate() {
    const auto* button = Get<rt::Control>();
    const bool isOff = button && !button->IsInteractable();
    if (isOff != wasOff) ShowState(isOff);
    const bool isDown = isChosen || (button && button->IsPressed());
    const float step = rt::Clock::UnscaledDeltaTime() / (isDown ? pressTime : releaseTime);
    const float next = rt::Clamp01(depth + (isDown ? step : -step));
    if (next == depth && plate->drop == (isOff ? 0 : drop * (1 - depth))) return;
    depth = next;
    // Going down is linear. On release OutBack passes its target, so way dips below zero and the
    // plate springs past home before settling.
    const float way = isDown ? depth : 1 - rt::Eased(rt::Ease::OutBack, 1 - depth);
    plate->Box().SetAnchoredPosition(home + rt::Vec2{drop * way, -drop * way});
    plate->drop = isOff ? 0 : drop * (1 - depth);   // the shadow's end stays where it is
}

void PlateButton::ShowState(bool isOff) {
    wasOff = isOff;
    plate->line = isOff ? 8 : 0;
    plate->SetColor(isOff ? dusk : ink);
    for (const auto& [graphic, own] : contents)
        if (graphic) graphic->SetColor(isOff ? dusk : own);
}
