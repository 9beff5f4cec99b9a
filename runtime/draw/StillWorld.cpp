/*
 * Keeps one picture of the screen, shared by all living StillWorld objects through `still`. Take
 * stores it; before that, Fits is false and Paint adds nothing. Any depends on the count alone,
 * not on the picture.
 */
#include "runtime/draw/StillWorld.h"

#include <memory>

#include "runtime/core/Statics.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/RenderTarget.h"

namespace rt {

namespace {

struct Still {
    int wanted = 0;
    std::unique_ptr<RenderTarget> picture;
};
Static<Still> still;

}   // namespace

StillWorld::StillWorld() {
    ++still->wanted;
}

StillWorld::~StillWorld() {
    // With two alive, the first to go leaves the picture for the other; the last one frees it.
    if (--still->wanted == 0) still->picture.reset();
}

bool StillWorld::Any() {
    return still->wanted > 0;
}

bool StillWorld::Fits(const RenderTarget& screen) {
    const RenderTarget* picture = still->picture.get();
    return picture && picture->Width() == screen.Width() && picture->Height() == screen.Height();
}

void StillWorld::Take(const RenderTarget& screen) {
    // Always a new target, so the picture takes on the screen's present size.
    still->picture = std::make_unique<RenderTarget>(screen.Width(), screen.Height(),
                                                    RenderTargetOptions{.depth = false, .opaque = true});
    screen.CopyTo(*still->picture);
}

void StillWorld::Paint(Batch& batch) {
    const RenderTarget* picture = still->picture.get();
    if (picture)
        batch.Quad(picture->Picture().get(),
                   {0, 0, static_cast<float>(picture->Width()), static_cast<float>(picture->Height())});
}

}   // namespace rt
