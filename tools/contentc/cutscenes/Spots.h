#pragma once

#include <string_view>

#include "football/bodies/Pose.h"

/// Where one man lays his hand on another, or on himself.
namespace content::cutscene {

/// The middle of it.
football::Vec3 PalmOf(const football::Joints& body, football::Bone hand);

bool IsSpot(std::string_view name);

/// Of what a body has twice, the one that is nearer to `from`; of what lies beside its middle, the side of
/// the arm that comes (0 is the left one).
football::Vec3 SpotOn(const football::Joints& body, std::string_view name, int arm, football::Vec3 from);

}   // namespace content::cutscene
