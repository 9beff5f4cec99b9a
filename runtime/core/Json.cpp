/*
 * Carries typed values to and from JSON text, turning parse and field errors into one `DataError`
 * that names the file.
 */
#include "runtime/core/Json.h"

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/scene/ValueJson.h"

void rt::detail::ReadJson(std::string_view text, void* value, const ValueType& type, std::string_view file) {
    try {
        ValueReader(false).Read(JsonValue::parse(text), value, type);
    } catch (const JsonValue::exception& error) {
        throw DataError(file, error.what());
    } catch (const ValueError& error) {
        throw DataError(file, error.place.empty() ? error.why : Format("{0}: {1}", error.place, error.why));
    }
}

std::string rt::detail::WriteJson(const void* value, const ValueType& type, bool indented) {
    // Bytes that are not valid UTF-8 are replaced; the default handler would throw. An indent of
    // -1 keeps everything on one line.
    return ValueWriter()
        .Write(value, type)
        .dump(indented ? 2 : -1, ' ', false, JsonValue::error_handler_t::replace);
}
