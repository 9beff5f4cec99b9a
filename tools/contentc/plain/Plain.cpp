/*
 * Registers jobs that bring files to the output with their contents unchanged. The remote values
 * are checked against the flags first, and the splash file gets a fixed line.
 */
#include <utility>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "tools/contentc/frame/Build.h"

// Sources that ship as they are.

namespace content {

void DeclarePlainFiles(Build& build) {
    constexpr std::pair<const char*, const char*> files[] = {
        {"assets/fonts/FontConfig.asset", "Assets/GameData/Font/FontConfig.asset"},
        {"assets/fonts/FontTMPConfig.asset", "Assets/GameData/Font/FontTMPConfig.asset"},
    };
    for (const auto& [source, path] : files)
        build.Add(path, "", [source = source, path = path](Job& job) { job.Write(path, job.Read(source)); });
    for (const std::string& source : build.Sources().List("assets/clips/", ".clip"))
        build.Add(source, "", [source](Job& job) {
            // assets/clips/run.clip goes to Assets/GameData/Clips/run.clip.
            job.Write("Assets/GameData/Clips/" + source.substr(std::string_view("assets/clips/").size()),
                      job.Read(source));
        });
    build.Add("remote values", "", [](Job& job) {
        const std::string source = "assets/remote_values.txt", text = job.Read(source),
                          flags = job.Read("game/remoteconfig/flags.txt");
        // Counts skipped lines too, so the error names the row as it is in the file.
        size_t row = 0;
        for (const std::string& line : rt::Split(text, '\n')) {
            ++row;
            if (line.empty() || line.starts_with('#')) continue;
            const std::string key = line.substr(0, line.find('='));
            // With the space in front and the equals sign behind, only a whole name fits: speed is
            // not found in " maxspeed =".
            if (flags.find(" " + key + " =") == std::string::npos)
                throw rt::DataError(source, row, {}, "flags.txt has no " + key);
        }
        job.Write("data/remote_values.txt", text);
    });
    build.Add("splash", "", [](Job& job) {
        job.Write("data/splash.dat", "The start scene opens as soon as this file has been copied.\n");
    });
}

}   // namespace content
