/*
 * Writes templates for the balls and for the trails that can be drawn behind them. The balls share
 * one mesh and differ in name and material; the trails are templates of their own, with either one
 * ribbon or a pair. TrailNode builds the ribbons for both, so a change there shows in balls and
 * trails alike.
 */
#include "game/foundation/Layers.h"
#include "game/ui/Inks.h"
#include "runtime/core/Format.h"
#include "tools/contentc/models/Models.h"
#include "tools/contentc/players/Players.h"

namespace content {

// The ribbon has its given width and the tongue's ink where it starts, and goes over to the tail's
// ink at its end.
static Node TrailNode(const std::string& name, const Ink& tongue, const Ink& tail, float width) {
    const Node trail = {{"type", "TrailRenderer"},
                        {"time", 0.35},
                        {"startWidth", width},
                        {"startColor", ToNode(tongue.color)},
                        {"endColor", ToNode(tail.color)}};
    return {{"name", name}, {"components", Node::array({trail})}};
}

void WriteBalls(Job& job) {
    // The smaller radius goes to the collider, the larger one to the mesh.
    constexpr float radius = 0.11f, shownRadius = 0.125f;   // a little larger than it plays
    MeshBuilder sphere;
    sphere.Ball({}, {shownRadius, shownRadius, shownRadius}, 20);
    const std::string mesh = WriteMesh(job, "Assets/Models/ball/ball.mesh", sphere.Finish());

    // By the end of the template's name: the ink of the twelve plates.
    using namespace inks;
    const std::pair<const char*, Ink> balls[] = {
        {"21001", Night},        {"_trail", Night},       {"_continental", Night}, {"_england", Plum},
        {"_spain", Claret},      {"_italy", Royal},       {"_france", Violet},     {"_german", Night},
        {"_leaguecup1", Flare},  {"_leaguecup2", Bottle}, {"_championcup", Royal}, {"_worldcup", Claret},
        {"_worldcup2026", Teal}, {"_europeancup", Royal}, {"_americacup", Flare},  {"_olympic", Violet}};
    for (const auto& [ending, plates] : balls) {
        // 21001 becomes ball21001 and _spain becomes ball_spain; material and template are both
        // named so.
        const std::string name = rt::Format("ball{0}", ending);
        const std::string material =
            WriteMaterial(job, "Assets/Models/ball/" + name + ".mat",
                          {{"shader", "Pz/Ball"}, {"values", {{"_Color", ToNode(plates.color)}}}});
        Node ball = MeshNode(name, mesh, material);
        ball["layer"] = Common::Layers::Number(Common::Layers::Ball);
        ball["tag"] = "Ball";
        // A reference, so what is pushed below goes into `ball` itself.
        Node& components = ball["components"];
        components.push_back({{"type", "RigidBody"},
                              {"isKinematic", true},
                              {"isContinuous", true},
                              {"mass", 0.43},
                              {"drag", 0.2},
                              {"angularDrag", 0.8}});
        components.push_back({{"type", "SphereCollider"}, {"radius", radius}, {"bounciness", 0.6}});
        // originTrail is the name of the child added below; change both together.
        components.push_back({{"type", "Ball"}, {"originTrail", "trail"}});
        components.push_back({{"type", "CastPlaneShadow"}});
        components.push_back({{"type", "SmoothEdges"}, {"capsules", Node::array({Node{{"radius", 0.14}}})}});
        ball["children"] = Node::array({TrailNode("trail", Chalk, Paper, 0.16f)});
        WriteTemplate(job, "Assets/GameData/GameItem/" + name + ".json", ball);
    }
    struct Trail {
        int id;
        Ink tongue, tail;
        bool isTwin = false;   // a ribbon to either side of the ball, which twist as it spins
    };
    // The first entry names its type, which settles the type of the list; the bare braces after it
    // could not.
    for (const Trail& trail : {Trail{23001, Chalk, Sky},
                               {23018, Sun, Flare},
                               {23019, Chalk, Violet},
                               {23020, Mint, Teal},
                               {23021, Flare, Night},
                               {23022, Rose, Claret, true},
                               {23023, Sky, Royal, true},
                               {23024, Sun, Violet, true}}) {
        const std::string name = rt::Format("balltrail{0}", trail.id);
        Node ribbons = Node::array();
        // Built for single trails too, but used only for twins: the left ribbon at x = -0.09, the
        // right one at 0.09.
        for (const float side : {-1.f, 1.f}) {
            ribbons.push_back(TrailNode(side < 0 ? "left" : "right", trail.tongue, trail.tail, 0.09f));
            ribbons.back()["position"] = {side * 0.09f, 0, 0};
        }
        // A twin's root has no ribbon of its own, only the two children; a single trail is the
        // root itself and wider, 0.2 against 0.09.
        WriteTemplate(job, "Assets/GameData/GameItem/" + name + ".json",
                      trail.isTwin ? Node{{"name", name}, {"children", ribbons}}
                                   : TrailNode(name, trail.tongue, trail.tail, 0.2f));
    }
}

}   // namespace content
