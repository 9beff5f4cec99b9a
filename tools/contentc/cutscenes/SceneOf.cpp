/*
 * Turns a baked cutscene into the node tree of its scene. The writer walks the cast in track
 * order, builds a node for each new track name and notes its path, and these paths become the
 * director's bindings. Props and effects become roots at once, while figures and cameras gather
 * under shared parents that can only be appended after the walk. The director comes last because
 * its components depend on the paths that the walk has filled. One writer makes one scene, since
 * its node lists are moved out on the way.
 */
#include <map>
#include <set>

#include "game/foundation/Layers.h"
#include "game/ui/Inks.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/contentc/cutscenes/Cutscenes.h"
#include "tools/contentc/cutscenes/Props.h"

namespace content::cutscene {
namespace {

namespace Layers = Common::Layers;
constexpr int closeUpLayer = Layers::Number(Layers::HighPolyPlayer);

// Works on its own copy, so a node from the effect book stays as it was and can be placed again. A
// layer that a child already had is overwritten, down to the deepest child.
Node OnLayer(Node node, int layer) {
    node["layer"] = layer;
    if (node.contains("children"))
        for (Node& child : node["children"]) child = OnLayer(child, layer);
    return node;
}

class SceneWriter {
public:
    SceneWriter(const Script& script, const Baked& baked, const EffectBook& effects)
        : script(script), baked(baked), effects(effects) {}

    Node Write() {
        Node bindings = Node::array();
        // `cast` and `tracks` run in parallel, and each place gets a binding even where nothing is
        // bound: the null keeps later bindings in step with their tracks. Two tracks of one name
        // share the node that the first of them made.
        for (size_t place = 0; place < baked.cast.size(); ++place) {
            const std::string& name = baked.timeline.tracks[place].name;
            if (!paths.contains(name)) paths[name] = Add(name, baked.cast[place]);
            bindings.push_back(paths[name].empty() ? Node() : Node("/" + paths[name]));
        }
        if (!script.poster.empty()) roots.push_back(OnLayer(PosterNode(script), PosterLayer()));
        for (auto& [name, children] : parents)
            roots.push_back({{"name", name}, {"children", std::move(children)}});
        roots.push_back({{"name", "Timeline"}, {"components", DirectorComponents(std::move(bindings))}});
        return {{"name", script.name}, {"children", std::move(roots)}};
    }

private:
    /// Gives the path of what a track is bound to.
    std::string Add(const std::string& name, const Baked::Cast& cast) {
        switch (cast.kind) {
            case Baked::Kind::Man:
                return AddMan(name);
            case Baked::Kind::Camera:
                return AddCamera(name);
            case Baked::Kind::Markers:
                return "";
            case Baked::Kind::Prop:
                // The track's name is given back as the path, so the root that PropNode makes must
                // bear that same name.
                roots.push_back(OnLayer(PropNode(script, *cast.prop), closeUpLayer));
                return name;
            case Baked::Kind::Effect:
                break;
        }
        if (!effects.contains(cast.effect->name))
            throw rt::DataError(script.file, cast.effect->line, "",
                                rt::Format("unknown effect \"{0}\"", cast.effect->name));
        // The reference is good only until `roots` grows again, so name and state are set at once.
        Node& effect = roots.emplace_back(OnLayer(effects.at(cast.effect->name), closeUpLayer));
        effect["name"] = name;
        effect["active"] = false;
        return name;
    }

    /// A figure's name tells its row in the kit table, so one that plays a role takes a number that is free.
    std::string FreeName(const std::string& role) {
        // Numbers that have a track of their own are passed over, and so are those already given.
        // With the tracks hero, scorer and 1-9, in that order, hero becomes 1-10 and scorer 1-11.
        // When all ten are taken the scene is refused.
        for (const int number : {9, 10, 11, 8, 7, 6, 5, 4, 3, 2}) {
            const std::string name = rt::Format("{0}-{1}", role == "legend" ? 2 : 1, number);
            if (!std::ranges::count(baked.timeline.tracks, name, &rt::Timeline::Track::name) &&
                given.insert(name).second)
                return name;
        }
        throw rt::DataError(script.file, script.line, "", "no shirt is left for " + role);
    }

    std::string AddMan(const std::string& track) {
        const bool isCoach = track == "coach", isReferee = track.starts_with("referee");
        // A name such as 1-7 has its dash in second place and is kept, while hero or captain goes
        // through FreeName. Either way a player's name now begins with his team's number, which
        // picks the parent below.
        const std::string name = isCoach || isReferee || track[1] == '-' ? track : FreeName(track);
        Node figure{{"type", "TimelineFigure"}};
        if (isCoach) figure["isCoach"] = true;
        Node man{{"name", name}, {"layer", closeUpLayer}, {"components", Node::array({figure})}};
        if (track == "hero") man["tag"] = "Hero";
        if (track == "scorer") man["tag"] = "FinalShooter";

        const std::string parent = isCoach          ? "Staff"
                                   : isReferee      ? "caipan"
                                   : name[0] == '1' ? "TimeLineTeam1"
                                                    : "TimeLineTeam2";
        // An existing list is left alone by try_emplace, so the team grows with each man. The hero
        // goes to its front, whatever his place in the cast.
        Node& team = parents.try_emplace(parent, Node::array()).first->second;
        team.insert(track == "hero" ? team.begin() : team.end(), std::move(man));
        return parent + "/" + name;
    }

    /// A menu's stage is also shown without those who stand on it.
    int PosterLayer() const { return script.isMenuLoop ? Layers::Number(Layers::Bag) : closeUpLayer; }

    /// The match's ball is seen only where the scene has a place for it.
    int SeenLayers() const {
        // Outside a menu both shifts give the same bit, as the poster then stands on the figures'
        // layer.
        if (!script.poster.empty()) return 1 << closeUpLayer | 1 << PosterLayer();
        const bool hasAnchor = std::ranges::any_of(
            baked.cast, [](const Baked::Cast& cast) { return cast.prop && cast.prop->form == "anchor"; });
        return Layers::Mask({Layers::Default, Layers::TransparentFX, Layers::IgnoreRaycast, Layers::Water,
                             Layers::HighPolyPlayer, Layers::Barrier, Layers::IgnoreBall}) |
               (hasAnchor ? Layers::Mask({Layers::Ball}) : 0);
    }

    std::string AddCamera(const std::string& name) {
        const bool isStill = name == "ScreenShotCamera";
        const Node lens{
            {"type", "Camera"},
            {"near", 0.2},
            {"order", 5},
            {"layers", SeenLayers()},
            {"background", ToNode(script.poster.empty() ? inks::Night.color : PosterColor(script))}};
        Node camera{{"name", name}, {"components", Node::array({lens, {{"type", "PosterCamera"}}})}};
        if (!isStill) camera["tag"] = "MainCamera";
        if (name == "Loop Camera") camera["active"] = false;
        // The still camera gets a root of its own name, so its path is
        // ScreenShotCamera/ScreenShotCamera.
        const std::string parent = isStill ? name : "TimeLineCameras";
        parents[parent].push_back(std::move(camera));
        return parent + "/" + name;
    }

    Node DirectorComponents(Node bindings) const {
        Node components = Node::array();
        // Use each reference before the next call, which may move the components.
        const auto add = [&](const char* type) -> Node& {
            return components.emplace_back(Node{{"type", type}});
        };
        add("Director")
            .update({{"timeline", script.Path() + ".timeline"}, {"bindings", std::move(bindings)}});
        if (!script.isOwn) add("TimelineAutoBind");
        if (script.name.starts_with("tifo")) add("Tifo");   // flags and banners give way
        // The markers' path is empty but still in the map, so the test must be for the key and not
        // for a filled path.
        if (paths.contains("Markers")) add("TimelineSounds");
        if (script.hasParts) {
            add(script.name.c_str());
            add("CutSceneSetting");
        }
        if (!script.takes[0].group.empty()) add("TimelineSelectGroup");
        if (script.isMenuLoop) {
            add("TimelineSelectGroup")["AutoMute"] = false;
            // A menu needs tracks named Main Camera and Loop Camera: `at` throws if one is
            // missing.
            add("MainMenuCameraSwitch")
                .update({{"shotGroupCamera", "/" + paths.at("Main Camera")},
                         {"loopGroupCamera", "/" + paths.at("Loop Camera")},
                         {"director", "."},
                         {"selectGroup", "."}});
        }
        return components;
    }

    const Script& script;
    const Baked& baked;
    const EffectBook& effects;
    Node roots = Node::array();
    // Sorted by name, which is also the order in which these roots are written.
    std::map<std::string, Node> parents;        // roots that only hold others, and their children
    std::map<std::string, std::string> paths;   // by track name
    std::set<std::string> given;                // names of figures that play roles
};

}   // namespace

Node SceneOf(const Script& script, const Baked& baked, const EffectBook& effects) {
    return SceneWriter(script, baked, effects).Write();
}

}   // namespace content::cutscene
