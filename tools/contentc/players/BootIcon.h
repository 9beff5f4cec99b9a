#pragma once

#include "runtime/draw/Image.h"

namespace content::figure {

/// A boot from its side, 208 x 208, with laces, sole and studs. `leather` is its picture on the model; the
/// second ink of that is also the one of the sole.
rt::Image DrawBootIcon(const rt::Image& leather, bool isHigh);

}   // namespace content::figure
