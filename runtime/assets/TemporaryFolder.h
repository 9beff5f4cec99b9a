#pragma once

#include <string>

namespace rt {

/// A new and empty folder among the system's temporary files, which goes with this object. Nobody had it
/// before: what a killed program has left, or another one still uses, lies elsewhere.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;

    const std::string path;
};

}   // namespace rt
