/*
 * Works in two stages. While the build is declared, the list of bundles is read, the built files
 * are shared out among them, and one job is added for each bundle and one for the lists. The jobs
 * then read the built files, pack them in memory and write the results, each from its own copy of
 * the sharing.
 */
#include <zip.h>

#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <set>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "tools/contentc/frame/Build.h"

// Packs the tree into bundles and writes the two lists by which the game finds its assets.

namespace content {

namespace {

// The game adds and strips this ending
const std::string ending = ".package";

struct Bundle {
    std::string name;
    bool isOnDemand = false;
    // Beginnings come from the list file; ShareOut fills the paths.
    std::vector<std::string> beginnings;
    std::vector<std::string> paths;

    std::string File() const { return (isOnDemand ? "packs/" : "bundles/") + name + ending; }
};

// "hud on_demand: Assets/UI Scenes/hud" gives the bundle hud, on demand, with two beginnings. The
// order of the lines is kept, since ShareOut depends on it.
std::vector<Bundle> ReadList(const std::string& file, const std::string& text) {
    std::vector<Bundle> bundles;
    size_t row = 0;
    for (const std::string& line : rt::Split(text, '\n')) {
        // Empty lines and remarks count too, so an error names the true row of the file.
        ++row;
        if (line.empty() || line[0] == '#') continue;
        const size_t colon = line.find(": ");
        const auto head = rt::Split(line.substr(0, colon), ' ');
        const bool isOnDemand = head.size() == 2 && head[1] == "on_demand";
        // A second word other than on_demand is an error, not a part of the name. The test also
        // stands before the line is cut behind the colon, which must exist by then.
        if (colon == std::string::npos || head.size() != (isOnDemand ? 2u : 1u))
            throw rt::DataError(file, row, "", "expected NAME [on_demand]: PATH ...");
        bundles.push_back({head[0], isOnDemand, rt::Split(line.substr(colon + 2), ' '), {}});
    }
    return bundles;
}

void ShareOut(std::vector<Bundle>& bundles, const std::vector<std::string>& paths) {
    for (const std::string& path : paths) {
        const auto holds = [&path](const Bundle& bundle) {
            return std::any_of(bundle.beginnings.begin(), bundle.beginnings.end(),
                               [&path](const std::string& beginning) { return path.starts_with(beginning); });
        };
        // The first bundle that fits gets the file, so a narrow beginning must stand above a wider
        // one: "Assets/UI/Shop" below "Assets/UI" would get nothing. A path that fits nowhere goes
        // into no bundle.
        const auto found = std::find_if(bundles.begin(), bundles.end(), holds);
        if (found != bundles.end()) found->paths.push_back(path);
    }
    // A pack arrives even while nobody has drawn its content, or its screens would show a loading mark for
    // ever
    std::erase_if(bundles, [](const Bundle& bundle) { return bundle.paths.empty() && !bundle.isOnDemand; });
}

[[noreturn]] void Fail(const Bundle& bundle, zip* archive) {
    throw rt::DataError(bundle.File(), zip_strerror(archive));
}

/// A zip with the same bytes on every run. Sounds and pictures are stored as they are: packing gains nothing.
std::string Pack(const Bundle& bundle, const std::vector<std::pair<std::string, std::string>>& files) {
    zip_source_t* result = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    // Closing the archive gives up its hold on the buffer. This second hold keeps the bytes
    // readable afterwards, and the owner below releases it, also when an exception leaves the
    // function.
    zip_source_keep(result);
    const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> owner(result, zip_source_free);
    zip* archive = zip_open_from_source(result, ZIP_TRUNCATE, nullptr);
    for (const auto& [path, content] : files) {
        // The 0 means that libzip neither copies nor frees the content, so the files must live
        // until zip_close has read them.
        zip_source_t* source = zip_source_buffer(archive, content.data(), content.size(), 0);
        const int64_t place = zip_file_add(archive, path.c_str(), source, ZIP_FL_ENC_UTF_8);
        if (place < 0) Fail(bundle, archive);
        const bool isPacked = path.ends_with(".wav") || path.ends_with(".png") || path.ends_with(".ttf");
        zip_set_file_compression(archive, uint64_t(place), isPacked ? ZIP_CM_STORE : ZIP_CM_DEFLATE, 6);
        // Without a fixed date each run would write its own time into the zip. The date is packed
        // as month times 32 plus day, with years counted from 1980: 32 + 1 is 0x21.
        zip_file_set_dostime(archive, uint64_t(place), 0, 0x21, 0);   // 1 January 1980
    }
    // The packing itself happens here, so errors of reading or compressing can show up only now.
    if (zip_close(archive) != 0) Fail(bundle, archive);

    zip_stat_t info;
    zip_source_stat(result, &info);
    std::string bytes(info.size, '\0');
    zip_source_open(result);
    zip_source_read(result, bytes.data(), bytes.size());
    zip_source_close(result);
    return bytes;
}

/// Bundles whose assets are named in the templates and scenes of this one.
std::set<std::string> DependenciesOf(const Bundle& bundle, const std::string& text,
                                     const std::map<std::string, std::string>& bundleOf) {
    // A set, so a bundle named many times is listed once, and in a fixed order.
    std::set<std::string> found;
    // Walks from one quoted text to the next: {"icon": "Assets/a.png"} looks up icon, then
    // Assets/a.png. Only a text that is a whole path counts.
    for (size_t open = text.find('"'); open != std::string::npos; open = text.find('"', open)) {
        const size_t close = text.find('"', ++open);
        if (close == std::string::npos) break;
        const auto named = bundleOf.find(text.substr(open, close - open));
        if (named != bundleOf.end() && named->second != bundle.name) found.insert(named->second + ending);
        open = close + 1;
    }
    return found;
}

void WriteManifests(Job& job, const std::vector<Bundle>& bundles) {
    // The copies of places make remote and needs objects from the start, so they are written as {}
    // and not as null when nothing is added.
    nlohmann::json names = nlohmann::json::array(), places = nlohmann::json::object(), remote = places,
                   needs = places;
    std::map<std::string, std::string> bundleOf;
    for (const Bundle& bundle : bundles) {
        // The place of the name in the list, by which the other tables refer to the bundle.
        const size_t index = names.size();
        names.push_back(bundle.name);
        if (bundle.isOnDemand) remote[std::to_string(index)] = 2;
        for (const std::string& path : bundle.paths) {
            places[path] = index;
            bundleOf[path] = bundle.name;
        }
    }
    // A second pass, because a bundle may need one that stands further down, and bundleOf must
    // know every path first.
    for (const Bundle& bundle : bundles) {
        std::set<std::string> found;
        for (const std::string& path : bundle.paths)
            if (path.ends_with(".json")) found.merge(DependenciesOf(bundle, job.ReadBuilt(path), bundleOf));
        // A bundle that needs nothing still gets its entry, an empty list.
        needs[bundle.name + ending] = found;
    }
    const nlohmann::json assets = {{"bundles", names},
                                   {"rest2Bundle", places},
                                   {"external", nlohmann::json::array()},
                                   {"remote", remote}};
    job.Write("bundles/bundleinfo" + ending,
              Pack({"bundleinfo"}, {{"Assets/Manifest.asset", assets.dump(1)}}));
    job.Write("bundles/bundles", Pack({"bundles"}, {{"AssetBundleManifest", needs.dump(1)}}));
}

}   // namespace

void DeclareBundles(Build& build) {
    const std::string list = "assets/bundles.txt";
    std::vector<Bundle> bundles = ReadList(list, build.Sources().Read(list));
    std::vector<std::string> paths;
    for (const char* folder : {"Assets", "Scenes", "TimeLineResources"})
        for (std::string& path : build.Sources().ListBuilt(folder)) paths.push_back(std::move(path));
    ShareOut(bundles, paths);

    std::string everything;
    for (const Bundle& bundle : bundles) {
        std::string recipe;
        for (const std::string& path : bundle.paths) recipe += path + '\n';
        // Holds the file name as well as the paths, so a bundle that becomes on demand changes the
        // recipe of the lists, even with the same content.
        everything += bundle.File() + '\n' + recipe;
        // The job has its own copy, as the list of bundles belongs to this function and ends with
        // it.
        build.Add(bundle.name, recipe, [bundle](Job& job) {
            std::vector<std::pair<std::string, std::string>> files;
            for (const std::string& path : bundle.paths) files.emplace_back(path, job.ReadBuilt(path));
            // Only a pack on demand can be empty here; ShareOut has removed the other empty
            // bundles.
            if (files.empty()) files.emplace_back("nothing yet", "");   // a zip needs one
            job.Write(bundle.File(), Pack(bundle, files));
        });
    }
    build.Add("lists", everything, [bundles](Job& job) { WriteManifests(job, bundles); });
}

}   // namespace content
