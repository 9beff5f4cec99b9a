/*
 * Reads the effect source into one template per effect and writes them out, with a few fixed
 * materials and the mesh of the tackle mark. Before the colon a line holds a name and how the
 * effect is made: as the mark, like an earlier effect, or from its own layers after the colon.
 * ReadLayer turns a layer into a node, and Dye gives it its colours, both for new layers and when
 * Redyed recolours a copy. DeclareEffects only registers this work; the build runs it later as a
 * single step.
 */
#include "tools/contentc/effects/EffectBook.h"

#include "game/ui/Inks.h"
#include "runtime/core/Text.h"
#include "tools/contentc/cutscenes/Words.h"
#include "tools/contentc/frame/Build.h"

namespace content {
namespace {

const std::string effectSource = "assets/effects.txt";
const std::string effectFolder = "Assets/GameData/Effects/";
// Built from effectFolder, which must stay above: these strings are initialised in the order they
// are written.
const std::string markMesh = effectFolder + "tackle_mark.mesh",
                  markMaterial = effectFolder + "tackle_mark.mat";

// ReadLayer takes the first of these names as the end of a layer's properties, so an ink must not
// share its name with a property word.
const std::map<std::string, Ink> effectInks{
    {"Paper", inks::Paper}, {"Chalk", inks::Chalk},   {"Night", inks::Night},   {"Sun", inks::Sun},
    {"Pitch", inks::Pitch}, {"Flare", inks::Flare},   {"Claret", inks::Claret}, {"Sky", inks::Sky},
    {"Straw", inks::Straw}, {"Orange", inks::Orange}, {"Rose", inks::Rose},     {"Violet", inks::Violet},
    {"Royal", inks::Royal}, {"Teal", inks::Teal},     {"Mint", inks::Mint},     {"Bottle", inks::Bottle},
    {"Stone", inks::Stone}, {"Plum", inks::Plum}};

/// "2" or "2~4".
Node ReadRange(Words& words) {
    // A single number is both front and back, so "2" gives [2, 2] and "2~4" gives [2, 4]. The word
    // is only taken after the check, so that the error can still quote it.
    const std::vector<std::string> ends = rt::Split(words.Peek(), '~');
    const auto least = Words::NumberOf(ends.front()), most = Words::NumberOf(ends.back());
    if (!least || !most) words.Fail("a number or range expected, got \"{0}\"", words.Peek());
    words.Word();
    return {*least, *most};
}

/// The inks with which a line or layer ends.
std::vector<Ink> ReadInks(Words& words) {
    std::vector<Ink> read;
    while (!words.IsOver()) {
        // Words are left here, so End is sure to throw and names the unknown one.
        if (!effectInks.contains(words.Peek())) words.End();
        read.push_back(effectInks.at(words.Word()));
    }
    // Dye reads the first ink without a check and relies on this.
    if (read.empty()) words.Fail("an ink expected");
    return read;
}

// Needs the component's type to be set. A trail fades from the first ink to the second, or to the
// first one's shade when it is alone. For particles with the inks Sun and Sky, startColor is Sun,
// inks holds just Sky, and shades holds those of both.
void Dye(Node& component, const std::vector<Ink>& dyes) {
    component["startColor"] = ToNode(dyes[0].color);
    if (component["type"] == "TrailRenderer") {
        component["endColor"] = ToNode(dyes.size() > 1 ? dyes[1].color : dyes[0].shade);
        return;
    }
    // Both lists start empty, so that dyeing a second time leaves nothing of the old inks.
    component["inks"] = component["shades"] = Node::array();
    for (const Ink& ink : dyes) {
        if (&ink != &dyes[0]) component["inks"].push_back(ToNode(ink.color));
        component["shades"].push_back(ToNode(ink.shade));
    }
}

/// A node with one particle system or trail.
Node ReadLayer(Words words, float seconds) {
    static const std::map<std::string, const char*> numbers{{"rate", "rate"}, {"cone", "cone"},
                                                            {"ring", "ring"}, {"drag", "drag"},
                                                            {"fall", "fall"}, {"grow", "grow"}};
    static const std::map<std::string, std::pair<const char*, Node>> switches{
        {"flat", {"isFlat", true}},
        {"flutter", {"flutters", true}},
        {"loop", {"loops", true}},
        {"left", {"space", "Left"}},
        {"screen", {"space", "Screen"}}};
    static const std::map<std::string, const char*> shapes{{"plate", "Plate"}, {"shard", "Shard"},
                                                           {"dot", "Dot"},     {"ring", "Ring"},
                                                           {"star", "Star"},   {"streak", "Streak"}};
    // The first word gives the node its name and also decides the kind of component.
    Node layer{{"name", words.Peek()}}, component;
    // A ribbon is followed by two bare numbers, its width and then its time. It gets no duration
    // from the effect.
    if (words.Has("ribbon")) {
        component = {{"type", "TrailRenderer"}, {"startWidth", words.Number()}};
        component["time"] = words.Number();
    } else {
        if (!shapes.contains(words.Peek())) words.Fail("unknown shape \"{0}\"", words.Peek());
        component = {{"type", "ParticleSystem"}, {"shape", shapes.at(words.Word())}, {"duration", seconds}};
    }
    // Properties may come in any order up to the first ink. A layer that ends without one fails in
    // Peek. The first word is already gone, so "ring ring 2" is the shape Ring with its ring set
    // to 2. "x12" makes a burst of 12. "high" lifts particles within their component but moves the
    // whole node of a ribbon, which keeps that layer off the root in ReadEffect.
    while (!effectInks.contains(words.Peek())) {
        const std::string word = words.Word();
        if (word == "speed" || word == "life" || word == "size")
            component[word] = ReadRange(words);
        else if (numbers.contains(word))
            component[numbers.at(word)] = words.Number();
        else if (switches.contains(word))
            component[switches.at(word).first] = switches.at(word).second;
        else if (word == "high" && component.contains("shape"))
            component["lift"] = words.Number();
        else if (word == "high")
            layer["position"] = {0, words.Number(), 0};
        else if (const auto count = Words::NumberOf(word.substr(1)); word[0] == 'x' && count)
            component["burst"] = static_cast<int>(*count);
        else
            words.Fail("unknown word \"{0}\"", word);
    }
    Dye(component, ReadInks(words));
    layer["components"].push_back(std::move(component));
    return layer;
}

// The child's name and the component's `mark` value are the same word and must change together.
Node TackleMark() {
    Node mark = MeshNode("mark", markMesh, markMaterial);
    // TornGrass builds its strips upright in x and y; the quarter turn lays them down.
    mark["rotation"] = {90, 0, 0};   // its y runs along the ground
    // The scale of 0.01 along y leaves about 1 cm of the strips' length.
    mark["scale"] = {1, 0.01, 1};
    return {{"components", Node::array({{{"type", "EffectTackle"}, {"mark", "mark"}}})},
            {"children", Node::array({std::move(mark)})}};
}

/// Three torn strips, 1 m long.
rt::MeshData TornGrass() {
    MeshBuilder form;
    form.color = inks::PitchShadow;
    // Each row is x, lower end, upper end and half width. The side corners sit at 80% and 70% of
    // the length, which makes the strips uneven: the first runs from 0 to 1.1 with its corners at
    // 0.88 and 0.77.
    for (const auto& [x, from, to, half] :
         {rt::Vec4{0, 0, 1.1f, .07f}, {-.15f, .2f, .95f, .04f}, {.13f, .35f, 1.05f, .035f}})
        form.Quad({x, from, 0}, {x - half, rt::Lerp(from, to, .8f), 0}, {x, to, 0},
                  {x + half, rt::Lerp(from, to, .7f), 0});
    return form.Finish();
}

/// The first layer lies on the root, where code looks for it, unless it has a height of its own.
Node ReadEffect(Words& head, const std::string& layers) {
    const float seconds = head.Number();
    const bool follows = head.Has("follow");
    head.End();
    Node effect = Node::object();
    for (const std::string& text : rt::Split(layers, '+')) {
        Node layer = ReadLayer(Words(text, effectSource, head.Line()), seconds);
        // Only the first layer finds the effect empty. If it has a position it becomes a child,
        // and so do all that follow, which leaves the root without a layer.
        if (effect.empty() && !layer.contains("position"))
            effect = std::move(layer);
        else
            effect["children"].push_back(std::move(layer));
    }
    // Goes on the root in both cases, after the layer's component if there is one.
    if (follows) effect["components"].push_back({{"type", "EffectFollowTarget"}});
    return effect;
}

/// Its first layer takes the new inks, and so does each that had the same first ink.
Node Redyed(Node effect, const std::vector<Ink>& dyes) {
    // These point into the effect, so no node or component may be added until the dyeing is done.
    std::vector<Node*> components;
    if (effect.contains("components")) components.push_back(&effect["components"][0]);
    if (effect.contains("children"))
        for (Node& child : effect["children"]) components.push_back(&child["components"][0]);
    // Drops components without colour, such as the follow component that comes first on a root
    // without a layer.
    std::erase_if(components, [](const Node* component) { return !component->contains("startColor"); });
    // A copy, because dyeing the first component overwrites the colour the others are compared
    // with. It throws when nothing with a colour is left.
    const Node first = components.at(0)->at("startColor");
    for (Node* component : components)
        if (component->at("startColor") == first) Dye(*component, dyes);
    return effect;
}

}   // namespace

EffectBook ReadEffectBook(Job& job) {
    EffectBook book;
    for (const auto& [text, number] : LinesOf(job.Read(effectSource))) {
        const size_t colon = text.find(':');
        Words head(text.substr(0, colon), effectSource, number);
        const std::string name = head.Word();
        Node effect;
        if (head.Has("mark")) {
            effect = TackleMark();
        } else if (head.Has("like")) {
            // The book holds only the lines above, so an effect must come after the one it is
            // like, and circles cannot arise.
            if (!book.contains(head.Peek())) head.Fail("unknown effect \"{0}\"", head.Peek());
            // Copied, so that new inks leave the model as it was. Without inks the copy keeps the
            // old ones.
            effect = book.at(head.Word());
            if (!head.IsOver()) effect = Redyed(std::move(effect), ReadInks(head));
        } else {
            effect = ReadEffect(head, colon == text.npos ? "" : text.substr(colon + 1));
        }
        // Replaces the name that a root layer took from its first word.
        effect["name"] = name;
        if (!book.emplace(name, std::move(effect)).second) head.Fail("second effect \"{0}\"", name);
    }
    return book;
}

void DeclareEffects(Build& build) {
    // One step for the whole book, so a change to any line writes every effect again.
    build.Add("book", "", [](Job& job) {
        for (const auto& [name, effect] : ReadEffectBook(job))
            WriteTemplate(job, effectFolder + name + ".json", effect);
        for (const auto& [ending, ink] : {std::pair{"", inks::Sky},
                                          {"_fire", inks::Orange},
                                          {"_green", inks::Mint},
                                          {"_purple", inks::Violet},
                                          {"_yellow", inks::Sun}})
            WriteMaterial(
                job,
                rt::Format("Assets/Models/player/Materials/match_skill/new_uniform_match_skill{0}.mat",
                           ending),
                {{"shader", "Cutscene/Skill"}, {"values", {{"_Color", ToNode(ink.color)}}}});
        WriteMaterial(job, effectFolder + "ArtResources/Effects/Materials/AboutVFXGhostTrail.mat",
                      {{"shader", "Cutscene/Ghost"}});
        WriteMesh(job, markMesh, TornGrass());
        WriteMaterial(job, markMaterial, {{"shader", "Cutscene/Backdrop"}, {"queue", 1400}});
    });
}

}   // namespace content
