#pragma once

#include <string>
#include <string_view>

#include "runtime/draw/Mesh.h"

namespace rt {

/// The bytes of a file "X.mesh": the lists of `MeshData` as they lie in memory, each behind its length.
std::string EncodeMesh(const MeshData& mesh);
/// Throws `rt::DataError` for bytes that are cut short or whose lists do not fit each other.
MeshData DecodeMesh(std::string_view bytes, std::string_view file);

}   // namespace rt
