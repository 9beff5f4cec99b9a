/*
 * Builds the meshes of the props and of the poster's backdrop from simple shapes, writes them with
 * their materials, and makes the scene nodes that show them. Files and nodes meet only by path: a
 * form's or poster's name from the tables becomes part of a file name when the props are written,
 * and the same name from a script is put into the node's path. That is why names from a script are
 * checked against these tables and end in a data error if they are unknown.
 */
#include "tools/contentc/cutscenes/Props.h"

#include <map>
#include <numbers>

#include "game/foundation/Layers.h"
#include "game/ui/Inks.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"
#include "tools/contentc/grounds/Flat.h"
#include "tools/contentc/pictures/Draw.h"

namespace content::cutscene {
namespace {

const std::string propFolder = "TimeLineResources/Props/";
constexpr float halfTurn = std::numbers::pi_v<float>;

// Forms are 1 m high.

/// A body of rotation; the outline's points are radius and height.
void Lathe(MeshBuilder& form, std::initializer_list<rt::Vec2> outline) {
    // Each pair of neighbours gives one ring of wall, so a sharp rim is two points nearly level,
    // such as {.17, .88} and {.23, .89}. At least one point is needed.
    for (const rt::Vec2* point = outline.begin(); point + 1 != outline.end(); ++point)
        form.Tube({0, point[0].y, 0}, {0, point[1].y, 0}, point[0].x, point[1].x, 20);
}

/// A round bar through points, on both sides of the middle.
void Handles(MeshBuilder& form, std::initializer_list<rt::Vec2> way, float radius) {
    for (const float side : {-1.f, 1.f})
        for (const rt::Vec2* point = way.begin(); point + 1 != way.end(); ++point) {
            const rt::Vec3 from{side * point[0].x, point[0].y, 0}, to{side * point[1].x, point[1].y, 0};
            form.Tube(from, to, radius, radius, 8, false);
            // Fills the corner to the next bar and rounds off the last end. The first point gets
            // none, so a way should begin at the body.
            form.Ball(to, {radius, radius, radius}, 6);
        }
}

/// Swells from its outline, which runs clockwise, to a point in front and behind.
void Relief(MeshBuilder& form, std::span<const rt::Vec2> outline, rt::Vec2 middle, float depth) {
    for (size_t corner = 0; corner < outline.size(); ++corner) {
        const rt::Vec2 one = outline[corner], next = outline[(corner + 1) % outline.size()];
        // The two triangles over an edge run opposite ways round, so that one faces the front and
        // the other the back. They share the edge at depth 0, which closes the shape.
        form.Triangle({one.x, one.y, 0}, {next.x, next.y, 0}, {middle.x, middle.y, -depth});
        form.Triangle({next.x, next.y, 0}, {one.x, one.y, 0}, {middle.x, middle.y, depth});
    }
}

// Ends at a height of .12, where the outlines put on it begin, and leaves the Sun ink set, so that
// what a caller adds next takes that colour.
MeshBuilder Plinth() {
    MeshBuilder form;
    form.color = inks::Plum.color;
    Lathe(form, {{.16f, 0}, {.15f, .12f}});
    form.color = inks::Sun.color;
    return form;
}

MeshBuilder Column() {
    MeshBuilder form = Plinth();
    Lathe(form, {{.11f, .12f}, {.06f, .36f}, {.1f, .4f}, {.17f, .88f}, {.23f, .89f}, {.23f, 1}});
    Handles(form, {{.16f, .8f}, {.27f, .78f}, {.24f, .6f}, {.12f, .52f}}, .018f);
    return form;
}

MeshBuilder Goblet() {
    MeshBuilder form = Plinth();
    Lathe(form, {{.13f, .12f}, {.04f, .2f}, {.04f, .38f}, {.13f, .46f}, {.2f, .6f}, {.235f, .8f}, {.25f, 1}});
    Handles(form, {{.23f, .9f}, {.37f, .93f}, {.41f, .82f}, {.35f, .64f}, {.19f, .56f}}, .024f);
    return form;
}

MeshBuilder WingedCup() {
    MeshBuilder form = Plinth();
    Lathe(form, {{.06f, .12f}, {.05f, .36f}, {.14f, .46f}, {.18f, .6f}, {.19f, 1}});
    constexpr rt::Vec2 right[] = {{.22f, .94f}, {.42f, .96f}, {.36f, .68f}, {.19f, .56f}};
    // The other wing with x negated and the corners in reverse order: mirroring alone would make
    // the outline run anticlockwise and turn the relief inside out.
    constexpr rt::Vec2 left[] = {{-.19f, .56f}, {-.36f, .68f}, {-.42f, .96f}, {-.22f, .94f}};
    Relief(form, right, {.28f, .8f}, .05f);
    Relief(form, left, {-.28f, .8f}, .05f);
    return form;
}

MeshBuilder LiddedBowl() {
    MeshBuilder form = Plinth();
    Lathe(form, {{.12f, .12f},
                 {.05f, .28f},
                 {.05f, .48f},
                 {.2f, .56f},
                 {.29f, .7f},
                 {.31f, .86f},
                 {.11f, .87f},
                 {.09f, .95f},
                 {.03f, 1}});
    return form;
}

MeshBuilder Torch() {
    MeshBuilder form = Plinth();
    Lathe(form, {{.05f, .12f}, {.09f, .54f}, {.15f, .55f}, {.19f, .65f}});
    constexpr rt::Vec2 flame[] = {{.015f, 1},    {.076f, .9f},   {.138f, .78f}, {.07f, .67f},
                                  {-.07f, .67f}, {-.138f, .79f}, {-.12f, .86f}, {-.087f, .89f},
                                  {-.05f, .83f}, {-.036f, .94f}};
    Relief(form, flame, {0, .76f}, .08f);
    return form;
}

MeshBuilder StarCup() {
    MeshBuilder form = Plinth();
    Lathe(form, {{.06f, .12f}, {.1f, .48f}, {.02f, .56f}});
    std::vector<rt::Vec2> star;
    // Ten corners, 36 degrees apart, by turns a tip at .31 and a notch at .14 from the middle.
    // Sine for x and cosine for y start at the top and run clockwise, as `Relief` needs: corner 0
    // is {0, 1.01}, corner 1 about {.08, .81}.
    for (int corner = 0; corner < 10; ++corner) {
        const float turn = halfTurn * float(corner) / 5;
        star.push_back(rt::Vec2{0, .7f} +
                       rt::Vec2{std::sin(turn), std::cos(turn)} * (corner % 2 ? .14f : .31f));
    }
    Relief(form, star, {0, .7f}, .1f);
    return form;
}

MeshBuilder Globe() {
    MeshBuilder form = Plinth();
    Lathe(form, {{.1f, .12f}, {.06f, .42f}});
    // Reaches from .4 to 1, so the stem, which ends at .42, is sunk into it.
    form.Ball({0, .7f, 0}, {.3f, .3f, .3f}, 24);
    return form;
}

MeshBuilder Boot() {
    MeshBuilder form = Plinth();
    Lathe(form, {{.05f, .12f}, {.05f, .42f}});
    form.Tube({-.22f, .5f, 0}, {-.2f, .86f, 0}, .15f, .13f, 16);
    form.Tube({-.16f, .62f, 0}, {.3f, .53f, 0}, .16f, .085f, 16);
    form.Ball({.3f, .53f, 0}, {.13f, .085f, .085f});
    form.Box({.02f, .45f, 0}, {.78f, .04f, .2f});
    // The studs end at .44, a centimetre inside the sole, whose underside is at .43; no gap shows
    // between them.
    for (const float x : {-.3f, -.16f, .16f, .3f}) form.Tube({x, .37f, 0}, {x, .44f, 0}, .025f, .04f);
    return form;
}

// The body takes the lower 92% of the height and the slab the rest, so both together are exactly
// `size.y` high. The slab juts out 2 cm on each side.
MeshBuilder Block(rt::Vec3 size) {
    MeshBuilder form;
    form.color = inks::Plum.color;
    form.Box({0, size.y * .46f, 0}, {size.x, size.y * .92f, size.z});
    form.color = inks::Chalk.color;
    form.Box({0, size.y * .96f, 0}, {size.x + .04f, size.y * .08f, size.z + .04f});
    return form;
}

MeshBuilder Desk() {
    MeshBuilder form = Block({1.1f, 1, .6f});
    form.color = inks::Sky.color;
    // Lies on the desk's top at 1 m and is a centimetre thick.
    form.Box({0, 1.005f, .08f}, {.3f, .01f, .36f});
    return form;
}

MeshBuilder Coin() {
    MeshBuilder form;
    form.color = inks::Sun.color;
    // Lies round its own middle instead of standing on the ground, in keeping with a held coin,
    // whose place is reckoned as that of a ball.
    form.Tube({0, 0, -.06f}, {0, 0, .06f}, .5f, .5f, 14);
    return form;
}

/// Round the neck, in the axes of the chest's bone.
MeshBuilder Medal(const Ink& metal) {
    MeshBuilder form;
    form.color = inks::Royal.color;
    for (const float side : {-1.f, 1.f}) {
        // From each side of the neck to the front, which is towards negative z, and then down to
        // where both sides meet at a height of .19. The disc's upper rim is at .2 and covers that
        // point.
        form.Tube({side * .075f, .41f, 0}, {side * .07f, .35f, -.115f}, .012f, .012f, 6);
        form.Tube({side * .07f, .35f, -.115f}, {0, .19f, -.15f}, .012f, .012f, 6);
    }
    form.color = metal.color;
    form.Tube({0, .15f, -.165f}, {0, .15f, -.15f}, .05f, .05f, 16);
    return form;
}

MeshBuilder Pole() {
    MeshBuilder form;
    form.color = inks::Chalk.color;
    form.Tube({}, {0, 1, 0}, .008f, .006f);
    return form;
}

/// From the corner.
MeshBuilder CornerFlag() {
    MeshBuilder form;
    form.color = inks::Chalk.color;
    form.Tube({}, {0, 1, 0}, .016f, .016f, 8);
    const auto half = [&](const Ink& ink, float top, float foot) {   // one of them shows before any sky
        form.color = ink.color;
        // The same triangle both ways round, so the thin flag shows from either side.
        form.Triangle({0, top, 0}, {.31f, .865f, 0}, {0, foot, 0});
        form.Triangle({0, top, 0}, {0, foot, 0}, {.31f, .865f, 0});
    };
    // Both halves share the tip at .865, and the second begins on the pole where the first ends,
    // at .877.
    half(inks::Chalk, 1, .877f);
    half(inks::Flare, .877f, .755f);
    return form;
}

/// A field of small squares, so that it can wave. Its picture's `area` lies on it.
void AddSheet(MeshBuilder& form, rt::Vec3 a, rt::Vec3 b, rt::Vec3 c, rt::Vec3 d, rt::Rect area, int cells) {
    const float step = 1.f / float(cells);
    // The corners go round from the lower left: a, b above it, c across from b, d below c.
    // `across` leads from a to d, `up` from a to b, so the four need not form a rectangle.
    const auto at = [&](float across, float up) { return Lerp(Lerp(a, d, across), Lerp(b, c, across), up); };
    for (int cell = 0; cell < cells * cells; ++cell) {
        // Cells are counted row by row from a's side: of 4 by 4, cell 6 is the third in the second
        // row and starts at x .5, y .25.
        const float x = float(cell % cells) * step, y = float(cell / cells) * step;
        form.Quad(at(x, y), at(x, y + step), at(x + step, y + step), at(x + step, y),
                  {area.x + area.width * x, area.y + area.height * y, area.width * step, area.height * step});
    }
}

MeshBuilder Cloth() {
    MeshBuilder form;
    AddSheet(form, {-.75f, 0, 0}, {-.75f, 1, 0}, {.75f, 1, 0}, {.75f, 0, 0}, {0, 0, 1, 1}, 16);
    return form;
}

/// The back of a shirt, with the places that a player's composed texture has for it.
MeshBuilder Shirt() {
    constexpr rt::Rect back{2 / 1024.f, 314 / 512.f, 172 / 1024.f, 196 / 512.f};
    constexpr rt::Rect sleeve{22 / 1024.f, 30 / 512.f, 64 / 1024.f, 90 / 512.f};   // up to its cuff
    // A negative width reads the same part of the texture backwards, from 86 to 22 of its 1024
    // columns, so one sleeve's picture serves both arms.
    constexpr rt::Rect mirrored{sleeve.x + sleeve.width, sleeve.y, -sleeve.width, sleeve.height};
    MeshBuilder form;
    AddSheet(form, {-.36f, 0, 0}, {-.38f, 1, 0}, {.38f, 1, 0}, {.36f, 0, 0}, back, 8);
    // The sleeves' inner corners lie on the edge of the back: at a height of .66 that edge is at
    // .373, at 1 it is at .38. Change one and the other must follow, or the seam opens.
    AddSheet(form, {-.53f, .54f, 0}, {-.68f, .76f, 0}, {-.38f, 1, 0}, {-.373f, .66f, 0}, mirrored, 3);
    AddSheet(form, {.373f, .66f, 0}, {.38f, 1, 0}, {.68f, .76f, 0}, {.53f, .54f, 0}, sleeve, 3);
    return form;
}

// The keys are what a script may name as its poster, and also the endings of the materials' file
// names.
const std::map<std::string, Ink> posters{
    {"Flare", inks::Flare}, {"Sky", inks::Sky},   {"Violet", inks::Violet}, {"Teal", inks::Teal},
    {"Rose", inks::Rose},   {"Mint", inks::Mint}, {"Sun", inks::Sun},       {"Orange", inks::Orange},
};

/// What stands behind a poster's men: a round wall, on which one draws in metres to the right and up.
class PosterWall {
public:
    explicit PosterWall(MeshBuilder& mesh) : mesh(mesh) {}

    void Shape(rt::Color8 paint, std::initializer_list<rt::Vec2> corners, rt::Rect uv = {}) {
        mesh.color = paint;
        const rt::Vec2* first = corners.begin();
        // A fan from the first corner; a quad whose last two corners coincide is a triangle. All
        // corners must therefore be in plain view of the first, as in a convex outline.
        for (const rt::Vec2* corner = first + 1; corner + 1 != corners.end(); ++corner)
            mesh.Quad(At(*first), At(*corner), At(corner[1]), At(corner[1]), uv);
    }
    /// Bends with the wall.
    void Band(rt::Color8 paint, float (*foot)(float), float (*top)(float)) {
        // The whole circle, about 176 m round, in 48 flat panels of some 3.7 m.
        constexpr float step = 2 * halfTurn * radius / 48;
        // Stopping half a step early keeps the rounding of the summed `x` from adding a panel on
        // top of the first.
        for (float x = -halfTurn * radius; x < halfTurn * radius - step / 2; x += step)
            Shape(paint, {{x, foot(x)}, {x, top(x)}, {x + step, top(x + step)}, {x + step, foot(x + step)}});
    }

    static constexpr float radius = 28;

private:
    static rt::Vec3 At(rt::Vec2 place) {
        // `x` is measured along the wall, not straight across: 0 is right ahead at z 28, and 44 m,
        // a quarter of the circle, is at the right with z near 0.
        const float turn = place.x / radius;
        return {radius * std::sin(turn), place.y, radius * std::cos(turn)};
    }

    MeshBuilder& mesh;
};

/// The stand behind a poster; it climbs like all that is printed here.
float StandTop(float x) {
    // Between 3.5 and 9.5 m. The sine's period is the wall's full circle, so both ends meet at the
    // same height behind the viewer.
    return 6.5f + 3 * std::sin(x / PosterWall::radius);
}

/// `uv` tells the shader who moves together, and which points only then.
void AddFan(PosterWall& wall, rt::Vec2 at, float size, rt::Color8 paint, rt::Random& random) {
    // An area without extent gives all corners the same value. Head, shoulders and arms of one
    // person share it, so they stay together.
    const rt::Rect self{random.Float(0, 1), 0, 0, 0};
    const auto point = [&](float x, float y) { return at + rt::Vec2{x, y} * size; };
    wall.Shape(paint,
               {point(-.95f, .2f), point(-.5f, .95f), point(.5f, .95f), point(.95f, .2f), point(.5f, -.8f),
                point(-.5f, -.8f)},
               self);
    wall.Shape(paint,
               {point(-1.55f, -2.9f), point(-1.55f, -1.5f), point(-1.1f, -1.05f), point(1.1f, -1.05f),
                point(1.55f, -1.5f), point(1.55f, -2.9f)},
               self);
    const int arms = random.Float(0, 1) < 0.4f ? random.Int(1, 4) : 0;   // one bit a side
    // Bit 1 is the arm on the left, bit 2 the one on the right; 3 raises both.
    for (const int side : {-1, 1}) {
        if (!(arms & (side < 0 ? 1 : 2))) continue;
        const float shoulder = 1.17f * float(side), hand = (1.6f + random.Float(0, .7f)) * float(side),
                    up = random.Float(1.2f, 2.2f);
        wall.Shape(paint,
                   {point(shoulder - .42f, -1.6f), point(hand - .4f, up), point(hand + .4f, up),
                    point(shoulder + .42f, -1.6f)},
                   self);
    }
}

/// A stand full of people under a sky with beams, and grass: a ground for those who have none. The material's
/// ink prints it.
MeshBuilder Backdrop() {
    constexpr float boards = 1, fan = 0.2f, seen = 1.3f * PosterWall::radius, bandWidth = 2.75f;
    MeshBuilder form;
    PosterWall wall(form);
    // All that is on the wall lies at the same radius, with no depth between the layers. The order
    // in which they are added is the order from back to front: sky, beams, stand, people, boards.
    wall.Band(
        Tone(0), [](float) { return -1.f; }, [](float) { return 70.f; });
    // Each beam is 1 m wide at its foot and 5 m at its top, and leans to the right. They end at 84
    // m to either side, short of the wall's ends at 88, so none runs over the seam.
    for (float x = -3 * PosterWall::radius; x < 3 * PosterWall::radius; x += 11)
        wall.Shape(Tone(-0.12f), {{x, 4}, {x + 8, 34}, {x + 13, 34}, {x + 1, 4}});
    wall.Band(
        Tone(0.55f), [](float) { return 0.f; }, StandTop);

    // A fixed seed gives the same crowd on each build.
    rt::Random random(11);
    // Rows are .55 m apart and seats .7 m. Each row starts at another offset, so that people do
    // not stand in columns, and they fill only 1.3 radians to either side of the middle.
    for (float down = 0.35f; down < 8; down += 2.75f * fan)
        for (float x = -seen + random.Float(0, 3.5f * fan); x < seen; x += 3.5f * fan) {
            const rt::Vec2 at{x + random.Float(-.07f, .07f), StandTop(x) - down + random.Float(-.06f, .06f)};
            const bool isEmpty = random.Int(0, 10) == 0;
            // Whoever would be behind the boards is left out. The draws for his place and for an
            // empty seat are made all the same.
            if (at.y > boards + fan && !isEmpty)
                AddFan(wall, at, fan * random.Float(.92f, 1.06f), Tone(random.Int(0, 2) ? .28f : .8f),
                       random);
        }
    wall.Band(
        inks::Night.color, [](float) { return 0.f; }, [](float) { return boards; });

    const auto band = [&](float from, float to) {   // chords of the wall's circle
        const auto half = [](float z) {
            // Half the chord at depth z: 28 m in the middle, 0 at the rim. The `max` keeps
            // rounding there from asking for the root of a negative number.
            return std::sqrt(std::max(PosterWall::radius * PosterWall::radius - z * z, 0.f));
        };
        form.Quad({-half(from), 0, from}, {-half(to), 0, to}, {half(to), 0, to}, {half(from), 0, from});
    };
    int count = 0;
    // The 56 m of depth take 21 bands, of which the last is cut to 1 m at the rim.
    for (float z = -PosterWall::radius; z < PosterWall::radius; z += bandWidth) {
        form.color = ++count % 2 ? inks::Pitch.color : inks::Pitch.shade;
        band(z, std::min(z + bandWidth, PosterWall::radius));
    }
    return form;
}

// A key is both the form that a script names and the name of the mesh file. Forms that need more
// than a solid mesh, such as cloth, shirt, cup or ball, are handled in `ShownNode`.
const std::map<std::string, MeshBuilder (*)()> solidForms{
    {"column", Column},
    {"goblet", Goblet},
    {"winged", WingedCup},
    {"bowl", LiddedBowl},
    {"torch", Torch},
    {"star", StarCup},
    {"globe", Globe},
    {"boot", Boot},
    {"desk", Desk},
    {"coin", Coin},
    {"pole", Pole},
    {"flag", CornerFlag},
    {"box",
     [] {
         return Block({.5f, 1, .5f});
     }},
    {"podium",
     [] {
         return Block({23, 1, 22});
     }},
};

/// The trophies that code asks for by name, by their form: that of their pictures in `map.svg`.
const std::pair<const char*, const char*> trophies[] = {
    {"column", "england spain italy france german BrazilianLeague Eredivisie PortugueseLeague"},
    {"goblet", "default league EnglandCup SpanishCup ItalianCup FrenchCup GermanCup BrazilCup"},
    {"winged", "championship AsianChampions SouthAmerica Sudamericana EUnationsleague AfricaConfederation"},
    {"bowl", "continent European Asian America African AmericanGold"},
    {"torch", "olympic"},
    {"star", "worldcup womens Clubworldcup u17WorldCup youthWorldCup"},
};

Node FormNode(const std::string& name, const std::string& form, const std::string& material = "solid") {
    return MeshNode(name, propFolder + form + ".mesh", propFolder + material + ".mat");
}

// Inactive, so that a node can hold many forms in one place and none shows until it is switched
// on.
Node HiddenForm(const std::string& name, const std::string& form, float size) {
    Node node = FormNode(name, form);
    node["active"] = false;
    node["scale"] = {size, size, size};
    return node;
}

// `size` is in the axes of the node that gets the component, so it depends on whether that node is
// scaled itself.
Node SmoothAround(float size, float radius) {
    return {{"type", "SmoothEdges"},
            {"capsules", Node::array({{{"toOffset", {0, size, 0}}, {"radius", radius}}})}};
}

/// Nobody whirls another man's shirt.
bool IsWhirled(const Script& script, const Prop& prop) {
    // One such hold in any take is enough, so the answer is the same for the whole script.
    for (const Take& take : script.takes)
        for (const Role& role : take.roles)
            for (const Cue& cue : role.cues)
                if (cue.kind == Cue::Kind::Hold && cue.grip == Grip::Whirl && cue.aim.name == prop.Root())
                    return true;
    return false;
}

/// The last node of its path.
Node ShownNode(const Script& script, const Prop& prop, const std::string& name) {
    Node node{{"name", name}};
    if (prop.form == "anchor") return node;   // the match's ball hangs here
    if (prop.form == "ball") {
        // In front of a poster the ball casts no shadow.
        node["components"].push_back({{"type", "TimelineBall"}, {"castsShadow", script.poster.empty()}});
    } else if (prop.form == "cup") {
        for (const auto& [form, names] : trophies)
            for (const std::string& trophy : rt::Split(names, ' '))
                node["children"].push_back(HiddenForm("cup_" + trophy, form, prop.size));
        node["components"].push_back(SmoothAround(prop.size, prop.size / 2));
    } else if (prop.form == "prize") {
        node["children"] = {HiddenForm("GoldenGlobe", "globe", prop.size),
                            HiddenForm("cup_goldenboot", "boot", prop.size)};
        node["components"].push_back(SmoothAround(prop.size, prop.size / 2));
    } else {
        const bool isCloth = prop.form == "cloth" || prop.form == "shirt";
        if (!isCloth && !solidForms.contains(prop.form))
            throw rt::DataError(script.file, prop.line, "", rt::Format("unknown form \"{0}\"", prop.form));
        node = FormNode(name, prop.form, isCloth ? prop.form : "solid");
        node["scale"] = {prop.size, prop.size, prop.size};
        // Here the node itself is scaled, so its height is 1 in its own axes. A cup or prize
        // scales its children instead and passes the real size.
        node["components"].push_back(SmoothAround(1, prop.size * .7f));
        if (prop.form == "shirt")
            node["components"].push_back(
                {{"type", "TimelineShirt"}, {"isTakenOff", IsWhirled(script, prop)}});
    }
    return node;
}

// Throws for a name that is not in the table, and points to the script's line. It is meant for
// scripts that do have a poster.
const Ink& InkOf(const Script& script) {
    const auto found = posters.find(script.poster);
    if (found == posters.end())
        throw rt::DataError(script.file, script.line, "",
                            rt::Format("unknown poster \"{0}\"", script.poster));
    return found->second;
}

}   // namespace

void WriteProps(Job& job) {
    // Every form is written, whether or not a script uses it, so a node may name any of them.
    for (const auto& [name, make] : solidForms) WriteMesh(job, propFolder + name + ".mesh", make().Finish());
    WriteMesh(job, propFolder + "poster.mesh", Backdrop().Finish());
    // All posters share one mesh, whose colours are only tones; the material's ink tells them
    // apart.
    for (const auto& [name, ink] : posters)
        WriteMaterial(job, propFolder + "poster" + name + ".mat",
                      {{"shader", "Cutscene/Poster"}, {"values", {{"_Color", ToNode(ink.color)}}}});
    WriteMesh(job, propFolder + "cloth.mesh", Cloth().Finish());
    WriteMesh(job, propFolder + "shirt.mesh", Shirt().Finish());

    // The two medals differ in their mesh's own colours and share the solid material. Each also
    // gets a template of the same name, for use outside a cutscene's props.
    for (const auto& [name, metal] :
         {std::pair<std::string, Ink>{"medal", inks::Stone}, {"medal1", inks::Sun}}) {
        WriteMesh(job, propFolder + name + ".mesh", Medal(metal).Finish());
        Node medal = FormNode(name, name);
        medal["layer"] = Common::Layers::Number(Common::Layers::HighPolyPlayer);
        WriteTemplate(job, "Assets/GameData/GameItem/" + name + ".json", medal);
    }

    WriteMaterial(job, propFolder + "solid.mat", {{"shader", "Pz/Prop"}});
    // Too flat for shade: a band of it would look sewn on.
    WriteMaterial(job, propFolder + "shirt.mat",
                  {{"shader", "Cutscene/Cloth"}, {"values", {{"_Wave", .004}}}});
    // Until code hangs a nation's flag there.
    const std::string banner =
        WritePicture(job, propFolder + "banner.png", DrawSvg(job.Read("assets/cutscenes/banner.svg")));
    // The picture has to be written first, as the material needs the path that this returns.
    WriteMaterial(job, propFolder + "cloth.mat",
                  {{"shader", "Cutscene/Cloth"}, {"values", {{"_Wave", .035}, {"_MainTex", banner}}}});
}

Node PropNode(const Script& script, const Prop& prop) {
    const std::vector<std::string> names = rt::Split(prop.path, '/');
    Node node = ShownNode(script, prop, names.back());
    // Wraps the shown node from the inside out, starting with the last name but one: "a/b/c" gives
    // a, holding b, holding c. A path of one name needs no wrapping.
    for (auto name = names.rbegin() + 1; name != names.rend(); ++name)
        node = {{"name", *name}, {"children", Node::array({std::move(node)})}};
    return node;
}

Node PosterNode(const Script& script) {
    // Called only for its check: an unknown poster stops the build here, before a node can name a
    // material that was never written.
    InkOf(script);
    return FormNode("Poster", "poster", "poster" + script.poster);
}

rt::Color PosterColor(const Script& script) {
    return InkOf(script).color;
}

}   // namespace content::cutscene
