/*
 * Turns one value into the text of a table cell, quoted where a comma or line break would split
 * it.
 */
#include "tools/contentc/tables/CsvText.h"

#include "runtime/core/Error.h"

namespace content {

void CsvText::Add(const rt::FormatValue& cell) {
    const std::string value = rt::FormatList("{0}", {cell});
    if (value.find('"') != value.npos) throw rt::DataError(name, rows, value, "a table cannot hold quotes");
    const bool isQuoted = value.find_first_of(",\n\r") != value.npos;
    // The last comma of a row is overwritten by its line break in `Row` or `End`.
    text += isQuoted ? '"' + value + "\"," : value + ',';
}

}   // namespace content
