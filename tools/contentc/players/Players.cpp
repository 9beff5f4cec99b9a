/*
 * Builds the node trees and meshes of the players and registers the jobs that write them, along
 * with the jobs for their textures, headwear and balls. WriteFigures first has BodyLevels write
 * the body meshes of all levels, then assembles a match form and a timeline form that refer to
 * them; both start from Figure, which supplies bones, overclothes and shared components. Nodes
 * find each other by path, so the names of bones and the depth at which a node hangs are part of
 * the contract. WriteCollection makes the separate templates for hair, beards and glasses, which
 * Figure names by path.
 */
#include "tools/contentc/players/Players.h"

#include <algorithm>

#include "game/foundation/Layers.h"
#include "game/ui/Inks.h"
#include "runtime/core/Format.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/models/Models.h"
#include "tools/contentc/players/Body.h"
#include "tools/contentc/players/Paint.h"

namespace content::figure {
namespace {

using rt::Vec3;

const std::string meshFolder = "Assets/Models/player/Meshes/", templateFolder = "Assets/GameData/Player/";
constexpr int playerLayer = Common::Layers::Number(Common::Layers::GamePlayer);

std::string MaterialPath(std::string_view name) {
    return rt::Format("Assets/Models/player/Materials/{0}.mat", name);
}

/// From the model's root.
std::string BonePath(Bone bone) {
    // Climbs the parents up to Top and joins the names with slashes. It uses `name`, so the paths
    // fit a skeleton built with &BoneRest::name and not the one built with referenceName.
    return bone == Top ? Rig[Top].name : BonePath(Rig[bone].parent) + "/" + Rig[bone].name;
}

// Only a hidden node gets an "active" key; a shown one goes without.
Node Shown(Node node, bool isActive) {
    node["layer"] = playerLayer;
    if (!isActive) node["active"] = false;
    return node;
}

Node Group(const std::string& name, Node children = Node::array()) {
    return {{"name", name}, {"children", std::move(children)}};
}

/// `toRoot`: the path from the node to the model's root.
Node SkinnedNode(const std::string& name, const std::string& mesh, std::string_view material,
                 const std::string& toRoot) {
    Node bones = Node::array();
    // All bones are listed in the order of their numbers, so a bone's place in the list is its
    // number. Leaving one out would shift those after it.
    for (uint8_t bone = 0; bone < BoneCount; ++bone)
        bones.push_back(toRoot + BonePath(static_cast<Bone>(bone)));
    const Node renderer = {{"type", "SkinnedMeshRenderer"},
                           {"mesh", mesh},
                           {"materials", Node::array({MaterialPath(material)})},
                           {"bones", bones},
                           {"rootBone", toRoot + BonePath(Top)},
                           {"boundsSize", {2, 2.4, 2}}};
    return {{"name", name}, {"components", Node::array({renderer})}};
}

// The mesh file takes the node's name, so two props of the same name would write to the same path.
// Props start hidden.
Node PropNode(Job& job, const std::string& name, MeshBuilder form, std::string_view material = "prop") {
    return Shown(
        MeshNode(name, WriteMesh(job, meshFolder + name + ".mesh", form.Finish()), MaterialPath(material)),
        false);
}

/// An assistant referee's, along the arm that holds it.
Node FlagNode(Job& job, bool isClosed) {
    MeshBuilder flag;
    const Vec3 grip{-0.09f, -0.03f, 0}, way = rt::Normalized(Vec3{-1, 0, -0.25f}),
                                        down = rt::Normalized(Vec3{-0.15f, -0.3f, 1});
    flag.color = inks::Night.color;
    flag.Tube(grip - way * 0.06f, grip + way * 0.5f, 0.011f, 0.011f, 6);
    flag.color = inks::Flare.color;
    if (isClosed) flag.Tube(grip + way * 0.18f, grip + way * 0.48f, 0.034f, 0.018f, 6);
    for (int check = 0; check < 4 && !isClosed; ++check) {
        flag.color = (check == 0 || check == 3 ? inks::Flare : inks::Straw).color;
        // Four checks in two rows of two: the low bit steps along the stick, from 0.19 to 0.34,
        // the high bit steps down by 0.17. Checks 0 and 3 share an ink and so do 1 and 2, which
        // makes the chequer.
        const Vec3 a = grip + way * (check % 2 ? 0.34f : 0.19f) + down * (check / 2 ? 0.17f : 0),
                   b = a + way * 0.15f;
        flag.Quad(a, b, b + down * 0.17f, a + down * 0.17f);
        // The same check with its corners in reverse order, so that the cloth has a face on both
        // sides.
        flag.Quad(a, a + down * 0.17f, b + down * 0.17f, b);
    }
    return PropNode(job, isClosed ? "flag_stick_closed" : "flag_stick", std::move(flag));
}

/// Head, neck, back and shoulders, as hair feels them.
void AddBraidColliders(Bone bone, Node& children) {
    // The middles are given in the model's space and become offsets from the bone that carries
    // them. A ball's scale is its diameter: radius 0.09 gives 0.18.
    constexpr std::tuple<Bone, Vec3, float> balls[] = {{Head, AtHead(0, 0.015f, -0.008f), 0.09f},
                                                       {Neck, {0, 1.53f, 0}, 0.06f},
                                                       {Spine, {0, 1.33f, 0}, 0.125f},
                                                       {Spine, {0.13f, 1.41f, 0}, 0.075f},
                                                       {Spine, {-0.13f, 1.41f, 0}, 0.075f}};
    for (const auto& [carrier, middle, radius] : balls)
        if (carrier == bone)
            children.push_back({{"name", rt::Format("BraidCollider{0}", children.size())},
                                {"position", ToNode(middle - Rig[bone].position)},
                                {"scale", ToNode(Vec3{2, 2, 2} * radius)},
                                {"components", Node::array({Node{{"type", "BraidSphereCollider"}}})}});
}

Node BoneNode(Bone bone, const char* BoneRest::*name, const Node& inRightHand) {
    // `inRightHand` is handed down the whole recursion but placed only under the right hand.
    Node node = Group(Rig[bone].*name, bone == RightOf(Hand) ? inRightHand : Node::array());
    // Positions are relative to the parent; Top has none above it and keeps its own. No rotation
    // is written, so plain differences are enough.
    node["position"] = ToNode(Rig[bone].position - (bone == Top ? Vec3{} : Rig[Rig[bone].parent].position));
    for (uint8_t child = Pelvis; child < BoneCount; ++child)
        if (Rig[child].parent == bone)
            node["children"].push_back(BoneNode(static_cast<Bone>(child), name, inRightHand));
    // Comes after the child bones, since a collider's number is the count of children already
    // there. The skeleton with reference names gets no colliders.
    if (name == &BoneRest::name) AddBraidColliders(bone, node["children"]);
    return node;
}

Node CapsuleNode(Bone from, Vec3 fromOffset, Bone to, Vec3 toOffset, float radius) {
    return {{"from", BonePath(from)},
            {"to", BonePath(to)},
            {"fromOffset", ToNode(fromOffset)},
            {"toOffset", ToNode(toOffset)},
            {"radius", radius}};
}

Node SmoothEdgesOfBody() {
    Node capsules = {CapsuleNode(Pelvis, {}, Neck, {}, 0.21f),
                     CapsuleNode(Head, {}, Head, {0, 0.14f, 0}, 0.16f)};
    // Left is the side of positive x. An offset across the body must be multiplied by `side` to be
    // mirrored, as at the hand: 0.16 on the left, -0.16 on the right. The foot's offsets have no x
    // and serve both sides as they are.
    for (const float side : {1.f, -1.f}) {
        const auto of = [side](Bone bone) { return side > 0 ? bone : RightOf(bone); };
        capsules.push_back(CapsuleNode(of(UpperArm), {}, of(Forearm), {}, 0.10f));
        capsules.push_back(CapsuleNode(of(Forearm), {}, of(Hand), {side * 0.16f, 0, 0}, 0.07f));
        capsules.push_back(CapsuleNode(of(Thigh), {}, of(Calf), {}, 0.14f));
        capsules.push_back(CapsuleNode(of(Calf), {}, of(Foot), {}, 0.09f));
        capsules.push_back(CapsuleNode(of(Foot), {0, -0.04f, 0}, of(Foot), {0, -0.05f, -0.12f}, 0.08f));
    }
    return {{"type", "SmoothEdges"}, {"capsules", capsules}};
}

Node OwnShadowsOfBody() {
    const auto limb = [](const Node& capsule, float nearest) {
        return Node{{"capsule", capsule}, {"nearest", nearest}};
    };
    // Trunk, head and arms only, with thinner capsules than in SmoothEdgesOfBody: 0.055 against
    // 0.10 for the upper arm.
    Node limbs =
        Node::array({limb(CapsuleNode(Pelvis, {0, 0.02f, 0}, Spine, {0, 0.22f, 0}, 0.125f), 0.24f),
                     limb(CapsuleNode(Head, {0, 0.06f, -0.02f}, Head, {0, 0.11f, -0.01f}, 0.09f), 0.14f)});
    for (const bool isLeft : {true, false}) {
        const auto of = [isLeft](Bone bone) { return isLeft ? bone : RightOf(bone); };
        limbs.push_back(limb(CapsuleNode(of(UpperArm), {}, of(Forearm), {}, 0.055f), 0.12f));
        limbs.push_back(limb(CapsuleNode(of(Forearm), {}, of(Hand), {}, 0.043f), 0.10f));
    }
    return {{"type", "OwnShadows"}, {"limbs", limbs}};
}

/// What both forms of the model have: bones, overclothes and the components that dressing needs.
Node Figure(Job& job, const std::string& name) {
    // Sixteen slots, the model's root first. The list holds bare paths, so a slot can be told only
    // by its place: keep the order.
    Node slots = Node::array({"."});
    for (const Bone bone : {Top, Spine, Neck, UpperArm, Forearm, Hand, RightOf(UpperArm), RightOf(Forearm),
                            RightOf(Hand), Thigh, Calf, Foot, RightOf(Thigh), RightOf(Calf), RightOf(Foot)})
        slots.push_back(BonePath(bone));
    Node figure = Shown(Group(name), true);
    figure["components"] = {{{"type", "PlayerBoneHolder"}, {"body", slots}},
                            {{"type", "PlayerRenderers"},
                             {"hairProto", templateFolder + "PlayerHair.json"},
                             {"beardProto", templateFolder + "PlayerBeard.json"},
                             {"glassesProto", templateFolder + "PlayerGlasses.json"}},
                            SmoothEdgesOfBody(),
                            OwnShadowsOfBody()};
    figure["children"].push_back(
        BoneNode(Top, &BoneRest::name, Node::array({FlagNode(job, false), FlagNode(job, true)})));
    // Overclothes hang directly under the root, so one step up, "../", leads from them to the
    // bones.
    for (const auto& [part, mesh] : BuildOverclothes())
        figure["children"].push_back(
            Shown(SkinnedNode(part, WriteMesh(job, meshFolder + part + ".mesh", mesh),
                              part.starts_with("Substitute") ? "skin" : part, "../"),
                  false));
    return figure;
}

/// The meshes of all levels, written once for both forms.
class BodyLevels {
public:
    // Writes each part at four levels but takes the names from level 0 alone. PartNode builds its
    // paths from these names, so the other levels must yield the same parts, or a node would point
    // to a mesh that was not written.
    explicit BodyLevels(Job& job) {
        for (int detail = 0; detail < 4; ++detail)
            for (const auto& [part, mesh] : BuildBodyParts(static_cast<Detail>(detail))) {
                WriteMesh(job, MeshPath(part, static_cast<Detail>(detail)), mesh);
                if (detail == 0) parts.push_back(part);
            }
    }

    /// Until he is dressed, he shows what a plain man does.
    Node PartNode(const std::string& part, Detail detail, const std::string& ending,
                  const std::string& toRoot) const {
        Node node = SkinnedNode(part + ending, MeshPath(part, detail),
                                part.starts_with("uniform") ? "uniform" : "skin", toRoot);
        // These are whole names, while the material goes by the beginning of the name: a part that
        // merely starts with "uniform" gets that material but stays hidden. Hiding takes two
        // switches, the renderer's "enabled" and the node's "active".
        const bool isPlain =
            part == "uniform" || part == "skin" || part == "hand" || part == "shoes" || part == "head";
        if (!isPlain) node["components"][0]["enabled"] = false;
        return Shown(std::move(node), isPlain);
    }

    std::vector<std::string> parts;

private:
    static std::string MeshPath(const std::string& part, Detail detail) {
        constexpr const char* names[] = {"fine", "middle", "far", "farthest"};
        // The names stand in the order of Detail's numbers, which index them: "head" at number 0
        // becomes fine/head.mesh.
        return rt::Format("{0}{1}/{2}.mesh", meshFolder, names[static_cast<int>(detail)], part);
    }
};

/// Rings at his feet and signs over his head, all hidden.
void AddMarks(Job& job, Node& children) {
    const auto ring = [](const Ink& ink, float radius, float innerRadius) {
        MeshBuilder form;
        form.color = ink.color;
        // Lies 0.012 above the ground so as not to coincide with it. An inner radius of 0 makes a
        // full disc, as for shadowNight.
        form.Disc({0, 0.012f, 0}, Up, radius, 28, innerRadius);
        return form;
    };
    const auto sign = [&](const std::string& name, const Ink& ink, int sides) {
        MeshBuilder form;
        form.color = ink.color;
        form.Tube({0, 2.25f, 0}, {0, 2.5f, 0}, 0.15f, 0, sides);
        form.Tube({0, 2.13f, 0}, {0, 2.25f, 0}, 0.06f, 0.06f, sides);
        Node node = PropNode(job, name, std::move(form));
        node["children"] = Node::array({PropNode(job, name + "_effect", ring(ink, 0.42f, 0.34f))});
        // Renamed only now, because PropNode has used the longer name for the mesh file; with
        // "effect" from the start, all signs would share one file.
        node["children"][0]["name"] = "effect";
        return node;
    };
    children.push_back(Shown(Group("selected"), false));   // the match hangs its marks on these two
    children.push_back(Shown(Group("selected2"), false));
    children.push_back(Group("buff", Node::array({sign("strengthen", inks::Flare, 4)})));
    children.push_back(sign("autoshoot", inks::Sun, 8));
    children.push_back(PropNode(job, "halo_yellow", ring(inks::Sun, 0.7f, 0.58f)));
    children.push_back(PropNode(job, "halo_purple", ring(inks::Violet, 0.7f, 0.58f)));
    children.push_back(PropNode(job, "shadowNight", ring(inks::Night, 0.45f, 0), "round_shadow"));
}

/// For matches: a child for each level of detail.
Node MatchFigure(Job& job, const BodyLevels& levels) {
    Node figure = Figure(job, "skin");
    Node& children = figure["children"];
    int digit = 0;
    // The digit is not the number of the Detail: lod0 is Middle, lod1 Far, lod2 Farthest, and Fine
    // comes last as lod3. Only lod0 starts out shown. Changing this order renames the levels and
    // the parts in them.
    for (const Detail detail : {Detail::Middle, Detail::Far, Detail::Farthest, Detail::Fine}) {
        Node level = Shown(Group(rt::Format("lod{0}", digit)), digit == 0);
        for (const std::string& part : levels.parts) {
            // The fine head ends in "_lod03" here as in TimelineFigure, so it has the same name in
            // both forms; other fine parts of this level end in "_lod3". Parts hang one node
            // deeper than in the timeline form, hence "../../".
            const bool isFineHead = detail == Detail::Fine && part.starts_with("head");
            level["children"].push_back(levels.PartNode(
                part, detail, isFineHead ? "_lod03" : rt::Format("_lod{0}", digit), "../../"));
        }
        children.push_back(std::move(level));
        ++digit;
    }
    children.push_back(
        Shown(SkinnedNode("shadow_source", WriteMesh(job, meshFolder + "shadow.mesh", BuildShadowBody()),
                          "plane_shadow_1", "../"),
              false));
    AddMarks(job, children);
    figure["components"].push_back({{"type", "PlayerLODMatch"}});
    figure["components"].push_back({{"type", "PlayerLODController"}});
    // The target is found by name and must match the node "shadow_source" added above.
    figure["components"].push_back({{"type", "CastPlaneShadowFixed"}, {"targetRenderer", "shadow_source"}});
    // Reaches from 0.9 - 0.95 = -0.05 to 1.85 in height, and as a trigger it reports contact
    // without blocking.
    figure["components"].push_back(
        {{"type", "BoxCollider"}, {"isTrigger", true}, {"center", {0, 0.9, 0}}, {"size", {0.9, 1.9, 0.9}}});
    return figure;
}

/// For cutscenes and menus: flat, fine at level 0, and always with the fine head and hands.
Node TimelineFigure(Job& job, const BodyLevels& levels) {
    Node figure = Figure(job, "player_timeline");
    for (const std::string& part : levels.parts) {
        const bool hasLevels =
            part.starts_with("uniform") || part.starts_with("skin") || part.starts_with("shoes");
        // Here the digit is the Detail itself, so "_lod0" means fine, while in MatchFigure it
        // means middle. Parts without levels get just the fine mesh.
        for (int digit = 0; digit < (hasLevels ? 3 : 1); ++digit) {
            Node node =
                levels.PartNode(part, static_cast<Detail>(digit),
                                part.starts_with("head") ? "_lod03" : rt::Format("_lod{0}", digit), "../");
            // Hides the lower levels even of parts that PartNode shows, or several levels of one
            // part would be drawn at once.
            if (digit > 0) node["active"] = false;
            figure["children"].push_back(std::move(node));
        }
    }
    figure["children"].push_back(
        Shown(SkinnedNode("trousers", WriteMesh(job, meshFolder + "trousers.mesh", BuildTrousers()),
                          "trousers", "../"),
              false));
    figure["components"].push_back({{"type", "PlayerLODTimeline"}});
    return figure;
}

void WriteFigures(Job& job) {
    // Must come first: it writes the meshes and collects the part names that both forms are built
    // from.
    const BodyLevels levels(job);
    WriteTemplate(job, templateFolder + "skin.json", MatchFigure(job, levels));
    WriteTemplate(job, templateFolder + "player_timeline.json", TimelineFigure(job, levels));
    WriteTemplate(
        job, templateFolder + "skin_template.json",
        Group("skin_template", Node::array({BoneNode(Top, &BoneRest::referenceName, Node::array())})));
}

/// The bones that a hair's mesh is bound to, and what swings them.
void AddBraids(Node& hair, const std::vector<rt::Matrix>& bindPoses) {
    // A bind pose leads from the mesh's space to the bone's, so its inverse applied to the origin
    // gives the place where the bone rests.
    const auto placeOf = [&](size_t bone) { return TransformPoint(Inverse(bindPoses[bone]), {}); };
    Node &root = hair["children"][0] = Group("braids"), *above = &root;
    Node paths = Node::array({"braids"});
    for (size_t bone = 1; bone < bindPoses.size(); ++bone) {
        // Bone 0 is the root, and the rest follow tail by tail. With three bones to a tail, bones
        // 1, 4 and 7 would hang from the root and the others from the bone before them.
        const size_t parent = bone % BonesOfTail == 1 ? 0 : bone - 1;
        const std::string name = rt::Format("tail{0}", bone);
        Node& siblings = (parent == 0 ? root : *above)["children"];
        siblings.push_back({{"name", name}, {"position", ToNode(placeOf(bone) - placeOf(parent))}});
        // Set anew after each push: adding a tail to the root's list may move the nodes already in
        // it, but the old pointer is not used again.
        above = &siblings.back();
        // One path is added for each bone, so `paths` has the same numbering as `bindPoses` and
        // paths[parent] is already there.
        paths.push_back(paths[parent].get<std::string>() + "/" + name);
    }
    hair["components"].push_back({{"type", "BraidRenderer"}, {"_rootBone", "braids"}, {"_bones", paths}});
}

/// One child for each piece that can be put on a head.
void WriteCollection(Job& job, const std::string& name, const NamedMeshes& pieces,
                     std::string_view material) {
    Node collection = Group(name);
    for (const auto& [piece, mesh] : pieces) {
        // The order of the choice matters: a mesh with its own colours gets "prop" even if its
        // name ends in "_lod1". The caller's material is what remains for the rest.
        Node node = MeshNode(piece, WriteMesh(job, meshFolder + "head/" + piece + ".mesh", mesh),
                             MaterialPath(!mesh.colors.empty()       ? "prop"
                                          : piece.ends_with("_lod1") ? "hair_fine"
                                                                     : material));
        if (!mesh.bindPoses.empty()) AddBraids(node, mesh.bindPoses);
        collection["children"].push_back(std::move(node));
    }
    WriteTemplate(job, templateFolder + name + ".json", collection);
}

}   // namespace
}   // namespace content::figure

void content::DeclarePlayers(Build& build) {
    using namespace figure;
    build.Add("figures", "", WriteFigures);
    build.Add("on the head", "", [](Job& job) {
        NamedMeshes hairs = BuildHairs();
        // Hats join the hairs in one collection, so a hat is a child of PlayerHair like any
        // hairstyle.
        std::ranges::move(BuildHats(), std::back_inserter(hairs));
        // The three names here must match the template paths that Figure gives to PlayerRenderers.
        WriteCollection(job, "PlayerHair", hairs, "hair");
        WriteCollection(job, "PlayerBeard", BuildBeards(), "hair");
        WriteCollection(job, "PlayerGlasses", BuildGlasses(), "skin");
    });
    build.Add("garments", "", PaintGarments);
    build.Add("digits", "", PaintDigits);
    build.Add("skins", "", PaintSkins);
    build.Add("faces", "", PaintFaces);
    build.Add("headwear", "", PaintHeadwear);
    build.Add("balls", "", WriteBalls);
}
