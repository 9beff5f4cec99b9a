/*
 * Declares one job for each layout under the folders in `places`, which writes the template to the
 * matching target. The job reads the inks, gives `ExpandLayout` callbacks that look up parts,
 * sprites and inks through the same `Job`, and writes the result as JSON. Errors leave it as
 * `rt::DataError` with the name of a file.
 */
#include "tools/contentc/windows/Windows.h"

#include <map>

#include "runtime/core/Error.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/windows/Layout.h"

namespace content {
namespace {

/// Folder of the sources and where they ship.
struct Place {
    const char* source;
    const char* target;
};
constexpr Place places[] = {
    {"assets/ui/windows/", "Assets/GameData/UI/Windows/"},
    {"assets/ui/game/", "Assets/GameData/"},
    {"assets/ui/scenes/", "Scenes/"},
    {"assets/ui/cards/", "Assets/UI/CardCollection/"},
};

Layout ReadLayout(Job& job, const std::string& file) try {
    // The last two arguments make the parser throw on bad JSON and skip comments in it.
    return Layout::parse(job.Read(file), nullptr, true, true);
} catch (const Layout::exception& error) {
    throw rt::DataError(file, error.what());
}

std::string FindSprite(Job& job, const std::string& name) {
    // Sprites are looked up in the built atlases, not in the sources. The first atlas that has the
    // name wins.
    for (const std::string& atlas : job.ListBuilt("Assets/GameData/SpriteAtlas", ".spriteatlas"))
        if (Layout::parse(job.ReadBuilt(atlas))["sprites"].contains(name)) return atlas + "#" + name;
    throw rt::Error("no sprite is called " + name);
}

void BuildLayout(Job& job, const std::string& file, const std::string& target) {
    const Layout inks = ReadLayout(job, "assets/ui/inks.json");
    const LayoutSources sources{
        [&](const std::string& name) { return ReadLayout(job, "assets/ui/parts/" + name + ".json"); },
        [&](const std::string& name) { return FindSprite(job, name); },
        [&](const std::string& name) -> Layout {
            if (!inks.contains(name)) return nullptr;
            // The shift binds tighter than the `&`: "FFC01E" gives 255, 192 and 30 before the
            // division.
            const unsigned long rgb = std::stoul(inks[name].get<std::string>(), nullptr, 16);
            return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255};
        }};
    try {
        job.Write(target, ExpandLayout(ReadLayout(job, file), sources).dump(1) + "\n");
    } catch (const rt::DataError&) {
        // Already names its file, so it goes on unchanged; the branch below adds the layout's.
        throw;
    } catch (const rt::Error& error) {
        throw rt::DataError(file, error.what());
    }
}

}   // namespace

void DeclareWindows(Build& build) {
    for (const Place& place : places)
        for (const std::string& file : build.Sources().List(place.source, ".json")) {
            const size_t start = std::string_view(place.source).size();
            // "assets/ui/cards/Gold.json" has 16 signs of folder, which leaves "Gold". Subfolders
            // stay in the path.
            const std::string path = file.substr(start, file.size() - start - 5);   // without ".json"
            const std::string target = place.target + path + ".json";
            // The job holds copies of both paths, so it does not depend on the variables of this
            // loop.
            build.Add(target, "", [file, target](Job& job) { BuildLayout(job, file, target); });
        }
}

}   // namespace content
