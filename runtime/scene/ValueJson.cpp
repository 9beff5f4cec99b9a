/*
 * Converts between JSON and values in memory, led at run time by a ValueType that describes kind,
 * limits and layout. Read and Write choose by kind and come back to themselves for fields, list
 * elements and map entries. References and calls go to virtual methods, which here refuse when
 * reading and give null when writing. An error starts with an empty or short place where it
 * occurs, and ReadField puts a name in front at each level on the way out, so the caller gets the
 * full path.
 */
#include "runtime/scene/ValueJson.h"

#include <charconv>
#include <cmath>

#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Asset.h"

namespace rt {

namespace {

using Kind = ValueType::Kind;

constexpr int deepest = 100;   // no record of ours nests like this, but a broken file may

[[noreturn]] void Fail(std::string why) {
    throw ValueError{"", std::move(why)};
}

[[noreturn]] void FailKind(const char* wanted, const JsonValue& got) {
    Fail(Format("{0} expected, got {1}", wanted,
                got.dump(-1, ' ', false, JsonValue::error_handler_t::replace)));
}

int64_t Whole(const JsonValue& from) {
    if (!from.is_number_integer()) FailKind("a whole number", from);
    // The JSON library keeps positive numbers as unsigned 64 bits. Without this test
    // 9223372036854775808 would turn negative in the conversion below.
    if (from.is_number_unsigned() && from.get<uint64_t>() > uint64_t(INT64_MAX))
        FailKind("a smaller number", from);
    return from.get<int64_t>();
}

float Real(const JsonValue& from) {
    if (!from.is_number()) FailKind("a number", from);
    const double number = from.get<double>();
    // Negated so that NaN fails as well. 1e39 fits a double but no float and is refused here
    // instead of becoming infinite.
    if (!(std::fabs(number) <= double(std::numeric_limits<float>::max()))) FailKind("a smaller number", from);
    return static_cast<float>(number);
}

int64_t Enumerator(const JsonValue& from, const ValueType& type) {
    if (from.is_number_integer()) return Whole(from);   // values above 62 have no name here
    if (!from.is_string()) FailKind("a name", from);
    for (const auto& [name, value] : type.names())
        if (name == from.get_ref<const std::string&>()) return value;
    FailKind("another name", from);
}

/// "#FFC01E" or "#FFC01E80"
void ReadHexColor(const std::string& text, float* color) {
    const bool plain = text.size() == 7, withAlpha = text.size() == 9;
    // The digits are checked first because stoi would accept "+F" and would stop at the G of "1G"
    // without an error.
    if ((!plain && !withAlpha) || text[0] != '#' ||
        text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos)
        FailKind("a colour like #FFC01E", text);
    color[3] = 1;
    // For "#FFC01E" the size 7 gives 3 parts; part 1 is "C0", so 192 / 255 or about 0.753. With 9
    // characters a fourth part replaces the alpha of 1 set above.
    for (size_t part = 0; part < text.size() / 2; ++part)
        color[part] = static_cast<float>(std::stoi(text.substr(1 + part * 2, 2), nullptr, 16)) / 255;
}

void ReadFloats(const JsonValue& from, void* value, const ValueType& type) {
    auto* numbers = static_cast<float*>(value);
    // ReadHexColor writes four floats, so a type marked as a colour needs room for four.
    if (from.is_string() && type.isColor) return ReadHexColor(from.get_ref<const std::string&>(), numbers);
    if (!from.is_array() || from.size() != type.count)
        FailKind(Format("{0} numbers", type.count).c_str(), from);
    for (size_t place = 0; place < type.count; ++place) numbers[place] = Real(from[place]);
}

/// The number that is written shortest and still reads back as the same float: 2.44, not 2.440000057220459.
double Shortest(float value) {
    char text[32];
    // to_chars finds the fewest digits that give the same float again. Read back as a double, they
    // print just as short, while a plain cast would show the float's rounding error.
    const auto end = std::to_chars(text, text + sizeof text, value);
    double number = 0;
    std::from_chars(text, end.ptr, number);
    return number;
}

}   // namespace

const std::string& ValueReader::Text(const JsonValue& from) {
    if (!from.is_string()) FailKind("a text", from);
    return from.get_ref<const std::string&>();
}

void ValueReader::ReadField(const std::string& name, const JsonValue& from, void* value,
                            const ValueType& type) {
    try {
        Read(from, value, type);
    } catch (ValueError& error) {
        // No dot goes before a bracket or an empty place. A bad x in the second of `points`
        // becomes "x", then "[1].x", then "points[1].x".
        const bool joined = error.place.empty() || error.place[0] == '[';
        error.place = name + (joined ? "" : ".") + error.place;
        // The error was caught by reference, so the same object travels on with its longer place.
        throw;
    }
}

void ValueReader::Read(const JsonValue& from, void* value, const ValueType& type) {
    switch (type.kind) {
        case Kind::Bool:
            if (!from.is_boolean()) FailKind("true or false", from);
            return type.setInteger(value, from.get<bool>());
        case Kind::Integer: {
            const int64_t number = Whole(from);
            // Checked against the limits of this very type, as setInteger takes 64 bits whatever
            // the width of the field.
            if (number < type.least || number > type.most) FailKind("a smaller number", from);
            return type.setInteger(value, number);
        }
        case Kind::Enum:
            return type.setInteger(value, Enumerator(from, type));
        case Kind::Float:
            return type.setFloat(value, double(Real(from)));
        case Kind::Text:
            *static_cast<std::string*>(value) = Text(from);
            return;
        case Kind::Floats:
            return ReadFloats(from, value, type);
        case Kind::Record:
            return ReadRecord(from, value, type);
        case Kind::List:
            return ReadList(from, value, type);
        case Kind::Map:
            return ReadMap(from, value, type);
        case Kind::Object:
        case Kind::Component:
            return ReadReference(from, value, type);
        case Kind::Asset:
            type.load(value, from.is_null() ? std::string_view() : Text(from));
            return;
        case Kind::Call:
            return ReadCall(from, *static_cast<BoundCall*>(value));
    }
}

void ValueReader::ReadRecord(const JsonValue& from, void* value, const ValueType& type) {
    if (!from.is_object()) FailKind("a record", from);
    if (++depth > deepest) Fail("nested too deeply");
    const auto& fields = type.record()->fields;
    size_t known = 0;
    for (const Field& field : fields) {
        const auto found = from.find(field.name);
        // A field that is absent keeps its present value.
        if (found == from.end()) continue;
        ++known;
        ReadField(field.name, *found, static_cast<char*>(value) + field.offset, *field.type);
    }
    // Keys of a JSON object are unique here, so equal counts mean that each key was a field. The
    // search for the stranger runs only when they differ.
    if (refuseUnknown && known != from.size())
        for (const auto& [name, content] : from.items())
            if (std::none_of(fields.begin(), fields.end(),
                             [&](const Field& field) { return field.name == name; }))
                throw ValueError{name, "no such field"};
    --depth;
}

void ValueReader::ReadList(const JsonValue& from, void* value, const ValueType& type) {
    if (!from.is_array()) FailKind("a list", from);
    // With `resize` the list takes on the length of the JSON; without it the length is fixed and
    // must match. Resizing comes before the elements are read, since `at` gives addresses inside
    // the list.
    if (type.resize)
        type.resize(value, from.size());
    else if (from.size() != type.count)
        FailKind(Format("a list of {0}", type.count).c_str(), from);
    for (size_t place = 0; place < from.size(); ++place)
        ReadField(Format("[{0}]", place), from[place], type.at(value, place), *type.element);
}

void ValueReader::ReadMap(const JsonValue& from, void* value, const ValueType& type) {
    if (!from.is_object()) FailKind("a map", from);
    // Emptied first, so that entries from before do not mix with those read.
    type.resize(value, 0);
    for (const auto& [name, content] : from.items()) {
        void* entry = nullptr;
        if (type.key->kind == Kind::Text) {
            entry = type.insert(value, &name);
        } else {
            int64_t number = 0;
            // JSON keys are always text, so a number used as key is parsed here and held to the
            // limits of the key type.
            if (!TryParse(name, number) || number < type.key->least || number > type.key->most)
                FailKind("a whole number as key", name);
            // Eight aligned bytes have room for an integer key of up to 64 bits, which setInteger
            // stores in the key's own form for `insert`.
            alignas(8) char key[8] = {};
            type.key->setInteger(key, number);
            entry = type.insert(value, key);
        }
        ReadField("[" + name + "]", content, entry, *type.element);
    }
}

void ValueReader::ReadReference(const JsonValue& from, void*, const ValueType&) {
    // Without an override there is no tree in which to look up a path, so a reference is refused
    // rather than left unset.
    FailKind("no reference", from);
}

void ValueReader::ReadCall(const JsonValue& from, BoundCall&) {
    FailKind("no method", from);
}

JsonValue ValueWriter::Write(const void* value, const ValueType& type) const {
    switch (type.kind) {
        case Kind::Bool:
            return type.getInteger(value) != 0;
        case Kind::Integer:
            return type.getInteger(value);
        case Kind::Enum: {
            const int64_t number = type.getInteger(value);
            for (const auto& [name, known] : type.names())
                if (known == number) return name;
            // A value without a name is written as its number, which Enumerator accepts when
            // reading.
            return number;
        }
        case Kind::Float:
            // Only a field of float size is shortened; a wider one is written with its full value.
            return type.size == sizeof(float) ? Shortest(static_cast<float>(type.getFloat(value)))
                                              : type.getFloat(value);
        case Kind::Text:
            return *static_cast<const std::string*>(value);
        case Kind::Floats: {
            JsonValue list = JsonValue::array();
            for (size_t place = 0; place < type.count; ++place)
                list.push_back(Shortest(static_cast<const float*>(value)[place]));
            return list;
        }
        case Kind::Record: {
            JsonValue record = JsonValue::object();
            for (const Field& field : type.record()->fields)
                record[field.name] = Write(static_cast<const char*>(value) + field.offset, *field.type);
            return record;
        }
        case Kind::List: {
            JsonValue list = JsonValue::array();
            for (size_t place = 0; place < type.length(value); ++place)
                list.push_back(Write(type.at(const_cast<void*>(value), place), *type.element));
            return list;
        }
        case Kind::Map: {
            // The function given to `each` captures nothing, so the writer, the type and the
            // growing map reach it through the context pointer.
            struct Context {
                const ValueWriter& writer;
                const ValueType& type;
                JsonValue map = JsonValue::object();
            } context{*this, type};
            type.each(value, &context, [](void* given, const void* key, const void* entry) {
                auto& [writer, type, map] = *static_cast<Context*>(given);
                const bool isText = type.key->kind == Kind::Text;
                // JSON allows only text as key. ReadMap turns the digits back into a number.
                const std::string name =
                    isText ? *static_cast<const std::string*>(key) : ToText(type.key->getInteger(key));
                map[name] = writer.Write(entry, *type.element);
            });
            // The map is a member of a local and not a local itself, so without the move it would
            // be copied.
            return std::move(context.map);
        }
        case Kind::Object:
        case Kind::Component:
            return WriteReference(value, type);
        case Kind::Asset: {
            const Referable* asset = type.target(value);
            // An asset is written as its path, and none as null, which Read passes to `load` as an
            // empty path.
            return asset ? JsonValue(static_cast<const Asset*>(asset)->Path()) : JsonValue();
        }
        case Kind::Call:
            return WriteCall(*static_cast<const BoundCall*>(value));
    }
    return {};
}

JsonValue ValueWriter::WriteReference(const void*, const ValueType&) const {
    // Null instead of an error: a writer without overrides still writes the rest of the value,
    // while the reader above refuses.
    return {};
}

JsonValue ValueWriter::WriteCall(const BoundCall&) const {
    return {};
}

}   // namespace rt
