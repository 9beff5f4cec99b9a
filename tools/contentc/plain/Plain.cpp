#include <utility>

#include "tools/contentc/frame/Build.h"

// Sources that ship as they are.

namespace content {

void DeclarePlainFiles(Build& build) {
    constexpr std::pair<const char*, const char*> files[] = {
        {"assets/remote_values.txt", "data/remote_values.txt"},
        {"assets/fonts/FontConfig.asset", "Assets/GameData/Font/FontConfig.asset"},
        {"assets/fonts/FontTMPConfig.asset", "Assets/GameData/Font/FontTMPConfig.asset"},
    };
    for (const auto& [source, path] : files)
        build.Add(path, "", [source = source, path = path](Job& job) { job.Write(path, job.Read(source)); });
    for (const std::string& source : build.Sources().List("assets/clips/", ".clip"))
        build.Add(source, "", [source](Job& job) {
            job.Write("Assets/GameData/Clips/" + source.substr(std::string_view("assets/clips/").size()),
                      job.Read(source));
        });
    build.Add("splash", "", [](Job& job) {
        job.Write("data/splash.dat", "The start scene opens as soon as this file has been copied.\n");
    });
}

}   // namespace content
