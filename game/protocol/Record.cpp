/*
 * Reads, writes, compares and names protobuf messages. Parse tries the bytes as they are and, when
 * that fails, sends a copy through MendTexts and tries once more; DropUnknown then clears what the
 * type does not know. Encode writes a deterministic form, on which Equal and Hash rest. Parse and
 * FromJson fill a fresh message and swap it in only on success, so a failure leaves the target as
 * it was.
 */
#include "game/protocol/Record.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/message.h>
#include <google/protobuf/stubs/logging.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/wire_format_lite.h>

#include <cctype>
#include <cstring>
#include <memory>
#include <vector>

#include "runtime/core/Log.h"

namespace Record {

namespace {

namespace pb = google::protobuf;
using pb::internal::WireFormatLite;

/// What the library has to say belongs into our log.
[[maybe_unused]] const auto formerHandler = pb::SetLogHandler(
    [](pb::LogLevel, const char*, int, const std::string& text) { rt::Log::Warning("{0}", text); });

/// Only letters of ASCII. Such a text is valid, and so is every text of a message that holds no other byte.
bool IsPlain(const char* bytes, int size) {
    // A byte beyond ASCII has its top bit set. The bytes are ORed together, eight at a time, and
    // the mask tests the top bits once at the end.
    uint64_t seen = 0;
    for (; size >= 8; size -= 8, bytes += 8) {
        uint64_t eight;
        std::memcpy(&eight, bytes, 8);
        seen |= eight;
    }
    for (; size > 0; --size) seen |= static_cast<unsigned char>(*bytes++);
    return (seen & 0x8080808080808080u) == 0;
}

void MendText(char* text, int length) {
    if (pb::internal::IsStructurallyValidUTF8(text, length)) return;
    // The library returns either the text itself or this buffer, filled with a copy of equal
    // length: the bytes 61 FF 62 become "a?b".
    std::string mended(text, length);
    const char* result =
        pb::internal::UTF8CoerceToStructurallyValid({text, size_t(length)}, mended.data(), '?');
    std::copy(result, result + length, text);
}

/// Puts "?" in place of every byte that makes a text invalid. Lengths stay, so nothing else moves.
/// False when the bytes are no message at all.
bool MendTexts(const pb::Descriptor& type, char* bytes, int size) {
    pb::io::CodedInputStream input(reinterpret_cast<const uint8_t*>(bytes), size);
    // A tag of 0 means the end or a damaged tag; ConsumedEntireMessage tells them apart below.
    while (const uint32_t tag = input.ReadTag()) {
        const auto* field = type.FindFieldByNumber(WireFormatLite::GetTagFieldNumber(tag));
        const bool isDelimited =
            WireFormatLite::GetTagWireType(tag) == WireFormatLite::WIRETYPE_LENGTH_DELIMITED;
        const bool isText = field && field->type() == pb::FieldDescriptor::TYPE_STRING;
        const bool isMessage = field && field->type() == pb::FieldDescriptor::TYPE_MESSAGE;
        if (!isDelimited || !(isText || isMessage)) {
            if (!WireFormatLite::SkipField(&input, tag)) return false;
            continue;
        }
        uint32_t length = 0;
        // Checked against what is left, because the part may be written to: with 4 of 10 bytes
        // read, a length of 7 is refused.
        if (!input.ReadVarint32(&length) || length > uint32_t(size - input.CurrentPosition())) return false;
        char* part = bytes + input.CurrentPosition();
        // A plain part is passed over whole, nested messages included. The number 300 is stored as
        // AC 02, so a message may also be searched although its texts are in order; that changes
        // nothing.
        if (!IsPlain(part, int(length))) {
            if (isText) MendText(part, int(length));
            if (isMessage && !MendTexts(*field->message_type(), part, int(length))) return false;
        }
        input.Skip(int(length));
    }
    return input.ConsumedEntireMessage();
}

/// As `DiscardUnknownFields`, which would also copy every map into a list and back.
void DropUnknown(Message& message) {
    const pb::Reflection& access = *message.GetReflection();
    if (!access.GetUnknownFields(message).empty()) access.MutableUnknownFields(&message)->Clear();
    std::vector<const pb::FieldDescriptor*> fields;
    // Lists only fields that are set, so MutableMessage below creates none.
    access.ListFields(message, &fields);
    for (const auto* field : fields) {
        if (field->cpp_type() != pb::FieldDescriptor::CPPTYPE_MESSAGE) continue;
        const auto* mapped = field->is_map() ? field->message_type()->map_value() : nullptr;
        // Where a map's values are no messages there is nothing to descend into, and the map is
        // left untouched.
        if (mapped && mapped->cpp_type() != pb::FieldDescriptor::CPPTYPE_MESSAGE) continue;
        if (!field->is_repeated()) {
            DropUnknown(*access.MutableMessage(&message, field));
            continue;
        }
        for (int i = 0; i < access.FieldSize(message, field); ++i)
            DropUnknown(*access.MutableRepeatedMessage(&message, field, i));
    }
}

}   // namespace

bool Parse(std::string_view bytes, Message& out) {
    const std::unique_ptr<Message> read(out.New());
    if (!read->ParseFromArray(bytes.data(), int(bytes.size()))) {
        std::string mended(bytes);
        if (!MendTexts(*out.GetDescriptor(), mended.data(), int(mended.size()))) return false;
        if (!read->ParseFromString(mended)) return false;
        rt::Log::Warning("{0}: a broken text was mended", out.GetDescriptor()->name());
    }
    DropUnknown(*read);
    out.GetReflection()->Swap(&out, read.get());
    return true;
}

std::string Encode(const Message& message) {
    // ByteSizeLong also caches the sizes that SerializeWithCachedSizes relies on, so the message
    // must not change in between.
    std::string bytes(message.ByteSizeLong(), '\0');
    pb::io::ArrayOutputStream array(bytes.data(), int(bytes.size()));
    pb::io::CodedOutputStream output(&array);
    // Sorts map entries by key; without it, two equal maps could give different bytes.
    output.SetSerializationDeterministic(true);
    message.SerializeWithCachedSizes(&output);
    MendTexts(*message.GetDescriptor(), bytes.data(), int(bytes.size()));
    return bytes;
}

bool Equal(const Message& a, const Message& b) {
    // The types are compared too, since empty messages of two types both encode to nothing.
    return a.GetDescriptor() == b.GetDescriptor() && Encode(a) == Encode(b);
}

size_t Hash(const Message& message) {
    return std::hash<std::string>()(Encode(message));
}

std::string ToJson(const Message& message) {
    std::string json;
    const auto status = pb::util::MessageToJsonString(message, &json);
    if (!status.ok()) rt::Log::Error("{0}: {1}", message.GetDescriptor()->name(), status.ToString());
    return json;
}

// Fields that the type does not know make this fail, whereas Parse drops them.
bool FromJson(std::string_view json, Message& out) {
    const std::unique_ptr<Message> read(out.New());
    if (!pb::util::JsonStringToMessage({json.data(), json.size()}, read.get()).ok()) return false;
    out.GetReflection()->Swap(&out, read.get());
    return true;
}

namespace {

/// Length of the part of `name` that only repeats the name of its type, whatever its case and underscores.
/// 0 when nothing, or a digit, would follow.
size_t RepeatedTypeName(std::string_view name, std::string_view type) {
    // For the type ShopKind, SHOP_KIND_DAILY gives 10 and leaves DAILY; SHOP_KIND_2 gives 0, so
    // its name stays whole.
    size_t at = 0;
    for (const char letter : type) {
        if (letter == '_') continue;
        while (at < name.size() && name[at] == '_') ++at;
        if (at == name.size() || std::tolower(name[at]) != std::tolower(letter)) return 0;
        ++at;
    }
    while (at < name.size() && name[at] == '_') ++at;
    return at == name.size() || std::isdigit(name[at]) ? 0 : at;
}

}   // namespace

// A number without a name comes back as digits. Otherwise underscores vanish, words start with a
// capital, and a capital right after another turns small: DAILY_GIFT gives DailyGift, goldCoin
// gives GoldCoin and V2BETA gives V2Beta.
std::string EnumText(const pb::EnumDescriptor& type, int value) {
    const auto* known = type.FindValueByNumber(value);
    if (!known) return std::to_string(value);
    const std::string_view name = known->name();
    std::string text;
    bool startsWord = true;
    bool wasCapital = false;
    for (const char letter : name.substr(RepeatedTypeName(name, type.name()))) {
        if (!std::isalnum(letter)) {
            startsWord = true;
            continue;
        }
        text += char(startsWord ? std::toupper(letter) : wasCapital ? std::tolower(letter) : letter);
        startsWord = std::isdigit(letter);
        wasCapital = std::isupper(letter);
    }
    return text;
}

}   // namespace Record
