/*
 * Compares each flat picture with the one on the screen through digests of 32-pixel squares, and
 * repaints what differs. `BeginPicture` chooses the way; `FinishPicture` resets the lists and lets
 * the batch fetch the presenter with `Comparing`. `Add` must then get the triangles in drawing
 * order before `IsNew` compares and `DrawWhatIsNew` paints; `Present` shows the result only if
 * something was drawn. `wanted` describes this picture, `shown` the screen and `kept` the
 * presenter's own target.
 */
#include "runtime/draw/Presenter.h"

#include <GLES3/gl31.h>

#include <algorithm>
#include <bit>
#include <utility>

#include "runtime/draw/Patches.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/draw/gpu/TextureChanges.h"

namespace rt {

static constexpr int comparedSide = 32;        // pixels
static constexpr float mostPatched = 0.7f;     // of the screen; beyond it the copy costs more than it saves
static constexpr float mostWhenCalm = 0.05f;   // a pointing hand, a mark that beats
static constexpr int framesUntilCalm = 60;

// The living one. Without it the static calls change nothing, but `FinishPicture` still draws the
// batch.
static Presenter* presenter = nullptr;

// Depends on the order: the same triangles drawn in another order may look different, so they get
// another digest. The shift brings high bits down, which multiplying alone doesn't do.
static uint64_t Stirred(uint64_t digest, uint64_t value) {
    digest = (digest ^ value) * 0x9e3779b97f4a7c15;
    return digest ^ digest >> 29;
}

Presenter::Presenter(Gpu& gpu) : gpu(gpu) {
    presenter = this;
}

Presenter::~Presenter() {
    presenter = nullptr;
}

bool Presenter::Present() {
    ++calmFrames;
    if (!std::exchange(hasDrawn, false)) return false;
    gpu.Present();
    return true;
}

void Presenter::ShowAgain() {
    // An empty list equals no picture, so the next one counts as new and is painted whole.
    if (presenter) presenter->shown.clear();
}

bool Presenter::IsFlat() {
    return presenter && presenter->isFlat;
}

bool Presenter::IsCalm() {
    return presenter && presenter->calmFrames > framesUntilCalm;
}

void Presenter::Stir() {
    if (presenter) presenter->calmFrames = 0;
}

bool Presenter::BeginPicture(bool hasCamera) {
    if (!presenter) return false;
    presenter->isFlat = !hasCamera;
    // A camera's picture has no digests, so the first flat one after it must be painted whole.
    if (hasCamera) presenter->shown.clear(), Stir();
    return !hasCamera;
}

void Presenter::FinishPicture(Batch& batch, const RenderTarget& screen) {
    if (presenter && presenter->isFlat) {
        presenter->Fit(screen);
        presenter->isComparing = true;
    } else if (presenter) {
        // For a flat picture `DrawWhatIsNew` sets this, so an unchanged one isn't presented.
        presenter->hasDrawn = true;
    }
    batch.Draw(screen);
}

Presenter* Presenter::Comparing() {
    // The flag is used up here, so a later batch in the same frame draws without comparing.
    return presenter && std::exchange(presenter->isComparing, false) ? presenter : nullptr;
}

void Presenter::Fit(const RenderTarget& screen) {
    if (screen.Width() != width || screen.Height() != height) {
        width = screen.Width(), height = screen.Height();
        // Rounded up: 1080 pixels make 34 squares, the last of them cut by the edge.
        columns = (width + comparedSide - 1) / comparedSide;
        rows = (height + comparedSide - 1) / comparedSide;
        shown.clear();
        kept.clear();
        keeping.reset();
    }
    wanted.assign(static_cast<size_t>(columns) * rows, 0);
    firstSeen.assign(wanted.size(), 0);
    triangles.clear();
    // Otherwise the first triangle could pass for the other half of one from the last picture,
    // while the list is still empty.
    lastCorners = 0;
}

Presenter::Span Presenter::SquaresOf(const Rect& pixels) const {
    const Vec2 size{static_cast<float>(width), static_cast<float>(height)};
    // Asked this way round, so that a coordinate that isn't a number also gives the empty span,
    // over which the loops do nothing.
    if (!(pixels.Right() > 0 && pixels.Top() > 0 && pixels.x < size.x && pixels.y < size.y)) return {};
    const auto square = [](float pixel, float side) {
        return static_cast<int>(std::clamp(pixel, 0.f, side - 1)) / comparedSide;
    };
    constexpr float inside = 0.25f;   // a pixel belongs to what covers its middle
    // A right edge at 64 gives 63.75 and so square 1; without the quarter it would touch square 2
    // as well.
    return {square(pixels.x, size.x), square(pixels.y, size.y), square(pixels.Right() - inside, size.x),
            square(pixels.Top() - inside, size.y)};
}

/// The cover is the last triangle and the next.
void Presenter::HideBelow(const Rect& cover) {
    const auto covers = [](float from, float to, int square, int side) {
        return from < static_cast<float>(square * comparedSide) + 0.25f &&
               to > static_cast<float>(std::min((square + 1) * comparedSide, side)) - 0.25f;
    };
    const Span span = SquaresOf(cover);
    for (int row = span.bottom; row <= span.top; ++row)
        for (int column = span.left; column <= span.right; ++column) {
            if (!covers(cover.x, cover.Right(), column, width) || !covers(cover.y, cover.Top(), row, height))
                continue;
            // The digest starts anew with the first half, so changes underneath no longer count;
            // `Add` stirs in the second half afterwards. With five triangles in the list the first
            // half is number 4, and 0 to 3 are hidden in this square.
            wanted[row * columns + column] = lastLook;
            firstSeen[row * columns + column] = triangles.size() - 1;
        }
}

void Presenter::Add(uint64_t look, const std::array<BatchVertex, 3>& triangle, bool isPlain) {
    const auto& [a, b, c] = triangle;
    const auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
    const auto [bottom, top] = std::minmax({a.position.y, b.position.y, c.position.y});
    const Rect bounds{left, bottom, right - left, top - bottom};
    // Bits 0 to 3 stand for bottom left, bottom right, top left and top right. 0b0111 and 0b1110
    // differ in 0b1001, two opposite corners, so together they fill the rectangle. 0b0111 and
    // 0b1011 differ in 0b1100: they would overlap and leave a gap.
    int corners = 0;
    for (const BatchVertex& corner : triangle) {
        look = Stirred(look, std::bit_cast<uint64_t>(corner.position));
        look = Stirred(look, std::bit_cast<uint64_t>(corner.uv));
        look = Stirred(look, std::bit_cast<uint32_t>(corner.color));
        const auto [x, y] = corner.position;
        if (isPlain && corner.color.a == 255 && (x == left || x == right) && (y == bottom || y == top))
            corners |= 1 << ((x == right) + 2 * (y == top));
    }
    // Two halves of one rectangle lack opposite corners.
    const bool isOtherHalf = std::popcount(unsigned(corners)) == 3 &&
                             std::popcount(unsigned(lastCorners)) == 3 &&
                             ((corners ^ lastCorners) == 0b1001 || (corners ^ lastCorners) == 0b0110);
    if (isOtherHalf && bounds == lastBounds) HideBelow(bounds);
    lastBounds = bounds, lastCorners = corners, lastLook = look;

    const Span span = triangles.emplace_back(SquaresOf(bounds));
    for (int row = span.bottom; row <= span.top; ++row)
        for (int place = row * columns + span.left; place <= row * columns + span.right; ++place)
            wanted[place] = Stirred(wanted[place], look);
}

bool Presenter::IsNew() {
    // Once textures have changed, equal digests may stand for other pixels, so neither list can be
    // relied on.
    if (std::exchange(textureChanges, TextureChanges::OfAny()) != TextureChanges::OfAny()) {
        shown.clear();
        kept.clear();
    }
    return wanted != shown;
}

/// A few rectangles, in pixels, around all squares that differ.
std::vector<Rect> Presenter::Differences(const Squares& held) const {
    if (held.empty()) return {{0, 0, static_cast<float>(width), static_cast<float>(height)}};
    Patches patches;
    for (int place = 0; place < columns * rows; ++place)
        if (held[place] != wanted[place])
            patches.Add({static_cast<float>(place % columns * comparedSide),
                         static_cast<float>(place / columns * comparedSide), comparedSide, comparedSide});
    return patches.All();
}

// Goes by the outermost squares of a triangle, so one that merely passes near is drawn too. Left
// out is one that lies hidden in each square it shares with the patch.
std::vector<bool> Presenter::NeededIn(const Rect& patch) const {
    const Span drawn = SquaresOf(patch);
    const auto isSeen = [&](size_t triangle) {
        const Span& own = triangles[triangle];
        for (int row = std::max(own.bottom, drawn.bottom); row <= std::min(own.top, drawn.top); ++row)
            for (int column = std::max(own.left, drawn.left); column <= std::min(own.right, drawn.right);
                 ++column)
                if (firstSeen[row * columns + column] <= triangle) return true;
        return false;
    };
    std::vector<bool> needed(triangles.size());
    for (size_t triangle = 0; triangle < triangles.size(); ++triangle) needed[triangle] = isSeen(triangle);
    return needed;
}

void Presenter::DrawWhatIsNew(const std::function<void(const std::vector<bool>&)>& draw) {
    const auto drawPatches = [&](const std::vector<Rect>& patches) {
        glEnable(GL_SCISSOR_TEST);
        for (const Rect& patch : patches) {
            glScissor(static_cast<int>(patch.x), static_cast<int>(patch.y), static_cast<int>(patch.width),
                      static_cast<int>(patch.height));
            // Clearing obeys these masks, which drawing the patch before may have changed. The
            // scissor keeps the clearing inside the patch.
            glColorMask(1, 1, 1, 1);
            glStencilMask(0xff);
            glClearColor(0, 0, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
            draw(NeededIn(patch));
        }
        glDisable(GL_SCISSOR_TEST);
    };
    // Must come before `shown` is overwritten, or nothing would differ.
    const std::vector<Rect> patches = Differences(shown);
    float changed = 0;
    // On a screen of 1920 by 1080 a single square is 1024 of 2073600 pixels, about 0.05 %, and
    // doesn't end the calm.
    for (const Rect& patch : patches)
        changed += patch.width * patch.height / static_cast<float>(width * height);
    shown = wanted;
    hasDrawn = true;
    if (changed > mostWhenCalm) Stir();
    // Paints the whole screen directly. `keeping` isn't touched, so `kept` stays as it is and
    // still describes it.
    if (changed > mostPatched) return drawPatches(Differences({}));
    if (gpu.KeepsScreen()) return drawPatches(patches);

    if (!keeping)
        keeping = std::make_unique<RenderTarget>(width, height, RenderTargetOptions{.opaque = true});
    {
        const RenderTarget::Use use(*keeping);
        // Compared with `kept`, not `shown`: pictures that were painted directly have passed this
        // target by.
        drawPatches(Differences(kept));
    }
    kept = wanted;
    keeping->CopyTo(gpu.Screen());
}

}   // namespace rt
