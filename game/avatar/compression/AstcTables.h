#pragma once

#include "runtime/draw/shading/ShaderValues.h"

namespace ASTCEncoder {

/// Gives the encoding shader the five tables of the format, four numbers to a vector, each with 0.5 added.
void SetAstcTables(rt::ShaderValues& values);

}   // namespace ASTCEncoder
