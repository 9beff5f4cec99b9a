/*
 * Mirrors a folder as symbolic links in a temporary one, so that reads follow a link to the
 * original until Replace puts a real file in its place.
 */
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "runtime/assets/Files.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Error.h"

/// All that ships, as a folder of links in which single files can be replaced.
class OwnContent {
public:
    explicit OwnContent(const std::string& shipped) {
        namespace fs = std::filesystem;
        for (const fs::path file : rt::Files::List(shipped)) {
            const fs::path link = fs::path(folder) / file.lexically_relative(shipped);
            fs::create_directories(link.parent_path());
            // The target must be absolute: a relative one would be resolved from the link's own
            // folder.
            fs::create_symlink(fs::absolute(file), link);
        }
    }

    std::string Read(const std::string& path) const { return rt::Files::Read(folder + "/" + path).value(); }
    void Replace(const std::string& path, std::string_view bytes) const {
        std::filesystem::remove(folder + "/" + path);   // the link, not what ships
        if (!rt::Files::Write(folder + "/" + path, bytes)) throw rt::Error("cannot replace " + path);
    }

private:
    const rt::TemporaryFolder own;

public:
    // Refers into `own`, which is declared before it and so already exists here.
    const std::string& folder = own.path;
};
