/*
 * Lets a text pop up, rise, fade and then destroy its own object, turned to the main camera all
 * the while.
 */
#include "game/match/hud/FloatingComment.h"

#include <algorithm>

#include "runtime/draw/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/text/TextMesh.h"
#include "runtime/tween/Tween.h"

namespace PZ {

void FloatingComment::Describe(rt::Fields<FloatingComment>& saved) {
    saved("label", &FloatingComment::label);
}

void FloatingComment::Play(const std::string& text, bool overPlayer) {
    const rt::Camera* camera = rt::Camera::Main();
    const float distance = camera ? rt::Length(camera->Place().Position() - Place().Position()) : 0;
    // Up to about 23 units away the size stays 1.1; at 50 it is 0.5. The label's size is
    // multiplied, so `Play` is meant for once per copy.
    const float size = distance > 0 ? std::min(1.1f, 25 / distance) : 1.1f;
    label->SetText(text);
    label->size *= size;

    rt::Object& riser = *label->Owner().Parent();
    riser.Place().SetLocalScale({});
    // Heights shrink along: over a player at size 0.5 it rises to 0.75, then 0.95.
    const float first = (overPlayer ? 1.5f : 0.4f) * size, second = first + 0.4f * size;
    const auto fade = [this](float alpha) { label->color.a = alpha; };
    rt::Sequence()
        .Append(rt::MoveTo(riser, {0, first, 0}, 0.26f).SetEase(rt::Ease::InOutQuad))
        .Append(rt::MoveTo(riser, {0, second, 0}, 0.75f).SetEase(rt::Ease::OutCubic))
        .Insert(0.15f, rt::ScaleTo(riser, 1, 0.26f).SetEase(rt::Ease::OutBack))
        .Insert(0.8f, rt::AnimateNumber(this, 1, 0, 0.21f, fade).SetEase(rt::Ease::InOutQuad))
        .SetTarget(*this)
        .OnComplete([this] { Owner().Destroy(); });
}

// Runs late in the frame, to follow where the camera has turned.
void FloatingComment::LateUpdate() {
    if (const rt::Camera* camera = rt::Camera::Main()) label->Place().SetRotation(camera->Place().Rotation());
}

}   // namespace PZ
