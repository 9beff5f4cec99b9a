/*
 * Makes banners, flags, a tifo, smokes and fireworks in two halves. WriteCloth draws the pictures,
 * builds the meshes and writes the materials; AddCloth hangs nodes that name those files on one
 * ground, so a path changed in one half must change in the other. Places come from the ground's
 * source through InStand, which needs the ground's stands to be filled beforehand. The fireworks
 * take none from the source: both halves read Mortars, so that tubes and effects stand together.
 * Some nodes find others by scene path, which ties names to strings.
 */
#include <cmath>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/contentc/grounds/Ground.h"

// What the fans bring: banners, flags, a tifo, smoke; and the club's fireworks.

using rt::Vec2;
using rt::Vec3;

namespace content {
namespace {

/// 512 x 256; red is the second colour.
constexpr const char* FlagPatterns[] = {
    "M256 0h256v256H256z",                                                    // halves
    "M0 256L512 0v256z",                                                      // slash
    "M0 0h256v128H0zM256 128h256v128H256z",                                   // quarters
    "M0 0h512v52H0zM0 204h512v52H0z",                                         // hems
    "M0 0h64v256H0zM128 0h64v256h-64zM320 0h64v256h-64zM448 0h64v256h-64z",   // stripes
    "M0 100h140V0h60v100h312v56H200v100h-60V156H0z",                          // cross
    "M0 0h110l170 128L110 256H0l170-128z",                                    // chevron
};

// Builds a sheet one cell high: `at` gets 0 to 1 across and 0 or 1 up, and the same pair becomes
// the uv. There is one more pair of corners than there are columns, so Sheet(10) has 22 corners
// and 20 triangles. `columns` must be at least 1, as it divides.
rt::MeshData Sheet(int columns, const std::function<Vec3(float, float)>& at) {
    rt::MeshData mesh;
    for (int column = 0; column <= columns; ++column) {
        const float across = static_cast<float>(column) / static_cast<float>(columns);
        const auto a = static_cast<uint32_t>(mesh.positions.size());
        for (const float up : {0.f, 1.f}) {
            mesh.positions.push_back(at(across, up));
            mesh.uv.push_back({across, up});
        }
        // a is the lower corner of this pair and a + 1 the upper; a + 2 and a + 3 come with the
        // next pair, so the last pair starts no cell.
        if (column < columns) mesh.indexes.insert(mesh.indexes.end(), {a, a + 1, a + 3, a, a + 3, a + 2});
    }
    return mesh;
}

rt::MeshData FlagMesh() {
    rt::MeshData mesh = Sheet(10, [](float across, float up) {
        return Vec3{across * 3.2f, 2.2f + up * 1.8f, 0};
    });
    rt::MeshData pole = Sheet(1, [](float across, float up) {
        return Vec3{(across - 1) * 0.07f, up * 4.1f, 0};
    });
    // The cloth has uv.x from 0 to 1, so -1 marks the pole for the one material that draws both.
    for (Vec2& place : pole.uv) place.x = -1;
    mesh.Append(pole, {});
    // AddFlags gives the mesh a single material, so cloth and pole must not stay separate parts.
    mesh.parts.clear();
    return mesh;
}

/// `place` is [side, metres right of the stand's middle, height] and perhaps metres before it, after `skip`
/// other entries.
Spot InStand(const Ground& ground, const Node& place, size_t skip = 0) {
    // With `skip` 1 a banner's entry [tag, side, 4, 2, 1] finds its side at 1, goes 4 m right and
    // 2 m up, and then 1 m forward, against spot.back.
    const auto stand = ground.stands.find(place.at(skip));
    if (stand == ground.stands.end()) throw rt::Error("no stand for " + place.dump());
    Spot spot = stand->second(place.at(skip + 1), place.at(skip + 2));
    if (place.size() > skip + 3) spot.at -= spot.back * place.at(skip + 3).get<float>();
    return spot;
}

/// Before the heads of those who hold it.
Node Hung(Node node, const Spot& spot, Vec2 size) {
    node["scale"] = {size.x, size.y, 1};
    return Placed(std::move(node), spot.at - spot.back * 1.15f, spot.back);
}

// The banner mesh is one unit wide and about one high, so `size` is in metres. An empty tag or one
// not listed here gets 3 by 1.5; an empty one is also left out of the node.
Node BannerNode(const std::string& name, const std::string& tag, const Spot& spot) {
    const Vec2 size = tag == "banner_slogan" || tag == "player_banner" ? Vec2{5.6f, 1.4f}
                      : tag == "player_flag"                           ? Vec2{2, 2}
                                                                       : Vec2{3, 1.5f};
    Node banner = Hung(MeshNode(name, SharedFolder + "banner.mesh", SharedFolder + "banner.mat"), spot, size);
    if (!tag.empty()) banner["tag"] = tag;
    return banner;
}

void AddBanners(Ground& ground) {
    Node root = ComponentNode("banners", {{"type", "Banner"}});
    const Node banners = ground.source.value("banners", Node::object());
    for (const auto& [name, place] : banners.items())
        root["children"].push_back(BannerNode(name, place.at(0), InStand(ground, place, 1)));
    ground.roots.push_back(root);
}

void AddFlags(Ground& ground) {
    const auto flag = [&](const std::string& name, const Node& place) {
        const Spot spot = InStand(ground, place);
        const Node cloth = MeshNode("flag_single", SharedFolder + "flag.mesh", SharedFolder + "flag.mat");
        return Placed(GroupNode(name, Node::array({cloth})), spot.at - spot.back * 0.6f, spot.back);
    };
    // The path in playerFlags must match the two nested groups that are added below as
    // player_flags and flags.
    Node teams = ComponentNode("flags", {{"type", "Flag"}, {"playerFlags", "/player_flags/flags"}}),
         hero = Node::array();
    teams["children"] = Node::array();
    const Node flags = ground.source.value("flags", Node::object());
    for (const auto& [name, place] : flags.items()) teams["children"].push_back(flag(name, place));
    // These have no names in the source, so they are numbered from 1 in their order: flag_1,
    // flag_2.
    for (const Node& place : ground.source.value("heroFlags", Node::array()))
        hero.push_back(flag(rt::Format("flag_{0}", hero.size() + 1), place));
    // Not a root: showing a scene gives its roots the state that they first had.
    ground.roots.push_back(GroupNode("player_flags", Node::array({GroupNode("flags", hero)})));
    ground.roots.push_back(teams);
}

void AddSmokes(Ground& ground) {
    Node root = ComponentNode("smokes", {{"type", "Smoke"}});
    root["children"] = Node::array();
    const Node smokes = ground.source.value("smokes", Node::object());
    for (const auto& [name, place] : smokes.items()) {
        const Spot spot = InStand(ground, place);
        const Node discs = {{"type", "ParticleSystem"},
                            {"loops", true},
                            {"rate", 8},
                            {"life", {3, 4}},
                            {"speed", {1.2, 1.9}},
                            {"size", {0.3, 0.6}},
                            {"grow", 3},
                            {"cone", 20},
                            {"heading", 8},
                            {"shape", "Dot"}};
        root["children"].push_back(Placed(ComponentNode(name, discs), spot.at - spot.back * 1.5f, spot.back));
    }
    ground.roots.push_back(root);
}

void AddTifo(Ground& ground) {
    if (!ground.source.contains("tifo")) return;
    Node tifo = MeshNode("tifo_halloween", SharedFolder + "tifo.mesh", SharedFolder + "tifo.mat");
    // conflictObjs names the spare banners below by path; the group and node names there must stay
    // as they are.
    tifo["components"].push_back({{"type", "TifoInMatch"}, {"conflictObjs", {"/without_tifo/banners"}}});
    tifo["components"].push_back({{"type", "TifoPic"}});
    const Spot spot = InStand(ground, ground.source.at("tifo"));

    // Hangs there while there is no tifo, if the dressing has the hosts' first banner.
    Node spare = ComponentNode("banners", {{"type", "Banner"}});
    // Starts hidden, and sits inside a group rather than at the root for the same reason as the
    // hero flags.
    spare["active"] = false;
    spare["children"].push_back(BannerNode("banner_home_1", "banner_slogan", spot));
    ground.roots.push_back(GroupNode("without_tifo", Node::array({spare})));

    ground.roots.push_back(Hung(tifo, spot, {6.4f, 4.4f}));
    ground.status["customColorStairs"].push_back("/tifo_halloween");
}

constexpr float Mortars[] = {-10, 10, -17, 17};   // z, behind the boards of the north end

/// A match switches one of the three on and puts its effect on each child.
void AddFireworks(Ground& ground) {
    for (const std::string name : {"fireworks", "fireworks_flame", "fireworks_confetti"}) {
        Node places = Node::array();
        for (const float z : Mortars) {
            // Asked before the push, so only the first place of the first group carries the tubes;
            // that one mesh holds all four. The rest of that group are bare nodes, place_2 to
            // place_4, and the other two groups have place_1 to place_4.
            const bool showsTubes = name == "fireworks" && places.empty();
            places.push_back(
                showsTubes ? MeshNode("yanhua", SharedFolder + "yanhua.mesh", SharedFolder + "yanhua.mat")
                           : Node{{"name", rt::Format("place_{0}", places.size() + 1)}});
            places.back().update(
                {{"position", {BoardsX + 0.7f, 0, z}}, {"rotation", {-90, 0, 0}}});   // z is up
        }
        ground.roots.push_back(GroupNode(name, places));
        ground.roots.back()["active"] = false;
    }
}

void WriteFireworks(Job& job) {
    const std::string folder = "Assets/Models/stadium2/";
    WritePicture(
        job, folder + "yanhua.tga",
        DrawShapes(32, 32, R"(<path d="M0 0h32v32H0z"/><path d="M0 3h32v4H0zM0 11h32v4H0z" fill="#f00"/>)"));
    WritePicture(job, folder + "yanhua_base.tga",
                 DrawShapes(32, 32, R"(<path d="M0 0h32v32H0z" fill="#fff"/>)"));
    WriteMaterial(job, SharedFolder + "yanhua.mat", {{"shader", "Pz/Prop"}});
    MeshBuilder tubes;
    // The mesh hangs on the first mortar's node, which is turned so that local y runs against the
    // ground's z. For z = 10 the tube lies at y = -10 - 10 = -20, which lands at -10 + 20 = 10.
    for (const float z : Mortars)
        tubes.Tube({0, Mortars[0] - z, 0}, {0, Mortars[0] - z, 1.35f}, 0.13f, 0.16f, 6, false);
    WriteMesh(job, SharedFolder + "yanhua.mesh", tubes.Finish());
}

}   // namespace

void WriteCloth(Job& job) {
    const auto mask = [&](const std::string& path, const char* ground, const char* ink, const char* shape) {
        WritePicture(
            job, path,
            DrawShapes(512, 256,
                       rt::Format(R"(<path d="M0 0h512v256H0z" fill="{0}"/><path d="{2}" fill="{1}"/>)",
                                  ground, ink, shape)));
    };
    mask(SharedFolder + "flag.tga", "#fff", "#fff", "");
    // Files count from 1, flag_type1.png to flag_type7.png, so a pattern put in the middle
    // renumbers those after it.
    for (size_t type = 0; type < std::size(FlagPatterns); ++type)
        mask(rt::Format("{0}flag_type{1}.png", SharedFolder, type + 1), "#000", "#f00", FlagPatterns[type]);
    mask("Assets/Models/stadium2/player_banners_s2.png", "#000", "#f00",
         "M0 0h34l-14 256H0zM512 0h-20l-14 256h34z");
    // Folds run from the corners by which a banner is held.
    constexpr const char* folds = "M0 0L120 256H84zM0 0L230 256H212zM512 0L380 256h44z";
    // #88f is about the flat colour of a normal map; #28f has less red, so the folds lean
    // sideways.
    mask(SharedFolder + "flag_normal_2.png", "#88f", "#28f", folds);
    mask("Assets/Models/stadium2/player_banners_s2_n.png", "#88f", "#28f",
         "M0 0L90 256H60zM512 0L400 256h36z");

    // One end hangs 0.2 higher than the other and the middle sags by 0.14 of the height. On a
    // slogan 1.4 m high that is 0.28 m and about 0.2 m.
    WriteMesh(job, SharedFolder + "banner.mesh", Sheet(8, [](float across, float up) {
                  return Vec3{across - 0.5f, up + across * 0.2f - 0.14f * std::sin(across * 3.14159f), 0};
              }));
    WriteMesh(job, SharedFolder + "tifo.mesh", Sheet(8, [](float across, float up) {
                  return Vec3{across - 0.5f + up * 0.05f, up - 0.04f * std::sin(across * 3.14159f), 0};
              }));
    WriteMesh(job, SharedFolder + "flag.mesh", FlagMesh());
    const Node chalk = ToNode(inks::Chalk.color);
    WriteMaterial(job, SharedFolder + "banner.mat",
                  {{"shader", "Pitchcraft/Banner"},
                   {"values",
                    {{"_ShowFlag", 1},
                     {"_ShowSlogan", 1},
                     {"_SloganST", {1, 1, 0, 0}},
                     {"_BgColor1", chalk},
                     {"_BgColor2", chalk}}}});
    WriteMaterial(job, SharedFolder + "flag.mat", {{"shader", "Pitchcraft/Flag"}});
    WriteMaterial(job, SharedFolder + "tifo.mat",
                  {{"shader", "Pitchcraft/Tifo"}, {"values", {{"_Color", ToNode(inks::Royal.color)}}}});
    WriteFireworks(job);
}

void AddCloth(Ground& ground) {
    AddBanners(ground);
    AddFlags(ground);
    AddSmokes(ground);
    AddTifo(ground);
    AddFireworks(ground);
}

}   // namespace content
