/*
 * Checks how object trees are read from JSON, written back and copied, and how scenes made from
 * such text are loaded and unloaded. Classes list their saved members in Describe and are
 * registered under the name that "type" entries use, which has to happen before Template::Read. A
 * template then yields live objects through Copy. The scene tests install a content reader that
 * makes up the text for a path, and follow the requests through CallTrace as frames pass.
 */
#include <gtest/gtest.h>

#include <map>

#include "runtime/scene/Scene.h"
#include "runtime/scene/Template.h"
#include "tests/TestGame.h"
#include "tests/runtime/scene/CallTrace.h"

using rt::Object;
using rt::Template;

namespace {

// The text names the enumerator; the gap would expose a mix-up of value and position.
enum class Corner { Left, Right = 4 };

struct Lamp {
    rt::Color color;
    rt::Ref<Object> node;
    static void Describe(rt::Fields<Lamp>& saved) {
        saved("color", &Lamp::color);
        saved("node", &Lamp::node);
    }
};

class Target : public rt::Component {
public:
    static void Describe(rt::Fields<Target>& saved) { saved("points", &Target::points); }
    int points = 1;
};

/// One field of every kind.
class Goal : public Target {
public:
    static void Describe(rt::Fields<Goal>& saved) {
        saved.Inherit<Target>();
        saved("open", &Goal::open);
        saved("width", &Goal::width);
        saved("title", &Goal::title);
        saved("corner", &Goal::corner);
        saved("tint", &Goal::tint);
        saved("area", &Goal::area);
        saved("lamps", &Goal::lamps);
        saved("records", &Goal::records);
        saved("years", &Goal::years);
        saved("bar", &Goal::bar);
        saved("other", &Goal::other);
        saved("net", &Goal::net);
        saved("struck", &Goal::struck);
        saved.Method("Strike", &Goal::Strike);
        saved.Method("Reset", &Goal::Reset);
    }
    void Strike(int power) { strikes += power; }
    void Reset() { strikes = 0; }

    bool open = false;
    float width = 7.32f;
    std::string title;
    Corner corner = Corner::Left;
    rt::Color tint;
    rt::Rect area;
    std::vector<Lamp> lamps;
    std::map<std::string, float> records;
    std::map<int, std::string> years;
    rt::Ref<Object> bar;
    rt::Ref<Target> other;
    std::shared_ptr<Template> net;
    std::vector<rt::BoundCall> struck;
    // Left out of Describe, so it is no part of the saved text; it records what the bound calls
    // did.
    int strikes = 0;
};

// Paths start at the node that holds the component: "Bar/Lamp" goes down from Goal, "../.." climbs
// from Lamp back to Goal, and "/" is the root. A component reference finds a matching component on
// that node, and a Goal will do for a Ref<Target>. A bound call without "target" looks on its own
// node; "Goal.Reset" names the class as well.
constexpr const char* goalText = R"({
  "name": "Goal", "layer": 3, "tag": "Home", "position": [1, 2, 3],
  "components": [{
    "type": "Goal", "points": 5, "open": true, "width": 2.44, "title": "Süd", "corner": "Right",
    "tint": [0.5, 0.25, 1, 1], "area": [1, 2, 3, 4],
    "lamps": [{"color": "#FF000080", "node": "Bar/Lamp"}, {}],
    "records": {"Ada": 31.5}, "years": {"2026": "cup"}, "bar": "Bar", "other": "Bar/Lamp",
    "net": "nets/missing.json", "struck": [{"method": "Strike", "argument": 3}, {"target": "Bar/Lamp", "method": "Goal.Reset"}]
  }],
  "children": [{"name": "Bar", "children": [{"name": "Lamp", "active": false,
    "components": [{"type": "Goal", "enabled": false, "bar": "../..", "other": "/"}]}]}]
})";

void RegisterTestClasses() {
    rt::Register<Goal>("Goal");
    rt::Register<Target>("Target");
    rt::Register<Tracer>("Tracer");
}

}   // namespace

TEST(Template, KeepsEveryKindOfField) {
    TestGame game;
    game.ExpectError("nets/missing.json");
    RegisterTestClasses();
    const auto first = Template::Read(goalText, "goal.json");
    // Nothing may get lost on the way through text, so writing the second template has to give the
    // same text again, and copies of both are held against the same values.
    const std::string written = Template::Write(first->Tree());
    const auto second = Template::Read(written, "again.json");
    EXPECT_EQ(Template::Write(second->Tree()), written);
    // Widened to double, 2.44f would print as 2.440000057..., so the writer has to find a short
    // form for floats.
    EXPECT_NE(written.find("\"width\": 2.44,"), std::string::npos);   // as somebody would write it
    EXPECT_EQ(game.Log().Count("nets/missing.json"), 1);              // a missing asset reads as none

    for (const auto& source : {first, second}) {
        const Object& copy = source->Copy();
        const Goal& goal = *copy.Get<Goal>();
        EXPECT_EQ(copy.Name(), "Goal(Clone)");
        EXPECT_EQ(copy.Layer(), 3);
        EXPECT_EQ(copy.Tag(), "Home");
        EXPECT_EQ(copy.Place().Position(), (rt::Vec3{1, 2, 3}));
        EXPECT_EQ(goal.points, 5);
        EXPECT_TRUE(goal.open);
        EXPECT_EQ(goal.width, 2.44f);
        EXPECT_EQ(goal.title, "Süd");
        EXPECT_EQ(goal.corner, Corner::Right);
        EXPECT_EQ(goal.tint, (rt::Color{0.5f, 0.25f, 1, 1}));
        EXPECT_EQ(goal.area, (rt::Rect{1, 2, 3, 4}));
        ASSERT_EQ(goal.lamps.size(), 2u);
        // The text has #FF000080, two hexadecimal digits for each channel with alpha last: 80 is
        // 128, hence 128 / 255.
        EXPECT_EQ(goal.lamps[0].color, (rt::Color{1, 0, 0, 128 / 255.0f}));
        EXPECT_EQ(goal.records, (std::map<std::string, float>{{"Ada", 31.5f}}));
        EXPECT_EQ(goal.years, (std::map<int, std::string>{{2026, "cup"}}));
    }
}

TEST(Template, CopiesDoNotShareReferences) {
    TestGame game;
    game.ExpectError("nets/missing.json");
    RegisterTestClasses();
    const auto source = Template::Read(goalText, "goal.json");
    Object& first = source->Copy();
    Object& second = first.Copy();   // live objects are copied by the same rules
    EXPECT_EQ(second.Name(), "Goal(Clone)(Clone)");
    for (Object* copy : {&first, &second}) {
        Goal& goal = *copy->Get<Goal>();
        Object* lamp = copy->Find("Bar/Lamp");
        // References inside a copy lead to its own nodes. Were they shared, the second round would
        // find objects of the first.
        EXPECT_EQ(goal.bar, copy->Find("Bar"));
        EXPECT_EQ(goal.lamps[0].node, lamp);
        EXPECT_EQ(goal.other, lamp->Get<Target>());
        EXPECT_EQ(lamp->Get<Goal>()->bar, copy);
        EXPECT_EQ(lamp->Get<Goal>()->other, &goal);

        // Set to something other than 0 so that the Reset in `struck` shows. The Strike there is
        // called with 99 but carries a fixed 3, hence 3 strikes on the goal.
        lamp->Get<Goal>()->strikes = 7;
        for (const rt::BoundCall& call : goal.struck) call(99);
        EXPECT_EQ(goal.strikes, 3);   // the fixed argument wins
        EXPECT_EQ(lamp->Get<Goal>()->strikes, 0);
    }
}

TEST(Template, RefusesWhatItDoesNotKnow) {
    struct Case {
        const char* text;
        const char* message;
    };
    // Messages give the file, the path of the node, then the field with its index, as in A/B and
    // lamps[0].node. 3000000000 is refused because a 32-bit int ends at 2147483647.
    const Case cases[] = {
        {"{", "bad.json: [json.exception.parse_error"},
        {"[]", "bad.json: : children: a node expected"},
        {R"({"name": "A", "colour": 1})", "bad.json: A: colour: no such part of a node"},
        {R"({"name": "A", "position": [1, 2]})", "bad.json: A: position: 3 numbers expected, got [1,2]"},
        {R"({"name": "A", "components": [{"type": "Gaol"}]})", "bad.json: A: Gaol: no such component"},
        {R"({"name": "A", "components": [{"type": "Goal", "widht": 1}]})",
         "bad.json: A: Goal.widht: no such field"},
        {R"({"name": "A", "components": [{"type": "Goal", "points": 3000000000}]})",
         "bad.json: A: Goal.points: a smaller number expected, got 3000000000"},
        {R"({"name": "A", "children": [{"name": "B", "components": [{"type": "Goal", "lamps": [{"node": "Glow/Dep"}]}]}]})",
         "bad.json: A/B: Goal.lamps[0].node: no such node, got \"Glow/Dep\""},
        {R"({"name": "A", "components": [{"type": "Goal", "struck": [{"method": "Burst"}]}]})",
         "bad.json: A: Goal.struck[0]: no component on A has a method Burst"},
        {R"({"name": "A", "components": [{"type": "Goal", "bar": "B"}], "children": [{"name": "B"}, {"name": "B"}]})",
         "bad.json: A: Goal.bar: \"B\" is ambiguous: two nodes are named B"},
    };
    TestGame game;
    RegisterTestClasses();
    for (auto [text, message] : cases) {
        SCOPED_TRACE(text);
        try {
            Template::Read(text, "bad.json");
            ADD_FAILURE() << "was taken";
        } catch (const rt::DataError& error) {
            // Compares the beginning only, since the JSON library words the rest of its parse
            // errors itself.
            EXPECT_EQ(std::string(error.what()).substr(0, std::string_view(message).size()), message);
        }
    }
    std::string deep = "{}";
    // Wraps the text 5000 times, from the inside out. Such depth has to end in a DataError and not
    // in an exhausted stack.
    for (int depth = 0; depth < 5000; ++depth) deep = R"({"children": [)" + deep + "]}";
    EXPECT_THROW(Template::Read(deep, "deep.json"), rt::DataError);
}

namespace {

/// Scenes by name, each with two roots that refer to each other.
void OpenScenes() {
    RegisterTestClasses();
    // The path becomes part of `who`, so scene B has the tracers 1B and 2B and the trace shows
    // whose callbacks ran. "one" refers to "two", which comes later in the text, so the reference
    // can be filled in only once both exist.
    rt::SetContentReader([](const std::string& path) -> std::string {
        if (path.find("missing") != std::string::npos) throw rt::DataError(path, "no such file");
        return R"({"children": [
            {"name": "one", "components": [{"type": "Tracer", "who": "1)" +
               path + R"(", "partner": "../two"}]},
            {"name": "two", "components": [{"type": "Tracer", "who": "2)" +
               path + R"("}]}]})";
    });
}

struct DoneTeller {
    // A failed request hands over a null scene, which is told as "nothing".
    void Tell(rt::Scene* const& scene) { CallTrace::Add("done", scene ? scene->Name() : "nothing"); }
};

}   // namespace

TEST(Scenes, ComeCompleteAndInTheOrderOfTheirRequests) {
    TestGame game;
    game.ExpectError("missing");
    OpenScenes();
    DoneTeller teller;
    using Mode = rt::Scenes::Mode;
    const auto load = [&](const char* path) {
        auto request = rt::Scenes::Load(path, Mode::Additive);
        request->WhenDone({&teller, &DoneTeller::Tell});
        return request;
    };
    const auto held = load("A");
    // Held before the first step, A stays at 0.9 and lets B and C overtake it; after Release one
    // step completes it.
    held->Hold();
    load("B");
    load("C");
    EXPECT_EQ(load("missing")->HasFailed(), false);
    EXPECT_EQ(CallTrace::Take(), "");   // never inside the call
    game.Step(2);
    // The failed request is told first. B is complete, up to its "done", before C is created, and
    // the starts of both come after that.
    EXPECT_EQ(
        CallTrace::Take(),
        "done nothing, created 1B, created 2B, enabled 1B, enabled 2B, done B, "
        "created 1C, created 2C, enabled 1C, enabled 2C, done C, start 1B, start 2B, start 1C, start 2C");
    EXPECT_EQ(game.Log().Count("scene missing cannot be loaded"), 1);
    EXPECT_EQ(held->Progress(), 0.9f);
    held->Release();
    game.Step();
    EXPECT_TRUE(held->IsDone());
    EXPECT_EQ(held->Result()->FindRoot("one")->Get<Tracer>()->partner->Name(), "two");
}

TEST(Scenes, UnloadTakesTheOlderCopy) {
    TestGame game;
    OpenScenes();
    using Mode = rt::Scenes::Mode;
    rt::Scenes::LoadNow("Scenes/Match.json", Mode::Additive);
    game.Step();
    // The name is the path without folder and extension. This reference tells later whether the
    // first scene itself ended, which the name cannot, as the new one bears it too.
    const rt::Ref<rt::Scene> old = rt::Scenes::Find("Match");
    rt::Scenes::Unload("Match");
    EXPECT_EQ(rt::Scenes::Find("Match"), nullptr);   // from the request on
    rt::Scenes::LoadNow("Scenes/Match.json", Mode::Additive);
    game.Step();
    EXPECT_FALSE(old);
    ASSERT_NE(rt::Scenes::Find("Match"), nullptr);
    rt::Scenes::Unload("Stadium");
    EXPECT_EQ(game.Log().Count("no scene Stadium to unload"), 1);

    // The only scene: all but persistent objects go, what is requested behind it survives.
    Object::Create("loose");
    Object::Create("kept").Persist();
    // Menu replaces what is open at this point, while Extra, requested after it, is added. That
    // leaves two scenes, and the persistent object adds none to the count.
    rt::Scenes::LoadNow("Menu", Mode::Only);
    rt::Scenes::LoadNow("Extra", Mode::Additive);
    game.Step();
    EXPECT_EQ(rt::Scenes::Count(), 2);
    EXPECT_EQ(rt::Scenes::Active().Name(), "Menu");
    EXPECT_EQ(Object::FindInScenes("loose"), nullptr);
    EXPECT_NE(Object::FindInScenes("kept"), nullptr);
}
