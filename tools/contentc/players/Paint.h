#pragma once

#include <functional>

#include "runtime/draw/Image.h"
#include "tools/contentc/frame/Job.h"

namespace content::figure {

inline const std::string PartsFolder = "Assets/Models/player/Textures/parts/";
inline constexpr rt::Color Clear{0, 0, 0, 0};

/// A picture from the colour at each point, x and y in texels from the top left. Edges are smooth.
rt::Image Paint(int width, int height, const std::function<rt::Color(float x, float y)>& colorAt);
rt::Image Filled(int width, int height, rt::Color color);

void PaintGarments(Job& job);   // masks of shirts, shorts and socks; referees' shirts; vest; folds
void PaintDigits(Job& job);
void PaintSkins(Job& job);   // with boots and gloves
void PaintFaces(Job& job);   // with beards
void PaintHeadwear(Job& job);

}   // namespace content::figure
