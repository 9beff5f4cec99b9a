#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "runtime/scene/Routine.h"

namespace PZ {

/// Sends a file to the developers' upload service, whose https address is the stored setting
/// "upload_service". Without one it fails, and nothing is sent.
class FileUploader {
public:
    using Headers = std::vector<std::pair<std::string, std::string>>;
    /// `done` comes once, with the service's answer or with what went wrong.
    static rt::Routine Upload(std::string path, std::function<void(bool ok, const std::string& text)> done,
                              Headers headers = {});
};

}   // namespace PZ
