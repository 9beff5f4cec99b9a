#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace content {

/// One step of the build: reads sources, writes files of the shipped tree.
///
/// What it reads and writes through this class is noted, so the next build repeats the step only when one of
/// those files, its recipe or its code has changed. Steps of one kind run side by side on several threads.
class Job {
public:
    Job(const std::string& sourceRoot, const std::string& outputRoot);

    /// From the repository root: "assets/sounds/ball.txt". A missing file throws `rt::DataError`.
    std::string Read(const std::string& source);
    bool Exists(const std::string& source);
    /// All files below a folder that end like this, sorted. Files that come or go later repeat the step.
    std::vector<std::string> List(const std::string& folder, std::string_view ending = {});

    /// What an earlier kind has written, by its path in the shipped tree.
    std::string ReadBuilt(const std::string& path);
    std::vector<std::string> ListBuilt(const std::string& folder, std::string_view ending = {});

    /// Path in the shipped tree: "Assets/GameData/Sound/Simple/tap.wav". The file is left alone when its
    /// content is the same. Two steps may not write one path.
    void Write(const std::string& path, std::string_view content);

    /// For what a plain default stands in for, or nobody has translated. `contentc --final` refuses them.
    void Warn(std::string_view file, std::string_view text);

private:
    friend class Build;

    bool IsInputUnchanged(const std::string& input, const std::string& digest) const;

    const std::string& sourceRoot;
    const std::string& outputRoot;
    std::map<std::string, std::string> inputs;   // what was read, and its digest
    std::map<std::string, uint64_t> outputs;     // path and size
    std::vector<std::string> warnings;
};

}   // namespace content
