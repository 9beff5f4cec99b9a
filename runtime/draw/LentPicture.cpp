/*
 * Hands out render targets and takes them back. The constructor moves an idle target of exactly
 * the same shape out of a shared list or makes a new one; the destructor puts it back with the
 * number of the frame.
 */
#include "runtime/draw/LentPicture.h"

#include <algorithm>
#include <vector>

#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Frame.h"

namespace rt {

namespace {

/// Those that nobody needs now; who has not been wanted for long goes.
struct IdlePictures {
    struct One {
        std::unique_ptr<RenderTarget> target;
        int64_t since = 0;
    };
    IdlePictures() {
        Frame::On(Step::EndOfFrame, [this] {
            // One given back in frame 100 goes at the end of frame 1301 if still idle.
            std::erase_if(all, [](const One& one) { return Clock::Frame() > one.since + 1200; });
        });
    }
    std::vector<One> all;
};
Static<IdlePictures> idlePictures;

}   // namespace

LentPicture::LentPicture(const TargetShape& shape) {
    auto& idle = idlePictures->all;
    const auto found =
        std::ranges::find(idle, shape, [](const IdlePictures::One& one) { return one.target->Shape(); });
    if (found == idle.end()) {
        target = std::make_unique<RenderTarget>(shape);
    } else {
        target = std::move(found->target);
        idle.erase(found);
    }
}

LentPicture::~LentPicture() {
    idlePictures->all.push_back({std::move(target), Clock::Frame()});
}

}   // namespace rt
