#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string_view>

namespace content {

/// Changes a situation into one of its variants. Words separated by blanks:
///
///     mirror       left and right change places
///     along=-4     everybody and the ball 4 m back; keepers stay
///     across=3     the same to the side
///     harder=1     the opponents are better by one step of difficulty
///
/// Throws `std::invalid_argument` for any other word.
void MakeVariant(nlohmann::json& situation, std::string_view variant);

}   // namespace content
