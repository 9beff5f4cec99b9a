#pragma once

#include <string_view>

namespace Common {

/// Tells the player that the game cannot start, with the reason, and offers to quit. Needs no content, since
/// it is the content that may be broken.
void ShowStartError(std::string_view reason);

bool HasStartError();
/// Throws `rt::Error` when one was shown: the program then ends as a failure.
void ThrowStartError();

}   // namespace Common
