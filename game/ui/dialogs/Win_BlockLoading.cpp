/*
 * Turns the circle a little each update, if there is one. At a speed of 360, a frame of 0.02
 * seconds turns it by 7.2 degrees.
 */
#include "game/ui/dialogs/Win_BlockLoading.h"

#include "runtime/core/Clock.h"

void Win_BlockLoading::Describe(rt::Fields<Win_BlockLoading>& saved) {
    saved("circleImage", &Win_BlockLoading::circleImage);
    saved("rotateSpeed", &Win_BlockLoading::rotateSpeed);
}

void Win_BlockLoading::OnUpdate(float) {
    if (circleImage) circleImage->Place().Rotate({0, 0, rotateSpeed * rt::Clock::DeltaTime()});
}
