/*
 * Builds the crowd as one mesh of flat outlines and draws the stretches of it that the camera
 * sees. `SetInks` seats the people side by side in blocks of up to six columns, recording for each
 * block its bounds and its range of indexes; `Draw` tests those bounds and joins neighbouring
 * ranges into fewer calls. The index order in the mesh is therefore both the painting order and
 * what makes joining possible.
 */
#include "game/stadium/PaintedCrowd.h"

#include <algorithm>
#include <cmath>

#include "game/stadium/StandForm.h"
#include "runtime/core/Random.h"
#include "runtime/draw/Material.h"

using rt::Vec2;
using rt::Vec3;
using namespace stand;

// Takes its choices from separate bits of `chance`: bit 0 the ink, bits 8 to 15 and 16 to 23 the
// two stir values from 0 to 255/256, bits 24 to 27 one arm and bits 28 to 31 the other.
void PaintedCrowd::AddPerson(rt::MeshData& mesh, Vec3 at, Vec3 along, uint32_t chance) const {
    constexpr float head = 0.20f;   // radius; the outlines count in it
    const rt::Color8 ink = inks[chance & 1];
    const Vec2 stir{static_cast<float>(chance >> 8 & 255) / 256,
                    static_cast<float>(chance >> 16 & 255) / 256};
    const auto add = [&](std::initializer_list<Vec2> outline) {
        const auto first = static_cast<uint32_t>(mesh.positions.size());
        for (Vec2 p : outline) {
            mesh.positions.push_back(at + along * (p.x * head) + Vec3{0, p.y * head, 0});
            mesh.uv.push_back(stir);
            mesh.colors.push_back(ink);
        }
        // A fan from the first corner: seven corners give five triangles. New outlines have to
        // suit such a fan, as convex ones do.
        for (uint32_t i = 2; i < outline.size(); ++i)
            mesh.indexes.insert(mesh.indexes.end(), {first, first + i - 1, first + i});
    };
    add({{-0.95f, 0.30f},
         {-0.70f, 0.95f},
         {0, 1.20f},
         {0.70f, 0.95f},
         {0.95f, 0.30f},
         {0.70f, -0.45f},
         {-0.70f, -0.45f}});
    add({{-1.9f, -3.2f}, {-1.75f, -1.1f}, {-0.9f, -0.5f}, {0.9f, -0.5f}, {1.75f, -1.1f}, {1.9f, -3.2f}});
    // One in three has an arm up.
    if ((chance >> 24 & 15) < 5) add({{-1.9f, -1.5f}, {-2.1f, 1.7f}, {-1.5f, 1.7f}, {-1.2f, -1.3f}});
    // Five of sixteen values, from bits of its own, so about one person in ten has both arms up.
    if (chance >> 28 < 5) add({{1.2f, -1.3f}, {1.5f, 1.7f}, {2.1f, 1.7f}, {1.9f, -1.5f}});
}

// The inks are stored in the vertices, so new colours mean building the whole mesh again. The
// fixed seed seats the same people in the same places each time.
void PaintedCrowd::SetInks(rt::Color light, rt::Color dark) {
    inks[0] = light;
    inks[1] = dark;
    rt::MeshData mesh;
    rt::Random random(11);
    constexpr int columns = 6;
    for (const Tier tier : {Upper, Lower}) {
        blocks[tier].clear();
        const int rows = tier == Upper ? UpperRows : LowerRows;
        const float bottom = tier == Upper ? UpperStart + 0.3f : LowerStart + 0.2f;
        for (int number = 0; number < 4; ++number) {
            const Side& side = Sides()[number];
            // The rows run on by `CrowdDepth` past both ends of the side.
            const int seats = static_cast<int>((side.length + 2 * CrowdDepth) / SeatGap);
            for (int start = 0; start < seats; start += columns) {
                Block block{number, {}, static_cast<uint32_t>(mesh.indexes.size()), 0};
                // Back row first: without depth, the people in front have to be painted later.
                for (int row = rows - 1; row >= 0; --row)
                    for (int seat = start; seat < std::min(start + columns, seats); ++seat) {
                        // Odd rows are shifted by half a seat, so that heads show between those in
                        // front.
                        const float from =
                            (static_cast<float>(seat) + 0.5f * static_cast<float>(row & 1)) * SeatGap -
                            CrowdDepth;
                        const float height = bottom + static_cast<float>(row) * RowRise;
                        // Drawn before any seat is skipped, so that leaving one out does not
                        // change the people after it.
                        const uint32_t chance = random.Bits();
                        // `TopAt` is asked by distance from the middle of the side; 0.45 m below
                        // it stays free for heads.
                        const bool isAbove = height > TopAt(from - side.length / 2) - 0.45f;
                        if (isAbove || chance % 100 < 9) continue;   // an empty seat
                        const Vec3 at =
                            side.start + side.along * from + side.back * CrowdDepth + Vec3{0, height, 0};
                        // The remainder by 100 was spent on the empty seats, so the quotient is
                        // used. It stays below 2^26, which would leave the top bits at 0 and put
                        // an arm up on everybody; the multiplication, wrapping at 32 bits, spreads
                        // it over them.
                        AddPerson(mesh, at, side.along, chance / 100 * 2654435761u);
                        // Wider than the card: the body reaches 0.64 m down and an arm 0.34 m up,
                        // and the stir adds up to 0.05 m.
                        block.bounds.Add(at - side.along - Vec3{0, 0.8f, 0});
                        block.bounds.Add(at + side.along + Vec3{0, 0.5f, 0});
                    }
                block.count = static_cast<uint32_t>(mesh.indexes.size()) - block.first;
                // Dropping an empty block leaves no gap, since it added no indexes.
                if (block.count) blocks[tier].push_back(block);
            }
        }
    }
    people.Set(std::move(mesh));
}

void PaintedCrowd::Draw(const rt::View& view, float seconds, Tier tier) const {
    static rt::Program program("crowd", R"(
        uniform mat4 worldToClip;
        uniform vec3 along;
        uniform float beat;
        layout(location = 0) in vec3 position;
        layout(location = 2) in vec2 stir;
        layout(location = 3) in vec4 color;
        flat out vec4 ink;
        void main() {
            ink = color;
            vec2 moved = fract(stir * beat) * 0.10 - 0.05;   // each of them a little, eight times a second
            gl_Position = worldToClip * vec4(position + along * moved.x + vec3(0, moved.y, 0), 1);
        })",
                               R"(
        flat in vec4 ink;
        out vec4 color;
        void main() { color = ink; })");
    if (!program.Use()) return;
    rt::ApplyState({.sides = rt::SurfaceState::Sides::Both, .testsDepth = false, .writesDepth = false});
    program.Set("worldToClip", view.WorldToClip());
    // A whole number from 1 to 251, kept small so that `fract` stays exact; the pattern repeats
    // after about 31 seconds. At 2 seconds the beat is 17, and a stir of 0.25 gives 4.25, thus a
    // shift of 0.025 - 0.05 = -0.025 m.
    program.Set("beat", 1 + std::fmod(std::floor(seconds * 8), 251.f));
    const auto& all = blocks[tier];
    for (size_t i = 0; i < all.size(); ++i) {
        const Block& first = all[i];
        if (!view.Sees(first.bounds)) continue;
        uint32_t count = first.count;   // neighbours that are also seen go into the same call
        // Blocks of one tier follow each other in the mesh, so adding counts extends the range. A
        // new side needs a new call because `along` is set per call. `i` moves on here as well, so
        // joined blocks are not drawn twice.
        while (i + 1 < all.size() && all[i + 1].side == first.side && view.Sees(all[i + 1].bounds))
            count += all[++i].count;
        program.Set("along", Sides()[first.side].along);
        people.DrawRange(first.first, count);
    }
}
