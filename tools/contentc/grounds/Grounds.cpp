/*
 * Declares the jobs that build the grounds, and checks the match dressing against the scenes they
 * write. For each file WriteGround makes a Ground and passes it from part to part; the parts leave
 * nodes, meshes and status entries in it. The functions here then turn those into the roots of the
 * scene: night lights, joined props, hiding roofs and masts, camera and light, and the stadium
 * node that controls the looks. CheckDressing later reads the written scenes back and looks up by
 * name what the level data asks for.
 */
#include "tools/contentc/grounds/Grounds.h"

#include "game/protocol/level_generated.h"
#include "game/stadium/ground/ClimateController.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/frame/Check.h"
#include "tools/contentc/grounds/Ground.h"

namespace content {
namespace {

/// Falls over the whole picture, from a line above it; the object's place counts in units of the sheet.
Node Falling(const std::string& name, const Node& values) {
    Node particles = {{"type", "ParticleSystem"},
                      {"loops", true},
                      {"space", "Screen"},
                      {"startColor", ToNode(inks::Chalk.color)}};
    // Comes last, so that a kind of fall can replace the defaults above.
    particles.update(values);
    return ComponentNode(name, particles);
}

/// What may fall, in the order of `ClimateController::Climate`.
Node ClimateNode() {
    constexpr int Widest = 5400;   // a picture of 21:9
    const Node rain = Falling("rain", {{"shape", "Stroke"},
                                       {"rate", 720},
                                       {"life", {0.34, 0.46}},
                                       {"size", {70, 100}},
                                       {"speed", {2000, 2500}},
                                       {"area", {Widest, 3000}},
                                       {"heading", 188.1}});
    const Node snow = Falling("snow", {{"shape", "Plate"},
                                       {"rate", 100},
                                       {"life", {2.4, 3.4}},
                                       {"size", {12, 26}},
                                       {"speed", {200, 340}},
                                       {"area", {Widest, 3000}},
                                       {"heading", 188.1},
                                       {"cone", 14}});
    const Node falls[] = {rain, snow};
    // Two falls and None make three climates. Another climate stops the build here until it has
    // its particles.
    static_assert(std::size(falls) + 1 == static_cast<size_t>(ClimateController::Climate::Count),
                  "each climate but None needs its particles");
    Node climate = ComponentNode("climate", {{"type", "ClimateController"}});
    climate["active"] = false;
    for (const Node& fall : falls) {
        // Names and children grow in the same order, so an index into "groups" also finds the
        // child. Both lists begin as missing entries, which push_back turns into arrays.
        climate["components"][0]["groups"].push_back(fall["name"]);
        climate["children"].push_back(fall);
    }
    return climate;
}

Node Inactive(Node node) {
    node["active"] = false;
    return node;
}

/// Lamps and windows are dull until the night gives them another material.
void AddNightLights(Ground& ground) {
    // The place in this list becomes the number in "mats0" and "objects0". AddMasts uses number 2,
    // so a third group here would collide with it.
    const struct {
        const char* name;
        MeshBuilder& mesh;
        rt::Color lit;
    } groups[] = {{"lamps", ground.lamps, inks::Chalk.color}, {"windows", ground.windows, inks::Straw.color}};
    int number = 0;
    for (const auto& [name, mesh, lit] : groups) {
        const std::string on = ground.Material(name, "Pitchcraft/Stadium Diffuse", {{"_Color", ToNode(lit)}},
                                               {{"keywords", {"GLOWS"}}});
        // One material each for day, night and rain; only the night's glows.
        ground.status[rt::Format("mats{0}", number)] = {ground.standMaterial, on, ground.standMaterial};
        // Without triangles there is neither a node nor a path to one, but the materials are
        // listed all the same.
        if (mesh.Triangles() > 0) {
            ground.roots.push_back(ground.Shown(name, mesh, ground.standMaterial));
            ground.status[rt::Format("objects{0}", number)].push_back(rt::Format("/{0}", name));
        }
        ++number;
    }
}

// Copies `props` and `hiding` into the roots, so it has to run after every part that adds to them.
// Both components refer to their children by name.
void AddProps(Ground& ground) {
    const auto names = [](const Node& nodes) {
        Node all = Node::array();
        for (const Node& node : nodes) all.push_back(node.at("name"));
        return all;
    };
    if (!ground.props.empty()) {
        const Node batch = {{"staticBatchRoot", "."}, {"gos", names(ground.props)}};
        ground.roots.push_back(ComponentNode(
            "props", {{"type", "RuntimeStaticBatching"}, {"staticBatchingDatas", Node::array({batch})}}));
        ground.roots.back()["children"] = ground.props;
    }
    // Nothing to hide means neither of the two roots below. The limit there is a squared distance:
    // 196 stands for 14 metres.
    if (ground.hiding.empty()) return;
    // The roof behind the goal is in every picture: only a camera that is almost in it may take it away.
    ground.roots.push_back(ComponentNode(
        "hiding",
        {{"type", "AutoHideByDistance"}, {"minDistanceSquare", 196}, {"objs", names(ground.hiding)}}));
    ground.roots.back()["children"] = ground.hiding;
    ground.roots.push_back(GroupNode("hiding_bounds", ground.hidingBoxes));
}

// Runs after all other parts, because it copies `status`, `day`, `night` and `cloud` into the
// stadium node. What is added to them afterwards would not reach the scene.
void AddStatus(Ground& ground) {
    // Sand changes the inks of the ground and of the shadow on it; the field colours below are the
    // same either way.
    const bool isSand = ground.source.value("sand", false);
    const rt::Color grass = isSand ? inks::Straw.color : Lerp(inks::Pitch.color, inks::Pitch.shade, 0.5f),
                    shadow = isSand ? inks::Straw.shade : inks::PitchShadow;
    // Three tenths of the way to Night.
    const auto byNight = [](rt::Color ink) { return Lerp(ink, inks::Night.color, 0.3f); };
    const auto colors = [](std::initializer_list<rt::Color> all) {
        Node list = Node::array();
        for (const rt::Color color : all) list.push_back(ToNode(color));
        return list;
    };
    constexpr auto hex = [](uint32_t rgb) { return rt::Color::Hex(rgb); };
    Node& status = ground.status;
    status["field"] = "/field";
    status["fieldColors"] = colors({hex(0xE6E6E6), hex(0x90A664), hex(0x69923A), hex(0xD0D0E0), hex(0x80A670),
                                    hex(0x599246), hex(0xC8C8C8), hex(0x70A664), hex(0x499248)});
    // Three colours for the day, then three for the night, then three for the rain.
    status["environmentColors"] =
        colors({shadow, rt::Color{0.5f, 0.5f, 0.5f}, inks::Sky.color, byNight(shadow), hex(0x56557A),
                inks::Night.color, shadow, hex(0x747A8A), inks::Stone.shade});
    status["groundInks"] = colors({grass, byNight(grass), grass});
    for (const char* look : {"Day", "Night", "Rain"}) {
        status[rt::Format("lights{0}", look)] =
            Node::array({rt::Format("{0}light_{1}.png?data,nearest", SharedFolder, look)});
        status[rt::Format("dirs{0}", look)] =
            Node::array({rt::Format("{0}dirs_{1}.png?data,nearest", SharedFolder, look)});
    }
    // These are names of children that the stadium node gets below, so the two places must change
    // together.
    status.update({{"dayRoot", "day"}, {"nightRoot", "night"}, {"rainRoot", "rain"}, {"climate", "climate"}});

    // Has to go in before `day` is copied into its group.
    ground.day.insert(ground.day.begin(), ComponentNode("day light", {{"type", "StadiumLight"}}));
    Node node = ComponentNode("stadium", status);
    // Of the three looks only the day starts active; the night, the rain and the climate wait to
    // be switched on.
    node["children"] = {Inactive(ComponentNode("PlayerAmbient", {{"type", "PlayerLightingAmbientColor"}})),
                        GroupNode("day", ground.day), Inactive(GroupNode("night", ground.night)),
                        Inactive(GroupNode("rain", ground.cloud)), ClimateNode()};
    ground.roots.insert(ground.roots.begin(), node);
}

/// Whoever shows a ground brings a camera; this one is for looking at it alone.
void AddCameraAndLight(Ground& ground) {
    Node camera = ComponentNode("Main Camera", {{"type", "Camera"}, {"fieldOfView", 50}});
    camera["components"].push_back({{"type", "PosterCamera"}});
    // Reckoned as in Placed, a turn of 90 about y faces +x, the way the player attacks.
    camera.update({{"position", {22.5, 6.2, 0}}, {"rotation", {13, 90, 0}}});
    ground.roots.push_back(Inactive(camera));

    Node light = ComponentNode("Directional light player 1", {{"type", "StadiumLight"}});
    light["components"].push_back({{"type", "ChangeLightByABTest"}});
    ground.roots.push_back(light);
}

// The order counts. The parts fill the lists, AddNightLights and AddProps make roots of them, and
// AddStatus takes its copies at the end. AddRow also draws its seeds and names from the number of
// props so far, so moving a part that adds props can change how the scenery looks.
void WriteGround(Job& job, const std::string& file) try {
    Ground ground(job, file);
    AddField(ground);
    AddSky(ground);
    AddStands(ground);
    AddScenery(ground);
    AddBoards(ground);
    AddCloth(ground);
    AddBystanders(ground);
    AddNightLights(ground);
    AddProps(ground);
    AddCameraAndLight(ground);
    AddStatus(ground);
    // With "also" the same roots are written under a second name. Both scenes point at the meshes
    // and materials in the folder of the first.
    for (const std::string& name : {ground.name, ground.source.value("also", "")})
        if (!name.empty())
            WriteTemplate(job, "Scenes/stadiums/" + name + ".json", GroupNode(name, ground.roots));
} catch (const rt::DataError&) {
    // Passed on as it is, before the next handler could wrap it. Other exceptions gain the name of
    // the ground's file there.
    throw;
} catch (const std::exception& error) {
    throw rt::DataError(file, error.what());
}

// Looks at direct children only, not deeper. A root of that name must have "children", or at()
// throws.
bool HasChild(const Node& scene, std::string_view root, std::string_view name) {
    for (const Node& node : scene.at("children"))
        if (node.at("name") == root)
            for (const Node& child : node.at("children"))
                if (child.at("name") == name) return true;
    return false;
}

}   // namespace

void DeclareGrounds(Build& build) {
    build.Add("field", "", WriteField);
    build.Add("light maps", "", WriteLightMaps);
    build.Add("boards", "", WriteBoards);
    build.Add("cloth", "", WriteCloth);
    build.Add("crowd", "", WriteCrowdSheet);
    build.Add("bystanders", "", WriteBystanders);
    // The job keeps its own copy of `file`, so it does not depend on the loop variable still being
    // there when it runs.
    for (const std::string& file : build.Sources().List("assets/grounds", ".json"))
        build.Add(file, "", [file](Job& job) { WriteGround(job, file); });
}

void CheckDressing(Check& check) {
    for (const std::string& file : check.List("Assets/GameData/StadiumData/bytes", ".bytes")) {
        const std::string text = check.Read(file);
        // The stadiums and their lists are read in place from these bytes, which must therefore
        // outlive the loop below.
        const std::vector<uint8_t> bytes(text.begin(), text.end());
        const auto* stadiums = flatbuffers::GetRoot<PZLevel::StadiumData>(bytes.data())->Stadiums();
        if (!stadiums) continue;
        for (const PZLevel::Stadium* stadium : *stadiums) {
            // The path that WriteGround writes to, so a name given by "also" counts as a ground
            // too.
            const std::string name = flatbuffers::GetString(stadium->Name()),
                              path = "Scenes/stadiums/" + name + ".json";
            if (!check.Exists(path)) {
                check.Fail(file, 0, name, "no such ground");
                // One failure is enough for a missing ground; there is no scene to look its
                // objects up in.
                continue;
            }
            const Node scene = Node::parse(check.Read(path));
            // Generic, so that one check serves lists of different entry types. A list that the
            // data leaves out is null and asks for nothing.
            const auto checkAll = [&](const auto* entries, const char* root) {
                if (!entries) return;
                for (const auto* entry : *entries)
                    if (const std::string object = flatbuffers::GetString(entry->Name());
                        !HasChild(scene, root, object))
                        check.Fail(file, 0, name, "the ground has no " + object);
            };
            checkAll(stadium->Crowds(), "crowd");
            checkAll(stadium->Flags(), "flags");
            checkAll(stadium->Banners(), "banners");
            checkAll(stadium->Smokes(), "smokes");
        }
    }
}

}   // namespace content
