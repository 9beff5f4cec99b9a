#pragma once

#include <memory>
#include <string>

#include "tools/look/scenes/Map.h"

namespace rt {
class Gpu;
}

/// The pictures of what one visitor sees, in a folder; beside each stands what is wrong with it: most is said
/// by `TextFaults`.
class Album {
public:
    Album(const MapVisit::Device& device, std::string folder);
    ~Album();

    /// What the next frame shows.
    void Take(const std::string& name);
    /// There is none, and this is why.
    void Miss(const std::string& name, const std::string& why);

    const MapVisit::Device device;

private:
    const std::string folder;
    std::unique_ptr<rt::Gpu> gpu;
};

void SaveJpg(const rt::Image& picture, const std::string& file);
