#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

#include "runtime/core/Format.h"

/// For a host of the bench's own; gone afterwards.
struct HostFolder {
    std::string path =
        std::filesystem::temp_directory_path() / rt::Format("goalrush-bench-host-{0}", getpid());
    ~HostFolder() { std::filesystem::remove_all(path); }
};
