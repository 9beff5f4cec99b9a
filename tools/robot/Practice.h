#pragma once

#include "tools/robot/Hand.h"

namespace robot {

/// Plays the level of the shooting practice that is shown until its result opens, and tells whether he won.
/// Throws `rt::Error` when a shot does not end.
bool PlayPracticeLevel(Hand& hand, bool missesOnPurpose = false);
/// Presses the result's button that is printed in Sun: the next level, or the same again.
void LeavePracticeResult(Hand& hand);

}   // namespace robot
