// Feeds broken data to everything that reads data from outside. Build it with sanitizers:
//
//     save_fuzz save|message|frame|flag|picture|font SECONDS [SEED]
//
// Each input is a sound one with some damage. Whatever happens must be a clear yes or no.

#include <flatbuffers/flatbuffers.h>
#include <google/protobuf/message.h>

#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <random>
#include <span>
#include <string>
#include <vector>

#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/Record.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/Calendar.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Log.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/Image.h"
#include "runtime/scene/Frame.h"
#include "runtime/text/Fonts.h"
#include "runtime/text/TextDraw.h"
#include "runtime/text/TextLayout.h"

namespace {

// Shared by the damage, the choice of targets and the noise in the sample picture. A seed repeats
// the inputs in order, but how many are tried depends on the time given.
std::mt19937 chance;

// An empty range gives 0 instead of dividing by zero, so Damaged can ask for a place in a text it
// has already emptied.
size_t Below(size_t end) {
    return end ? chance() % end : 0;
}

/// A few bytes wrong, missing, doubled or swapped.
std::string Damaged(std::string bytes) {
    // The limit is drawn again before every round. The first wound is certain, a second follows
    // three times in four, a third after half of those and a fourth after a quarter of those; a
    // fifth cannot come.
    for (size_t wound = 0; wound < 1 + Below(4); ++wound) {
        const size_t at = Below(bytes.size());
        // One to sixteen bytes, but no more than are left after the place; zero when the text is
        // empty.
        const size_t length = std::min(bytes.size() - at, 1 + Below(16));
        switch (Below(6)) {
            case 0:
                bytes.resize(at);
                break;
            case 1:
                bytes.erase(at, length);
                break;
            case 2:
                // The copied piece may begin at the very end and then be empty, so a wound can
                // leave the bytes as they were.
                bytes.insert(at, bytes.substr(Below(bytes.size() + 1), length));
                break;
            case 3:
                bytes.insert(at, 1, static_cast<char>(chance()));
                break;
            default:
                // Two of the six draws land here. Half of them flip one bit, the others set a
                // random byte. An empty text has no byte to change.
                if (!bytes.empty())
                    bytes[at] = static_cast<char>(Below(2) ? bytes[at] ^ (1 << Below(8)) : chance());
        }
    }
    return bytes;
}

// Aborts rather than throws, so that no handler between here and main can swallow a broken
// promise.
void Need(bool condition, const char* what) {
    if (condition) return;
    std::printf("broken promise: %s\n", what);
    std::abort();
}

/// What was accepted can be written and read again, and stays the same.
bool TryRecord(const std::string& bytes, const Record::Message& type) {
    // The two writings are compared with each other and not with the input, because damaged bytes
    // may spell the same content in another way. A refused input is a valid outcome and returns
    // false.
    const std::unique_ptr<Record::Message> first(type.New()), second(type.New());
    if (!Record::Parse(bytes, *first)) return false;
    const std::string written = Record::Encode(*first);
    Need(Record::Parse(written, *second), "a written record can be read");
    Need(Record::Encode(*second) == written, "a record read again is the same");
    return true;
}

// Built once, on the first call, which also sets up the player's settings and the default flags.
// Callers may rely on that side effect as well as on the bytes.
const std::string& SampleSave() {
    static const std::string sample = [] {
        PlayerSetting::InitialSetting();
        PZ::ABTest::UsingDefaults();
        auto& save = PlayerSetting::setting();
        // Letters of several bytes let the damage fall inside a character.
        save.mutable_syncdata()->set_hero_name("Zoë ⚽");
        (*save.mutable_syncdata()->mutable_collectionrecords())[3].add_rarecards(-7);
        return Record::Encode(save);
    }();
    return sample;
}

/// A record that is accepted must carry a game: the save loads, the tables take it, the next match is asked
/// for.
bool TrySave() {
    const std::string bytes = Damaged(SampleSave());
    // Bytes that do not parse stop here, before any file is written.
    if (!TryRecord(bytes, Srv::AllSettings::default_instance())) return false;
    rt::Frame::End();
    static const rt::TemporaryFolder folder;
    rt::Folders::UseRoot(folder.path);
    rt::Folders::SupplySave(folder.path + "/save");
    // The damaged bytes themselves go into the file, not a fresh encoding of them, so that Load
    // meets the same input that was just accepted.
    Need(SaveFile::SafeWriteFile(folder.path + "/save/player2.dat", SaveFile::Image(bytes)),
         "a file can be written");
    Need(PlayerSetting::Load(), "a record that can be read loads");
    PZ::GameData::Init();
    (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());   // may refuse, but not throw
    // Clears the round's files, so that the next one cannot load a save left by this one. The
    // static object goes on holding the path.
    std::filesystem::remove_all(folder.path);
    return true;
}

/// Any message of server or engine, made from the bytes of another one.
bool TryMessage() {
    // Collects an empty prototype of each top-level message in the two schema files, so a message
    // added to either is tried without a change here. Nested types are reached only through their
    // parents.
    static const std::vector<const Record::Message*> types = [] {
        std::vector<const Record::Message*> all;
        for (const auto* file :
             {Srv::SyncData::descriptor()->file(), EngineMessages::MatchConfig::descriptor()->file()})
            for (int i = 0; i < file->message_type_count(); ++i)
                all.push_back(google::protobuf::MessageFactory::generated_factory()->GetPrototype(
                    file->message_type(i)));
        return all;
    }();
    // A slice of up to 299 bytes that may begin in the middle of a field. Read as an unrelated
    // type, its tags and lengths mean something else.
    const size_t begin = Below(SampleSave().size());
    return TryRecord(Damaged(SampleSave().substr(begin, Below(300))), *types[Below(types.size())]);
}

bool TryFrame() {
    static const std::string sample = [] {
        flatbuffers::FlatBufferBuilder builder;
        // 66 is three times the 22 that the two counts below add up to, so the undamaged sample
        // agrees with itself.
        const std::vector<float> positions(66, 1.5f);
        // FlatBuffers cannot build one table inside another, so the tool must be finished before
        // the frame that refers to it.
        const auto tool = EngineMessages::CreatePhysicsObjectDirect(builder, 2, &positions);
        const std::vector tools{tool};
        const std::vector<int> counts{11, 11};
        builder.Finish(EngineMessages::CreateFrameDetailDirect(builder, &positions, &counts, &positions,
                                                               nullptr, nullptr, nullptr, nullptr, nullptr, 5,
                                                               nullptr, 7, true, 0, nullptr, &tools));
        // Copied into a string because the builder's buffer goes when the lambda returns.
        return std::string(reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize());
    }();
    const std::string bytes = Damaged(sample);
    const auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    // Reading follows offsets stored in the bytes, and damaged ones could lead outside the buffer.
    // So nothing is read before the verifier has agreed.
    flatbuffers::Verifier verifier(data, bytes.size());
    if (!EngineMessages::VerifyFrameDetailBuffer(verifier)) return false;
    const auto* frame = EngineMessages::GetFrameDetail(data);
    float sum = 0;
    // The verifier accepts a frame in which optional fields are absent, and these come back as
    // null, so each level is asked for before it is walked.
    if (frame->PlayerPos())
        for (const float value : *frame->PlayerPos()) sum += value;
    if (frame->PhysicsObjs())
        for (const auto* object : *frame->PhysicsObjs())
            if (object->Trans())
                for (const float value : *object->Trans()) sum += value;
    // Using the sum keeps the reads above from being optimized away, so the sanitizers see every
    // one. Its value matters only for the count of accepted inputs.
    return sum != -1;
}

/// Any text in any flag, read by everybody.
bool TryFlag() {
    // Called only for its setup; the bytes are not used.
    SampleSave();
    const auto& flag = PZ::ABTest::abItems[Below(PZ::ABTest::Count)];
    const auto& other = PZ::ABTest::abItems[Below(PZ::ABTest::Count)];
    // The text comes from the default of a flag drawn separately, so a flag often gets a value
    // made for another one, with damage on top. Nothing here puts the old value back.
    PZ::ABTest::SetRemoteValue(flag.keyname, Damaged(std::string(other.defaultvalues)));
    PZ::ABTest::ReadAll();
    PZ::Calendar::CheckAll();
    // The results of these calls are dropped: what counts is that each of them returns, whatever
    // text it had to read.
    PZ::ABTest::MaxSceneId();
    PZ::ABTest::SimpleStarRule();
    PZ::ABTest::TourNameModifier();
    PZ::ABTest::DailyChallengeClubOrders();
    PZ::ABTest::DailyChallengeProgress();
    PZ::ABTest::ChampionRoadRotationChapter();
    PZ::ABTest::DailyChallengeUIPlan();
    PZ::ABTest::AutoDifficultyRangeEnable();
    PZ::ABTest::GetRangeValue(PZ::ABTest::EcpmKeyValueMapMax() - 1, PZ::ABTest::EcpmKeyValueMapCount(),
                              PZ::ABTest::EcpmKeyValueMapMax());
    return ABTestSave::HasKey(flag.keyname);
}

bool TryPicture() {
    static const std::vector<std::string> samples = [] {
        // Neither side is a multiple of 8, so the JPEG sample has blocks at its edges that are
        // only partly filled.
        rt::Image picture(37, 29);
        for (auto& value : picture.pixels) value = static_cast<uint8_t>(chance() % 64);
        std::vector<std::string> files;
        for (const auto& file : {rt::EncodePng(picture), rt::EncodeJpg(picture), rt::EncodeWebP(picture)})
            files.emplace_back(reinterpret_cast<const char*>(file.data()), file.size());
        return files;
    }();
    const std::string bytes = Damaged(samples[Below(samples.size())]);
    const auto picture = rt::DecodeImage(std::as_bytes(std::span(bytes)), "damaged");
    if (!picture) return false;
    // The undamaged sample needs 37 x 29 = 1073 pixels times its channels. The width is widened
    // first, so the product of sizes from a damaged header is not worked out in int.
    Need(picture->pixels.size() == size_t(picture->width) * picture->height * picture->Channels(),
         "a picture has all its pixels");
    return true;
}

/// Whatever a font holds, a text has a size and can be drawn.
bool TryFont() {
    static const std::string sample =
        rt::Files::Read("/usr/share/fonts/truetype/noto/NotoSansThai-CondensedBold.ttf").value_or("");
    // A font that cannot be read gives an empty text, and the run stops here instead of testing
    // damage to nothing.
    Need(!sample.empty(), "the fonts are installed");
    static const rt::TemporaryFolder own;
    const std::string& folder = own.path;
    static size_t written = 0, used = 0;
    // Both counters begin at 0, so the first call writes files 0 to 499. The call that finds all
    // of them used writes 500 to 999, and no name comes twice.
    if (used == written) {   // many at once: a new folder makes the fonts look for all files again
        for (const size_t end = written + 500; written < end; ++written)
            Need(rt::Files::Write(folder + "/" + std::to_string(written) + ".ttf", Damaged(sample)),
                 "a file can be written");
        rt::Fonts::AddFolder(folder);
    }
    const std::string file = std::to_string(used++) + ".ttf";
    // The name is defined anew on each call, with the damaged file first and a sound font behind
    // it for what the first cannot supply.
    rt::Fonts::Define("damaged", {{.file = file}, {.file = "DejaVuSans-Bold.ttf"}});
    const rt::TextLayout layout("สวัสดีครับ 15", {.font = "damaged", .size = 40});
    Need(std::isfinite(layout.Size().x) && std::isfinite(layout.Size().y), "a text has a size");
    rt::Batch batch;
    rt::DrawText(batch, layout, rt::TextPlace::At({0, 0}));
    std::filesystem::remove(folder + "/" + file);
    // A font has no refusal to report, so every input counts as accepted; only a crash or a failed
    // Need shows trouble.
    return true;
}

}   // namespace

int main(int count, char** arguments) {
    const std::map<std::string, bool (*)()> targets = {{"save", TrySave},       {"message", TryMessage},
                                                       {"frame", TryFrame},     {"flag", TryFlag},
                                                       {"picture", TryPicture}, {"font", TryFont}};
    // Asking for more than two words also makes sure that the number of seconds is there when it
    // is read below.
    const auto target = count > 2 ? targets.find(arguments[1]) : targets.end();
    if (target == targets.end()) {
        std::printf("save_fuzz save|message|frame|flag|picture|font SECONDS [SEED]\n");
        return 2;
    }
    chance.seed(count > 3 ? static_cast<unsigned>(std::atoi(arguments[3])) : 1);
    // Text that is no number becomes 0, and the loop then ends without trying an input.
    const std::chrono::seconds length(std::atoi(arguments[2]));
    // Refusing damaged data is normal here, so messages below errors are kept out of the output.
    rt::Log::SetFilter(rt::Log::Level::Error);
    long tried = 0, accepted = 0;
    // The clock is read only between inputs, so the last one may run past the limit.
    for (const auto start = std::chrono::steady_clock::now();
         std::chrono::steady_clock::now() - start < length; ++tried)
        accepted += target->second();
    std::printf("%s: %ld inputs, %ld of them accepted\n", arguments[1], tried, accepted);
}
