/*
 * Makes a uniquely named folder when the object is built and deletes it with all its content when
 * the object goes.
 */
#include "runtime/assets/TemporaryFolder.h"

#include <cstdlib>
#include <filesystem>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"

namespace rt {

namespace {

std::string MakeTemporary() {
    std::string path = std::filesystem::temp_directory_path() / "goalrush-XXXXXX";
    // `mkdtemp` replaces the six X in place, so `path` holds the real name afterwards.
    if (!mkdtemp(path.data())) throw Error("cannot make the folder " + path);
    return path;
}

}   // namespace

TemporaryFolder::TemporaryFolder() : path(MakeTemporary()) {}

TemporaryFolder::~TemporaryFolder() {
    Files::DeleteTree(path);
}

}   // namespace rt
