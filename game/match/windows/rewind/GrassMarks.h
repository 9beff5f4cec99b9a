#pragma once

#include "runtime/draw/View.h"
#include "runtime/scene/Object.h"

/// What the picture after a miss prints in red on the grass, below that object.
namespace GrassMarks {

/// The lawn in which one was offside. `line`: the x where it began. `man`: who stood in it.
void AddOffside(rt::Object& marks, float line, rt::Vec3 man);
/// A man's way without the ball, in dashes.
void AddRun(rt::Object& marks, rt::Vec3 from, rt::Vec3 to, const rt::View& view);
/// The line that the ball has crossed there, wide enough to be seen from that view.
void AddLine(rt::Object& marks, rt::Vec3 out, const rt::View& view);

}   // namespace GrassMarks
