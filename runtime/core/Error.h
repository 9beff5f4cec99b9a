#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>

namespace rt {

/// Something the program did wrong: a missing reference used, an index outside its list.
struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A table or asset that cannot be used as it is. Names the place for whoever has to mend it.
struct DataError : Error {
    /// `row` counts as an editor shows it, from 1 with the header. `column` may be empty.
    DataError(std::string_view file, size_t row, std::string_view column, std::string_view why = "bad value");
    DataError(std::string_view file, std::string_view why);
};

/// As it is written in the code, for messages.
std::string NameOf(const std::type_info& type);

[[noreturn]] void FailAssert(const char* condition, const char* file, int line);

}   // namespace rt

/// Our own mistake: throws `rt::Error`, so that one failing callback does not stop the frame.
#define RT_ASSERT(condition) ((condition) ? void() : ::rt::FailAssert(#condition, __FILE__, __LINE__))
