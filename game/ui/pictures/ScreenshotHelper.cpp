/*
 * Cuts the part of the drawn frame that lies under a UI element and returns it, hands it to a
 * callback, or shares it. AreaOf finds the rectangle in canvas pixels, and CaptureRectTransform
 * turns it into pixels of the real screen before reading them back. CaptureCoroutine waits for the
 * end of the frame by itself, while CaptureAndShareBackground reads at once, so its caller must
 * already be at that point.
 */
#include "game/ui/pictures/ScreenshotHelper.h"

#include <algorithm>
#include <cmath>

#include "game/ui/pictures/ImageShareHelper.h"
#include "runtime/core/Log.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/ui/Canvas.h"

rt::Rect ScreenshotHelper::AreaOf(const rt::UiBox& rect) {
    const auto corners = rect.WorldCorners();   // pixels, under a canvas of the screen
    rt::Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (const rt::Vec3& corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    // An element spanning -20.5 to 100 gives x 0 and width 100. The upper bound of size minus 1
    // leaves room for at least one pixel, even for an element wholly outside.
    const float x = rt::Clamp(std::floor(low.x), 0, screen.x - 1),
                y = rt::Clamp(std::floor(low.y), 0, screen.y - 1);
    // What hangs over the left or lower edge is not there.
    const float width = std::ceil(high.x - std::max(low.x, 0.f)),
                height = std::ceil(high.y - std::max(low.y, 0.f));
    return {x, y, rt::Clamp(width, 1, screen.x - x), rt::Clamp(height, 1, screen.y - y)};
}

std::optional<rt::Image> ScreenshotHelper::CaptureRectTransform(const rt::UiBox& rect) {
    rt::Gpu* gpu = rt::Gpu::Current();
    if (!gpu) return {};
    const rt::Rect area = AreaOf(rect);
    const rt::Screen::Part screen = rt::Screen::Current().column;
    // A canvas 1080 wide on a column of 1440 gives about 1.33, so 300 canvas pixels become 400
    // real ones.
    const float zoom = static_cast<float>(screen.width) / rt::Canvas::ScreenSize().x;
    const auto real = [&](float pixels) { return static_cast<int>(std::lround(pixels * zoom)); };
    return gpu->Screen().Read(screen.left - rt::Screen::Shown().left + real(area.x), real(area.y),
                              std::max(1, real(area.width)), std::max(1, real(area.height)));
}

rt::Routine ScreenshotHelper::CaptureCoroutine(rt::Ref<rt::UiBox> rect,
                                               std::function<void(rt::Image)> callback) {
    rt::Presenter::ShowAgain();
    co_await rt::EndOfFrame();
    // The element may have been destroyed during the wait.
    if (!rect) co_return;
    auto picture = CaptureRectTransform(*rect);
    if (picture) callback(std::move(*picture));
}

void ScreenshotHelper::CaptureAndShareBackground(const rt::UiBox& rect, std::string_view fileName) {
    const auto picture = CaptureRectTransform(rect);
    if (!picture) {
        rt::Log::Error("CaptureAndShareBackground: Failed to capture.");
        return;
    }
    ImageShareHelper::ShareTexture(&*picture, {}, fileName);
}
