#pragma once

namespace rt {

/// The look of the mouse pointer.
enum class Cursor { Arrow, Hand, Turning };

/// Nothing without a window.
void ShowCursor(Cursor cursor);

}   // namespace rt
