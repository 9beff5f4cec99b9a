#include "runtime/draw/Presenter.h"

#include <GLES3/gl31.h>

#include <algorithm>
#include <bit>
#include <utility>

#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/draw/gpu/TextureChanges.h"

namespace rt {

static constexpr int comparedSide = 32;      // pixels
static constexpr size_t mostPatches = 4;     // each sends all triangles once more
static constexpr float mostPatched = 0.7f;   // of the screen; beyond it the copy costs more than it saves

static Presenter* presenter = nullptr;

static uint64_t Stirred(uint64_t digest, uint64_t value) {
    digest = (digest ^ value) * 0x9e3779b97f4a7c15;
    return digest ^ digest >> 29;
}

static float AreaOf(const Rect& rect) {
    return rect.width * rect.height;
}

static Rect Joined(const Rect& a, const Rect& b) {
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Top(), b.Top()) - y};
}

Presenter::Presenter(Gpu& gpu) : gpu(gpu) {
    presenter = this;
}

Presenter::~Presenter() {
    presenter = nullptr;
}

bool Presenter::Present() {
    if (!std::exchange(hasDrawn, false)) return false;
    gpu.Present();
    return true;
}

void Presenter::ShowAgain() {
    if (presenter) presenter->shown.clear();
}

bool Presenter::BeginPicture(bool hasCamera) {
    if (!presenter) return false;
    presenter->isFlat = !hasCamera;
    if (hasCamera) presenter->shown.clear();
    return !hasCamera;
}

void Presenter::FinishPicture(Batch& batch, const RenderTarget& screen) {
    if (presenter && presenter->isFlat) {
        presenter->Fit(screen);
        presenter->isComparing = true;
    } else if (presenter) {
        presenter->hasDrawn = true;
    }
    batch.Draw(screen);
}

Presenter* Presenter::Comparing() {
    return presenter && std::exchange(presenter->isComparing, false) ? presenter : nullptr;
}

void Presenter::Fit(const RenderTarget& screen) {
    if (screen.Width() != width || screen.Height() != height) {
        width = screen.Width(), height = screen.Height();
        columns = (width + comparedSide - 1) / comparedSide;
        rows = (height + comparedSide - 1) / comparedSide;
        shown.clear();
        kept.clear();
        keeping.reset();
    }
    wanted.assign(static_cast<size_t>(columns) * rows, 0);
}

void Presenter::Add(uint64_t look, const std::array<BatchVertex, 3>& triangle) {
    for (const BatchVertex& corner : triangle) {
        look = Stirred(look, std::bit_cast<uint64_t>(corner.position));
        look = Stirred(look, std::bit_cast<uint64_t>(corner.uv));
        look = Stirred(look, std::bit_cast<uint32_t>(corner.color));
    }
    const auto& [a, b, c] = triangle;
    const auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
    const auto [bottom, top] = std::minmax({a.position.y, b.position.y, c.position.y});
    const Vec2 size{static_cast<float>(width), static_cast<float>(height)};
    if (!(right >= 0 && top >= 0 && left < size.x && bottom < size.y)) return;
    const auto square = [](float pixel, float side) {
        return static_cast<int>(std::clamp(pixel, 0.f, side - 1)) / comparedSide;
    };
    const int first = square(left, size.x), last = square(right, size.x);
    for (int row = square(bottom, size.y); row <= square(top, size.y); ++row)
        for (int place = row * columns + first; place <= row * columns + last; ++place)
            wanted[place] = Stirred(wanted[place], look);
}

bool Presenter::IsNew() {
    if (std::exchange(textureChanges, TextureChanges::OfAny()) != TextureChanges::OfAny()) {
        shown.clear();
        kept.clear();
    }
    return wanted != shown;
}

/// A few rectangles, in pixels, around all squares that differ.
std::vector<Rect> Presenter::Differences(const Squares& held) const {
    if (held.empty()) return {{0, 0, static_cast<float>(width), static_cast<float>(height)}};
    std::vector<Rect> patches;
    for (int place = 0; place < columns * rows; ++place) {
        if (held[place] == wanted[place]) continue;
        const Rect square{static_cast<float>(place % columns * comparedSide),
                          static_cast<float>(place / columns * comparedSide), comparedSide, comparedSide};
        const auto growth = [&](const Rect& patch) { return AreaOf(Joined(patch, square)) - AreaOf(patch); };
        const auto nearest = std::ranges::min_element(patches, {}, growth);
        const bool isFar = nearest == patches.end() || growth(*nearest) > 20 * AreaOf(square);
        if (isFar && patches.size() < mostPatches)
            patches.push_back(square);
        else
            *nearest = Joined(*nearest, square);
    }
    return patches;
}

void Presenter::DrawWhatIsNew(const std::function<void()>& drawAll) {
    const auto drawOnBlack = [&] {
        glColorMask(1, 1, 1, 1);
        glStencilMask(0xff);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        drawAll();
    };
    float changed = 0;
    for (const Rect& patch : Differences(shown)) changed += AreaOf(patch);
    shown = wanted;
    hasDrawn = true;
    if (changed > mostPatched * static_cast<float>(width * height)) return drawOnBlack();

    if (!keeping)
        keeping = std::make_unique<RenderTarget>(width, height, RenderTargetOptions{.opaque = true});
    {
        const RenderTarget::Use use(*keeping);
        glEnable(GL_SCISSOR_TEST);
        for (const Rect& patch : Differences(kept)) {
            glScissor(static_cast<int>(patch.x), static_cast<int>(patch.y), static_cast<int>(patch.width),
                      static_cast<int>(patch.height));
            drawOnBlack();
        }
        glDisable(GL_SCISSOR_TEST);
    }
    kept = wanted;
    keeping->CopyTo(gpu.Screen());
}

}   // namespace rt
