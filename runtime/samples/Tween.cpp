// Every ease as a row of dots, one each 1/30 s: close together = slow. Below, a path and a punch.

#include "runtime/tween/Tween.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Object.h"

namespace {

constexpr float left = 120, right = 600;   // pixels
constexpr rt::Color8 PaperInk(0xF6, 0xE6, 0xC8), NightInk(0x1B, 0x1A, 0x3A), FlareInk(0xEE, 0x3F, 0x24);

void Dot(rt::Batch& batch, rt::Vec2 place, rt::Color8 color) {
    batch.Quad(nullptr, {place.x - 4, place.y - 4, 8, 8}, color);
}

/// Leaves a dot where the object is in every frame.
void Trace(rt::Batch& batch, rt::Object& object, rt::Color8 color) {
    // The dot comes before the frame runs, so 31 dots show a tween of one second from its start at
    // 0 to its end at 30/30.
    for (int frame = 0; frame <= 30; ++frame) {
        const rt::Vec3 place = object.Place().LocalPosition();
        Dot(batch, {place.x, place.y}, color);
        rt::Frame::Run(1 / 30.0);
    }
}

}   // namespace

void ShowTween() {
    rt::Batch batch;
    batch.Quad(nullptr, {0, 0, 720, 1280}, PaperInk);
    for (int ease = 0; ease <= int(rt::Ease::InOutBack); ++ease) {
        // Rows go down by 50 pixels: ease 0 lies at 1220 and ease 3 at 1070.
        const float row = 1220 - 50.0f * float(ease);
        batch.Quad(nullptr, {left, row - 1, right - left, 2}, {0xB9, 0xA9, 0xB0});
        rt::Object& dot = rt::Object::Create("Dot");
        dot.Place().SetLocalPosition({left, row, 0});
        rt::MoveTo(dot, {right, row, 0}, 1).SetEase(rt::Ease(ease));
        Trace(batch, dot, NightInk);
    }

    rt::Object& runner = rt::Object::Create("Runner");
    runner.Place().SetLocalPosition({left, 260, 0});
    const rt::Vec3 way[] = {{260, 380, 0}, {400, 220, 0}, {right, 380, 0}};
    for (const rt::Vec3 point : way) Dot(batch, {point.x, point.y}, NightInk);
    // Linear, so that the spacing of the dots shows the pace of the path itself and not that of an
    // ease.
    rt::MoveAlong(runner, way, 1).SetEase(rt::Ease::Linear);
    Trace(batch, runner, FlareInk);

    rt::Object& drum = rt::Object::Create("Drum");
    for (int frame = 0; frame <= 120; ++frame) {
        // Begun inside the loop but before the first run, so that the first dot already shows
        // 1/120 s of the punch.
        if (frame == 0) rt::PunchPosition(drum, {0, 80, 0}, 1);
        rt::Frame::Run(1 / 120.0);
        // Time runs to the right, 4 pixels a frame: frame 120 lands at 120 + 480 = 600, which is
        // `right`. The height is the drum's own offset above 110.
        Dot(batch, {left + 4 * float(frame), 110 + drum.Place().LocalPosition().y}, FlareInk);
    }
    batch.Draw(rt::Gpu::Current()->Screen());
}
