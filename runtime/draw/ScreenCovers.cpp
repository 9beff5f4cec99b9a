/*
 * Collects the large opaque triangles of the interface and later marks them in the stencil, so
 * that whatever is drawn there can be skipped. The shared `covers` connects the two halves: a
 * Search empties the list and sets the least area, and Add fills the list while that area is above
 * 0. The list outlives the Search, until the next one or Clear. A Hiding built after that draws
 * the list into the stencil as 1 and then lets through the pixels that are still 0.
 */
#include "runtime/draw/ScreenCovers.h"

#include <GLES3/gl31.h>

#include <cmath>
#include <vector>

#include "runtime/core/Statics.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/Mesh.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Program.h"
#include "runtime/draw/shading/Shader.h"

namespace rt {

namespace {

// On a screen of 1000 by 2000 pixels a triangle needs about 60000 of them to count.
constexpr float leastShare = 0.03f;   // of the screen

struct Covers {
    std::vector<Vec2> corners;   // pixels
    float leastArea = 0;         // 0: nobody searches
};
Static<Covers> covers;

}   // namespace

ScreenCovers::Search::Search(const RenderTarget& screen) {
    covers->corners.clear();
    covers->leastArea = leastShare * static_cast<float>(screen.Width() * screen.Height());
}

ScreenCovers::Search::~Search() {
    covers->leastArea = 0;
}

void ScreenCovers::Add(std::span<const BatchVertex> corners, std::span<const uint32_t> indexes) {
    if (covers->leastArea <= 0) return;
    for (size_t at = 0; at + 2 < indexes.size(); at += 3) {
        const BatchVertex &a = corners[indexes[at]], &b = corners[indexes[at + 1]],
                          &c = corners[indexes[at + 2]];
        // A single translucent corner fades into the triangle, and what lies behind would show
        // through.
        if (a.color.a < 255 || b.color.a < 255 || c.color.a < 255) continue;
        const Vec2 first = b.position - a.position, second = c.position - a.position;
        // Half the cross product of two sides is the area; its sign depends on the winding, so it
        // is dropped. Sides of 400 and 400 at a right angle give 80000.
        if (std::abs(first.x * second.y - first.y * second.x) / 2 < covers->leastArea) continue;
        covers->corners.insert(covers->corners.end(), {a.position, b.position, c.position});
    }
}

static void MarkCovers(const RenderTarget& screen) {
    static Program program("screen covers", R"(
        layout(location = 0) in vec3 position;
        void main() { gl_Position = vec4(position, 1); })",
                           R"(
        out vec4 color;
        void main() { color = vec4(0); })");
    if (!program.Use()) return;
    MeshData mesh;
    for (const Vec2 corner : covers->corners) {
        mesh.indexes.push_back(static_cast<uint32_t>(mesh.positions.size()));
        // From pixels to clip space, where the screen runs from -1 to 1: x = 250 of 1000 becomes
        // -0.5.
        mesh.positions.push_back({corner.x / static_cast<float>(screen.Width()) * 2 - 1,
                                  corner.y / static_cast<float>(screen.Height()) * 2 - 1, 0});
    }
    ApplyState({.sides = SurfaceState::Sides::Both, .testsDepth = false, .writesDepth = false});
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, 1, 0xff);
    // Every pixel that a triangle reaches becomes 1, however many overlap there.
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    // Only the stencil may change here; the picture must stay as it is, so the mask is opened
    // again after drawing.
    glColorMask(0, 0, 0, 0);
    Mesh(std::move(mesh)).Draw();
    glColorMask(1, 1, 1, 1);
}

void ScreenCovers::Clear() {
    covers->corners.clear();
}

bool ScreenCovers::Any() {
    return !covers->corners.empty();
}

void ScreenCovers::TestMarks() {
    glEnable(GL_STENCIL_TEST);
    // Passes where no mark was set. Keeping the values in all cases means that later drawing can't
    // wear the marks away.
    glStencilFunc(GL_EQUAL, 0, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

/// They are marked in the stencil. Without any it is tested all the same: a software driver builds every
/// shader anew for another test, and play would halt as the first cover appears.
ScreenCovers::Hiding::Hiding(const RenderTarget* screen) : hasMarks(screen && Any()) {
    // Marking comes first, as it sets a stencil function of its own that TestMarks then replaces.
    if (hasMarks) MarkCovers(*screen);
    TestMarks();
}

ScreenCovers::Hiding::~Hiding() {
    glDisable(GL_STENCIL_TEST);
    if (hasMarks) glClear(GL_STENCIL_BUFFER_BIT);   // the interface's masks begin there at 0
}

}   // namespace rt
