#pragma once

#include <optional>

#include "game/stadium/StadiumLook.h"
#include "runtime/draw/View.h"

/// Half lengths of the pitch in metres. It lies along x; the player attacks +x.
constexpr float PitchHalfLength = 55, PitchHalfWidth = 36;

/// Where the player may aim: a lighter sector of the grass with arcs that show the distance.
struct AimSector {
    rt::Vec3 from;          // the ball
    float angle = 0;        // degrees; 0 = along +x, positive towards -z
    float halfWidth = 27;   // degrees
    float reach = 18;
};

/// Grass with its bands and lines, drawn by one rectangle: each pixel knows how far it is from the next line.
void DrawPitch(const rt::View& view, const StadiumLook& look, const std::optional<AimSector>& aim);
