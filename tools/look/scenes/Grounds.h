#pragma once

#include <string>
#include <vector>

#include "runtime/draw/Image.h"

inline constexpr const char* GroundNames[] = {"city_training", "s2", "s3", "s1_new", "beach_ingame"};

/// Without a name: the five grounds side by side, as one aims at the goal and from across the pitch. With
/// one: that ground from the play camera and from every replay camera; a second word is the climate.
rt::Image DrawGrounds(const std::vector<std::string>& words);
/// All seven kinds of weather.
rt::Image DrawAllWeather();
