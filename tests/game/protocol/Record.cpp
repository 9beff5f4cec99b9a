/*
 * Holds Record to a fixed wire format and to its handling of bad data. Fill puts values into any
 * message through protobuf's reflection and ForEachMessage walks a whole schema, so the round trip
 * covers messages that no test names. The other cases pin exact bytes, written out by Hex and fed
 * in by Bytes. They also cover mended texts, failed reads and the names used in logs.
 */
#include "game/protocol/Record.h"

#include <google/protobuf/dynamic_message.h>
#include <gtest/gtest.h>

#include "game/protocol/MessageExtension.h"
#include "game/protocol/OpCode.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Log.h"

namespace {

namespace pb = google::protobuf;

// The list holds int because a value above 0x7F in braces would be a narrowing error where char is
// signed. Each number is converted to one char on the way into the string.
std::string Bytes(std::initializer_list<int> bytes) {
    return {bytes.begin(), bytes.end()};
}

std::string Hex(const std::string& bytes) {
    std::string hex;
    // The bytes are read as unsigned char; a negative char would be widened and printed as FFFFFF
    // followed by its two digits.
    for (const unsigned char byte : bytes) {
        // Room for two digits, the blank and the closing zero.
        char two[4];
        std::snprintf(two, sizeof two, "%02X ", byte);
        hex += two;
    }
    return hex.substr(0, hex.empty() ? 0 : hex.size() - 1);
}

// Sets the fields by their C++ type, with two entries in a repeated scalar field. The depth limits
// how far nested messages are followed, without which a message that contains its own type would
// never end.
void Fill(pb::Message& message, int depth) {
    const auto& type = *message.GetDescriptor();
    const auto& access = *message.GetReflection();
    for (int i = 0; i < type.field_count(); ++i) {
        const auto* field = type.field(i);
        // Takes both reflection methods as member pointers and picks by the field's kind, so each
        // case below names its pair and one value.
        const auto set = [&](auto single, auto added, auto value) {
            if (!field->is_repeated()) return (access.*single)(&message, field, value);
            (access.*added)(&message, field, value);
            (access.*added)(&message, field, value);
        };
        using Access = pb::Reflection;
        using Field = pb::FieldDescriptor;
        switch (field->cpp_type()) {
            case Field::CPPTYPE_INT32:
                set(&Access::SetInt32, &Access::AddInt32, -7);
                break;
            case Field::CPPTYPE_INT64:
                set(&Access::SetInt64, &Access::AddInt64, int64_t(-7));
                break;
            // 4000000000 is above the signed limit of 2147483647, so a detour through a signed
            // type would show.
            case Field::CPPTYPE_UINT32:
                set(&Access::SetUInt32, &Access::AddUInt32, 4000000000u);
                break;
            // The highest bit alone is set, which does not fit a signed 64-bit number.
            case Field::CPPTYPE_UINT64:
                set(&Access::SetUInt64, &Access::AddUInt64, uint64_t(1) << 63);
                break;
            // 0.25 is exact in binary, so it can be compared for equality after the round trip.
            case Field::CPPTYPE_FLOAT:
                set(&Access::SetFloat, &Access::AddFloat, 0.25f);
                break;
            case Field::CPPTYPE_DOUBLE:
                set(&Access::SetDouble, &Access::AddDouble, 0.25);
                break;
            case Field::CPPTYPE_BOOL:
                set(&Access::SetBool, &Access::AddBool, true);
                break;
            case Field::CPPTYPE_ENUM:
                set(&Access::SetEnumValue, &Access::AddEnumValue, 99);
                break;
            // The letter takes two bytes in UTF-8, so lengths must be counted in bytes.
            case Field::CPPTYPE_STRING:
                set(&Access::SetString, &Access::AddString, std::string("é"));
                break;
            case Field::CPPTYPE_MESSAGE:
                // At depth 0 the nested message is left unset, while the scalar fields around it
                // are still filled.
                if (depth == 0) break;
                // One element is added, not two: reflection treats a map as repeated entries, and
                // two entries filled alike would share a key.
                Fill(field->is_repeated() ? *access.AddMessage(&message, field)
                                          : *access.MutableMessage(&message, field),
                     depth - 1);
        }
    }
}

/// Every message of a schema, nested ones included.
void ForEachMessage(const pb::FileDescriptor& file, const std::function<void(const pb::Message&)>& visit) {
    // The walk is a std::function because it has to call itself by name.
    const std::function<void(const pb::Descriptor&)> walk = [&](const pb::Descriptor& type) {
        // A map's entry is a generated nested type that has a map key. It is passed over, since it
        // is no message of its own.
        if (!type.map_key()) visit(*pb::MessageFactory::generated_factory()->GetPrototype(&type));
        for (int i = 0; i < type.nested_type_count(); ++i) walk(*type.nested_type(i));
    };
    for (int i = 0; i < file.message_type_count(); ++i) walk(*file.message_type(i));
}

TEST(Record, EveryMessageComesBackWithoutUnknownData) {
    int count = 0;
    for (const auto* file :
         {Srv::SyncData::descriptor()->file(), EngineMessages::MatchConfig::descriptor()->file()})
        ForEachMessage(*file, [&](const pb::Message& prototype) {
            SCOPED_TRACE(prototype.GetTypeName());
            ++count;
            const std::unique_ptr<pb::Message> message(prototype.New());
            // A depth of 2 fills the message, its nested ones and those inside them.
            Fill(*message, 2);
            const std::string bytes = Record::Encode(*message);
            const std::unique_ptr<pb::Message> read(prototype.New());

            // The first three bytes are the tag: 0x78 + (0x7F << 7) + (0x07 << 14) = 131064, which
            // is 16383 * 8 with wire type 0. The fourth is the value.
            ASSERT_TRUE(Record::Parse(bytes + Bytes({0xF8, 0xFF, 0x07, 0x01}), *read));   // field 16383 = 1

            EXPECT_TRUE(Record::Equal(*message, *read));
            EXPECT_TRUE(Record::Equal(*message, *MessageExtension::Clone(*message)));
            // The equal size shows that the four added bytes were dropped and not carried along.
            EXPECT_EQ(Record::Encode(*read).size(), bytes.size());
        });
    // A message added to or removed from either schema changes this sum of 296; map entries do not
    // count.
    EXPECT_EQ(count, 234 + 62);
}

TEST(Record, WritesTheBytesThatServersAndOldSavesKnow) {
    Srv::LoginInfo login;
    login.set_device_id("dev-1");
    login.set_hero_name("Player");
    login.set_channel("DirectAndroid");
    login.set_version(10203);
    // Each text is a tag, a length and its bytes: 0A 05 is field 1 with five bytes. The version
    // ends it as field 4, DB 4F, which is 91 + 79 * 128 = 10203.
    EXPECT_EQ(
        Hex(Record::Encode(login)),
        "0A 05 64 65 76 2D 31 12 06 50 6C 61 79 65 72 1A 0D 44 69 72 65 63 74 41 6E 64 72 6F 69 64 20 DB 4F");

    EngineMessages::InputData stop;
    stop.add_events()->set_func(EngineMessages::STOP);
    EXPECT_EQ(Hex(Record::Encode(stop)), "0A 02 18 12");

    // A map key twice and an unknown field inside the map's value: the later one wins, the unknown one goes.
    Srv::SyncData save;
    // Field 161 holds 28 bytes: two map entries of 12 bytes, both with key 5, then 10 06 and the
    // unknown 48 04. The entry with 0x63 replaces the one with 0x0A, and 28 - 12 - 2 leaves the
    // 0E, or 14, expected below.
    ASSERT_TRUE(Record::Parse(
        Bytes({0x8A, 0x0A, 0x1C, 0x0A, 0x0A, 0x08, 0x05, 0x12, 0x06, 0x08, 0x05, 0x10, 0x0A, 0x18, 0x07, 0x0A,
               0x0A, 0x08, 0x05, 0x12, 0x06, 0x08, 0x05, 0x10, 0x63, 0x18, 0x07, 0x10, 0x06, 0x48, 0x04}),
        save));
    EXPECT_EQ(Hex(Record::Encode(save)), "8A 0A 0E 0A 0A 08 05 12 06 08 05 10 63 18 07 10 06");
}

TEST(Record, ABrokenTextNeverCostsTheWholeMessage) {
    // The last three bytes encode half of a surrogate pair, which is not valid UTF-8. Each bad
    // byte becomes one question mark.
    const std::string halfEmoji = "Thirteenchars\xED\xA0\xBD";
    Srv::AllSettings save;
    save.mutable_syncdata()->set_progress(57);
    save.mutable_syncdata()->set_hero_name(halfEmoji);
    (*save.mutable_localdata()->mutable_easystring())["note"] = "\xFF";

    Srv::AllSettings read;
    ASSERT_TRUE(Record::Parse(Record::Encode(save), read));
    EXPECT_EQ(read.syncdata().progress(), 57);
    EXPECT_EQ(read.syncdata().hero_name(), "Thirteenchars???");
    EXPECT_EQ(read.localdata().easystring().at("note"), "?");

    // The same from somebody who does not mend on writing
    rt::Log::Capture log;
    // Protobuf's own serializer writes the broken bytes as they are, so here the reading side has
    // to mend them.
    ASSERT_TRUE(Record::Parse(save.SerializePartialAsString(), read));
    EXPECT_EQ(read.syncdata().hero_name(), "Thirteenchars???");
    // The message holds two broken texts, yet the log gets one line.
    EXPECT_EQ(log.Count("a broken text was mended"), 1);
}

TEST(Record, BadInputLeavesTheTargetAsItWas) {
    Srv::SyncData save;
    save.set_progress(57);
    // A tag for field 1 with no value after it.
    EXPECT_FALSE(Record::Parse(Bytes({0x08}), save));
    // Field 6 announces 127 bytes and one follows.
    EXPECT_FALSE(Record::Parse(Bytes({0x32, 0x7F, 0x41}), save));
    // The progress of 3 is valid and comes before the unknown name, so a reader that wrote
    // straight into the target would leave 3 behind.
    EXPECT_FALSE(Record::FromJson(R"({"progress": 3, "noSuchField": 1})", save));
    EXPECT_EQ(save.progress(), 57);

    // A successful read replaces the whole message: the progress of 57 is gone from the text
    // below.
    ASSERT_TRUE(Record::FromJson(R"({"heroName": "Ada"})", save));
    EXPECT_EQ(Record::ToJson(save), R"({"heroName":"Ada"})");
}

TEST(Record, LogsNameValuesWithoutTheNameOfTheirType) {
    EXPECT_EQ(Record::EnumText(Srv::HEART_BEAT), "HeartBeat");
    EXPECT_EQ(Record::EnumText(Srv::Match_Thumbnail_Info), "MatchThumbnailInfo");
    EXPECT_EQ(Record::EnumText(Srv::GuildJoinApplicationStatus_Pending), "Pending");
    // The whole name is kept here, while PVP_RESULT_WIN loses its first two words.
    EXPECT_EQ(Record::EnumText(Srv::PVP_ERR_NONE), "PvpErrNone");
    EXPECT_EQ(Record::EnumText(Srv::PVP_RESULT_WIN), "Win");
    EXPECT_EQ(Record::EnumText(Srv::dummy__), "Dummy");
    EXPECT_EQ(Record::EnumText(Srv::start_package_1), "StartPackage1");
    EXPECT_EQ(Record::EnumText(Srv::VCdr), "Vcdr");
    // A number without a name is written as its digits.
    EXPECT_EQ(Record::EnumText(Srv::OpCode(3333)), "3333");
    EXPECT_EQ(EnumText(OpCode::CsLoadGkdummys), "CsLoadGkdummys");
}

}   // namespace
