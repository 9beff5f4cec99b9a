/*
 * Follows quoted includes from a kind's folder as far as they lead and digests all that it meets.
 * Files are parsed once and kept, so kinds that share a library share the work.
 */
#include "tools/contentc/frame/Code.h"

#include <set>

#include "tools/contentc/frame/Disk.h"

namespace content {

const Code::File& Code::Read(const std::string& path) {
    const auto [place, isNew] = files.try_emplace(path);
    File& file = place->second;
    std::string text;
    // The entry exists before the file is read, so a path without a file is remembered too, with
    // an empty digest and no includes.
    if (!isNew || !ReadFile(root + "/" + path, text)) return file;
    file.digest = Digest(text);
    constexpr std::string_view mark = "#include \"";
    for (size_t found = text.find(mark); found != std::string::npos; found = text.find(mark, found + 1)) {
        const size_t begin = found + mark.size();
        file.includes.push_back(text.substr(begin, text.find('"', begin) - begin));
    }
    return file;
}

std::string Code::DigestOf(const std::string& kind) {
    std::vector<std::string> waiting = ListFiles(root, "tools/contentc/" + kind, "");
    std::set<std::string> seen(waiting.begin(), waiting.end());
    const auto follow = [&](const std::string& path) {
        if (seen.insert(path).second) waiting.push_back(path);
    };
    while (!waiting.empty()) {
        const std::string path = std::move(waiting.back());
        waiting.pop_back();
        // "Disk.h" also leads to "Disk.cpp"; if there is none, it adds an empty digest.
        if (path.ends_with(".h"))
            follow(path.substr(0, path.size() - 1) + "cpp");   // what the header promises
        for (const std::string& included : Read(path).includes) follow(included);
    }
    std::string code;
    // The set is sorted, so the digest does not depend on the order of the walk.
    for (const std::string& path : seen) code += Read(path).digest;
    return Digest(code);
}

}   // namespace content
