#pragma once

#include <functional>
#include <nlohmann/json.hpp>
#include <string>

namespace content {

using Layout = nlohmann::ordered_json;

/// What layouts refer to.
struct LayoutSources {
    std::function<Layout(const std::string& name)> part;
    std::function<std::string(const std::string& name)> sprite;   // full path; throws when there is none
    std::function<Layout(const std::string& name)> ink;           // [r, g, b]; null when there is none
};

/// Turns a layout, written for people, into a template of the runtime. `docs/interface.md` explains the form:
///
///     {"name": "Close", "box": "top right 72 84 112 112", "use": "IconButton",
///      "with": {"icon": "icon_close"}, "UiGroup": {"alpha": 0.5}, "children": [...]}
///
/// Throws `rt::Error` that names the node.
Layout ExpandLayout(const Layout& source, const LayoutSources& sources);

}   // namespace content
