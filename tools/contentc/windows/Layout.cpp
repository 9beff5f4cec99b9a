/*
 * Expands a layout from its root downwards. For each node `ExpandNode` lets `TakePart` replace a
 * used part, with its values filled in and the node's own keys laid over it. It then turns the
 * short forms of boxes, inks and sprites into what the runtime reads, collects the components and
 * goes on to the children. Parts, sprites and inks come from the callbacks in `LayoutSources`. An
 * error gains the name of each node on its way up, so its message reads like a path.
 */
#include "tools/contentc/windows/Layout.h"

#include <algorithm>
#include <cstdio>
#include <initializer_list>
#include <set>
#include <string_view>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"

namespace content {
namespace {

// An empty key is safe to ask about: `key[0]` is then the closing zero, which is no capital.
bool IsComponent(const std::string& key) {
    return key[0] >= 'A' && key[0] <= 'Z';
}

/// "$words" becomes the value itself, "${season} won" a text with it.
Layout FillIn(const Layout& value, const Layout& values) {
    if (value.is_string()) {
        std::string text = value;
        const auto find = [&](const std::string& name) -> const Layout& {
            const auto found = values.find(name);
            if (found == values.end()) throw rt::Error(rt::Format("no value is called {0}", name));
            return *found;
        };
        // A whole value keeps its type: with `columns` at 4, "$columns" becomes the number 4, not
        // the text "4". It may also be a list or an object. A lone "$" stays as it is.
        if (text.size() > 1 && text[0] == '$' && text[1] != '{') return find(text.substr(1));
        // Inside a text, strings go in bare and other values as JSON: "${n} won" with `n` at 3
        // gives "3 won". The search starts at the front each time, so placeholders inside a
        // filled-in value are filled too.
        for (size_t at; (at = text.find("${")) != std::string::npos;) {
            const size_t end = text.find('}', at);
            const Layout& part = find(text.substr(at + 2, end - at - 2));
            text.replace(at, end - at + 1, part.is_string() ? part.get<std::string>() : part.dump());
        }
        return text;
    }
    if (value.is_array()) {
        Layout filled = Layout::array();
        for (const Layout& entry : value) filled.push_back(FillIn(entry, values));
        return filled;
    }
    if (!value.is_object()) return value;
    Layout filled = Layout::object();
    // Only values are filled in; keys stay as written.
    for (const auto& [key, entry] : value.items()) filled[key] = FillIn(entry, values);
    return filled;
}

// Goes down by one name per step, where a child without a name answers to the part it uses. If
// several share a name, the last one is taken. Children that a child's own `use` will bring cannot
// be reached, because that part is not expanded yet.
Layout* FindChild(Layout& node, const std::string& path) {
    Layout* at = &node;
    for (const std::string& name : rt::Split(path, '/')) {
        Layout* next = nullptr;
        if (at->contains("children"))
            for (Layout& child : (*at)["children"])
                if (child.value("name", child.value("use", "")) == name) next = &child;
        if (!next) return nullptr;
        at = next;
    }
    return at;
}

/// Lays one node over another: values replace, components join field by field, children come behind.
void LayOver(Layout& node, const Layout& over) {
    for (const auto& [key, value] : over.items()) {
        if (key == "children" && node.contains(key)) {
            for (const Layout& child : value) node[key].push_back(child);
        } else if (IsComponent(key) && node.contains(key)) {
            // Null removes the component that a part brought along. Otherwise only the fields
            // given here change; a field that is itself an object is replaced whole.
            if (value.is_null())
                node.erase(key);
            else
                node[key].update(value);
        } else if (key == "wide" && node.contains(key) && value.is_object()) {
            // The same rules hold inside "wide", so a node can change one field of a component
            // there and keep the rest.
            LayOver(node[key], value);
        } else {
            node[key] = value;
        }
    }
}

/// Replaces `use` by the part it names. Parts may use parts.
Layout TakePart(Layout node, const LayoutSources& sources, int depth = 0) {
    if (!node.contains("use")) return node;
    const std::string name = node["use"];
    if (depth > 20) throw rt::Error("part " + name + " uses itself");
    Layout part = sources.part(name);
    Layout values = part.value("with", Layout::object());
    // The part's own `with` lists the values it knows, with their defaults. A value that is not
    // listed there throws, so a misspelt key does not get lost.
    if (node.contains("with")) {
        for (const auto& [key, value] : node["with"].items()) {
            if (!values.contains(key)) throw rt::Error(rt::Format("part {0} has no value {1}", name, key));
            values[key] = value;
        }
    }
    part.erase("with");
    if (part.contains("use")) {   // hands on the values that the inner part knows too
        // A part's `with` also feeds the part that it uses in turn. Only keys that the inner part
        // lists are handed on, as it would throw at others. With `icon` known to both, the inner
        // `with` gets "$icon", which `FillIn` below turns into the value.
        const Layout inner = sources.part(part["use"]).value("with", Layout::object());
        for (const auto& [key, value] : values.items())
            if (inner.contains(key)) part["with"][key] = "$" + key;
    }
    // Values are filled in before the inner part is taken, because that part knows only its own
    // values.
    part = TakePart(FillIn(part, values), sources, depth + 1);

    const Layout change = node.value("change", Layout::object());
    // These keys are used up here. Left in, they would be laid over the part, and `ExpandNode`
    // would copy them into the template.
    for (const char* done : {"use", "with", "change"}) node.erase(done);
    LayOver(part, node);
    // Comes after the node has been laid over, so a path can also lead to children that the node
    // itself has added.
    for (const auto& [path, over] : change.items()) {
        Layout* child = FindChild(part, path);
        if (!child) throw rt::Error(rt::Format("part {0} has no child {1}", name, path));
        LayOver(*child, over);
    }
    return part;
}

/// "fill", "fill 10 20 10 20" (left, top, right, bottom), "top left 72 84 600 132" (inwards from there, then
/// the size), "top 0 84 600 132", "across top 72 72 84 132" (left, right, then inwards and height), "down
/// left 72 84 0 600" (top, bottom, inwards, width).
Layout ReadBox(const std::string& text) {
    // Words may stand anywhere and in any order, while numbers count by their place among the
    // numbers. So "top left 72 84 600 132" and "left top 72 84 600 132" are the same box.
    std::set<std::string> words;
    std::vector<float> numbers;
    for (const std::string& part : rt::Split(text, ' ')) {
        float number = 0;
        if (part.empty()) continue;
        if (rt::TryParse(part, number))
            numbers.push_back(number);
        else
            words.insert(part);
    }
    const auto has = [&](const char* word) { return words.contains(word); };
    const auto number = [&](size_t place) {
        if (place < numbers.size()) return numbers[place];
        throw rt::Error("box \"" + text + "\" has too few numbers");
    };
    // An axis without a word is centred at 0.5. In "top 0 84 600 132" x is thus 0.5 and y is 1.
    const float x = has("left") ? 0 : has("right") ? 1 : 0.5f, y = has("bottom") ? 0 : has("top") ? 1 : 0.5f;
    // Distances are written inwards, so they turn negative from the right and the top: "top right
    // 72 84 112 112" gets the position -72, -84. From the centre they count to the right and up.
    const float inX = x == 1 ? -1 : 1, inY = y == 1 ? -1 : 1;
    const auto made = [](float minX, float minY, float maxX, float maxY, float pivotX, float pivotY,
                         float atX, float atY, float width, float height) {
        return Layout{{"anchorMin", {minX, minY}},
                      {"anchorMax", {maxX, maxY}},
                      {"pivot", {pivotX, pivotY}},
                      {"position", {atX, atY}},
                      {"size", {width, height}}};
    };
    if (has("fill")) {
        // Missing numbers become 0 here instead of throwing, so a plain "fill" has no margins. The
        // size is relative to the parent: "fill 10 20 30 40" gives the position -10, 10 and the
        // size -40, -60.
        numbers.resize(4);
        const float left = numbers[0], top = numbers[1], right = numbers[2], bottom = numbers[3];
        return made(0, 0, 1, 1, 0.5f, 0.5f, (left - right) / 2, (bottom - top) / 2, -left - right,
                    -top - bottom);
    }
    // "across top 72 72 84 132" gives the position 0, -84 and the size -144, 132: the width is
    // what the parent has, less both margins.
    if (has("across"))
        return made(0, y, 1, y, 0.5f, y, (number(0) - number(1)) / 2, inY * number(2), -number(0) - number(1),
                    number(3));
    // "down left 72 84 0 600" gives the position 0, 6 and the size 600, -156. The 6 is half of
    // what the bottom margin has more than the top one.
    if (has("down"))
        return made(x, 0, x, 1, x, 0.5f, inX * number(2), (number(1) - number(0)) / 2, number(3),
                    -number(0) - number(1));
    return made(x, y, x, y, x, y, inX * number(0), inY * number(1), number(2), number(3));
}

/// "Sun", "Night 78%", "#FFC01E".
Layout ReadInk(const std::string& text, const LayoutSources& sources) {
    const std::vector<std::string> words = rt::Split(text, ' ');
    // A named ink goes first; hex digits are tried only when there is none. "#FFC01E" becomes 1,
    // 0.753, 0.118.
    Layout ink = sources.ink(words[0]);
    unsigned r = 0, g = 0, b = 0;
    if (ink.is_null() && std::sscanf(words[0].c_str(), "#%2x%2x%2x", &r, &g, &b) == 3)
        ink = {r / 255.f, g / 255.f, b / 255.f};
    if (ink.is_null()) throw rt::Error("no ink is called " + words[0]);
    float percent = 100;
    // The last sign of the second word is cut off as the percent sign: "Night 78%" ends in 0.78 as
    // its fourth number. Without a second word the ink is opaque.
    if (words.size() > 1 && !rt::TryParse(words[1].substr(0, words[1].size() - 1), percent))
        throw rt::Error("bad ink " + text);
    ink.push_back(percent / 100);
    return ink;
}

// Finds the fields whose text is an ink by their key alone, in any case of letters, so "textColor"
// counts as well.
bool IsInkField(const std::string& key) {
    const std::string lower = rt::ToLower(key);
    static const std::set<std::string> states = {"normal",   "highlighted", "pressed",   "selected",
                                                 "disabled", "shadow",      "background"};
    return lower.find("color") != std::string::npos || lower.find("ink") != std::string::npos ||
           states.contains(lower);
}

Layout ReadFields(const Layout& value, const std::string& key, const LayoutSources& sources) {
    // A text with a slash is already a path and stays as it is, for inks and for sprites.
    const bool isPath = value.is_string() && value.get<std::string>().find('/') != std::string::npos;
    if (value.is_string() && IsInkField(key) && !isPath) return ReadInk(value, sources);
    // The ending fits "sprite" as well as "backSprite". An empty text stays empty and is not
    // looked up.
    if (value.is_string() && key.ends_with("prite") &&
        value.get<std::string>().find('/') == std::string::npos)
        return value.get<std::string>().empty() ? value : Layout(sources.sprite(value));
    if (value.is_array()) {
        // Entries have no key of their own and are read by that of the list. "sprites" has to
        // become "sprite", or its entries would miss the test for the ending above.
        Layout list = Layout::array();
        for (const Layout& entry : value)
            list.push_back(ReadFields(entry, key == "sprites" ? "sprite" : key, sources));
        return list;
    }
    if (!value.is_object()) return value;
    Layout fields = Layout::object();
    for (const auto& [name, field] : value.items()) fields[name] = ReadFields(field, name, sources);
    return fields;
}

bool Contains(std::initializer_list<std::string_view> words, std::string_view word) {
    return std::ranges::count(words, word) > 0;
}

// Looks at the value after `TakePart` has filled it in, so "if": "$icon" drops a child when `icon`
// is empty, null or false. A child without "if" stays.
bool IsWanted(const Layout& node) {
    const auto condition = node.find("if");
    return condition == node.end() || !(condition->is_null() || *condition == false || *condition == "");
}

/// What a node has instead in a wide window, field by field, for `rt::WideForm`:
///
///     "wide": {"box": "top 800 420 1076 1076", "scale": [1.3, 1.3, 1], "GridLayout": {"columns": 4}}
///
/// "room" and "widest" tell from which window on, and how far out; without a box they are for the node's own.
void AddWide(const Layout& node, const Layout& wide, const LayoutSources& sources, Layout& components) {
    Layout form{{"type", "WideForm"}}, values = Layout::array();
    // Flattens objects into dotted names with the value as JSON text: {"GridLayout": {"columns":
    // 4}} becomes the field "GridLayout.columns" with "4". Lists stay whole. It is a std::function
    // because it has to call itself.
    const std::function<void(const std::string&, const Layout&)> add = [&](const auto& field,
                                                                           const auto& value) {
        if (!value.is_object()) return values.push_back({{"field", field}, {"value", value.dump()}});
        for (const auto& [part, inner] : value.items()) add(field + "." + part, inner);
    };
    for (const auto& [key, value] : wide.items()) {
        if (IsComponent(key)) {
            add(key, ReadFields(value, key, sources));
        } else if (key == "scale") {
            add(key, value);
        } else if (key == "room") {
            form[key] = value;
        } else if (key != "box" && key != "widest") {
            throw rt::Error("nothing wide is called " + key);
        }
    }
    const bool isOwnBox = !wide.contains("box") && (wide.contains("room") || wide.contains("widest"));
    if (isOwnBox || wide.contains("box")) {
        // `at` throws when the node has no box of its own; `ExpandNode` turns that into an error
        // with the node's name.
        add("UiBox", ReadBox((isOwnBox ? node : wide).at("box")));
        components.push_back({{"type", "WindowSides"}});
        if (wide.contains("widest")) components.back()["widest"] = wide["widest"];
    }
    form["values"] = values;
    components.push_back(form);
}

/// `hasWideHead`: the page's title and buttons use the window's sides.
Layout ExpandNode(const Layout& source, const LayoutSources& sources, bool hasWideHead) {
    // Taken before the part is expanded, so that an error within `TakePart` can name the node too.
    const std::string name = source.value("name", source.value("use", "?"));
    try {
        const Layout node = TakePart(source, sources);
        Layout result = Layout::object();
        Layout components = Layout::array();
        result["name"] = node.value("name", name);
        // Handed down by value: it holds for this node and all below it, but not for its siblings.
        hasWideHead |= node.value("head", "") == "wide";
        if (node.contains("box")) {
            Layout box{{"type", "UiBox"}};
            box.update(ReadBox(node["box"]));
            components.push_back(box);
        }
        for (const auto& [key, value] : node.items()) {
            if (IsComponent(key)) {
                // A null for a component that the part does not have is still here after
                // `LayOver`, and means nothing.
                if (value.is_null()) continue;
                Layout component{
                    {"type", key.substr(0, key.find('#'))}};   // "Toggle#2": a second one of its kind
                component.update(ReadFields(value, key, sources));
                components.push_back(component);
            } else if (!Contains({"name", "box", "children", "if", "wide", "wideHead", "head"}, key)) {
                // Whatever is neither a component nor listed above goes into the template
                // unchanged.
                result[key] = value;
            }
        }
        // "wideHead" counts only below a wide head, and only if the node has no "wide". So "wide":
        // null turns both off.
        const char* wide = node.contains("wide") || !hasWideHead ? "wide" : "wideHead";
        if (node.contains(wide) && !node[wide].is_null()) AddWide(node, node[wide], sources, components);
        if (!components.empty()) result["components"] = components;
        if (node.contains("children"))
            for (const Layout& child : node["children"])
                if (IsWanted(child)) result["children"].push_back(ExpandNode(child, sources, hasWideHead));
        return result;
    } catch (const rt::Error& error) {
        // `TakePart` and the children throw into this. With "Close" inside "Shop", the message
        // begins with "Shop/Close/".
        throw rt::Error(name + "/" + error.what());
    } catch (const Layout::exception& error) {
        throw rt::Error(name + ": " + error.what());
    }
}

}   // namespace

Layout ExpandLayout(const Layout& source, const LayoutSources& sources) {
    return ExpandNode(source, sources, false);
}

}   // namespace content
