#pragma once

namespace storyclaims {

/// Holds what the career's English texts claim against its tables, in a career of each nation: places,
/// distances, results, meetings. Prints each claim that they deny; false when there is one.
bool Check();

}   // namespace storyclaims
