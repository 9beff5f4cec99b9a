// The icons of the catalogue, each drawn from the item's own mesh and picture; boots from their picture
// alone. An item that lacks either stops the build.

#include <algorithm>
#include <cmath>
#include <map>

#include "game/foundation/data/Csv.h"
#include "game/ui/Inks.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "runtime/draw/MeshFile.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/models/MeshBuilder.h"
#include "tools/contentc/pictures/Draw.h"
#include "tools/contentc/pictures/Pictures.h"
#include "tools/contentc/players/Body.h"
#include "tools/contentc/players/BootIcon.h"
#include "tools/contentc/players/Paint.h"
#include "tools/contentc/players/Players.h"

namespace content::figure {
namespace {

using Common::Util::CsvRow;
using rt::Color;
using rt::Vec2;
using rt::Vec3;

// Width and height in texels. The star's viewBox of 208 and the centre of 104 in the swatches are
// written out as numbers, so a new size has to be carried over to them too.
constexpr int iconSize = 208;

Color FromBytes(rt::Color8 bytes) {
    return {bytes.r / 255.f, bytes.g / 255.f, bytes.b / 255.f, bytes.a / 255.f};
}

// Six hex digits are read and whatever follows them in the cell is dropped. An empty cell, or one
// that does not begin with a hex number, makes std::stoul throw.
Color HexColor(const std::string& cell) {
    return Color::Hex(static_cast<uint32_t>(std::stoul(cell.substr(0, 6), nullptr, 16)));
}

/// x and y in texels from the top left; clear beyond the picture.
Color TexelOf(const rt::Image& picture, float x, float y) {
    // Tested before the cast, which rounds towards zero: -0.5 would become 0 and smear the first
    // column or row beyond the edge.
    if (x < 0 || y < 0 || x >= picture.width || y >= picture.height) return Clear;
    // Pixel counts its rows from the other end, so in a picture 512 high, y 0 asks for row 511.
    return FromBytes(picture.Pixel(static_cast<int>(x), picture.height - 1 - static_cast<int>(y)));
}

// Alpha adds up as well: a half clear ink over a clear one gives an alpha of 0.5, and over a solid
// one it stays 1. An `above` with alpha 0 leaves `below` as it was.
Color LaidOver(Color below, Color above) {
    return Lerp(below, Color{above.r, above.g, above.b, 1}, above.a);
}

/// Draws meshes in two tones, seen from straight ahead.
class IconCanvas {
public:
    /// From texture coordinates and the colour of a corner.
    using Surface = std::function<Color(Vec2 uv, Color corner)>;

    // `middle` is the point of the model that lands in the centre of the canvas, `metres` the
    // stretch that fills its width, and `turn` Euler angles in degrees, applied about `middle`.
    IconCanvas(Vec3 middle, float metres, Vec3 turn)
        : middle(middle), metres(metres), turn(rt::Quat::Euler(turn)) {}

    // May be called several times for one canvas: the depths are kept between calls, so a later
    // mesh goes behind or before the earlier ones by itself. `shows` is asked about the moved but
    // unturned corners, and a triangle with one hidden corner is left out whole.
    void Draw(const rt::MeshData& mesh, const Surface& surface, Vec3 offset = {}) {
        for (size_t first = 0; first + 2 < mesh.indexes.size(); first += 3) {
            const uint32_t* corners = &mesh.indexes[first];
            if (std::all_of(corners, corners + 3,
                            [&](uint32_t i) { return shows(mesh.positions[i] + offset); }))
                DrawTriangle(mesh, corners, surface, offset);
        }
    }

    /// Around all that is drawn, so that it also shows on a card of its own ink.
    void AddRim() {
        // In texels of the canvas, which is twice as fine as the icon, so the rim comes out 3.5
        // texels wide.
        constexpr int width = 7;
        const std::vector<float> drawn = depths;
        // Goes by depth, not by colour. The rim writes colours alone, so its own texels do not
        // count as drawn and it cannot grow from itself.
        const auto isDrawn = [&](int x, int y) {
            return x >= 0 && y >= 0 && x < size && y < size && drawn[y * size + x] < empty;
        };
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                // Looks for a drawn texel within a disc of radius 7 and stops at the first. A
                // drawn texel finds itself at distance 0, which is why it is ruled out again
                // before the ink is set.
                bool isBeside = false;
                for (int up = -width; up <= width && !isBeside; ++up)
                    for (int across = -width; across <= width && !isBeside; ++across)
                        isBeside = up * up + across * across <= width * width && isDrawn(x + across, y + up);
                if (isBeside && !isDrawn(x, y)) colors[y * size + x] = inks::Night.color;
            }
    }

    // Turns the canvas over, as its row 0 is the bottom one. x 10.25 reads column 20 and x 10.75
    // column 21, so points within one icon texel can meet different canvas texels. The clamp keeps
    // a point on the far edge, 208 * 2 = 416, inside the last column, 415.
    rt::Image Finish() const {
        return Paint(iconSize, iconSize, [this](float x, float y) {
            const auto at = [](float place) { return std::clamp(static_cast<int>(place * 2), 0, size - 1); };
            return colors[(size - 1 - at(y)) * size + at(x)];
        });
    }

    // Which points of a model may be seen. To be set before Draw, which asks it for the corners of
    // each triangle.
    std::function<bool(Vec3)> shows = [](Vec3) { return true; };

private:
    void DrawTriangle(const rt::MeshData& mesh, const uint32_t* corner, const Surface& surface, Vec3 offset) {
        Vec3 p[3];
        // From metres to canvas texels: with 0.33 m across, a metre is 416 / 0.33, or about 1261
        // texels. z is scaled too but not shifted, and a smaller z is nearer to the viewer.
        for (int i = 0; i < 3; ++i)
            p[i] = turn * (mesh.positions[corner[i]] + offset - middle) * (size / metres) +
                   Vec3{size / 2, size / 2, 0};
        // Twice the area of a triangle, with a sign that depends on which way round its corners
        // run.
        const auto area = [](Vec3 a, Vec3 b, Vec3 c) {
            return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        };
        const float whole = area(p[0], p[1], p[2]);
        // A triangle seen edge on has no area to divide by.
        if (std::abs(whole) < 1e-4f) return;
        const auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x});
        const auto [bottom, top] = std::minmax({p[0].y, p[1].y, p[2].y});
        for (int y = std::max<int>(bottom, 0); y <= std::min<int>(top, size - 1); ++y)
            for (int x = std::max<int>(left, 0); x <= std::min<int>(right, size - 1); ++x) {
                const Vec3 at{x + 0.5f, y + 0.5f, 0};
                // The weights of the three corners at the centre of this texel. Dividing by the
                // signed whole cancels the sign, so triangles are filled whichever way they face,
                // and the depths alone decide what hides what.
                const float a = area(at, p[1], p[2]) / whole, b = area(p[0], at, p[2]) / whole, c = 1 - a - b;
                const auto mixed = [&](const auto& list) {
                    return list[corner[0]] * a + list[corner[1]] * b + list[corner[2]] * c;
                };
                const float depth = p[0].z * a + p[1].z * b + p[2].z * c;
                // The small tolerance lets both neighbours claim a texel on their common edge, so
                // no gap opens between them. At equal depth the one drawn first stays.
                if (std::min({a, b, c}) < -1e-4f || depth >= depths[y * size + x]) continue;
                depths[y * size + x] = depth;
                // The picture's coordinates are mixed across the triangle, but the colour is that
                // of its first corner, so each triangle has one flat colour.
                const Color ink = surface(mixed(mesh.uv),
                                          mesh.colors.empty() ? Color{} : FromBytes(mesh.colors[corner[0]]));
                // The light comes from the upper left on the viewer's side. A normal straight at
                // the viewer, (0, 0, -1), gives 0.7 and is lit; one pointing down, (0, -1, 0),
                // gives -0.5 and is in shade.
                const bool isLit =
                    Dot(turn * rt::Normalized(mixed(mesh.normals)), Vec3{-0.5f, 0.5f, -0.7f}) > 0.15f;
                colors[y * size + x] = isLit ? ink : Lerp(ink, Color::Hex(0x4A1430), 0.3f);
            }
    }

    static constexpr int size = 2 * iconSize;
    // Marks a texel on which nothing is drawn, and loses against the depth of any mesh of ordinary
    // size.
    static constexpr float empty = 1e9f;
    Vec3 middle;
    float metres;
    rt::Quat turn;
    // Alpha 0, so that what is neither drawn nor rimmed stays clear in the icon.
    std::vector<Color> colors = std::vector<Color>(size * size, Color{0.1f, 0.1f, 0.23f, 0});
    std::vector<float> depths = std::vector<float>(size * size, empty);
};

// Each Draw method below reads its tables, renders one icon per row and appends it to `sprites`
// under the name that row gives.
class CatalogueIcons {
public:
    explicit CatalogueIcons(Job& job) : job(job) {}

    // The members' looks come last, since they are made from icons already in the list. The list
    // is moved out at the end, so one object is good for one call.
    std::vector<SpriteDrawing> Draw() {
        DrawPeople();
        DrawHeadwear();
        DrawKit();
        DrawBalls();
        DrawSwatches();
        MarkMembersLooks();
        return std::move(sprites);
    }

private:
    // What one portrait shows; the defaults are the plain head that a single item is tried on. The
    // order of the fields matters: SitterWithHead fills the first three by position, and the
    // designated initializers must follow it. The colours are row numbers in their tables, `turn`
    // is in degrees, and `middle` is the height in metres at the icon's centre.
    struct Sitter {
        std::string skin = "skin_southeuropean", face = "face/skin_southeuropean", shape = "smile,20";
        std::string hair = "hair_buzz", beard = "beard_none", glasses;
        size_t hairColor = 0, beardColor = 0;
        float turn = 24, metres = 0.33f, middle = 1.655f;
    };

    /// Without the rows that only hold a table's key.
    std::vector<CsvRow> Table(const std::string& name) {
        auto rows =
            Common::Util::ConvertStringToLLS(job.Read("assets/tables/heroAvatar/" + name + ".csv"), true);
        // A key such as 8000 goes and 8001 stays. Row numbers used with this table, such as those
        // of the colours, count what is left.
        std::erase_if(rows, [](const CsvRow& row) { return row[0].ends_with("000"); });
        return rows;
    }
    // The first row whose cell equals `value`, as a copy, because the table read here is gone on
    // return. Asking for an unknown value throws.
    CsvRow RowOf(const std::string& table, size_t column, const std::string& value) {
        for (const CsvRow& row : Table(table))
            if (row.at(column) == value) return row;
        throw rt::DataError("assets/tables/heroAvatar/" + table + ".csv", "lacks " + value);
    }
    rt::MeshData MeshOf(const std::string& name) {
        const std::string path = "Assets/Models/player/Meshes/" + name + ".mesh";
        return rt::DecodeMesh(job.ReadBuilt(path), path);
    }
    rt::Image PictureOf(const std::string& name) {
        const std::string file = job.ReadBuilt(PartsFolder + name + ".png");
        // The span only views `file`, which therefore has to outlive the decoding.
        return rt::DecodeImage(std::as_bytes(std::span(file)), name).value();
    }
    void Add(const std::string& name, rt::Image picture) { sprites.push_back({name, std::move(picture)}); }

    /// The right half of a composed texture, with one picture laid over the skin; the kit is plain.
    static IconCanvas::Surface Skin(rt::Image skin, rt::Image piece, Vec2 corner) {
        // Captured by value, because the surface is used after this function's own pictures are
        // gone.
        return [=](Vec2 uv, Color) {
            // The composed texture is 1024 by 512. With a corner of (768, 0), uv (0.875, 0.75) is
            // texel (896, 128): texel (384, 128) of the skin and (128, 128) of the piece.
            const float x = uv.x * 1024, y = (1 - uv.y) * 512;
            if (x < 512) return inks::Flare.color;
            // The skin is clamped, or uv.x = 1 would fall just beyond it and leave a clear seam.
            // The piece is not: outside its own bounds it must be clear for the skin to show.
            return LaidOver(TexelOf(skin, std::min(x - 512, 511.f), std::clamp(y, 0.f, 511.f)),
                            TexelOf(piece, x - corner.x, y - corner.y));
        };
    }

    // The shape is a list such as "smile,20|other,50": a name and a percentage, so 20 adds a fifth
    // of that blend shape's offsets to the positions. Names the mesh does not have are passed
    // over. The normals stay those of the unshaped head.
    rt::MeshData ShapedHead(const Sitter& sitter) {
        rt::MeshData head =
            MeshOf(sitter.face.find("female") == std::string::npos ? "fine/head" : "fine/head_female");
        for (const std::string& entry : rt::Split(sitter.shape, '|')) {
            const auto parts = rt::Split(entry, ',');
            for (const rt::BlendShape& shape : head.shapes)
                for (size_t i = 0; shape.name == parts[0] && i < shape.positions.size(); ++i)
                    head.positions[i] += shape.positions[i] * (rt::ToInt(parts.at(1)) / 100.f);
        }
        return head;
    }

    rt::Image Portrait(const Sitter& sitter) {
        IconCanvas canvas({0, sitter.middle, -0.01f}, sitter.metres, {0, sitter.turn, 0});
        // Hair, beards and glasses are modelled around the head's joint and are moved there; the
        // head mesh is already in its place on the body.
        const Vec3 onHead = Rig[Head].position;
        const Color beardColor = HexColor(Table("beardColorConfig").at(sitter.beardColor)[1]);
        // A beard is either a mesh of its own or a picture on the face. With a mesh, the empty
        // beard_none is read as the picture, so that the face beneath stays bare.
        const bool isMeshBeard = sitter.beard.starts_with("Beard") || sitter.beard == "beard_viking";
        const auto face = Skin(PictureOf("skin/" + sitter.skin), PictureOf(sitter.face), {768, 0});
        const rt::Image painted = PictureOf("beard/" + (isMeshBeard ? "beard_none" : sitter.beard));
        // The beard's picture lies over the same patch as the face, from texel 768, and gives only
        // the strength of the colour: stubble, painted with an alpha of 0.3, lets 70 percent of
        // the skin through.
        canvas.Draw(ShapedHead(sitter), [&](Vec2 uv, Color corner) {
            return Lerp(face(uv, corner), beardColor,
                        TexelOf(painted, uv.x * 1024 - 768, (1 - uv.y) * 512).a);
        });
        if (isMeshBeard)
            canvas.Draw(
                MeshOf("head/" + sitter.beard), [&](Vec2, Color) { return beardColor; }, onHead);

        // Hair in this list is coloured by two tones from the table, other hair brings colours in
        // its mesh, and a bald head has no mesh to draw.
        if (std::ranges::count(HairNames(), sitter.hair) > 0) {
            const CsvRow tones = Table("hairColorConfig").at(sitter.hairColor);
            const Color hair = HexColor(tones[1]), dark = HexColor(tones[2]);
            const rt::Image strands = PictureOf("hair/" + sitter.hair);
            canvas.Draw(
                MeshOf("head/" + sitter.hair + "_lod1"),
                [&](Vec2 uv, Color) {
                    // The red strokes that PaintHeadwear paints take the dark tone. The green ones
                    // are not looked at here.
                    return Lerp(hair, dark,
                                TexelOf(strands, uv.x * strands.width, (1 - uv.y) * strands.height).r);
                },
                onHead);
        } else if (sitter.hair != "hair_bald") {
            canvas.Draw(
                MeshOf("head/" + sitter.hair), [](Vec2, Color corner) { return corner; }, onHead);
        }

        if (!sitter.glasses.empty()) {
            const rt::Image inks = PictureOf("glasses/" + sitter.glasses);
            std::string form;   // as `PlayerRenderers::CheckGlasses` finds it
            // The longest name that begins the item's name wins, so a variant with a suffix uses
            // the mesh of its most specific form.
            for (const auto& [name, mesh] : forms)
                if (sitter.glasses.starts_with(name) && name.size() > form.size()) form = name;
            // The picture holds two inks side by side, so one row is enough: uv.x 0.25 reads
            // column 2, the first ink, and 0.75 column 6, the second.
            canvas.Draw(
                MeshOf("head/" + form), [&](Vec2 uv, Color) { return TexelOf(inks, uv.x * 8, 4); }, onHead);
        }
        return canvas.Finish();
    }

    // The second cell of the head's row leads to both its skin and its face; the third is the
    // shape as ShapedHead reads it.
    Sitter SitterWithHead(const std::string& headId) {
        const CsvRow head = RowOf("headConfigs", 0, headId);
        return {RowOf("complexionConfig", 0, head[1])[1], RowOf("face", 2, head[1])[1], head[2]};
    }

    void DrawPeople() {
        for (const CsvRow& head : Table("headConfigs")) Add(head[0], Portrait(SitterWithHead(head[0])));
        for (const CsvRow& person : Table("heroSkinConfig")) {
            Sitter sitter = SitterWithHead(person.at(4));
            sitter.face = person[1];
            // The same part of the name makes ShapedHead take the female head.
            if (sitter.face.find("female") != std::string::npos) sitter.hair = "hair_bun";
            Add(person[0], Portrait(sitter));
        }
    }

    void DrawHeadwear() {
        // Turned further and seen from further off than a face, to leave room for the hair.
        for (const CsvRow& hair : Table("hairConfig"))
            Add(hair[0], Portrait({.hair = hair[1],
                                   .hairColor = std::stoul(hair.at(2)),
                                   .turn = 40,
                                   .metres = 0.44f,
                                   .middle = 1.7f}));
        // These rows count colours from 1, unlike those of the hair. A 0 would wrap round to a
        // huge number, which `at` rejects in Portrait.
        for (const CsvRow& beard : Table("beardConfig"))
            Add(beard[0],
                Portrait({.beard = beard[1], .beardColor = std::stoul(beard.at(2)) - 1, .middle = 1.63f}));
        for (const CsvRow& glasses : Table("glassesConfig"))
            Add(glasses[0], Portrait({.glasses = glasses[1]}));
    }

    /// The left one of a pair, as large as fits.
    rt::Image LeftOf(const rt::MeshData& pair, const IconCanvas::Surface& surface, Vec3 turn) {
        rt::Bounds bounds;
        for (const Vec3& p : pair.positions)
            if (p.x > 0) bounds.Add(p);
        // The diagonal of the box is the longest distance within it, so the item fits however it
        // is turned. A box of 0.3 by 0.1 by 0.2 m has a diagonal of 0.374 and gets a view of 0.382
        // m.
        IconCanvas canvas((bounds.least + bounds.most) / 2, rt::Length(bounds.most - bounds.least) * 1.02f,
                          turn);
        canvas.shows = [](Vec3 p) { return p.x > 0; };
        canvas.Draw(pair, surface);
        canvas.AddRim();
        return canvas.Finish();
    }

    void DrawKit() {
        const rt::Image skin = PictureOf("skin/skin_southeuropean");
        for (const CsvRow& shoe : Table("shoeConfig"))
            Add(shoe[0], DrawBootIcon(PictureOf("shoe/" + shoe[1]), rt::ToLower(shoe.at(2)) == "true"));
        for (const CsvRow& glove : Table("gloveConfig")) {
            // Without a glove, or with a mere band, the hand's own mesh is drawn and the skin
            // shows through where the picture is clear.
            const bool isBare = glove[1].empty() || glove[1].starts_with("wrist_band");
            Add(glove[0], LeftOf(MeshOf(isBare ? "fine/hand" : "fine/glove"),
                                 Skin(skin, glove[1].empty() ? rt::Image() : PictureOf("glove/" + glove[1]),
                                      {640, 128}),
                                 (rt::Quat::Euler(0, 0, 60) * rt::Quat::Euler(-80, 0, 0)).EulerAngles()));
        }
        const std::pair<const char*, const char*> sleeves[] = {
            {"uniform", "skin"}, {"uniform", "skin_sleeve"}, {"uniform_longsleeve", "skin_leg"}};
        // The names 14001 to 14003 follow from the order of the list above, so its entries must
        // not be swapped.
        for (int id = 14001; const auto& [shirt, arms] : sleeves) {
            IconCanvas canvas({0.47f, 1.42f, 0}, 0.72f, {0, 0, -40});
            // Keeps the left shoulder and arm, in metres on the body, and drops the trunk.
            canvas.shows = [](Vec3 p) { return p.x > 0.15f && p.y > 1.27f; };
            for (const std::string part : {shirt, arms, "hand"})
                if (part == "skin_sleeve")   // dark, or it would look like the long shirt
                    canvas.Draw(MeshOf("fine/" + part), [](Vec2, Color) { return inks::Royal.color; });
                else
                    canvas.Draw(MeshOf("fine/" + part), Skin(skin, {}, {}));
            Add(rt::ToText(id++), canvas.Finish());
        }
    }

    void DrawBalls() {
        for (const char* table : {"ballConfig", "ballTrailConfig"})
            for (const CsvRow& item : Table(table)) {
                const bool isTrail = item[0].starts_with("23");
                // The content is not used: the picture below is made from the table's row alone.
                job.ReadBuilt(rt::Format("Assets/GameData/GameItem/{0}{1}.json",
                                         isTrail ? "balltrail" : "ball", item[0]));
                MeshBuilder form;
                form.color = inks::Stone.color;
                form.Ball({}, {0.11f, 0.11f, 0.11f}, 20);
                // Five plates in a ring, 72 degrees apart, and the sixth in the middle of the
                // front. They sit at 0.111 m, a millimetre outside the ball, so that they win by
                // depth.
                for (int plate = 0; plate < 6; ++plate) {
                    form.color = inks::Night.color;
                    const Vec3 way =
                        plate == 5 ? Front : rt::Quat::Euler(0, 0, 72.f * plate) * Vec3{0, 0.89f, -0.45f};
                    form.Disc(way * 0.111f, way, 0.04f, 5);
                }
                for (const float side : {0.f, 1.f, -1.f}) {
                    // The middle streak has the second colour and the outer two the first. Both
                    // cells are parsed for a ball without a trail as well, so its row needs hex
                    // colours too.
                    form.color = side == 0 && item[0] != "23001" ? HexColor(item[2])
                                                                 : Lerp(HexColor(item[1]), inks::Sky.color,
                                                                        item[1].starts_with("FFF6") ? 1 : 0);
                    // At z 0.2 and 0.05 thick the streaks stay behind the ball, which ends at
                    // 0.11, and come out from under its edge.
                    if (isTrail)
                        form.Tube({0, side * 0.07f, 0.2f}, {side ? -0.3f : -0.42f, side * 0.09f, 0.2f}, 0.05f,
                                  0, 8);
                }
                // A ball alone is 0.22 m wide in a view of 0.3 m, about 153 of the 208 texels. A
                // trail needs a wider view, shifted towards its tail.
                IconCanvas canvas({isTrail ? -0.14f : 0, 0, 0}, isTrail ? 0.52f : 0.3f, {0, 0, 30});
                canvas.Draw(form.Finish(), [](Vec2, Color corner) { return corner; });
                Add(item[0], canvas.Finish());
            }
    }

    /// As a member sees them.
    void MarkMembersLooks() {
        const rt::Image star = DrawSvg(
            R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 208 208"><path fill="#FFC01E" stroke="#1B1A3A" stroke-width="7"
            stroke-linejoin="round" d="M166 132l11 23 25 3-18 18 4 25-22-12-22 12 4-25-18-18 25-3z"/></svg>)");
        for (const CsvRow& look :
             Common::Util::ConvertStringToLLS(job.Read("assets/tables/vip_avatar.csv"), true)) {
            // Finds only what the earlier Draw methods have added, under exactly the name in the
            // table.
            const auto plain = std::ranges::find(sprites, look[0], &SpriteDrawing::name);
            if (plain == sprites.end())
                throw rt::DataError("assets/tables/vip_avatar.csv", "no look " + look[0]);
            // A copy, since Add may move the whole list and leave `plain` pointing nowhere.
            const rt::Image icon = plain->image;
            Add(look[0] + "_vip", Paint(iconSize, iconSize, [&](float x, float y) {
                    return LaidOver(TexelOf(icon, x, y), TexelOf(star, x, y));
                }));
        }
    }

    void DrawSwatches() {
        const auto plate = [](Color ink) {
            return Paint(iconSize, iconSize, [ink](float x, float y) {
                // A square of 140 texels that leans: at the top edge, y 34, its middle is at x
                // 114, and at the bottom, y 174, at x 94.
                const bool isOn = std::abs(y - 104) < 70 && std::abs(x - 104 + (y - 104) / 7) < 70;
                return Color{ink.r, ink.g, ink.b, isOn ? 1.f : 0.f};
            });
        };
        // Named by row number, counted from 0 as for a sitter's hairColor.
        for (int index = 0; const CsvRow& color : Table("hairColorConfig"))
            Add(rt::ToText(index++), plate(HexColor(color[1])));
        Add("White", plate({1, 1, 1}));
        const rt::Image nothing = Paint(iconSize, iconSize, [](float x, float y) {
            const float radius = std::hypot(x - 104, y - 104);
            Color ink = inks::Chalk.shade;
            // A ring 16 texels thick and, inside it, a bar from the lower left to the upper right,
            // where x + y is near 208.
            ink.a = radius < 68 && (radius > 52 || std::abs(x + y - 208) < 11) ? 1 : 0;
            return ink;
        });
        Add("8001_1", nothing);
        Add("24001", nothing);
    }

    Job& job;
    // Used for the names of the forms alone; the meshes themselves are read through MeshOf.
    const NamedMeshes forms = BuildGlasses();
    std::vector<SpriteDrawing> sprites;
};

}   // namespace
}   // namespace content::figure

void content::DeclareCatalogueIcons(Build& build) {
    build.Add("icons of the catalogue", "",
              [](Job& job) { WriteAtlas(job, "LockRoom", figure::CatalogueIcons(job).Draw()); });
}
