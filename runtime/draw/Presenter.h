#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "runtime/draw/Batch.h"

namespace rt {

class Gpu;

/// Brings the frames to the player, and spares what he has already got. While no camera films the screen, the
/// picture is one batch of flat triangles: it is compared with the last one, square by square. The same
/// picture is neither drawn nor shown again; of a similar one only the squares that differ are drawn. What
/// lies behind a solid rectangle does not count.
///
/// Without a presenter every frame is drawn whole. It must end before its `Gpu`.
class Presenter {
public:
    explicit Presenter(Gpu& gpu);
    ~Presenter();
    Presenter(const Presenter&) = delete;
    Presenter& operator=(const Presenter&) = delete;

    /// At the end of each frame. False when there was nothing new to show.
    bool Present();
    /// The next picture reaches the screen in any case: the window has lost it, or somebody will read it.
    static void ShowAgain();
    /// No camera has drawn the frame's picture, so only what has changed will be painted.
    static bool IsFlat();
    /// For a while next to nothing has moved: half as many frames look the same.
    static bool IsCalm();
    /// The player does something: whatever answers him must not wait.
    static void Stir();

    // For the frame's camera step
    /// Says whether a camera films the screen. True when the presenter will clear the screen itself.
    static bool BeginPicture(bool hasCamera);
    /// The screen's last batch.
    static void FinishPicture(Batch& batch, const RenderTarget& screen);

    // For that batch, while it draws
    static Presenter* Comparing();
    /// `look` stands for all that decides the triangle's pixels besides its corners. `isPlain`: nothing but
    /// their colours does.
    void Add(uint64_t look, const std::array<BatchVertex, 3>& triangle, bool isPlain);
    bool IsNew();
    /// `draw` is told for each triangle that was added whether it is needed.
    void DrawWhatIsNew(const std::function<void(const std::vector<bool>& needed)>& draw);

private:
    using Squares = std::vector<uint64_t>;   // row by row: a digest of the triangles that touch each
    struct Span {
        int left = 0, bottom = 0, right = -1, top = -1;   // its outermost squares
    };

    void Fit(const RenderTarget& screen);
    Span SquaresOf(const Rect& pixels) const;
    void HideBelow(const Rect& cover);
    std::vector<Rect> Differences(const Squares& held) const;
    std::vector<bool> NeededIn(const Rect& patch) const;

    Gpu& gpu;
    bool isFlat = false, isComparing = false, hasDrawn = false;
    int calmFrames = 0;   // in a row
    int width = 0, height = 0, columns = 0, rows = 0;
    uint32_t textureChanges = 0;
    std::vector<Span> triangles;
    std::vector<size_t> firstSeen;   // for each square: the triangles before this one lie hidden
    uint64_t lastLook = 0;           // of the triangle that was added last
    Rect lastBounds;
    int lastCorners = 0;                     // of those bounds, as bits, when the triangle was solid
    Squares wanted, shown, kept;             // empty: not known
    std::unique_ptr<RenderTarget> keeping;   // a window's own pixels are gone once they are shown
};

}   // namespace rt
