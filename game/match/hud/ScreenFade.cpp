#include "game/match/hud/ScreenFade.h"

#include "runtime/scene/Fields.h"
#include "runtime/ui/UiBox.h"

namespace PZ {
namespace {
constexpr float wipeSeconds = 0.2f;       // in, and as long again out
constexpr float coveredSeconds = 0.05f;   // the new level's first frame arrives meanwhile
}   // namespace

void ScreenFade::Describe(rt::Fields<ScreenFade>& saved) {
    saved("sheet", &ScreenFade::sheet);
}

void ScreenFade::Play(rt::Delegate<> covered) {
    Cover();
    PlaceSheet(-1);
    wipe = Move(-1, 0).SetEase(rt::Ease::InQuad).OnComplete([this, covered] {
        Reveal();   // first: the listener may want another wipe, or fail
        covered();
    });
}

void ScreenFade::Cover() {
    wipe.Kill();
    Owner().SetActive(true);
    PlaceSheet(0);
}

void ScreenFade::Reveal() {
    Cover();
    wipe = Move(0, 1).SetDelay(coveredSeconds).OnComplete([this] { Hide(); });
}

void ScreenFade::Hide() {
    wipe.Kill();
    Owner().SetActive(false);
}

rt::Tween ScreenFade::Move(float from, float to) {
    return rt::AnimateNumber(this, from, to, wipeSeconds, [this](float share) { PlaceSheet(share); });
}

void ScreenFade::PlaceSheet(float share) {
    const float way = (sheet->Size().y + rt::UiBox::Of(Owner()).Size().y) / 2;
    sheet->SetAnchoredPosition({0, share * way});
}

}   // namespace PZ
