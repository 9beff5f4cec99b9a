#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class EnumDescriptor;
class Message;
template <typename Enum>
const EnumDescriptor* GetEnumDescriptor();
}   // namespace google::protobuf

/// The one way from messages to bytes and back, for everything that is saved or sent. Any thread.
///
/// Plain protobuf would keep data that the schema does not know, and would refuse a whole save because of one
/// name that was cut inside an emoji. Messages of the match engine are the exception: they are read into
/// objects that are kept, 100 times a second, without this.
namespace Record {

using Message = google::protobuf::Message;

/// False when the bytes are no such message; `out` is as before then. Data under numbers that the schema does
/// not declare is left out. Broken texts are mended with "?".
[[nodiscard]] bool Parse(std::string_view bytes, Message& out);
/// The same message always gives the same bytes, and they can always be read again.
std::string Encode(const Message& message);

/// By value, field by field.
bool Equal(const Message& a, const Message& b);
size_t Hash(const Message& message);

/// For developers: field names in lowerCamelCase, defaults left out.
std::string ToJson(const Message& message);
/// False when the text does not fit the message or names an unknown field; `out` is as before then.
[[nodiscard]] bool FromJson(std::string_view json, Message& out);

/// The name of a value as logs show it: `Srv::HEART_BEAT` is "HeartBeat". The number when it has no name.
std::string EnumText(const google::protobuf::EnumDescriptor& type, int value);
template <class Enum>
std::string EnumText(Enum value) {
    return EnumText(*google::protobuf::GetEnumDescriptor<Enum>(), static_cast<int>(value));
}

}   // namespace Record
