/*
 * Turns texts into numbers by handing them to the runtime's parsers, with `DoubleUS::Parse` adding
 * its own handling of commas and errors.
 */
#include "game/foundation/data/Numbers.h"

#include <string>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace Common {

int IntUS::Parse(std::string_view text) {
    return rt::ToInt(text);
}
bool IntUS::TryParse(std::string_view text, int& result) {
    return rt::TryParse(text, result);
}

float FloatUS::Parse(std::string_view text) {
    return rt::ParseFloat(text);
}
bool FloatUS::TryParse(std::string_view text, float& result) {
    return rt::TryParse(text, result);
}

double DoubleUS::Parse(std::string_view text) {
    double result;
    // Commas go wherever they stand, so "1,250.5" gives 1250.5 and "1,5" gives 15. `TryParse`
    // below does not remove them.
    if (!rt::TryParse(rt::Replace(text, ",", ""), result))
        throw rt::Error("not a number: '" + std::string(text) + "'");
    return result;
}
bool DoubleUS::TryParse(std::string_view text, double& result) {
    return rt::TryParse(text, result);
}

}   // namespace Common
