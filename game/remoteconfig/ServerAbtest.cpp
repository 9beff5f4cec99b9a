/*
 * Asks the game server for flag values and puts its answer into the store. Init sets the defaults
 * first, then sends what MakeRequest tells about the player; the values that come back are
 * unscrambled, stored, parsed and only then announced as ready. Both directions use the same key.
 */
#include "game/foundation/Util.h"
#include "game/foundation/data/LimitedText.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RemoteFill.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"

namespace PZ {

namespace {

/// Applied to a scrambled text it gives the plain one.
std::string Scramble(std::string_view text, const std::string& key) {
    // The XOR works on UTF-16 units, hence the way there and back.
    return rt::ToUtf8(Utils::SimpleXor(rt::ToUtf16(text), rt::ToUtf16(key)));
}

Srv::LoadConfig MakeRequest(const std::string& key) {
    Srv::LoadConfig request;
    // Name and value are both scrambled; the version below is a field of its own and goes as a
    // plain number.
    const auto tell = [&](std::string_view name, std::string_view value) {
        Srv::clientValue& pair = *request.add_clientvalues();
        pair.set_key(Scramble(name, key));
        pair.set_value(Scramble(value, key));
    };
    for (const char* name : {"install_version", "login_version", "install_date"})
        tell(name, EventLog::GetPlayerInfo(name));
    tell("platform", "android");
    tell("level", std::to_string(GameProgress::RawProgress()));
    request.set_version(static_cast<int>(Common::Util::VersionStrToNum(rt::Profile::Current().appVersion)));
    return request;
}

}   // namespace

void ServerAbtest::Init() {
    const std::string key = rt::Settings::GetString("config_encrypt_key");
    // Without a key nothing is sent, and the store is left as it was.
    if (key.empty()) return rt::Log::Error("flags from the game server need the setting config_encrypt_key");
    ABTest::UsingDefaults();
    // The key is captured by value, because the answer can arrive after Init has returned.
    const auto take = [key](const Srv::LoadConfig& values) {
        for (const Srv::clientValue& pair : values.remoteconfig())
            ABTest::SetRemoteValue(Scramble(pair.key(), key), Scramble(pair.value(), key));
        ABTest::ParseOnNewValue();
        ABTest::SetReady();
    };
    ServerLink::RemoteConfigLoadAsync(MakeRequest(key), {nullptr, take});
}

}   // namespace PZ
