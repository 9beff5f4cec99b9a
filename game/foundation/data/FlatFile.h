#pragma once

#include <flatbuffers/flatbuffers.h>

#include <memory>
#include <string>
#include <vector>

#include "game/foundation/data/Csv.h"
#include "runtime/core/Error.h"

namespace Common::Util {

/// A file of records that are read in place. It is looked at once: behind this its content is trusted.
/// Throws when it is missing or damaged.
template <class Root>
std::shared_ptr<const Root> ReadFlatFile(const std::string& path) {
    const std::string content = ReadBytes(path);
    const auto bytes = std::make_shared<const std::vector<uint8_t>>(content.begin(), content.end());
    if (!flatbuffers::Verifier(bytes->data(), bytes->size()).VerifyBuffer<Root>(nullptr))
        throw rt::DataError(path, "damaged");
    return {bytes, flatbuffers::GetRoot<Root>(bytes->data())};
}

}   // namespace Common::Util
