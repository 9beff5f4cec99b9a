/*
 * Builds the messages of the runtime's exceptions and readable type names.
 */
#include "runtime/core/Error.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

#include "runtime/core/Format.h"

// Without a column the shorter pattern skips {2}; the numbering stays, so both patterns take the
// same values.
rt::DataError::DataError(std::string_view file, size_t row, std::string_view column, std::string_view why)
    : Error(Format(column.empty() ? "{0}: row {1}: {3}" : "{0}: row {1}, column {2}: {3}", file, row, column,
                   why)) {}

rt::DataError::DataError(std::string_view file, std::string_view why)
    : Error(Format("{0}: {1}", file, why)) {}

void rt::FailAssert(const char* condition, const char* file, int line) {
    throw Error(Format("{0}:{1}: {2} does not hold", file, line, condition));
}

std::string rt::NameOf(const std::type_info& type) {
    // The demangler allocates with malloc, hence std::free. It gives null on failure, and then the
    // raw name is returned.
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : type.name();
}
