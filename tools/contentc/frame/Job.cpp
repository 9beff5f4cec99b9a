/*
 * Carries out a step's reads and writes and notes them for the next build. A read notes a key,
 * made of a word, a blank and a path, with the digest of what was found. `IsInputUnchanged` takes
 * such a key apart again, so the words written here and those tested there must agree.
 */
#include "tools/contentc/frame/Job.h"

#include "runtime/core/Error.h"
#include "tools/contentc/frame/Disk.h"

namespace content {

namespace {

std::string DigestOfList(const std::vector<std::string>& files) {
    std::string names;
    // The line break keeps "ab", "c" apart from "a", "bc". Names alone count: a change within a
    // listed file shows only if the step also reads it.
    for (const std::string& file : files) names += file + '\n';
    return Digest(names);
}

std::string ReadFrom(const std::string& root, const std::string& path) {
    std::string content;
    if (!ReadFile(root + "/" + path, content)) throw rt::DataError(path, "no such file");
    return content;
}

}   // namespace

Job::Job(const std::string& sourceRoot, const std::string& outputRoot)
    : sourceRoot(sourceRoot), outputRoot(outputRoot) {}

std::string Job::Read(const std::string& source) {
    std::string content = ReadFrom(sourceRoot, source);
    inputs["source " + source] = Digest(content);
    return content;
}

bool Job::Exists(const std::string& source) {
    const std::string digest = DigestOfFile(sourceRoot + "/" + source);
    // A missing file is noted with an empty digest, so the step repeats once the file appears.
    inputs["source " + source] = digest;
    return !digest.empty();
}

std::vector<std::string> Job::List(const std::string& folder, std::string_view ending) {
    auto files = ListFiles(sourceRoot, folder, ending);
    inputs["sources " + folder + "|" + std::string(ending)] = DigestOfList(files);
    return files;
}

std::string Job::ReadBuilt(const std::string& path) {
    std::string content = ReadFrom(outputRoot, path);
    inputs["built " + path] = Digest(content);
    return content;
}

std::vector<std::string> Job::ListBuilt(const std::string& folder, std::string_view ending) {
    auto files = ListFiles(outputRoot, folder, ending);
    inputs["builts " + folder + "|" + std::string(ending)] = DigestOfList(files);
    return files;
}

// The word's start picks the root, and a final "s" tells a list from a file. "sources
// assets/sounds|.txt" lists the .txt files below assets/sounds in the source root and compares the
// digest of their names; "built a.png" digests that one file in the output root.
bool Job::IsInputUnchanged(const std::string& input, const std::string& digest) const {
    const size_t blank = input.find(' ');
    const std::string kind = input.substr(0, blank);
    const std::string what = input.substr(blank + 1);
    const std::string& root = kind.starts_with("source") ? sourceRoot : outputRoot;
    if (!kind.ends_with("s")) return DigestOfFile(root + "/" + what) == digest;
    const size_t bar = what.rfind('|');
    return DigestOfList(ListFiles(root, what.substr(0, bar), what.substr(bar + 1))) == digest;
}

void Job::Write(const std::string& path, std::string_view content) {
    WriteFile(outputRoot + "/" + path, content);
    // Noted even when the file on disk was left alone, since it is still this step's output.
    outputs[path] = content.size();
}

void Job::Warn(std::string_view file, std::string_view text) {
    warnings.push_back(std::string(file) + ": " + std::string(text));
}

}   // namespace content
