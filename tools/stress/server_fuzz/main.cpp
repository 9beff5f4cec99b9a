// Sends nonsense to a running server, on the link and to its web side. An honest player has to be served all
// the while. Build the server with sanitizers:
//
//     server --folder /tmp/s >/tmp/s.json &
//     server_fuzz /tmp/s.json SECONDS [SEED]

#include <google/protobuf/message.h>

#include <cctype>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "game/net/link/ServerAddress.h"
#include "game/protocol/DuelVersion.h"
#include "game/protocol/Framing.h"
#include "game/protocol/ServerWord.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "runtime/web/Socket.h"

namespace {

using Clock = std::chrono::steady_clock;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

std::mt19937 chance;

int Below(int end) {
    return static_cast<int>(chance() % static_cast<unsigned>(end));
}

std::string Noise(int longest) {
    std::string bytes(static_cast<size_t>(Below(longest + 1)), '\0');
    for (char& byte : bytes) byte = static_cast<char>(Below(3) ? chance() : "\r\n&=%-"[Below(6)]);
    return bytes;
}

std::string Words() {
    return rt::ValidUtf8(Noise(30));
}

std::string Damaged(std::string bytes) {
    for (int wound = 0; wound < 1 + Below(3) && !bytes.empty(); ++wound) {
        const auto at = static_cast<size_t>(Below(static_cast<int>(bytes.size())));
        Below(4) ? void(bytes[at] = static_cast<char>(chance())) : bytes.resize(at);
    }
    return bytes;
}

/// Mostly an id that somebody may have.
int64_t Number() {
    constexpr int64_t wild[] = {0, -1, INT32_MAX, INT32_MIN, INT64_MAX, INT64_MIN};
    return Below(3) ? 1 + Below(20) : wild[Below(6)];
}

void Fill(Message& message, int depth = 0) {
    const auto* fields = message.GetReflection();
    for (int place = 0; place < message.GetDescriptor()->field_count(); ++place) {
        const FieldDescriptor* field = message.GetDescriptor()->field(place);
        if (Below(3) == 0 || field->is_map()) continue;
        const bool isList = field->is_repeated();
        const auto put = [&](auto add, auto set, auto value) {
            isList ? (fields->*add)(&message, field, value) : (fields->*set)(&message, field, value);
        };
        using R = google::protobuf::Reflection;
        switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                put(&R::AddInt32, &R::SetInt32, static_cast<int32_t>(Number()));
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                put(&R::AddInt64, &R::SetInt64, Number());
                break;
            case FieldDescriptor::CPPTYPE_BOOL:
                put(&R::AddBool, &R::SetBool, Below(2) == 0);
                break;
            case FieldDescriptor::CPPTYPE_FLOAT:
                put(&R::AddFloat, &R::SetFloat, static_cast<float>(Number()));
                break;
            case FieldDescriptor::CPPTYPE_ENUM:
                put(&R::AddEnumValue, &R::SetEnumValue, static_cast<int>(Number()));
                break;
            case FieldDescriptor::CPPTYPE_STRING:
                isList ? fields->AddString(&message, field, Words())
                       : fields->SetString(&message, field, Words());
                break;
            case FieldDescriptor::CPPTYPE_MESSAGE:
                if (depth < 3)
                    Fill(isList ? *fields->AddMessage(&message, field)
                                : *fields->MutableMessage(&message, field),
                         depth + 1);
                break;
            default:
                break;
        }
    }
}

/// Most messages are named like their op.
const Message& TypeFor(const std::string& op) {
    std::string name;
    for (size_t place = 0; place < op.size(); ++place)
        if (op[place] != '_')
            name +=
                static_cast<char>(place == 0 || op[place - 1] == '_' ? op[place] : std::tolower(op[place]));
    constexpr std::pair<std::string_view, const char*> others[] = {
        {"JOIN_GUILD", "JoinToGuild"},     {"SEND_CHAT_TEXT", "ChatText"},
        {"_BY_GID", "QueryGuildInfoById"}, {"_SCORE_CHANGE", "CommonActivityProgress"},
        {"_LOAD", "CommonActivityLoad"},
    };
    for (const auto& [ending, type] : others)
        if (op.ends_with(ending)) name = type;
    const auto* file = Srv::LoginInfo::descriptor()->file();
    const auto* type = file->FindMessageTypeByName(name);
    if (!type) type = Srv::CommonActivityIdentity::descriptor();
    return *google::protobuf::MessageFactory::generated_factory()->GetPrototype(type);
}

std::string AnyFrame() {
    const auto* ops = Srv::OpCode_descriptor();
    const auto* op = ops->value(Below(ops->value_count()));
    if (op->number() == Srv::LOGIN) return {};
    const std::unique_ptr<Message> message(TypeFor(op->name()).New());
    Fill(*message);
    if (auto* search = dynamic_cast<Srv::PvpMatchRequest*>(message.get()); search && Below(2)) {
        search->set_rule_version(DuelVersion::Rules);
        search->set_level_pool_version(DuelVersion::Levels);
    }
    return Framing::Pack(static_cast<uint16_t>(op->number()), message->SerializeAsString()).value_or("");
}

std::string word;   // the server's: without it nonsense would come no further than to the door

std::string LoginOf(int player) {
    Srv::LoginInfo login;
    login.set_device_id(rt::Md5Hex(std::to_string(player)) + word);
    login.set_hero_name(Words());
    return *Framing::Pack(Srv::LOGIN, login.SerializeAsString());
}

/// As many frames as a link may send at once.
std::string LinkTraffic() {
    std::string bytes = LoginOf(Below(30));
    for (int frame = 0; frame < 190; ++frame) bytes += AnyFrame();
    return Below(3) ? bytes + Noise(100) : Damaged(bytes);   // the first that cannot be read ends the link
}

std::string WebTraffic() {
    constexpr const char* paths[] = {"/",
                                     "/auto/save",
                                     "/auto/load",
                                     "/auto/save_corrupt",
                                     "/auto/delete",
                                     "/cloud/save",
                                     "/cloud/load",
                                     "/cloud/profile",
                                     "/changename",
                                     "/rangeresult?date=2026-01-01",
                                     "/result?date=",
                                     "/time"};
    std::string form;
    for (const char* field : {"id", "userToken", "user_id", "fileContent", "score", "camp", "name"})
        if (Below(3))
            form += std::string(field) + "=" +
                    (Below(2) ? rt::Md5Hex(std::to_string(Below(30))) : Noise(200)) + "&";
    const std::string request =
        rt::Format(
            "{0} {1} HTTP/1.1\r\nHost: a\r\nContent-Type: application/x-www-form-urlencoded\r\n"
            "Content-Length: {2}\r\nAuthorization: {3}\r\nConnection: close\r\n\r\n",
            Below(4) ? "POST" : "GET", paths[Below(std::size(paths))], form.size(),
            Below(20) ? ServerWord::Header(word) : Noise(60)) +
        form;
    return Below(4) ? request : Damaged(request);
}

/// Reads until the server has closed it, or for so long.
std::string ReadAll(rt::Socket& socket, double seconds,
                    const std::function<bool(const std::string&)>& isEnough) {
    std::string bytes;
    const auto end = Clock::now() + std::chrono::duration<double>(seconds);
    while (Clock::now() < end && !isEnough(bytes)) {
        const bool isOver =
            socket.Now() == rt::Socket::State::Lost || socket.Now() == rt::Socket::State::Failed;
        bytes += socket.Read();
        if (isOver) break;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return bytes;
}

void ServeHonestPlayer(const rt::Socket::Peer& peer) {
    const auto socket = rt::Socket::Open(peer);
    socket->Write(LoginOf(1000) + *Framing::Pack(Srv::GET_MY_GUILDINFO, {}));
    int answers = 0;
    ReadAll(*socket, 30, [&](const std::string& bytes) {
        Framing::Reader reader;
        reader.Add(bytes);
        for (answers = 0; reader.Next();) ++answers;
        return answers >= 2;
    });
    if (answers < 2) throw rt::Error("an honest player gets no answer: " + socket->Error());
}

}   // namespace

int main(int count, char** words) {
    if (count < 3) return std::puts("server_fuzz SERVER.JSON SECONDS [SEED]"), 2;
    const unsigned seed = count > 3 ? static_cast<unsigned>(std::atoi(words[3])) : std::random_device()();
    chance.seed(seed);
    std::printf("seed %u\n", seed);
    try {
        const ServerAddress server = ServerAddress::Read(words[1]).value();
        word = server.word;
        const auto peer = [&](int port) {
            return rt::Socket::Peer{.host = server.host, .port = port, .usesTls = true, .pin = server.pin};
        };
        const auto end = Clock::now() + std::chrono::seconds(std::atoi(words[2]));
        int links = 0, requests = 0;
        while (Clock::now() < end) {
            std::vector<std::unique_ptr<rt::Socket>> sockets;
            for (int line = 0; line < 12; ++line) {
                const bool isWeb = line % 4 == 3;
                sockets.push_back(rt::Socket::Open(peer(isWeb ? server.webPort : server.port)));
                sockets.back()->Write(isWeb ? WebTraffic() : LinkTraffic());
                ++(isWeb ? requests : links);
            }
            for (const auto& socket : sockets)
                ReadAll(*socket, 0.1, [](const std::string&) { return false; });
            sockets.clear();
            ServeHonestPlayer(peer(server.port));
        }
        std::printf("%d links and %d requests of nonsense; the honest player was always served\n", links,
                    requests);
    } catch (const std::exception& error) {
        std::printf("FAILED: %s\n", error.what());
        return 1;
    }
    return 0;
}
