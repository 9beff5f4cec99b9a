#pragma once

#include <memory>

#include "runtime/draw/RenderTarget.h"

namespace rt {

/// A picture for a moment, such as the one between a camera and its effects. What it holds at first is
/// chance. Cameras draw one after the other, so they share a few.
class LentPicture {
public:
    explicit LentPicture(const TargetShape& shape);
    ~LentPicture();
    LentPicture(const LentPicture&) = delete;
    LentPicture& operator=(const LentPicture&) = delete;

    RenderTarget& operator*() const { return *target; }

private:
    std::unique_ptr<RenderTarget> target;
};

}   // namespace rt
