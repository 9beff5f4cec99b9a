#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "runtime/draw/Image.h"
#include "runtime/ui/UiBox.h"

/// Pictures of what the player sees under an element of the UI.
class ScreenshotHelper {
public:
    /// Pixels on the screen, cut at its edges, never empty.
    static rt::Rect AreaOf(const rt::UiBox& rect);
    /// Only after the frame has been drawn. None without drawing.
    static std::optional<rt::Image> CaptureRectTransform(const rt::UiBox& rect);
    /// Waits for the end of the frame. Start it on a component of yours.
    static rt::Routine CaptureCoroutine(rt::Ref<rt::UiBox> rect, std::function<void(rt::Image)> callback);
    static void CaptureAndShareBackground(const rt::UiBox& rect, std::string_view fileName = "SharedImage");
};
