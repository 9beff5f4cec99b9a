/*
 * Turns each stand of a ground into a row of cuts and builds from them all that has to line up:
 * terraces or benches, pennants, roofs and seats. AddStands makes one Stand per entry and hands
 * each pair of neighbouring cuts to the functions that fill one section. These take heights and
 * depths from Stand::TierAt instead of working them out again. Masonry, rails and the crowd file
 * gather over all stands and are finished at the end, while a roof becomes an object of its own. A
 * copy of each Stand stays with the ground to answer where a point on it lies.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/protocol/crowd_generated.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/contentc/grounds/Ground.h"

// Terraces, their roofs and their seats come from the same numbers, so that every seat lies on its stand.

using rt::Vec2;
using rt::Vec3;

namespace content {
namespace {

constexpr float SeatGap = 0.8f, RowRise = 0.65f, AisleWidth = 0.7f;
constexpr float BehindBoards = 1.6f, FasciaHeight = 1;
constexpr float HalfTurn = std::numbers::pi_v<float>;
constexpr Vec3 Up{0, 1, 0};

/// A cut through a stand, between two sections.
struct StandCut {
    Vec3 front;   // on the ground
    Vec3 back;    // one metre deeper; slanted where two stands meet in a mitre
    float rows;   // of the top tier
};

StandCut Between(const StandCut& a, const StandCut& b, float part) {
    return {Lerp(a.front, b.front, part), Lerp(a.back, b.back, part), rt::Lerp(a.rows, b.rows, part)};
}

/// So far round a bowl, in turns from its north end to the right, by the length of its rim.
StandCut OnBowl(Vec2 radii, float turns) {
    constexpr int steps = 1440;
    constexpr float squareness = 4.5f;
    const auto rim = [&](float step) {
        const float angle = 2 * HalfTurn * step / steps, c = std::cos(angle), s = std::sin(angle);
        // A rounded rectangle. Along an axis the reach is that axis's radius; halfway between,
        // with both radii R, it is about 1.21 R, where a circle has R and a square 1.41 R.
        const float reach = std::pow(
            std::pow(std::abs(c) / radii.x, squareness) + std::pow(std::abs(s) / radii.y, squareness),
            -1 / squareness);
        return Vec3{c, 0, -s} * reach;
    };
    // Entry n is the length of the rim from the north end to step n. Equal angles cover unequal
    // lengths on this shape, so sections placed by angle would differ in width.
    std::vector<float> lengths{0};
    for (float step = 0; step < steps; ++step)
        lengths.push_back(lengths.back() + Length(rim(step + 1) - rim(step)));
    // Taking off the floor wraps negative turns too: -0.1 becomes 0.9. The first stand needs this,
    // as it begins before the north end.
    const float wanted = (turns - std::floor(turns)) * lengths.back();
    // The first step at or past the wanted length. The centimetre of slack keeps rounding in the
    // sums from pushing a cut one step on.
    const auto step = static_cast<float>(std::ranges::lower_bound(lengths, wanted - 0.01f) - lengths.begin());
    // The neighbours on both sides give the direction of the rim, also at step 0, because the
    // angle may be negative. Crossed with Up it points out of the bowl. The rows are left for
    // Stand to fill in.
    return {rim(step), Normalized(Cross(rim(step + 1) - rim(step - 1), Up)), 0};
}

class Stand {
public:
    /// `before` and `all` count sections round a bowl.
    Stand(const Node& source, const Node& bowl, float before, float all)
        : source(source),
          side(GroundSide::Named(source.at("side"))),
          form(source.value("form", "")),
          tread(source.value("tread", form.empty() ? 0.55f : 0.8f)),
          foot(form == "scaffold" ? 1.8f
               : form.empty()     ? 1
                                  : 0.5f) {
        const Node& rows = source.at("rows");
        // A single number means one tier, marked by zero here. With more, the first counts the
        // lower tier and the last the upper one.
        lowerRows = rows.size() > 1 ? rows.front().get<float>() : 0;
        const float sections = source.at("sections");
        const float half = source.value("length", 2 * (side.halfLength + BehindBoards)) / 2;
        // One cut more than there are sections, so that neighbouring sections share a cut and
        // leave no seam. `across` runs from -1 at the left end to 1 at the right.
        for (float cut = 0; cut <= sections; ++cut) {
            const float across = 2 * cut / sections - 1;
            StandCut made{side.At(source.value("middle", 0.f) + across * half, BehindBoards), side.back, 0};
            // Slants the ends by 45 degrees and the middle not at all. The vector grows longer
            // with the slant, so that a step back still goes one metre deeper.
            if (source.value("mitred", false)) made.back += side.Right() * across;
            // Replaces place and direction, so `middle` and `mitred` have no effect in a bowl. The
            // row count below still depends on `across` and `half`.
            if (!bowl.is_null()) made = OnBowl({bowl.at(0), bowl.at(1)}, (before + cut) / all);
            const float climbs = source.value("climbs", 0.f);
            // Climbing adds rows to the right and takes them from the left, up to `climbs`: 35
            // from the middle it comes to 35 * 1.1 / 7 / 0.65 = 8.5 rows, or 4 if that is the
            // limit. Swelling is full at x = 0 and gone at 64.5; halfway there, 6 rows become 4.5.
            // Counts may thus be fractions.
            made.rows = rows.back().get<float>() +
                        std::clamp(across * half * 1.1f / 7 / RowRise, -climbs, climbs) +
                        source.value("swells", 0.f) * (1 - std::pow(made.front.x / 64.5f, 2.f));
            cuts.push_back(made);
        }
    }

    struct Slope {
        Vec3 from;   // its lowest edge
        Vec3 step;   // to the next row
        float rows;
        Vec3 Row(float row) const { return from + step * row; }
        Vec3 Top() const { return Row(rows); }
    };
    int Tiers() const { return lowerRows > 0 ? 2 : 1; }
    // The upper tier starts straight above the back of the lower one, with the fascia between. On
    // a terrace with 10 lower rows the lower top is at 1 + 10 * 0.65 = 7.5 and the upper tier
    // begins at 8.5.
    Slope TierAt(const StandCut& cut, int tier) const {
        const Vec3 step = cut.back * tread + Up * RowRise;
        const Slope lower{cut.front + Up * foot, step, Tiers() == 1 ? cut.rows : lowerRows};
        return tier == 0 ? lower : Slope{lower.Top() + Up * FasciaHeight, step, cut.rows};
    }
    Vec3 TopAt(const StandCut& cut) const { return TierAt(cut, Tiers() - 1).Top(); }

    Spot SpotAt(float right, float height) const {
        const auto sections = static_cast<float>(cuts.size() - 1);
        // `right` counts from the middle of the stand, and the first section's length stands for
        // all. With 4 sections of 10, a `right` of 12 gives 3.2, which is a fifth into the last
        // section.
        const float place = sections / 2 + right / Length(cuts[1].front - cuts[0].front);
        // Held below the last cut, because the next one is read as well.
        const auto section = static_cast<size_t>(std::clamp(place, 0.f, sections - 1));
        const StandCut cut = Between(cuts[section], cuts[section + 1], place - static_cast<float>(section));
        const Slope lower = TierAt(cut, 0);
        const Slope slope = Tiers() > 1 && height > lower.Top().y + FasciaHeight ? TierAt(cut, 1) : lower;
        // The row is held on the slope but the height stays as asked, so a height between the
        // tiers gives a spot on the fascia, above the last lower row.
        Vec3 at = slope.Row(std::clamp((height - slope.from.y) / RowRise, 0.f, slope.rows));
        at.y = height;
        return {at, Normalized(Cross(cuts[section + 1].front - cuts[section].front, Up))};
    }

    // Refers into the ground's source. Copies of a Stand share it, so the source has to outlive
    // them and stay in place.
    const Node& source;
    GroundSide side;
    // Has to stay above `tread` and `foot`: members are set up in this order, and both defaults
    // depend on the form.
    const std::string form;   // "benches", "scaffold", or a terrace
    const float tread, foot;
    float lowerRows;
    std::vector<StandCut> cuts;
};

/// The tinted meshes of all stands.
struct Masonry {
    // Kept apart because each mesh is listed in a colour group of its own in the ground's status.
    MeshBuilder fronts, stairs, chairs;
};

void AddTerrace(Masonry& mesh, const Stand& stand, const StandCut& left, const StandCut& right) {
    const Vec3 inwards = -left.back;
    // The aisle takes the left edge of each section. WriteSeats leaves the same width free, so a
    // change has to go through AisleWidth.
    const StandCut aisle = Between(left, right, AisleWidth / Length(right.front - left.front));
    Vec3 belowLeft = left.front, belowRight = right.front;
    for (int tier = 0; tier < stand.Tiers(); ++tier) {
        const auto a = stand.TierAt(left, tier), b = stand.TierAt(aisle, tier), c = stand.TierAt(right, tier);
        // On the first tier this is the wall from the ground to the first row, on the second the
        // fascia above the lower tier's top.
        AddFace(mesh.fronts, {belowLeft, a.from, c.from, belowRight}, inwards, Tone(0.95f));
        AddFace(mesh.stairs, {a.from, a.Top(), b.Top(), b.from}, inwards, Tone(0.9f));
        AddFace(mesh.chairs, {b.from, b.Top(), c.Top(), c.from}, inwards, Tone(0.55f));
        belowLeft = a.Top();
        belowRight = c.Top();
    }
}

/// Planks on legs: one sees through them.
void AddBenches(Masonry& mesh, MeshBuilder& tubes, const Stand& stand, const StandCut& left,
                const StandCut& right) {
    const auto a = stand.TierAt(left, 0), b = stand.TierAt(right, 0);
    const Vec3 deep = left.back * stand.tread;
    for (float row = 0; row < a.rows; ++row) {
        const Vec3 backrest = deep * 0.1f + Up * 0.18f;
        AddFace(mesh.chairs, {a.Row(row), a.Row(row) + backrest, b.Row(row) + backrest, b.Row(row)}, -deep,
                Tone(-0.7f));   // pale on dark: the fans have the tones between
        // Reaches down to 0.65 - 0.42 = 0.23 above the row in front, whose backrest ends at 0.18.
        // The slit between them is what one sees through.
        AddFace(mesh.fronts, {a.Row(row) - Up * 0.42f, a.Row(row), b.Row(row), b.Row(row) - Up * 0.42f},
                -deep, Tone(1.75f));
    }
    const float width = Length(right.front - left.front), top = a.Top().y + 0.5f;
    const rt::Color ink = stand.form == "scaffold" ? inks::Chalk.color : inks::Night.color;
    Flat front(tubes, left.front, left.back), rear(tubes, left.front + deep * a.rows, left.back);
    rear.Bar(ink, {0, top}, {width, top}, 0.09f);
    // Three bays need four posts, so the brace is left out after the last one.
    for (float bay = 0; bay <= 3; ++bay) {
        const float x = width * bay / 3;
        front.Bar(ink, {x, 0}, {x, stand.foot}, 0.12f);
        rear.Bar(ink, {x, 0}, {x, top}, 0.12f);
        if (bay < 3 && stand.form == "scaffold") rear.Bar(ink, {x, 0}, {x + width / 3, top}, 0.07f);
    }
}

void AddPennants(MeshBuilder& mesh, const Stand& stand, const StandCut& left, const StandCut& right) {
    for (const float part : {0.17f, 0.5f, 0.83f}) {
        Flat flat(mesh, stand.TopAt(Between(left, right, part)), stand.side.back);
        // The mast starts 0.2 below the top edge, so that it does not seem to float.
        flat.Shape(Tone(0.95f), {{-0.06f, -0.2f}, {0, 1.9f}, {0.06f, -0.2f}});
        flat.Shape(Tone(-0.3f), {{0, 1.75f}, {1.05f, 1.55f}, {0, 1.2f}});
    }
}

/// Two sails to a section, between ribs that lean far out over the seats.
void AddSails(Ground& ground, MeshBuilder& roof, const Stand& stand, const StandCut& left,
              const StandCut& right) {
    const auto heel = [&](float part) { return stand.TopAt(Between(left, right, part)) + Up * 0.5f; };
    // Reach and lift grow with the rows. For 20 rows the tip hangs 1.2 + 8.4 = 9.6 in front of the
    // top edge and 7.3 above the heel; at a tread of 0.55 these rows are 11 deep, so it nearly
    // covers them.
    const auto tip = [&](float part) {
        const StandCut cut = Between(left, right, part);
        return heel(part) - cut.back * (1.2f + cut.rows * 0.42f) + Up * (1.3f + cut.rows * 0.3f);
    };
    const Vec3 inwards = -left.back - Up;
    AddFace(roof, {heel(0) - Up * 0.5f, heel(0), heel(1), heel(1) - Up * 0.5f}, inwards, Tone(1.3f));
    for (const float first : {0.f, 0.5f}) {
        const auto hem = [&](float part) {   // sags between the tips
            const float at = first + part / 2;
            // The sine is zero at both ends, where the hem meets the tips, and one in the middle,
            // where it is drawn back 42 percent of the way to the heel.
            return Lerp(tip(at), heel(at), 0.42f * std::sin(part * HalfTurn));
        };
        const Vec3 middle = heel(first + 0.25f);
        AddFace(roof, {heel(first), hem(0), hem(0.125f), hem(0.25f), hem(0.375f), hem(0.5f), middle}, inwards,
                inks::Chalk.color);
        AddFace(roof, {heel(first + 0.5f), middle, hem(0.5f), hem(0.625f), hem(0.75f), hem(0.875f), hem(1)},
                inwards, inks::Paper.shade);
        const Vec3 aside = Normalized(right.front - left.front) * 0.2f, before = -left.back * 0.2f;
        // Set 0.2 in front of the sail, so that the rib does not lie in its plane.
        const Vec3 base = heel(first) + before;
        AddFace(roof, {base - aside, Lerp(heel(first), tip(first), 1.55f) + before, base + aside}, inwards,
                inks::Night.color);
        Flat(ground.lamps, Lerp(middle, hem(0.5f), 0.2f) + before * 2, left.back)
            .Box(inks::Plum.color, -0.6f, 0, 1.2f, 0.24f);
    }
}

/// A roof on posts, open from above so that no camera finds it in the way; its front is a row of gables, with
/// a great one in the middle.
void AddGables(Ground& ground, MeshBuilder& roof, const Stand& stand, const StandCut& left,
               const StandCut& right, bool isMiddle) {
    const Vec3 topLeft = stand.TopAt(left), topRight = stand.TopAt(right), rise = Up * 2.2f;
    const float eaves = topLeft.y + 0.7f, width = Length(right.front - left.front);
    AddFace(roof, {topLeft, topLeft + rise, topRight + rise, topRight}, -left.back, Tone(1.6f));
    Flat front(roof, left.front, left.back);
    const rt::Color chalk = inks::Chalk.color;
    for (const float x : {0.f, width}) front.Bar(inks::Night.color, {x, 0}, {x, eaves}, 0.18f);
    // A usual section has two gables, the middle one a single gable on a higher base. With a width
    // of 14 the peaks are 0.6 + 2.03 = 2.6 and 1.9 + 4.06 = 6 above the eaves.
    const float span = isMiddle ? width : width / 2, base = eaves + (isMiddle ? 1.9f : 0.6f),
                peak = base + span * 0.29f;
    // The metre of slack stops rounding from starting another gable at the right post.
    for (float x = 0; x < width - 1; x += span) {
        front.Shape(Tone(1), {{x, eaves}, {x, base}, {x + span / 2, peak}, {x + span / 2, eaves}});
        front.Shape(Tone(1.2f),
                    {{x + span, eaves}, {x + span, base}, {x + span / 2, peak}, {x + span / 2, eaves}});
        for (const float end : {x, x + span}) front.Bar(chalk, {end, base}, {x + span / 2, peak}, 0.2f);
        front.Shape(
            chalk, {{x + span / 2 - 0.14f, peak}, {x + span / 2, peak + 0.9f}, {x + span / 2 + 0.14f, peak}});
        front.Into(ground.lamps).Round(inks::Paper.shade, {x + span / 2, peak - 1.05f}, {0.36f, 0.36f}, 8);
    }
    front.Box(chalk, 0, eaves - 0.1f, width, 0.2f);
}

/// Below the seats: from a corner that is open one sees a stand's end. They hide with its roof.
void AddEndWalls(MeshBuilder& mesh, const Stand& stand) {
    const auto below = [](Vec3 place) { return place * Vec3{1, 0, 1}; };
    for (const StandCut& cut : {stand.cuts.front(), stand.cuts.back()}) {
        const Vec3 outwards = cut.front - stand.side.At(0, BehindBoards);
        for (int tier = 0; tier < stand.Tiers(); ++tier) {
            const Vec3 from = stand.TierAt(cut, tier).from, top = stand.TierAt(cut, tier).Top();
            // Each tier's wall goes down to the ground. They stand one behind the other, because
            // the upper tier starts where the lower one ends.
            AddFace(mesh, {below(from), from, top, below(top)}, outwards, Tone(1.3f));
        }
    }
}

using CrowdOffset = flatbuffers::Offset<DynamicCrowd::CrowdSection>;

/// Seats in centimetres from `origin`. Under a roof the back rows sit in its shade.
CrowdOffset WriteSeats(flatbuffers::FlatBufferBuilder& file, const std::string& name, Vec3 origin,
                       const Stand& stand, const StandCut& left, const StandCut& right) {
    const auto stored = [](Vec3 v, float scale) {
        // Sixteen bits hold up to 32767, so a seat may lie 327 metres from its origin. Directions
        // are stored with 10000 for one.
        const auto whole = [scale](float part) { return static_cast<int16_t>(std::lround(part * scale)); };
        return DynamicCrowd::Vector3Short(whole(v.x), whole(v.y), whole(v.z));
    };
    const Vec3 facing = Normalized(Cross(Up, right.front - left.front));
    const bool isTerrace = stand.form.empty();
    std::vector<flatbuffers::Offset<DynamicCrowd::CrowdRow>> rows;
    for (int tier = 0; tier < stand.Tiers(); ++tier) {
        const auto a = stand.TierAt(left, tier), b = stand.TierAt(right, tier);
        const bool isTop = tier == stand.Tiers() - 1;
        // Runs to the longer side, so that a climbing top edge gets its short last rows; the seats
        // that do not fit are left out below.
        for (float row = 0; row < std::max(a.rows, b.rows); ++row) {
            const float width = Length(b.Row(row) - a.Row(row));
            std::vector<flatbuffers::Offset<DynamicCrowd::CrowdSeat>> seats;
            // Odd rows are shifted by half a gap, so that one looks between two heads: on a
            // terrace row 0 starts at 0.9 and row 1 at 1.3.
            for (float x = (isTerrace ? AisleWidth : 0) + 0.2f + std::fmod(row, 2.f) * SeatGap / 2;
                 x < width - 0.1f; x += SeatGap) {
                const float rowsAbove = rt::Lerp(a.rows, b.rows, x / width) - row;
                // Drops seats that would stick out over a slanting top. Between 10 and 12 rows,
                // row 10 has 0.8 rows left at 40 percent of the width and stays empty, but has a
                // seat at half the width.
                if (isTerrace && isTop && rowsAbove < 0.95f) continue;
                const Vec3 at =
                    Lerp(a.Row(row), b.Row(row), x / width) + facing * (isTerrace ? 0.12f : -0.2f);
                const auto position = stored(at - origin, 100);
                // With a level top of 20 rows these are rows 18 and 19.
                const bool isShaded = stand.source.contains("roof") && isTop && rowsAbove < 2.5f;
                seats.push_back(DynamicCrowd::CreateCrowdSeat(file, &position, isShaded ? 225 : 255));
            }
            const auto normal = stored(facing, 10000), up = stored(Up, 10000);
            // A flat buffer is written from the inside out: seats before their row, rows before
            // their section, sections before the file.
            if (!seats.empty())
                rows.push_back(DynamicCrowd::CreateCrowdRowDirect(file, &normal, &up, &seats));
        }
    }
    const PZLevel::Vector3 offset(0, 0, 0), scale(0.01f, 0.01f, 0.01f);
    return DynamicCrowd::CreateCrowdSectionDirect(file, name.c_str(), &offset, &scale, &rows);
}

void AddRoof(Ground& ground, const Stand& stand) {
    const std::string kind = stand.source.value("roof", ""), name = rt::Format("roof_{0}", stand.side.name);
    if (kind.empty()) return;
    if (kind != "sails" && kind != "gables") throw rt::Error("no roof is called " + kind);
    MeshBuilder roof;
    rt::Bounds box;
    for (size_t cut = 0; cut < stand.cuts.size(); ++cut) {
        const StandCut& right = stand.cuts[cut];
        box.Add(stand.TopAt(right));
        // Together with the top edge this encloses the space over the seats, from the front line
        // to the back.
        box.Add(right.front + Up * (stand.TopAt(right).y + 3));
        if (cut == 0) continue;
        // Only an odd number of sections has a middle: 5 sections have 6 cuts, and the one ending
        // at cut 3 gets the great gable. With an even number none does.
        if (kind == "sails")
            AddSails(ground, roof, stand, stand.cuts[cut - 1], right);
        else
            AddGables(ground, roof, stand, stand.cuts[cut - 1], right, cut * 2 == stand.cuts.size());
    }
    if (kind == "gables") AddEndWalls(roof, stand);
    ground.AddHiding(ground.Shown(name, roof, ground.standMaterial, box.Center()), box);
    ground.status["customColorCrowdStands"].push_back("/hiding/" + name);
}

}   // namespace

void AddStands(Ground& ground) {
    const Node& all = ground.source.at("stands");
    float sections = 0;
    for (const Node& stand : all) sections += stand.at("sections").get<float>();
    // Centres the first stand on the north end of a bowl. With 4 of 20 sections it runs from -0.1
    // to 0.1 turns, and the next one follows on, so the order in the source is the order round the
    // rim.
    float before = -all.front().at("sections").get<float>() / 2;

    Masonry masonry;
    MeshBuilder tubes;
    flatbuffers::FlatBufferBuilder file;
    std::vector<CrowdOffset> seats;
    Node crowd = ComponentNode("crowd", {{"type", "Crowd"},
                                         {"_CrowdMaterial", SharedFolder + "crowd.mat"},
                                         {"_CrowdTex", SharedFolder + "crowd.png?data"},
                                         {"_ColorMask", SharedFolder + "crowd_mask.png?data"},
                                         {"_ChairTex", SharedFolder + "chair.png?data"}});
    for (const Node& source : all) {
        const Stand stand(source, ground.source.value("bowl", Node()), before, sections);
        before += source.at("sections").get<float>();
        for (size_t section = 1; section < stand.cuts.size(); ++section) {
            const StandCut &left = stand.cuts[section - 1], &right = stand.cuts[section];
            stand.form.empty() ? AddTerrace(masonry, stand, left, right)
                               : AddBenches(masonry, tubes, stand, left, right);
            if (source.value("pennants", false)) AddPennants(masonry.fronts, stand, left, right);

            const std::string name = rt::Format("crowd_{0}_{1}", stand.side.name, section);
            // The seats count from `left.front`, so the node below needs the same point as its
            // position, and the same name as the section in the file.
            seats.push_back(WriteSeats(file, name, left.front, stand, left, right));
            crowd["children"].push_back(ComponentNode(name, {{"type", "MeshRenderer"}}));
            crowd["children"].back()["position"] = ToNode(left.front);
        }
        AddRoof(ground, stand);
        // Captured by value, because `stand` ends with this turn of the loop.
        ground.stands[stand.side.name] = [stand](float right, float height) {
            return stand.SpotAt(right, height);
        };
    }
    file.Finish(DynamicCrowd::CreateCrowdDataDirect(file, &seats));
    // A ground may give a second name, under which the same bytes are written again.
    for (const std::string& name : {ground.name, ground.source.value("also", "")})
        if (!name.empty())
            ground.job.Write("Assets/GameData/CrowdData/" + name + ".bytes",
                             {reinterpret_cast<const char*>(file.GetBufferPointer()), file.GetSize()});
    ground.roots.push_back(crowd);

    for (const auto& [name, mesh, group] : {std::tuple{"stands", &masonry.fronts, "customColorCrowdStands"},
                                            {"stairs", &masonry.stairs, "customColorStairs"},
                                            {"chairs", &masonry.chairs, "customColorChairs"}}) {
        // Stairs stay empty when all stands have benches, and an empty mesh gets neither an object
        // nor a status entry.
        if (mesh->Triangles() == 0) continue;
        ground.roots.push_back(ground.Shown(name, *mesh, ground.standMaterial));
        ground.status[group].push_back(rt::Format("/{0}", name));
    }
    // The rails get no colour group, so they are in none of the lists above.
    if (tubes.Triangles() > 0) ground.props.push_back(ground.Shown("rails", tubes, ground.standMaterial));
}

}   // namespace content
