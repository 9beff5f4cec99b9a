#pragma once

#include "runtime/draw/Mesh.h"

/// The forms of hair that need a mesh of their own.
enum class HairForm : uint8_t { Bald, Crop, Quiff, Curls, Afro, Long, Bun, Count };

/// Builds the one body that all men share, in its rest pose. Texture coordinates lie on the man's sheet
/// (`SheetLayout.h`).
///
/// Levels: 0 for men taller than 450 pixels, 1 above 130, 2 for the rest.
constexpr int BodyLevels = 3;
rt::MeshData BuildBody(int level);
rt::MeshData BuildHair(HairForm form, int level);
