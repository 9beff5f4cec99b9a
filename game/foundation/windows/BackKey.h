#pragma once

namespace Common {

/// `Input::TakeBack` for a screen below all windows. A quick second press is none: it is impatience with the
/// window that the first has closed.
bool TakeBackBelow();

}   // namespace Common
