#pragma once

#include <map>
#include <string>
#include <vector>

namespace content {

/// Tells when the code of a kind has changed: its own folder and whatever that includes, libraries too.
class Code {
public:
    explicit Code(std::string root) : root(std::move(root)) {}
    std::string DigestOf(const std::string& kind);

private:
    struct File {
        std::string digest;                  // empty: made by the build, or no file of ours
        std::vector<std::string> includes;   // from the root
    };
    const File& Read(const std::string& path);

    std::string root;
    std::map<std::string, File> files;
};

}   // namespace content
