#pragma once

#include <string>

#include "runtime/scene/Asset.h"

/// Written by the build; the developer tools show it.
struct VersionInfo : rt::Asset {
    std::string info;
};
