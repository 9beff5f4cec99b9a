// Hair, hats, and beards that are meshes.

#include <algorithm>
#include <cmath>
#include <functional>

#include "game/ui/Inks.h"
#include "tools/contentc/models/MeshBuilder.h"
#include "tools/contentc/players/Body.h"

namespace content::figure {

using rt::Vec2;
using rt::Vec3;

rt::MeshData OnHeadBone(rt::MeshData mesh) {
    // From the axes of the whole body to those of the bone. It must happen once and last, since
    // everything else here, bones of tails included, is placed in the body's axes. Colours are
    // dropped too, so hats, which need theirs, do not come through here.
    for (Vec3& p : mesh.positions) p -= Rig[Head].position;
    mesh.colors.clear();
    mesh.parts.clear();
    return mesh;
}

namespace {

/// Where hair begins, from the forehead round to the nape: heights from the middle of the head.
using Hairline = std::array<float, 9>;
// In whole turns from the front, so 0.25 is straight to the side and 0.5 the nape. The heights in
// a hairline belong to these places one by one, and the knots are closer together near the ear,
// where the line changes quickly.
constexpr Hairline hairlineTurns = {0, 0.06f, 0.12f, 0.165f, 0.205f, 0.25f, 0.305f, 0.40f, 0.5f};
// The fifth height, -.004 between .046 and .030, is a lock of hair reaching down in front of the
// ear.
constexpr Hairline shortLine = {.068f, .070f, .070f, .046f, -.004f, .030f, -.006f, -.046f, -.056f};
constexpr Hairline fringeLine = {.050f, .050f, .052f, .040f, .000f, .028f, -.010f, -.050f, -.060f};
constexpr Hairline tiedLine = {.074f, .070f, .056f, .032f, .016f, .026f, -.006f, -.040f, -.048f};

/// What swings: where its four bones begin. The last is as long as the one before.
using Tail = std::array<Vec3, 4>;

// The cuts below are filled in by the order of these members, so a new one belongs at the end.
// Line, form and tails are all measured in the body's axes.
struct Cut {
    const char* name;
    Hairline line;
    Form form{0.025f};
    /// What is no part of the cap: tufts, tails, a bun. Gets the sides of a round piece.
    std::function<void(MeshBuilder&, int sides)> more;
    float tilt = 0;   // m by which the fringe is higher on his left
    std::vector<Tail> tails;
};

Form Cap(float top, float sides, float back, float melt = 0.025f) {
    Form form(melt);
    // Half of `top` and `back` moves the centre and half widens the egg, so only that one side
    // grows. A `top` of 0.016 lifts the crown by 16 mm and leaves the underside where it was.
    form.Egg(AtHead(0, 0.02f + top / 2, -0.012f - back / 2),
             {0.077f + sides, 0.098f + top / 2, 0.100f + back / 2});
    return form;
}

void AddLock(MeshBuilder& hair, std::initializer_list<std::pair<Vec3, float>> joints, int sides) {
    // Tubes between neighbouring joints, with a ball to round each joint but the last. The list
    // needs at least one joint, and a lock should end thin because nothing closes it off there.
    for (auto joint = joints.begin(); joint + 1 != joints.end(); ++joint) {
        hair.Tube(joint->first, joint[1].first, joint->second, joint[1].second, sides, false);
        hair.Ball(joint->first, Vec3{1, 1, 1} * joint->second, sides);
    }
}

/// A row of knots that grow smaller.
void AddPlait(MeshBuilder& hair, Vec3 from, Vec3 to, int knots, float radius, int sides) {
    // Divides by `knots - 1`, so there must be at least two. The last knot has 0.8 of the radius
    // of the first: 0.025 becomes 0.020.
    for (int knot = 0; knot < knots; ++knot) {
        const float share = static_cast<float>(knot) / static_cast<float>(knots - 1);
        hair.Ball(rt::Lerp(from, to, share), Vec3{1, 1.15f, 1.1f} * radius * (1 - 0.2f * share),
                  std::min(sides, 8));
    }
}

// A place on an oval round the head, 1.15 times as deep as it is wide. `turn` is in radians from
// the front, so `Pi` is behind him.
Vec3 OnLock(float turn, float out, float up) {
    return AtHead(std::sin(turn) * out, up, -0.012f + std::cos(turn) * out * 1.15f);
}

std::vector<Cut> Cuts() {
    std::vector<Cut> cuts;
    cuts.push_back({"hair_buzz", shortLine, Cap(0.002f, 0, 0)});
    cuts.push_back({"hair_short", shortLine,
                    Cap(0.016f, 0.006f, 0.008f).Egg(AtHead(0, 0.088f, 0.035f), {0.062f, 0.036f, 0.058f})});
    cuts.push_back({"hair_crop", fringeLine,
                    Cap(0.022f, 0.012f, 0.012f).Egg(AtHead(0, 0.07f, 0.04f), {0.074f, 0.04f, 0.06f})});
    cuts.push_back({"hair_side",
                    fringeLine,
                    Cap(0.012f, 0.006f, 0.008f)
                        .Cone(AtHead(0.025f, 0.112f, 0.03f), AtHead(-0.052f, 0.078f, 0.05f), 0.036f, 0.04f),
                    {},
                    0.022f});
    // This reference, like `curly` below, holds only until the next cut is added to the vector, so
    // the cut must be completed first.
    Cut& waves = cuts.emplace_back(Cut{"hair_waves", shortLine, Cap(0.018f, 0.012f, 0.022f, 0.014f)});
    // Four bars lying across the head, from the brow over the crown to the back. The cap melts
    // over 0.014 instead of 0.025 m, which keeps the valleys between them.
    for (const auto& [up, front] :
         {std::pair{0.100f, 0.055f}, {0.116f, -0.005f}, {0.092f, -0.075f}, {0.02f, -0.108f}})
        waves.form.Cone(AtHead(-0.04f, up, front), AtHead(0.04f, up, front), 0.031f, 0.031f);
    // A `flat` below 1 widens instead of pressing: the radius of 0.042 becomes 0.06 m to either
    // side.
    cuts.push_back(
        {"hair_quiff", shortLine,
         Cap(0.010f, 0.003f, 0.004f)
             .Cone(AtHead(0, 0.095f, -0.01f), AtHead(-0.006f, 0.116f, 0.074f), 0.042f, 0.034f, Left, 0.7f)});
    // The cone reaches above 0.20 and is cut level at 0.165. A cut touches only the last part, so
    // the cap below it keeps its round shape.
    cuts.push_back(
        {"hair_flattop", shortLine,
         Cap(0.004f, 0.002f, 0.002f)
             .Cone(AtHead(0, 0.07f, -0.008f), AtHead(0, 0.20f, -0.008f), 0.074f, 0.078f, Front, 0.82f)
             .Cut(AtHead(0, 0.165f, 0), Up)});
    cuts.push_back({"hair_afro", fringeLine,
                    Cap(0.01f, 0.01f, 0.01f).Egg(AtHead(0, 0.068f, -0.022f), {0.122f, 0.116f, 0.128f})});

    Cut& curly = cuts.emplace_back(Cut{"hair_curly", fringeLine, Cap(0.026f, 0.008f, 0.008f)});
    curly.more = [](MeshBuilder& hair, int sides) {
        // The number of sides tells how fine the mesh is to be: more than 6 means the near one.
        // The coarse one has fewer but bigger curls, 11 of 0.034 m instead of 26 of 0.025 m, to
        // cover the same head.
        const int curls = sides > 6 ? 26 : 11;
        for (int curl = 0; curl < curls; ++curl) {
            // Equal steps in height cover a ball evenly, and the turn of 2.4 radians, the golden
            // angle, keeps curls from lining up. `up` falls from nearly 1 at the crown to about
            // 0.43, so none grow low on the head.
            const float up = 1 - (static_cast<float>(curl) + 0.5f) / static_cast<float>(curls) * 0.58f,
                        round = std::sqrt(1 - up * up);
            const float turn = static_cast<float>(curl) * 2.39996f, size = sides > 6 ? 0.025f : 0.034f;
            hair.Ball(AtHead(round * std::cos(turn) * 0.074f, 0.026f + up * 0.102f,
                             -0.008f + round * std::sin(turn) * 0.094f),
                      {size, size, size}, sides > 6 ? 8 : 5);
        }
    };
    cuts.push_back(
        {"hair_spikes", shortLine, Cap(0.010f, 0.004f, 0.004f), [](MeshBuilder& hair, int sides) {
             for (int spike = 0; spike < 12; ++spike) {
                 // The root spreads evenly over a disc, for which the distance from the middle has
                 // to grow with the square root. Outer spikes start lower and lean further out, as
                 // `lean` is both place and direction.
                 const float round = std::sqrt((static_cast<float>(spike) + 0.3f) / 12),
                             turn = static_cast<float>(spike) * 2.39996f;
                 const Vec3 lean{round * std::cos(turn), 0, round * std::sin(turn)};
                 const Vec3 root =
                     AtHead(0, 0.108f - 0.028f * round * round, 0) + lean * Vec3{0.046f, 0, 0.064f};
                 hair.Tube(root, root + lean * 0.03f + Vec3{0, 0.062f, -0.014f}, 0.027f, 0, sides, false);
             }
         }});
    cuts.push_back(
        {"hair_mohawk", shortLine, Cap(0, -0.002f, 0), [](MeshBuilder& hair, int sides) {
             // Angles in radians from straight up, positive ones forwards. The spikes begin 0.088
             // m from the middle, within the cap, so no gap shows at their feet.
             for (const float lean : {0.6f, 0.2f, -0.2f, -0.6f, -1.f, -1.4f}) {
                 const Vec3 way{0, std::cos(lean), -std::sin(lean)}, middle = AtHead(0, 0.02f, -0.012f);
                 hair.Tube(middle + way * 0.088f, middle + way * 0.168f, 0.03f, 0.004f, sides, false);
             }
         }});

    cuts.push_back(
        {"hair_mullet",
         {.056f, .056f, .058f, .042f, -.004f, .028f, -.07f, -.14f, -.15f},
         Cap(0.022f, 0.006f, 0.012f)
             .Cone(AtHead(0, 0.01f, -0.07f), AtHead(0, -0.10f, -0.075f), 0.055f, 0.045f, Left, 0.72f)});
    // The cone alone would reach far below the hairline at -0.09; the cut at -0.092 gives the hair
    // a level lower edge just under it.
    cuts.push_back(
        {"hair_bob",
         {.046f, .046f, .044f, -.075f, -.085f, -.088f, -.09f, -.09f, -.09f},
         Cap(0.016f, 0.012f, 0.012f)
             .Cone(AtHead(0, 0.02f, -0.018f), AtHead(0, -0.035f, -0.022f), 0.09f, 0.098f, Front, 0.92f)
             .Cut(AtHead(0, -0.092f, 0), Down)});
    cuts.push_back(
        {"hair_long",
         {.078f, .066f, .040f, -.05f, -.13f, -.16f, -.18f, -.2f, -.2f},
         Cap(0.012f, 0.010f, 0.012f)
             .Cone(AtHead(0, 0.02f, -0.035f), AtHead(0, -0.13f, -0.055f), 0.088f, 0.085f, Front, 1.1f)});
    cuts.push_back({"hair_bun", tiedLine, Cap(0.006f, 0.004f, 0.004f), [](MeshBuilder& hair, int sides) {
                        hair.Ball(AtHead(0, 0.132f, -0.062f), {0.046f, 0.042f, 0.046f}, sides + 2);
                    }});
    cuts.push_back(
        {"hair_horsetail", tiedLine, Cap(0.006f, 0.004f, 0.004f), [](MeshBuilder& hair, int sides) {
             AddLock(
                 hair,
                 {{AtHead(0, 0.09f, -0.07f), 0.02f},   // tied high and flung aside: it shows from the front
                  {AtHead(0.02f, 0.155f, -0.115f), 0.034f},
                  {AtHead(0.085f, 0.115f, -0.155f), 0.04f},
                  {AtHead(0.125f, 0, -0.145f), 0.032f},
                  {AtHead(0.12f, -0.065f, -0.128f), 0.018f},
                  {AtHead(0.115f, -0.13f, -0.11f), 0.003f}},
                 sides);
         }});
    cuts.push_back(
        {"hair_braid", tiedLine, Cap(0.008f, 0.004f, 0.006f), [](MeshBuilder& hair, int sides) {
             AddPlait(hair, AtHead(0, 0.11f, 0.05f), AtHead(0, 0.118f, -0.04f), 3, 0.026f, sides);
             AddPlait(hair, AtHead(0, 0.09f, -0.085f), AtHead(0, -0.02f, -0.135f), 3, 0.028f, sides);
             AddPlait(hair, AtHead(0, -0.05f, -0.14f), AtHead(0, -0.26f, -0.165f), 6, 0.025f, sides);
         }});
    cuts.push_back({"hair_plaits", fringeLine, Cap(0.010f, 0.006f, 0.006f), [](MeshBuilder& hair, int sides) {
                        for (const float side : {-1.f, 1.f})
                            AddPlait(hair, AtHead(side * 0.085f, 0.02f, -0.04f),
                                     AtHead(side * 0.135f, -0.14f, -0.02f), 5, 0.026f, sides);
                    }});
    cuts.push_back({"hair_locks", tiedLine, Cap(0.014f, 0.008f, 0.008f), [](MeshBuilder& hair, int sides) {
                        // Fine hair has 11 locks, coarse 6, over the arc from 0.33 to 1.67 of a
                        // half turn, which leaves the face free. Odd ones hang 4 cm lower than
                        // even ones, so the ends are uneven.
                        const int locks = sides > 6 ? 11 : 6;
                        for (int lock = 0; lock < locks; ++lock) {
                            const float turn =
                                rt::Lerp(0.33f, 1.67f, static_cast<float>(lock) / (locks - 1)) * Pi;
                            const auto at = [turn](float out, float up) { return OnLock(turn, out, up); };
                            AddLock(hair,
                                    {{at(0.02f, 0.125f), 0.016f},
                                     {at(0.085f, 0.10f), 0.018f},
                                     {at(0.112f, 0.02f), 0.017f},
                                     {at(0.122f, lock % 2 ? -0.10f : -0.06f), 0.008f}},
                                    std::min(sides, 6));
                        }
                    }});

    cuts.push_back({"hair_topknot", shortLine,
                    Cap(0.004f, -0.003f, 0).Egg(AtHead(0, 0.096f, -0.004f), {0.056f, 0.036f, 0.062f}),
                    [](MeshBuilder& hair, int sides) {
                        hair.Ball(AtHead(0, 0.158f, -0.012f), {0.038f, 0.034f, 0.038f}, sides + 2);
                    }});
    cuts.push_back(
        {"hair_puffs", tiedLine, Cap(0.006f, 0.003f, 0.004f), [](MeshBuilder& hair, int sides) {
             for (const float side : {-1.f, 1.f})
                 hair.Ball(AtHead(side * 0.086f, 0.112f, -0.03f), {0.06f, 0.058f, 0.06f}, sides + 2);
         }});
    cuts.push_back({"hair_cornrows", tiedLine, Cap(0.001f, -0.001f, 0), [](MeshBuilder& hair, int sides) {
                        const int knots = sides > 6 ? 13 : 6;
                        for (int row = -2; row <= 2; ++row)
                            for (int knot = 0; knot < knots; ++knot) {
                                // A row runs from the brow at 0.9 radians over the crown at 0 to
                                // the nape at -2.5. Rows further out have a smaller `round`, which
                                // keeps their knots on the egg of the head: for the outermost,
                                // `out` is 0.74 and `round` 0.67.
                                const float turn =
                                                rt::Lerp(0.9f, -2.5f, static_cast<float>(knot) / (knots - 1)),
                                            out = std::sin(static_cast<float>(row) * 0.42f),
                                            round = std::sqrt(1 - out * out);
                                const float size = sides > 6 ? 0.0125f : 0.017f;
                                hair.Ball(AtHead(out * 0.081f, 0.02f + std::cos(turn) * round * 0.101f,
                                                 -0.012f + std::sin(turn) * round * 0.104f),
                                          {size, size, size * 1.25f}, sides > 6 ? 6 : 4);
                            }
                    }});
    cuts.push_back(
        {"hair_pompadour", shortLine,
         Cap(0.008f, 0.001f, 0.004f)
             .Egg(AtHead(0, 0.118f, 0.044f), {0.064f, 0.046f, 0.054f})
             .Cone(AtHead(0, 0.112f, 0.01f), AtHead(0, 0.098f, -0.06f), 0.05f, 0.036f, Left, 0.9f)});
    cuts.push_back({"hair_curtains", tiedLine, Cap(0.014f, 0.008f, 0.008f), [](MeshBuilder& hair, int sides) {
                        for (const float side : {-1.f, 1.f})
                            AddLock(hair,
                                    {{AtHead(side * 0.012f, 0.116f, 0.060f), 0.020f},
                                     {AtHead(side * 0.046f, 0.090f, 0.084f), 0.024f},
                                     {AtHead(side * 0.076f, 0.042f, 0.062f), 0.020f},
                                     {AtHead(side * 0.088f, -0.012f, 0.040f), 0.004f}},
                                    std::min(sides, 8));
                    }});

    // Looks up a cut by its name, which must be one of those added above. No cut may be added from
    // here on while such a reference is in use.
    const auto tailsOf = [&cuts](std::string_view name) -> std::vector<Tail>& {
        return std::ranges::find(cuts, name, [](const Cut& cut) { return std::string_view(cut.name); })
            ->tails;
    };
    const auto straight = [](Vec3 from, Vec3 to) {
        // Bones begin at 0, 0.25, 0.5 and 0.75 of the way. As the last is as long as the one
        // before, it ends exactly at `to`.
        return Tail{from, rt::Lerp(from, to, 0.25f), rt::Lerp(from, to, 0.5f), rt::Lerp(from, to, 0.75f)};
    };
    // The same points as the second to fifth joints of the lock above, so that the hair bends
    // where its tubes meet. Whoever moves one has to move the other; the ends of the plaits below
    // are likewise given twice.
    tailsOf("hair_horsetail") = {{AtHead(0.02f, 0.155f, -0.115f), AtHead(0.085f, 0.115f, -0.155f),
                                  AtHead(0.125f, 0, -0.145f), AtHead(0.12f, -0.065f, -0.128f)}};
    tailsOf("hair_braid") = {straight(AtHead(0, -0.02f, -0.135f), AtHead(0, -0.27f, -0.167f))};
    for (const float side : {-1.f, 1.f})
        tailsOf("hair_plaits")
            .push_back(straight(AtHead(side * 0.085f, 0.02f, -0.04f), AtHead(side * 0.135f, -0.14f, -0.02f)));
    // Four tails serve all the locks, of which there are more. A lock that hangs between two tails
    // is shared out between them by `FollowTails`.
    for (const float turn : {0.42f, 0.81f, 1.19f, 1.58f})
        tailsOf("hair_locks")
            .push_back(straight(OnLock(turn * Pi, 0.105f, 0.05f), OnLock(turn * Pi, 0.124f, -0.10f)));
    return cuts;
}

/// Between rows of corners that go round the head towards his left, the lowest first.
void JoinRows(rt::MeshData& mesh, uint32_t rows, uint32_t columns) {
    // Expects `rows * columns` corners, row after row. The order of rows and columns decides which
    // way the faces look, so callers have to keep to it.
    for (uint32_t row = 0; row + 1 < rows; ++row)
        for (uint32_t column = 0; column + 1 < columns; ++column) {
            const uint32_t a = row * columns + column, b = a + columns;
            mesh.indexes.insert(mesh.indexes.end(), {a, b, a + 1});
            // At the crown the corners of the upper row coincide, and this triangle would have no
            // area.
            if (mesh.positions[b] != mesh.positions[b + 1])
                mesh.indexes.insert(mesh.indexes.end(), {a + 1, b, b + 1});
        }
}

/// Rings from the hairline up to the crown, so that its edge is a clean line; the first tucks it into the
/// head. u runs round from behind, v upwards.
rt::MeshData BuildCap(const Cut& cut, bool isFine) {
    constexpr Vec3 middle = AtHead(0, 0.02f, -0.012f);
    // `between` is the number of columns for each stretch between two knots of the hairline.
    // Coarse caps have 17 columns and 9 rows, fine ones 49 and 17, counting the tucked row and the
    // crown.
    const int between = isFine ? 3 : 1, half = 8 * between, rows = isFine ? 15 : 7;
    const float least = isFine ? 0.004f : 0.0075f;   // few corners sag into the skull
    rt::MeshData mesh;
    for (int row = -1; row <= rows; ++row)
        for (int column = -half; column <= half; ++column) {
            const auto along = [&](const Hairline& knots) {
                // Held at 7 so that `knot + 1` stays within the nine heights. The last fine
                // column, 24, gives knot 7 and a share of 1, which is the nape itself.
                const int knot = std::min(std::abs(column) / between, 7);
                return rt::Lerp(
                    knots[knot], knots[knot + 1],
                    static_cast<float>(std::abs(column) - knot * between) / static_cast<float>(between));
            };
            // Columns -half and half both lie at the nape, at turns of -0.5 and 0.5. They are
            // separate corners in one place, because u is 0.02 at one and 0.98 at the other.
            const float turn = std::copysign(along(hairlineTurns), static_cast<float>(column));
            const Vec3 level{std::sin(2 * Pi * turn), 0, -std::cos(2 * Pi * turn)};
            // Measured from `middle`, which is 0.02 above the middle of the head. The tilt works
            // on the fringe only and ends at 0.17 of a turn; the 1.4 makes up for `level.x`, which
            // is just 0.68 at 0.12, so that `tilt` is nearly reached there.
            const float height =
                along(cut.line) - 0.02f + cut.tilt * level.x * Ramp(std::abs(turn), 0.17f, 0.12f) * 1.4f;
            // The angle at which a ray meets that height. For long hair `asin` would leave its
            // range: a nape at -0.2 gives -0.22 / 0.095. Such heights are taken at 0.075 m out
            // instead, here 71 degrees down.
            const float lowest = height > -0.07f ? std::asin(height / 0.095f) : std::atan2(height, 0.075f);
            // The tucked row and the first one both have share 0: they look the same way and
            // differ only in distance.
            const float share = static_cast<float>(std::max(row, 0)) / static_cast<float>(rows);
            const float pitch = rt::Lerp(lowest, Pi / 2, share);
            // Exactly `Up` in the last row, because the cosine of a rounded `Pi / 2` is not quite
            // 0. `JoinRows` tests whether the corners of the crown are equal.
            const Vec3 way = row == rows ? Up : level * std::cos(pitch) + Up * std::sin(pitch);
            const float skull = std::min(HeadForm().Exit(middle, way, 0.2f), 0.105f),
                        own = cut.form.Exit(middle, way, 0.32f);
            // The first row goes 12 mm beneath the skull. The others follow the cut's own form,
            // but keep at least `least` above the skull wherever that form would dip into it.
            const Vec3 p = middle + way * (row < 0 ? skull - 0.012f
                                                   : std::max(own * (isFine ? 1 : 1.02f), skull + least));
            mesh.positions.push_back(p);
            mesh.normals.push_back(cut.form.Normal(p));
            mesh.uv.push_back({0.5f + turn * 0.96f, 0.02f + share * 0.96f});
        }
    JoinRows(mesh, static_cast<uint32_t>(rows + 2), static_cast<uint32_t>(2 * half + 1));
    return mesh;
}

/// How far a point is from a tail, and how many bones down from its beginning.
std::pair<float, float> PlaceOnTail(const Tail& tail, Vec3 point) {
    std::pair nearest{1e9f, 0.f};
    // Finds the nearest point on each bone's stretch. The second number counts along the tail from
    // 0 to 4: halfway down the second bone is 1.5. Two neighbouring joints must not coincide,
    // since the length between them divides.
    for (size_t bone = 0; bone < tail.size(); ++bone) {
        const Vec3 way = bone + 1 < tail.size() ? tail[bone + 1] - tail[bone] : tail[bone] - tail[bone - 1];
        const float share = rt::Clamp01(Dot(point - tail[bone], way) / Dot(way, way));
        nearest =
            std::min(nearest, {Length(tail[bone] + way * share - point), static_cast<float>(bone) + share});
    }
    return nearest;
}

/// Between two bones each of the two nearest tails.
rt::BoneWeights FollowTails(const std::vector<Tail>& tails, Vec3 point) {
    // The index is that of the tail's anchor, in the order of `BindToTails`: bone 0 is the root,
    // so the anchors are 1, 6, 11 and so on.
    std::vector<std::pair<std::pair<float, float>, int>> places;
    for (const Tail& tail : tails)
        places.emplace_back(PlaceOnTail(tail, point), 1 + BonesOfTail * std::ssize(places));
    std::ranges::sort(places);
    // Keeps the two nearest. A single tail is doubled; both halves then go to the same bones, and
    // the result is the same as for one.
    places.resize(2, places[0]);
    // Share of the nearer tail: 0.5 when both are equally far, already 0.94 when it is half as far
    // as the other. The high power limits blending to hair that lies well between two tails.
    const float pull =
        1 / (1 + std::pow(places[0].first.first / std::max(places[1].first.first, 1e-6f), 4.f));
    rt::BoneWeights skin{.weights = {}};
    // Weights are bytes that must add up to 255. The second tail is rounded down first and the
    // nearest takes the rest: a pull of 0.9 gives 25 and 230.
    int left = 255;
    for (int tail = 1; tail >= 0; --tail) {
        const auto [place, anchor] = places[tail];
        // A bone has all of a corner at its middle. Above the first is the anchor, which stays.
        const float step = std::min(place.second + std::min(place.second, 0.5f), BonesOfTail - 1.f);
        // At most 3, so that `upper + 1` is still a bone of this tail. Place 0 gives step 0, all
        // anchor; 0.25 gives 0.5, half anchor and half first bone; 0.5 gives 1, all first bone;
        // 3.5 and beyond give 4, all last bone.
        const int upper = std::min(static_cast<int>(step), BonesOfTail - 2);
        const int whole = tail == 1 ? static_cast<int>((1 - pull) * 255) : left;
        const int lower = static_cast<int>((step - static_cast<float>(upper)) * static_cast<float>(whole));
        for (const int next : {0, 1}) {
            skin.bones[2 * tail + next] = static_cast<uint8_t>(anchor + upper + next);
            skin.weights[2 * tail + next] = static_cast<uint8_t>(next ? lower : whole - lower);
        }
        left -= whole;
    }
    return skin;
}

void BindToTails(rt::MeshData& mesh, const std::vector<Tail>& tails) {
    const auto addBone = [&mesh](Vec3 at) {
        // A shift only. Together with the one in `OnHeadBone` it takes a corner from the body's
        // axes to an offset from its bone.
        mesh.bindPoses.push_back(rt::Matrix::Place(Rig[Head].position - at, {}, {1, 1, 1}));
    };
    addBone(Rig[Head].position);
    for (const Tail& tail : tails) {
        // The anchor and the first swinging bone begin at the same point; the loop adds the second
        // of them. Order and number must match `BonesOfTail` and the indexes in `FollowTails`.
        addBone(tail[0]);
        for (const Vec3 joint : tail) addBone(joint);
    }
}

rt::MeshData BuildHair(const Cut& cut, bool isFine) {
    rt::MeshData mesh = BuildCap(cut, isFine);
    MeshBuilder more;
    // 10 or 4 sides; the cuts compare this with 6 to choose how many pieces they make.
    if (cut.more) cut.more(more, isFine ? 10 : 4);
    rt::MeshData added = more.Finish();
    for (Vec2& uv : added.uv) uv = {0.02f + 0.2f * uv.x, 0.02f + 0.2f * uv.y};   // a calm part of the picture
    if (!cut.tails.empty()) {
        // Weights are worked out while the points are still in the body's axes, in which the tails
        // are given.
        for (const Vec3 point : added.positions) added.bones.push_back(FollowTails(cut.tails, point));
        BindToTails(mesh, cut.tails);
    }
    mesh.Append(added, {});
    return OnHeadBone(std::move(mesh));
}

/// A shell from ear to ear below the mouth, hanging `length` under the chin, and a moustache.
rt::MeshData BuildBeard(float length, float width) {
    Form form(0.03f);
    form.Cone(AtHead(0, -0.02f, 0.03f), AtHead(0, -0.09f, 0.056f), 0.066f, 0.038f);
    for (const float side : {-1.f, 1.f})
        form.Cone(AtHead(side * 0.046f, -0.03f, 0), AtHead(side * 0.03f, -0.082f, 0.03f), 0.031f, 0.031f);
    // `length` lowers the end of this cone and `width` is its radius there: 0.09 and 0.012 make a
    // long point, 0 and 0.028 a close round chin.
    form.Cone(AtHead(0, -0.09f, 0.05f), AtHead(0, -0.105f - length, 0.06f), 0.036f, width);

    constexpr Vec3 middle = AtHead(0, -0.06f, 0.04f);
    constexpr int half = 10, rows = 12;
    rt::MeshData mesh;
    // Here rows count downwards, row 0 being the upper edge, so the loop runs backwards to give
    // `JoinRows` the lowest first.
    for (int row = rows; row >= -1; --row)
        for (int column = -half; column <= half; ++column) {
            // A third of a turn to either side, about 120 degrees, which brings the shell round to
            // the ears. Its upper edge stays low in the middle, to leave the mouth free, and
            // climbs towards the sides.
            const float across = static_cast<float>(column) / half, turn = across * 0.335f * 2 * Pi;
            const float highest = rt::Lerp(-0.34f, 0.62f, Ramp(std::abs(across), 0.2f, 0.9f));
            // The root puts more rows near the chin, where the form curves most: row 3 of 12 is
            // already halfway down.
            const float pitch =
                rt::Lerp(highest, -Pi / 2, std::sqrt(static_cast<float>(std::max(row, 0)) / rows));
            const Vec3 way =
                Vec3{std::sin(turn), 0, -std::cos(turn)} * std::cos(pitch) + Up * std::sin(pitch);
            // The upper edge and both sides are drawn in to 0.75 of their distance, so that the
            // shell ends inside the face. The lowest row is left out, as its columns meet in one
            // point under the chin.
            const bool isTucked = row < 0 || std::abs(column) == half;
            const Vec3 p =
                middle + way * (form.Exit(middle, way, 0.25f) * (isTucked && row < rows ? 0.75f : 1));
            mesh.positions.push_back(p);
            mesh.normals.push_back(form.Normal(p));
            mesh.uv.push_back({});
        }
    JoinRows(mesh, rows + 2, 2 * half + 1);

    MeshBuilder moustache;
    for (const float side : {-1.f, 1.f})
        AddLock(moustache,
                {{AtHead(side * 0.004f, -0.047f, 0.094f), 0.007f},
                 {AtHead(side * 0.025f, -0.050f, 0.082f), 0.0075f},
                 {AtHead(side * 0.036f, -0.075f, 0.072f), 0.008f}},
                8);
    mesh.Append(moustache.Finish(), {});
    return OnHeadBone(std::move(mesh));
}

}   // namespace

NamedMeshes BuildHairs() {
    NamedMeshes hairs;
    for (const Cut& cut : Cuts()) {
        hairs.emplace_back(cut.name, BuildHair(cut, false));
        hairs.emplace_back(std::string(cut.name) + "_lod1", BuildHair(cut, true));
    }
    return hairs;
}

/// A hat in the inks of its corners, on a head of brown hair.
static rt::MeshData WithHairBelow(MeshBuilder& hat) {
    rt::MeshData mesh = BuildCap({"", shortLine, Cap(0.006f, 0.003f, 0.004f)}, true);
    // The cap comes without colours. It needs one for each corner before the hat, which brings its
    // own, is added behind it.
    mesh.colors.assign(mesh.positions.size(), inks::BrownHair.color);
    mesh.Append(hat.Finish(), {});
    mesh.parts.clear();
    // Shifted here and not by `OnHeadBone`, which would clear the colours.
    for (Vec3& p : mesh.positions) p -= Rig[Head].position;
    return mesh;
}

NamedMeshes BuildHats() {
    const auto over = [](float up) { return AtHead(0, up, -0.01f); };
    MeshBuilder bucket, crown, ski, pumpkin, band, laurel;
    // A builder's colour holds for the pieces added after it, so the order of these lines matters.
    bucket.color = inks::Mint.color;
    bucket.Tube(over(0.042f), over(0.075f), 0.15f, 0.108f, 20);
    bucket.Tube(over(0.095f), over(0.155f), 0.105f, 0.088f, 20);
    bucket.color = inks::Bottle.color;
    bucket.Tube(over(0.075f), over(0.095f), 0.109f, 0.106f, 20);

    crown.color = inks::Sun.color;
    crown.Tube(over(0.088f), over(0.135f), 0.086f, 0.092f, 16);
    // Six points, 60 degrees apart. The jewel changes the colour, so it is set back at the start
    // of each round.
    for (int point = 0; point < 6; ++point) {
        const Vec3 out = rt::Quat::Euler(0, 60.f * static_cast<float>(point), 0) * Front;
        crown.color = inks::Sun.color;
        crown.Tube(over(0.13f) + out * 0.066f, over(0.205f) + out * 0.098f, 0.03f, 0.002f, 6);
        crown.color = inks::Flare.color;
        crown.Ball(over(0.112f) + out * 0.088f, {0.011f, 0.013f, 0.011f}, 6);
    }

    ski.color = inks::Royal.color;
    ski.Ball(over(0.075f), {0.094f, 0.1f, 0.108f}, 18);
    ski.color = inks::Chalk.color;
    ski.Ball(over(0.19f), {0.036f, 0.036f, 0.036f}, 10);
    ski.Ball(over(0.062f), {0.101f, 0.034f, 0.119f}, 18);

    pumpkin.color = inks::Orange.color;
    pumpkin.Ball(over(0.01f), {0.135f, 0.135f, 0.142f}, 20);
    // Ribs stand 45 degrees apart, starting with 1: the one at 0 would bulge out at the front,
    // where the face is.
    for (int rib = 1; rib < 8; ++rib)
        pumpkin.Ball(over(0.01f) + rt::Quat::Euler(0, 45.f * static_cast<float>(rib), 0) * Front * 0.062f,
                     {0.09f, 0.13f, 0.09f}, 14);
    pumpkin.Ball(AtHead(0, -0.075f, 0.04f), {0.08f, 0.062f, 0.075f}, 14);   // over the chin
    pumpkin.color = inks::Bottle.color;
    pumpkin.Tube(over(0.13f), over(0.19f) + Left * 0.02f, 0.02f, 0.012f, 6);
    pumpkin.color = inks::Night.color;
    for (const float side : {-1.f, 1.f})
        pumpkin.Tube(AtHead(side * 0.05f, 0.015f, 0.122f), AtHead(side * 0.05f, 0.075f, 0.125f), 0.028f, 0,
                     4);
    for (int tooth = -2; tooth <= 2; ++tooth) {
        // A curve through the five teeth: the outer ones, at x = 0.056, sit 16 mm higher and 8 mm
        // further back than the middle one, which bends the mouth into a grin.
        const float x = 0.028f * static_cast<float>(tooth), front = 0.118f - 2.5f * x * x,
                    up = -0.035f + 5 * x * x;
        pumpkin.Tube(AtHead(x, up, front), AtHead(x, up - 0.04f, front), 0.022f, 0, 4);
    }
    // The move also applies to pieces added later, so it is reset before the hair, which should
    // not be narrowed.
    band.move = rt::Matrix::Place({}, {}, {0.83f, 1, 1});   // as narrow as the head
    band.color = inks::Flare.color;
    band.Tube(over(0.046f), over(0.082f), 0.1085f, 0.103f, 20);
    band.color = inks::Chalk.color;
    band.Tube(over(0.058f), over(0.069f), 0.1095f, 0.1075f, 20);
    band.move = {};
    band.color = inks::BrownHair.color;
    for (int spike = 0; spike < 9; ++spike) {   // the hair stands up out of it
        const float turn = static_cast<float>(spike) * 2.39996f, round = std::sqrt((spike + 0.3f) / 9);
        const Vec3 lean{round * std::cos(turn), 0, round * std::sin(turn)};
        const Vec3 root = AtHead(0, 0.10f - 0.02f * round, -0.01f) + lean * Vec3{0.05f, 0, 0.066f};
        band.Ball(root + lean * 0.008f + Vec3{0, 0.018f, 0}, {0.032f, 0.036f, 0.032f}, 8);
    }

    laurel.move = rt::Matrix::Place({}, {}, {0.85f, 1, 1});
    laurel.color = inks::Straw.shade;
    laurel.Tube(over(0.073f), over(0.079f), 0.108f, 0.107f, 20);
    for (const float side : {-1.f, 1.f})
        for (int leaf = 0; leaf < 9; ++leaf) {   // from behind to the brow, where the twigs meet
            // Degrees from the front: the first leaf is at 170 and the ninth at 22, with its tip
            // 17 further on, at 5. Multiplying by `side` mirrors the twig, so the two nearly touch
            // at the brow.
            const float turn = 170 - 18.5f * static_cast<float>(leaf),
                        up = 0.074f + 0.002f * static_cast<float>(leaf);
            const Vec3 root = rt::Quat::Euler(0, side * turn, 0) * Front * 0.108f;
            const Vec3 tip = rt::Quat::Euler(0, side * (turn - 17), 0) * Front * 0.119f;
            laurel.color = inks::Sun.color;
            laurel.Tube(over(up) + root, over(up + 0.022f) + tip, 0.012f, 0.002f, 5);
            laurel.color = inks::Straw.color;
            laurel.Tube(over(up) + root, over(up - 0.016f) + tip, 0.011f, 0.002f, 5);
        }
    return {{"hair_BucketHat", WithHairBelow(bucket)}, {"hair_laurel", WithHairBelow(laurel)},
            {"hair_crown", WithHairBelow(crown)},      {"hair_skicap", WithHairBelow(ski)},
            {"hair_pumpkin", WithHairBelow(pumpkin)},  {"hair_headband", WithHairBelow(band)}};
}

std::vector<std::string> HairNames() {
    std::vector<std::string> names;
    // Taken from the same list as the meshes, so the names agree with those of `BuildHairs` in
    // content and order, without the "_lod1" ones.
    for (const Cut& cut : Cuts()) names.emplace_back(cut.name);
    return names;
}

NamedMeshes BuildBeards() {
    return {{"Beard21", BuildBeard(0, 0.028f)},
            {"Beard22", BuildBeard(0.03f, 0.036f)},
            {"beard_viking", BuildBeard(0.09f, 0.012f)}};
}

}   // namespace content::figure
