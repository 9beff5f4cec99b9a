#pragma once

#include <string_view>

namespace Common {

enum class StartTrouble { AlreadyRunning, NoSave, NoFiles };

/// Tells the player that the game cannot start, with the reason, and offers to quit. In his language where
/// the texts can be read; needs no content, since it is the content that may be broken. `detail` is shown as
/// it is.
void ShowStartError(StartTrouble trouble, std::string_view detail = {});

bool HasStartError();
/// Throws `rt::Error` when one was shown: the program then ends as a failure.
void ThrowStartError();

}   // namespace Common
