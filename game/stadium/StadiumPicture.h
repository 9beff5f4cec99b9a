#pragma once

#include <memory>
#include <string_view>

#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/draw/Texture.h"

/// A picture of the grounds by its path. None, and a line in the log, when it is missing.
inline std::shared_ptr<rt::Texture> StadiumPicture(std::string_view path) {
    return Common::ResourcesManager::Instance().Load<rt::Texture>(path);
}
