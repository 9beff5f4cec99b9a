#pragma once

/// The components of effects and of the ball.
void RegisterLevelEffects();
