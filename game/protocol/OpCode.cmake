# Writes OpCode.h and OpCode.cpp from messageCode.proto: cmake -DSCHEMA=... -DOUT=... -P OpCode.cmake
# protoc's own header would put "None", "GameOver" and 182 more plain names into the global scope.
file(STRINGS ${SCHEMA} lines REGEX "= [0-9]+;")
set(values)
set(names)
foreach(line IN LISTS lines)
    string(REGEX MATCH "([A-Za-z0-9_]+) = ([0-9]+)" _ "${line}")
    set(number ${CMAKE_MATCH_2})
    string(REPLACE "_" "" name ${CMAKE_MATCH_1})
    string(REPLACE "LoadGKDummys" "LoadGkdummys" name ${name})
    string(APPEND values "    ${name} = ${number},\n")
    string(APPEND names "    case OpCode::${name}: return \"${name}\";\n")
endforeach()

file(CONFIGURE OUTPUT ${OUT}/OpCode.h @ONLY CONTENT [[
// Generated from messageCode.proto.
#pragma once

#include <cstdint>
#include <string>

/// Messages between the game and the match engine. Values without a name are carried like any other.
/// The server has op codes of its own, with the same numbers: Srv::OpCode.
enum class OpCode : std::uint16_t {
@values@};

/// For logs: the name, or the number of a code that has none.
std::string EnumText(OpCode code);
]])
file(CONFIGURE OUTPUT ${OUT}/OpCode.cpp @ONLY CONTENT [[
#include "game/protocol/OpCode.h"

std::string EnumText(OpCode code) {
    switch (code) {
@names@    }
    return std::to_string(static_cast<int>(code));
}
]])
