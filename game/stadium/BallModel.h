#pragma once

#include "game/stadium/StadiumLook.h"
#include "runtime/draw/View.h"

constexpr float BallRadius = 0.11f;

/// The ball with its dark plates, which show its spin. Drawn a little larger than it plays.
void DrawBall(const rt::View& view, rt::Vec3 sun, const Ink& ink, rt::Vec3 position, rt::Quat rotation);
void DrawBallShadow(const rt::View& view, rt::Vec3 sun, rt::Color ink, rt::Vec3 position);
