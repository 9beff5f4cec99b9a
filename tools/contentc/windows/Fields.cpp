/*
 * Checks the JSON under `Assets` and `Scenes` against the C++ sources. `Components` first scans
 * all sources with one regular expression and notes classes, their bases, their saved fields and
 * the names they are registered under. `CheckNode` then walks down each tree of nodes and asks
 * `FieldsOf` for the fields of every component, gathered through the bases on the first request.
 * Findings go to `Check::Fail`, and the walk goes on after each.
 */
#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "tools/contentc/frame/Check.h"
#include "tools/contentc/frame/Disk.h"
#include "tools/contentc/windows/Windows.h"

namespace content {
namespace {

using Names = std::set<std::string>;

/// What the sources say of the components: content is made while the game still compiles, so its classes
/// cannot be asked.
class Components {
public:
    explicit Components(const std::string& root) {
        for (const char* folder : {"runtime", "game"})
            for (const std::string& file : ListFiles(root, folder, ""))
                if (file.ends_with(".cpp") || file.ends_with(".h")) Read(root + "/" + file);
    }
    /// None for a component that templates don't know.
    const Names* FieldsOf(const std::string& component) {
        // The answer points into `known`. Entries of a std::map stay where they are when others
        // are added, so `CheckNode` can hold one set while it asks for the next.
        if (!registered.contains(component)) return nullptr;
        Names& all = known[component];
        if (all.empty()) Collect(registered.at(component), all);
        return &all;
    }

private:
    struct Class {
        std::string base;
        bool isDescribed = false;   // else it saves what its base saves
        Names fields, inherited;    // the second are classes
    };

    void Read(const std::string& file) {
        // Groups 1 and 2 are a class and its base, 3 the class whose fields follow, 4 to 6 a
        // field, a link or an inherited class, 7 and 8 a registered class and its name in
        // templates. The branches below count on these numbers, so a new group shifts them.
        static const rt::Regex notes(
            R"~((?:class|struct|using) (\w+)(?: final)? (?:: public|=) (?:\w+::)*(?:\w+<)?(?:\w+::)*(\w+))~"
            R"~(|Fields<(?:\w+::)*(\w+)>& saved\) \{)~"
            R"~(|saved\(\s*"(\w+)"|LINK\((\w+)\)|saved\.Inherit<(?:\w+::)*(\w+)>)~"
            R"~(|Register<(?:\w+::)*(\w+)>\(\s*"(\w+)")~");
        std::string text;
        ReadFile(file, text);
        Class* described = nullptr;
        for (const rt::Regex::Match& match : notes.All(text)) {
            std::vector<std::string> words = match.groups;
            // Fills up to nine words, so that the tests below can read groups that took no part in
            // the match.
            words.resize(9);
            if (!words[1].empty()) {
                if (words[1] != words[2]) classes[words[1]].base = words[2];   // else a singleton of itself
            } else if (!words[3].empty()) {
                // Stays set for the rest of the file: the fields that follow belong to this class
                // until the next head of this kind. Fields before the first head are dropped.
                described = &classes[words[3]];
                described->isDescribed = true;
            } else if (!words[8].empty()) {
                registered[words[8]] = words[7];
            } else if (described) {
                (words[6].empty() ? described->fields : described->inherited)
                    .insert(words[4] + words[5] + words[6]);
            }
        }
    }

    void Collect(const std::string& name, Names& all, int depth = 0) const {
        const auto found = classes.find(name);
        // Classes are known by their bare names, without namespaces, so a chain of bases can come
        // back to itself. The depth ends it.
        if (found == classes.end() || depth > 20) return;
        const Class& type = found->second;
        // A class without a description takes all from its base. One with a description gets only
        // its own fields and those of the classes it inherits by name, not those of its base by
        // itself.
        if (!type.isDescribed) return Collect(type.base, all, depth + 1);
        all.insert(type.fields.begin(), type.fields.end());
        for (const std::string& base : type.inherited) Collect(base, all, depth + 1);
    }

    std::map<std::string, Class> classes;
    std::map<std::string, std::string> registered;   // names in templates, and their classes
    std::map<std::string, Names> known;
};

void CheckNode(Check& check, Components& components, const std::string& file, const std::string& above,
               const nlohmann::json& node) {
    const std::string path = above + node.value("name", "?");
    const auto fail = [&](const std::string& why) { check.Fail(file, 0, {}, path + ": " + why); };
    for (const auto& component : node.value("components", nlohmann::json::array())) {
        const std::string type = component.value("type", "");
        const Names* fields = components.FieldsOf(type);
        if (!fields) {
            fail("no component is called " + type);
            continue;
        }
        for (const auto& [field, value] : component.items())
            if (field != "type" && field != "enabled" && !fields->contains(field))
                fail(rt::Format("{0} has no field {1}", type, field));
        if (type != "WideForm") continue;
        for (const auto& wide : component.value("values", nlohmann::json::array())) {
            const std::vector<std::string> names = rt::Split(wide.value("field", ""), '.');
            const Names* others = components.FieldsOf(names[0]);
            // A wide value such as "GridLayout.columns" needs that component on the same node, and
            // the field in its class. Further parts, as in "A.b.c", are not looked at, and a name
            // without a dot, such as "scale", passes.
            const bool isHere = std::ranges::any_of(
                node["components"], [&](const auto& one) { return one.value("type", "") == names[0]; });
            if (names.size() > 1 && (!isHere || !others || !others->contains(names[1])))
                fail(rt::Format("it has no {0}.{1} that a wide window could change", names[0], names[1]));
        }
    }
    for (const auto& child : node.value("children", nlohmann::json::array()))
        CheckNode(check, components, file, path + "/", child);
}

}   // namespace

void CheckFields(Check& check) {
    Components components(SOURCE_DIR);
    // Parsing without exceptions turns broken JSON into a value that is no object, so such files
    // are passed over, as are those without components or children at the top.
    for (const char* folder : {"Assets", "Scenes"})
        for (const std::string& file : check.List(folder, ".json"))
            if (const auto node = nlohmann::json::parse(check.Read(file), nullptr, false);
                node.is_object() && (node.contains("components") || node.contains("children")))
                CheckNode(check, components, file, "", node);
}

}   // namespace content
