/*
 * Collects flat triangles in painting order and turns them into a few OpenGL draw calls. Quad and
 * Triangles cut what reaches over the current clip, multiply colours by alpha and append to one
 * vertex list; RunFor picks the run whose indexes refer to them. Masks become stencil steps, and
 * each change of mask closes the runs before it. DrawHere lets a Presenter, if there is one,
 * compare the triangles with the last frame, then draws the runs from first to last. It ends in
 * Clear, so clips and masks must be opened again for the next picture.
 */
#include "runtime/draw/Batch.h"

#include <GLES3/gl31.h>

#include <algorithm>
#include <array>

#include "runtime/core/Error.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/ScreenCovers.h"
#include "runtime/draw/Texture.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/draw/gpu/Program.h"
#include "runtime/draw/gpu/TextureChanges.h"

namespace rt {

/// Triangles of one texture. Later runs lie on top of earlier ones.
struct Batch::Run {
    const Texture* texture;
    bool isGrey;
    MaskStep step;
    int maskDepth;
    // Whole threes, pointing into the batch's vertex list: TellTo and DrawTriangles step by three
    // and would run past the end otherwise.
    std::vector<uint32_t> indexes;
    Rect bounds;                  // of everything
    std::vector<Rect> pictures;   // bounds of each

    bool Covers(const Rect& place) const;
    /// Hands each triangle to who compares this frame with the last.
    void TellTo(Presenter& comparing, std::span<const BatchVertex> vertices) const;
    /// Nothing but the colours of its corners. Software drivers draw it in a fraction of the time.
    bool IsPlain() const { return texture == Texture::White().get() && step == MaskStep::Content && !isGrey; }
    /// Masks, colours and texture of its draw call.
    void Prepare(Program& program) const;
};

// Strict, so rectangles that only touch do not overlap: x from 0 to 10 and from 10 to 20 gives 10
// < 10, false. Neighbouring tiles do not block each other in RunFor.
static bool Overlap(const Rect& a, const Rect& b) {
    return a.x < b.Right() && b.x < a.Right() && a.y < b.Top() && b.y < a.Top();
}

static Rect Around(const Rect& a, const Rect& b) {
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Top(), b.Top()) - y};
}

static Rect Intersection(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.Right(), b.Right()) - x),
            std::max(0.f, std::min(a.Top(), b.Top()) - y)};
}

static Rect Around(std::span<const BatchVertex> vertices) {
    Vec2 least = vertices[0].position, most = least;
    for (const BatchVertex& vertex : vertices) {
        least = {std::min(least.x, vertex.position.x), std::min(least.y, vertex.position.y)};
        most = {std::max(most.x, vertex.position.x), std::max(most.y, vertex.position.y)};
    }
    return {least.x, least.y, most.x - least.x, most.y - least.y};
}

/// Light that is added needs no blend state of its own: its alpha hides nothing.
static Color8 MultiplyAlpha(Color8 color, Blend blend) {
    // Adding 127 rounds to the nearest: 200 at alpha 128 is 25600, plus 127 and divided by 255
    // gives 100.
    const auto times = [&](int channel) { return static_cast<uint8_t>((channel * color.a + 127) / 255); };
    return {times(color.r), times(color.g), times(color.b), blend == Blend::Add ? uint8_t{0} : color.a};
}

// The outer bounds are a quick no. A yes needs a single picture, because a run with pictures in
// two far corners has bounds over the whole screen and would block everything between them.
bool Batch::Run::Covers(const Rect& place) const {
    return Overlap(bounds, place) && std::any_of(pictures.begin(), pictures.end(), [&](const Rect& picture) {
               return Overlap(picture, place);
           });
}

// Goes through the triangles in the order in which DrawTriangles counts them: the flags in
// `needed` are matched by that position alone.
void Batch::Run::TellTo(Presenter& comparing, std::span<const BatchVertex> vertices) const {
    const unsigned name = texture->GlName();
    // From the bottom: one bit for grey, two for the step, the mask depth from bit 3, the
    // texture's name from bit 12 and its value from TextureChanges from bit 40. Content at depth 1
    // without grey has 8 in the low part. The top part can differ while name, mask and corners
    // stay the same.
    const uint64_t look = (uint64_t{TextureChanges::Of(name)} << 40) + (uint64_t{name} << 12) +
                          (maskDepth << 3 | static_cast<int>(step) << 1 | isGrey);
    const bool isPlain = texture == Texture::White().get() && step == MaskStep::Content && !maskDepth;
    for (auto at = indexes.begin(); at != indexes.end(); at += 3)
        comparing.Add(look, {vertices[at[0]], vertices[at[1]], vertices[at[2]]}, isPlain);
}

void Batch::Run::Prepare(Program& program) const {
    const bool isContent = step == MaskStep::Content;
    program.Set("grey", isGrey ? 1.f : 0.f);
    program.Set("leastAlpha", step == MaskStep::Shape ? 0.5f : -1.f);
    glColorMask(isContent, isContent, isContent, isContent);
    (isContent && !maskDepth ? glDisable : glEnable)(GL_STENCIL_TEST);
    if (step == MaskStep::Erase) {   // everything at this depth or deeper goes back to the one before
        // Passes where maskDepth - 1 is less than the stored value and writes maskDepth - 1 there.
        // Leaving depth 2 turns 2 into 1 and keeps 0 and 1 as they are.
        glStencilFunc(GL_LESS, maskDepth - 1, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    } else {
        // Content shows where the stored value is its own depth. A shape at depth 0 lifts 0 to 1;
        // where two of its pictures overlap, the second finds 1, fails the test and does not lift
        // it again.
        glStencilFunc(GL_EQUAL, maskDepth, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, isContent ? GL_KEEP : GL_INCR);
    }
    glBindTexture(GL_TEXTURE_2D, texture->GlName());
}

Batch::Batch() = default;
Batch::~Batch() = default;

// Searches down from the top run and stops at the first with a picture under the new one. That run
// may still be joined, since later indexes in a run are drawn later. With a wood run below a text
// run, new wood clear of the text joins the wood; wood over the text gets a third run. Step and
// depth need no comparison: runs from layerStart on share them.
Batch::Run& Batch::RunFor(const Texture* texture, bool isGrey, const Rect& bounds) {
    if (!texture) texture = Texture::White().get();
    // The lowest run that it may join: taking the highest would split the next picture's parts.
    Run* found = nullptr;
    for (size_t i = runs.size(); i > layerStart; --i) {
        Run& run = runs[i - 1];
        if (run.texture == texture && run.isGrey == isGrey) found = &run;
        if (run.Covers(bounds)) break;
    }
    if (!found) found = &runs.emplace_back(Run{texture, isGrey, step, maskDepth, {}, bounds, {}});
    found->bounds = Around(found->bounds, bounds);
    found->pictures.push_back(bounds);
    return *found;
}

void Batch::Quad(const Texture* texture, const Rect& place, Color8 color, const Rect& uv, Blend blend) {
    const BatchVertex corners[] = {{{place.x, place.y}, {uv.x, uv.y}, color},
                                   {{place.Right(), place.y}, {uv.Right(), uv.y}, color},
                                   {{place.Right(), place.Top()}, {uv.Right(), uv.Top()}, color},
                                   {{place.x, place.Top()}, {uv.x, uv.Top()}, color}};
    constexpr uint32_t indexes[] = {0, 1, 2, 0, 2, 3};
    Triangles(texture, corners, indexes, blend);
}

void Batch::Triangles(const Texture* texture, std::span<const BatchVertex> corners,
                      std::span<const uint32_t> indexes, Blend blend) {
    if (corners.empty() || indexes.empty()) return;
    indexes = indexes.first(indexes.size() / 3 * 3);
    Rect bounds = Around(corners);
    const bool isCut = !IsInside(bounds);
    if (isCut) {
        bounds = Intersection(bounds, clips.back().bounds);
        if (bounds.width <= 0 || bounds.height <= 0) return;
    }
    Run& run = RunFor(texture, blend == Blend::Grey, bounds);
    if (!isCut) {
        if (!texture && blend != Blend::Add && step == MaskStep::Content && !maskDepth)
            ScreenCovers::Add(corners, indexes);
        const auto first = static_cast<uint32_t>(vertices.size());
        for (BatchVertex vertex : corners) {
            vertex.color = MultiplyAlpha(vertex.color, blend);
            vertices.push_back(vertex);
        }
        for (uint32_t index : indexes) run.indexes.push_back(first + index);
        return;
    }
    for (size_t i = 0; i + 2 < indexes.size(); i += 3) {
        std::array<BatchVertex, 3> triangle;
        for (size_t corner = 0; corner < 3; ++corner) {
            triangle[corner] = corners[indexes[i + corner]];
            triangle[corner].color = MultiplyAlpha(triangle[corner].color, blend);
        }
        AddCut(run, triangle);
    }
}

static float Side(Vec3 plane, Vec2 point) {
    return plane.x * point.x + plane.y * point.y + plane.z;
}

// Tests for each edge just the corner of the rectangle that lies farthest to its outer side; if
// that one is inside, the others are too. For the plane x - 10 >= 0 and bounds from x = 5 this
// gives -5, so the picture must be cut.
bool Batch::IsInside(const Rect& bounds) const {
    if (clips.empty()) return true;
    const Clip& clip = clips.back();
    for (size_t i = 0; i < clip.planes; ++i) {
        const Vec3 plane = planes[clip.firstPlane + i];
        const Vec2 farthestOut{plane.x > 0 ? bounds.x : bounds.Right(),
                               plane.y > 0 ? bounds.y : bounds.Top()};
        if (Side(plane, farthestOut) < 0) return false;
    }
    return clip.planes > 0;
}

static BatchVertex Between(const BatchVertex& a, const BatchVertex& b, float t) {
    const auto mix = [t](uint8_t from, uint8_t to) { return static_cast<uint8_t>(Lerp(from, to, t) + 0.5f); };
    return {Lerp(a.position, b.position, t),
            Lerp(a.uv, b.uv, t),
            {mix(a.color.r, b.color.r), mix(a.color.g, b.color.g), mix(a.color.b, b.color.b),
             mix(a.color.a, b.color.a)}};
}

/// Cuts the outline by one edge after the other and adds what is left as a fan.
void Batch::AddCut(Run& run, std::span<const BatchVertex> corners) {
    static std::vector<BatchVertex> outline, cut;   // main thread; keeps its memory
    outline.assign(corners.begin(), corners.end());
    const Clip clip = clips.back();
    for (size_t i = 0; i < clip.planes && !outline.empty(); ++i) {
        const Vec3 plane = planes[clip.firstPlane + i];
        cut.clear();
        for (size_t from = 0; from < outline.size(); ++from) {
            const BatchVertex& a = outline[from];
            const BatchVertex& b = outline[(from + 1) % outline.size()];
            const float sideA = Side(plane, a.position), sideB = Side(plane, b.position);
            if (sideA >= 0) cut.push_back(a);
            // Where the sides differ, a new corner goes in at the crossing: 30 inside and 10
            // outside gives t = 30 / 40 = 0.75. The divisor cannot be 0, as one side is negative
            // and the other is not.
            if ((sideA >= 0) != (sideB >= 0)) cut.push_back(Between(a, b, sideA / (sideA - sideB)));
        }
        outline.swap(cut);
    }
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), outline.begin(), outline.end());
    // Four corners give 0 1 2 and 0 2 3; fewer than three add nothing. A fan is enough because
    // cutting keeps the outline convex.
    for (uint32_t corner = 2; corner < outline.size(); ++corner)
        run.indexes.insert(run.indexes.end(), {first, first + corner - 1, first + corner});
}

void Batch::PushClip(const Rect& area) {
    const Vec2 outline[] = {
        {area.x, area.y}, {area.Right(), area.y}, {area.Right(), area.Top()}, {area.x, area.Top()}};
    PushClip(outline);
}

void Batch::PushClip(std::span<const Vec2> outline) {
    Clip clip{planes.size(), 0, {}};
    float doubleArea = 0;
    std::vector<BatchVertex> corners;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        doubleArea += a.x * b.y - b.x * a.y;
        corners.push_back({a, {}, {}});
    }
    const float turn = doubleArea < 0 ? -1.f : 1.f;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], edge = outline[(i + 1) % outline.size()] - a;
        // The value is positive on the inner side. For a rectangle at 10, 20 of 100 by 50 the
        // lower edge gives 0, 100, -2000: 0 at y = 20 and 500 at y = 25. A clockwise outline has a
        // negative area, and `turn` flips its planes inwards.
        planes.push_back(Vec3{-edge.y, edge.x, edge.y * a.x - edge.x * a.y} * turn);
    }
    if (!corners.empty()) clip.bounds = Around(corners);
    if (!clips.empty()) {
        const Clip around = clips.back();
        // Repeats the planes of the clip around it, so that the last clip alone holds all edges
        // and nobody has to walk the stack.
        for (size_t i = 0; i < around.planes; ++i) planes.push_back(Vec3(planes[around.firstPlane + i]));
        clip.bounds = Intersection(clip.bounds, around.bounds);
    }
    clip.planes = planes.size() - clip.firstPlane;
    clips.push_back(clip);
}

void Batch::PopClip() {
    RT_ASSERT(!clips.empty());
    planes.resize(clips.back().firstPlane);
    clips.pop_back();
}

// RunFor no longer joins runs below layerStart. A run has one mask state for all its triangles, so
// a new state needs new runs.
void Batch::StartLayer(MaskStep newStep) {
    step = newStep;
    layerStart = runs.size();
}

void Batch::BeginMask() {
    StartLayer(MaskStep::Shape);
}

void Batch::UseMask() {
    ++maskDepth;
    StartLayer(MaskStep::Content);
}

void Batch::PopMask() {
    RT_ASSERT(maskDepth > 0);
    StartLayer(MaskStep::Erase);
    constexpr float everywhere = 1e6f;
    const BatchVertex corners[] = {
        {{-everywhere, -everywhere}}, {{everywhere, -everywhere}}, {{0, everywhere}}};
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), std::begin(corners), std::end(corners));
    // Added directly and not through Triangles, so an open clip does not cut it. The layer is
    // still empty, so RunFor makes a new run and the assignment replaces no indexes.
    RunFor(nullptr, false, {}).indexes = {first, first + 1, first + 2};
    --maskDepth;
    StartLayer(MaskStep::Content);
}

// Keeps the GL objects, and drawCalls for whoever asks after drawing. Open clips and masks are
// gone, so a PopClip or PopMask after this has nothing to close.
void Batch::Clear() {
    vertices.clear();
    runs.clear();
    clips.clear();
    planes.clear();
    layerStart = 0;
    step = MaskStep::Content;
    maskDepth = 0;
}

void Batch::Draw(const RenderTarget& target) {
    const float width = static_cast<float>(target.Width()), height = static_cast<float>(target.Height());
    // Takes 0 to -1 and the full size to 1: at a width of 720, x = 360 becomes 360 * 2 / 720 - 1 =
    // 0.
    Draw(target, {{{2 / width, 0, 0, 0}, {0, 2 / height, 0, 0}, {0, 0, 1, 0}, {-1, -1, 0, 1}}});
}

static Program& FlatProgram() {
    static Program program("flat", R"(
        uniform mat4 toClip;
        layout(location = 0) in vec2 position;
        layout(location = 1) in vec2 uv;
        layout(location = 2) in vec4 color;
        out vec2 place;
        out vec4 ink;
        void main() {
            place = uv;
            ink = color;
            gl_Position = toClip * vec4(position, 0, 1);
        })",
                           R"(
        uniform sampler2D picture;
        uniform float leastAlpha, grey;
        in vec2 place;
        in vec4 ink;
        out vec4 color;
        void main() {
            color = texture(picture, place) * ink;
            if (color.a < leastAlpha) discard;
            if (grey > 0.0) color.rgb = vec3(dot(color.rgb, vec3(0.30, 0.59, 0.11)));
        })");
    return program;
}

// Keeps color at location 2, so that one vertex array serves both programs; the uv at location 1
// is simply not read.
static Program& PlainProgram() {
    static Program program("plain", R"(
        uniform mat4 toClip;
        layout(location = 0) in vec2 position;
        layout(location = 2) in vec4 color;
        out vec4 ink;
        void main() {
            ink = color;
            gl_Position = toClip * vec4(position, 0, 1);
        })",
                           R"(
        in vec4 ink;
        out vec4 color;
        void main() { color = ink; })");
    return program;
}

void Batch::Draw(const RenderTarget& target, const Matrix& toClip, bool depthTest) {
    const RenderTarget::Use use(target);
    DrawHere(toClip, depthTest);
}

void Batch::DrawHere(const Matrix& toClip, bool depthTest) {
    drawCalls = 0;
    for (Program* program : {&FlatProgram(), &PlainProgram()}) {
        // Emptied even when nothing can be drawn, or the next frame would pile up on this one.
        if (!program->Use()) return Clear();
        program->Set("toClip", toClip);
        program->Set("picture", 0);
    }

    Presenter* const comparing = Presenter::Comparing();
    if (comparing) {
        for (const Run& run : runs) run.TellTo(*comparing, vertices);
        if (!comparing->IsNew()) return Clear();
    }

    UploadVertices();
    glDisable(GL_CULL_FACE);
    (depthTest ? glEnable : glDisable)(GL_DEPTH_TEST);
    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    // Fits colours that already carry their alpha. Alpha 0 leaves the target whole and adds the
    // source to it, which is how Blend::Add works.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glActiveTexture(GL_TEXTURE0);
    const auto draw = [&](const std::vector<bool>& needed) {
        DrawTriangles(needed);
        // The last run may have been a mask step with colour writing off, and a later glClear
        // would obey that too.
        glColorMask(1, 1, 1, 1);
        depthTest ? ScreenCovers::TestMarks() : glDisable(GL_STENCIL_TEST);   // the world goes on
    };
    comparing ? comparing->DrawWhatIsNew(draw) : draw({});
    // Otherwise a later bind of another index buffer would change this vertex array.
    glBindVertexArray(0);
    Clear();
}

void Batch::UploadVertices() {
    if (!vertexArray) {
        vertexArray = GpuObject::Create(GpuObject::Kind::VertexArray);
        vertexBuffer = GpuObject::Create(GpuObject::Kind::Buffer);
        indexBuffer = GpuObject::Create(GpuObject::Kind::Buffer);
    }
    glBindVertexArray(vertexArray.Name());
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer.Name());
    // This binding is part of the vertex array, which must be bound first. DrawTriangles fills its
    // indexes through it.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer.Name());
    glBufferData(GL_ARRAY_BUFFER, vertices.size() * sizeof(BatchVertex), vertices.data(), GL_STREAM_DRAW);
    constexpr GLsizei stride = sizeof(BatchVertex);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, stride,
                          reinterpret_cast<void*>(offsetof(BatchVertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, stride,
                          reinterpret_cast<void*>(offsetof(BatchVertex, uv)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride,
                          reinterpret_cast<void*>(offsetof(BatchVertex, color)));
    for (GLuint attribute = 0; attribute < 3; ++attribute) glEnableVertexAttribArray(attribute);
}

/// `needed`: whether each of them is; empty: all are.
void Batch::DrawTriangles(const std::vector<bool>& needed) {
    std::vector<uint32_t> indexes;
    std::vector<size_t> ends;
    size_t triangle = 0;
    for (const Run& run : runs) {
        for (auto at = run.indexes.begin(); at != run.indexes.end(); at += 3)
            if (needed.empty() || needed[triangle++]) indexes.insert(indexes.end(), at, at + 3);
        // Where each run ends in the joint list. Runs of 6, 0 and 12 indexes give 6, 6 and 18: the
        // second is skipped and the third starts at index 6, byte 24.
        ends.push_back(indexes.size());
    }
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indexes.size() * sizeof(uint32_t), indexes.data(), GL_STREAM_DRAW);
    for (size_t place = 0; place < runs.size(); ++place) {
        const size_t first = place ? ends[place - 1] : 0;
        if (first == ends[place]) continue;
        Program& program = runs[place].IsPlain() ? PlainProgram() : FlatProgram();
        if (!program.Use()) continue;
        runs[place].Prepare(program);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(ends[place] - first), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(first * sizeof(uint32_t)));
        ++drawCalls;
    }
}

}   // namespace rt
