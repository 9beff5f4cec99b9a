// The real network, on the loopback only. Waits end at a condition, never after a guessed time.

#include "server/host/Host.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <set>
#include <thread>

#include "game/net/link/Client.h"
#include "game/net/link/ServerAddress.h"
#include "game/protocol/ServerWord.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Digest.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Random.h"
#include "runtime/web/Client.h"
#include "server/host/Neighbours.h"
#include "server/world/Store.h"
#include "tests/TestGame.h"

namespace {

const std::string loopback = "127.0.0.1";

/// Gives up only so that a fault cannot hang the run.
template <class Condition>
[[nodiscard]] bool Eventually(Condition condition) {
    // At least a minute in all, as each round sleeps a millisecond. The condition runs once a
    // round and may itself do the work that it waits for, such as handling messages or stepping
    // the game.
    for (int waited = 0; waited < 60000; ++waited) {
        if (condition()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}

// Starts servers in a folder below the game's own and talks to them as a client would, by web
// request and over the game's link. Both ways read the word from word.txt anew each time, so a
// test can pose as somebody without it by rewriting that file.
class RealHost : public testing::Test {
protected:
    // Does not wait, so that many calls can be under way at once. The connection uses TLS, and the
    // server's pin must have been set before, or there will be no answer with a body.
    std::shared_ptr<rt::WebCall> Begin(int port, const std::string& path, std::vector<rt::FormField> form) {
        return rt::WebClient::Send({.address = rt::WebClient::Origin("https", loopback, port) + path,
                                    .headers = {{"Authorization", ServerWord::Header(Word())}},
                                    .form = std::move(form)});
    }
    // Waits by stepping the game until the call is done, whether it succeeded or not. After a
    // failed connection the answer has an empty body.
    rt::WebAnswer Ask(int port, const std::string& path, std::vector<rt::FormField> form = {}) {
        const auto call = Begin(port, path, std::move(form));
        while (!call->IsDone()) game.Step();
        return call->Answer();
    }
    std::string Word() const { return rt::Files::Read(folder + "/word.txt").value_or(""); }
    /// The player's id, or none when the link fails.
    std::optional<int> LogIn(const rt::Socket::Peer& peer) {
        Common::Client client;
        std::optional<int> id;
        client.OnReceiveMessage.Add({nullptr, [&](const Common::GameMessage& answer) {
                                         if (answer.OpCode == Srv::LOGIN)
                                             id = answer.Parse<Srv::AccoutInfo>().playerid();
                                     }});
        client.ConnectAsync(peer);
        // The comma operator first handles what has arrived and then looks at the state. Without
        // the handling, the state would be watched while nothing moved it on.
        EXPECT_TRUE(Eventually([&] { return client.DispatchMessage(), !client.Connecting(); }));
        Srv::LoginInfo login;
        // The word follows directly on the 32 characters of the device's own secret, in the same
        // field.
        login.set_device_id(std::string(32, 'c') + Word());
        client.WriteMessage(Srv::LOGIN, login);
        // A refusal brings no LOGIN answer but ends the link, so the wait must end at either of
        // the two.
        EXPECT_TRUE(Eventually([&] { return client.DispatchMessage(), id || !client.Connected(); }));
        return id;
    }

    TestGame game;
    // Built from the game's folder, so game has to be declared first.
    const std::string folder = game.Folder() + "/server";
};

TEST_F(RealHost, ServesThoseWhoKnowItsPinPastAnyProxy) {
    ASSERT_TRUE(
        rt::Files::Write(folder + "/settings.json", R"({"link_tls": false, "name_codes": {"A b": 7}})"));
    // This host lives only until the end of the statement and then gives the folder free. The next
    // one must show the same pin, so the identity is kept on disk and not made anew.
    const std::string firstPin = server::Host({folder}).Reach().pin;
    // The option wins over the "link_tls": false in the settings file: further down, a login with
    // TLS works and a plain one does not.
    const server::Host host({.folder = folder, .linkTls = true});
    const auto [port, webPort, pin, word] = host.Reach();
    EXPECT_EQ(pin, firstPin);
    // Zeroed, so a file that is missing leaves the mode at 0 and fails the comparison with 0600.
    struct stat key {};
    stat((folder + "/identity.pem").c_str(), &key);
    EXPECT_EQ(key.st_mode & 0777, 0600u);
    stat((folder + "/server.db").c_str(), &key);
    EXPECT_EQ(key.st_mode & 0777, 0600u) << "its folder was there before, for all to read";
    EXPECT_THROW(server::Host({folder}), rt::Error) << "the folder is in use";
    EXPECT_THAT([&] { server::Host({.folder = folder + "2", .port = port}); },
                testing::ThrowsMessage<rt::Error>(testing::HasSubstr("another user's")));
    // A proxy at which no one is expected to listen, and an exception list that does not name the
    // loopback. Only a client that ignores both settings reaches the server.
    setenv("https_proxy", "http://127.0.0.1:9", 1);
    setenv("no_proxy", "nobody.invalid", 1);

    for (const std::string& given : {std::string(64, '0'), std::string(), pin}) {
        SCOPED_TRACE(given);
        rt::WebClient::Pin(loopback, given);
        // The name arrives as "A b", as the settings file has it, and gives its code 7. With a
        // wrong or an empty pin the body stays empty.
        EXPECT_EQ(Ask(webPort, "/changename?name=A%20b").body, given == pin ? "7" : "");
        EXPECT_EQ(LogIn({.host = loopback, .port = port, .usesTls = true, .pin = given}).has_value(),
                  given == pin);
    }
    EXPECT_FALSE(LogIn({loopback, port})) << "plain on a link with TLS";
    // The environment belongs to the whole process, so later tests would inherit the dead proxy.
    unsetenv("https_proxy");
    unsetenv("no_proxy");
}

TEST_F(RealHost, GivesACopyToItsOwnerAloneAndOutlivesNonsense) {
    const server::Host host({folder});
    const auto [port, webPort, pin, word] = host.Reach();
    rt::WebClient::Pin(loopback, pin);
    // A fixed seed, so that a failing round comes again in the next run.
    rt::Random chance(7);
    // Random bytes mixed with many line ends, dashes and zeros, the characters at which the parts
    // of a form are divided or a C string ends.
    const auto noise = [&](int count) {
        std::string bytes;
        while (count-- > 0) bytes += char(chance.Int(0, 3) ? chance.Bits() : "\r\n-\0"[chance.Int(0, 4)]);
        return bytes;
    };
    const std::string owner(32, 'a'), file = noise(200000);
    const auto save = [&](const std::string& bytes) {
        return Ask(webPort, "/cloud/save", {{"userToken", owner}, {"fileContent", bytes, "f"}}).status;
    };
    EXPECT_EQ(save(file), 200);
    // Refused for its size, and the copy from before must stay: it is loaded and compared at the
    // end.
    EXPECT_EQ(save(std::string(3 << 20, 'x')), 413);

    // The rounds take turns: 0, 3, 6 send noise to the web port, 1, 4, 7 log in properly and then
    // send 150 frames, and 2, 5, 8 send noise to the link without a login.
    for (int round = 0; round < 60; ++round) {
        const auto socket = rt::Socket::Open({loopback, round % 3 ? port : webPort});
        Srv::LoginInfo login;
        // Sixteen bytes make 32 hex digits, so with the word this is a valid login from a new
        // device in every such round.
        login.set_device_id(rt::ToHex(noise(16)) + Word());
        if (round % 3 == 1) {   // whole frames with nonsense inside, for every handler in turn
            socket->Write(*Framing::Pack(Srv::LOGIN, login.SerializeAsString()));
            const auto* ops = Srv::OpCode_descriptor();
            for (int frame = 0; frame < 150; ++frame)
                socket->Write(
                    *Framing::Pack(uint16_t(ops->value(chance.Int(0, ops->value_count()))->number()),
                                   noise(chance.Int(0, 4) ? 0 : chance.Int(1, 9))));
        }
        socket->Write(noise(chance.Int(1, 3000)));
        // Only the sending half is closed. The server has to end the connection itself, and the
        // wait below is for that.
        socket->CloseSending();
        ASSERT_TRUE(Eventually([&] { return socket->Now() == rt::Socket::State::Lost; })) << round;
    }

    EXPECT_TRUE(LogIn({loopback, port}));
    // Compared inside EXPECT_TRUE, since EXPECT_EQ would print 200000 bytes of noise on failure.
    EXPECT_TRUE(Ask(webPort, "/cloud/load", {{"userToken", owner}}).body == file);
    EXPECT_EQ(Ask(webPort, "/cloud/load", {{"userToken", std::string(32, 'b')}}).body, "");
    EXPECT_EQ(Ask(webPort, "/auto/load", {{"id", owner}}).status, 404);
    EXPECT_EQ(Ask(webPort, "/cloud/load", {{"userToken", "' OR ''='"}}).status, 400);
}

TEST_F(RealHost, OnlyWhoKnowsItsWordGetsMoreThanARefusal) {
    const std::string path = folder + "/word.txt", owner(32, 'a');
    // Starts a host, notes its word and stops it again, which leaves the folder free for the next
    // start.
    const auto start = [&] { return server::Host({folder}).Reach().word; };
    // A leftover file with wide permissions must not pass them on to the word file, which is
    // checked for 0600.
    ASSERT_TRUE(rt::Files::Write(path + ".tmp", "left by a kill, and open to all"));
    const std::string first = start();
    struct stat file {};
    stat(path.c_str(), &file);
    EXPECT_EQ(file.st_mode & 0777, 0600u);
    EXPECT_TRUE(ServerWord::IsOne(first));
    EXPECT_EQ(start(), first);
    // One character short. The start has to fail and must not go on with it or quietly make
    // another.
    ASSERT_TRUE(rt::Files::Write(path, first.substr(1)));
    EXPECT_THROW(start(), rt::Error) << "no word that is easier to guess";
    std::filesystem::remove(path);

    const server::Host host({folder});
    const auto [port, webPort, pin, word] = host.Reach();
    EXPECT_NE(word, first);
    rt::WebClient::Pin(loopback, pin);
    for (const std::string& given : {first, std::string(), word}) {
        SCOPED_TRACE(given);
        // The running host goes on with the word that it had at its start, so this changes only
        // what the client sends.
        ASSERT_TRUE(rt::Files::Write(path, given));   // from where this test takes it
        const bool isIn = given == word;
        EXPECT_EQ(LogIn({loopback, port}).has_value(), isIn);
        EXPECT_EQ(Ask(webPort, "/time").status, isIn ? 200 : 401);
        // Without the word, an unknown path gives the same 401 as a known one, so the answer does
        // not tell which paths exist.
        EXPECT_EQ(Ask(webPort, "/nowhere").status, isIn ? 404 : 401);
        // One size below and one above the limit of 2 MiB. Without the word the larger one gives
        // 401 and not 413, so the word is checked before the size.
        for (const size_t bytes : {200000, 3 << 20})
            EXPECT_EQ(
                Ask(webPort, "/auto/save", {{"id", owner}, {"fileContent", std::string(bytes, 'x'), "f"}})
                    .status,
                !isIn             ? 401
                : bytes > 2 << 20 ? 413
                                  : 200);
    }
}

TEST_F(RealHost, ARequestThatTricklesInHoldsNoConnectionForEver) {
    const server::Host host({.folder = folder, .longestWebRequest = std::chrono::seconds(1)});
    const auto [port, webPort, pin, word] = host.Reach();
    const auto socket = rt::Socket::Open({.host = loopback, .port = webPort, .usesTls = true, .pin = pin});
    socket->Write("GET /");
    for (int sent = 0; socket->Now() != rt::Socket::State::Lost; ++sent) {
        // At least 20 ms for each byte makes 30 seconds or more, against a limit of one. As the
        // line is never quiet for long, only a limit on the whole request can end this.
        ASSERT_LT(sent, 1500);
        socket->Write("a");
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
}

TEST_F(RealHost, InsideAGameADamagedDatabaseMakesRoomForANewOne) {
    game.ExpectError("a new one begins");
    const std::string database = folder + "/server.db";
    // Only a StoreError counts as a refusal to start. Any other exception leaves the lambda and
    // fails the test.
    const auto starts = [&](bool isEmbedded) {
        try {
            const server::Host host({.folder = folder, .isEmbedded = isEmbedded});
            return true;
        } catch (const server::StoreError&) {
            return false;
        }
    };
    ASSERT_TRUE(starts(true));
    // The first block contains the SQLite header. The one at 8192 lies further in, so the header
    // still reads well and the damage must be found in another way.
    for (const size_t from : {0, 8192}) {
        std::string bytes = rt::Files::Read(database).value();
        bytes.replace(from, 4096, 4096, '\x5a');
        ASSERT_TRUE(rt::Files::Write(database, bytes));
        // This refusal comes first on purpose: the copy in the .bad file is compared with the
        // damaged bytes afterwards, so neither start may have altered them.
        EXPECT_FALSE(starts(false)) << "its operator decides";
        EXPECT_TRUE(starts(true));
        EXPECT_TRUE(rt::Files::Read(database + ".bad") == bytes);
    }
    // A higher version is no damage, so even inside a game the file is not put aside for a new
    // one.
    server::Store(database).Run("PRAGMA user_version = 2");
    EXPECT_FALSE(starts(true)) << "a newer server's";
}

TEST_F(RealHost, ItsAddressMayHaveCapitalsButNothingThatLeadsElsewhere) {
    const auto read = [&](const std::string& text) {
        EXPECT_TRUE(rt::Files::Write(folder + ".json", text));
        return ServerAddress::Read(folder + ".json").value();
    };
    const ServerAddress named = read(R"({"host": "Attic-PC", "pin": ")" + std::string(64, 'A') + "\"}");
    EXPECT_EQ(named.host, "attic-pc");
    EXPECT_EQ(named.pin, std::string(64, 'a'));
    // In a web address, an @ would turn what stands before it into a user name, and a slash would
    // begin the path. The rest are empty or of the wrong type, or have a port of 0, a short pin or
    // none.
    for (const char* bad :
         {"", "[]", "{}", R"({"host": "a@b"})", R"({"host": "a/b"})", R"({"host": "a", "port": 0})",
          R"({"host": "a", "pin": "12"})", R"({"host": "a"})"})
        EXPECT_THROW(read(bad), rt::DataError) << bad;
    const std::string line = R"({"host": "a", "pin": ")" + std::string(64, 'a') + R"(", "word": ")";
    EXPECT_EQ(read(line + std::string(32, 'B') + "\"}").word, std::string(32, 'b'));
    // Cut off once within the string, which breaks the JSON, and once closed but too short for a
    // word. Neither error may quote the piece of the word.
    for (const char* ending : {"5ec2e7", "5ec2e7\"}"})   // it was not copied whole
        try {
            read(line + ending);
            ADD_FAILURE() << ending;
        } catch (const rt::DataError& error) {
            EXPECT_THAT(error.what(), testing::Not(testing::HasSubstr("5ec2e7"))) << "this goes to the log";
        }
}

TEST(Neighbours, BeyondARouterAHomeIsAnAddressOrTheFirstHalfOfANewOne) {
    // An IPv4 address and the same one mapped into IPv6 are one machine, and so are two IPv6
    // addresses that agree in their first four groups, however much the rest differs.
    const std::pair<const char*, const char*> same[] = {
        {"192.0.2.7", "::ffff:192.0.2.7"},
        {"2001:db8:1:2::1", "2001:db8:1:2:ffff:ffff:ffff:ffff"},
    };
    for (const auto& [one, other] : same) EXPECT_EQ(server::MachineAt(one), server::MachineAt(other)) << one;
    // A set, so any two that were taken for one machine would make it smaller than four. The last
    // two differ in the fourth group, the end of the first half.
    const std::set<std::string> machines{
        server::MachineAt("192.0.2.7"), server::MachineAt("::ffff:192.0.2.8"),
        server::MachineAt("2001:db8:1:2::1"), server::MachineAt("2001:db8:1:3::1")};
    EXPECT_EQ(machines.size(), 4u);
}

/// The program `server`, and the `server.json` that it prints.
struct ServerProgram {
    // The shell prints its own process number and then becomes the server through exec, which
    // keeps that number, so a signal reaches the server and not a shell around it. Port 0 lets the
    // system choose, and the printed line tells what it chose.
    explicit ServerProgram(const std::string& folder) {
        const std::string command =
            "echo $$; exec " BUILD_DIR "/server --port 0 --web-port 0 2>/dev/null --folder " + folder;
        output = popen(command.c_str(), "r");
        char line[512] = "";
        // Waits until both lines are there. At most 511 characters are read, which leaves room for
        // the closing zero in the buffer of 512.
        EXPECT_EQ(std::fscanf(output, "%d %511[^\n]", &process, line), 2);
        EXPECT_TRUE(rt::Files::Write(folder + ".json", line));
        address = ServerAddress::Read(folder + ".json").value();
        ServerAddress::Use(address);
    }
    ~ServerProgram() {
        if (output) End(SIGKILL);
    }
    // Gives the wait status from pclose, which is 0 only for an orderly exit with code 0. The
    // exchange sets output to null, so the destructor does not end the program a second time.
    int End(int signal) {
        kill(process, signal);
        return pclose(std::exchange(output, nullptr));
    }

    std::FILE* output;
    int process = 0;
    ServerAddress address;
};

TEST_F(RealHost, KilledDuringWritesItHasAllThatItAnswered) {
    rt::LockStep::SetOn(false);
    // The content follows from the secret alone, so the list of answered secrets is enough to
    // check all copies later.
    const auto contentOf = [](const std::string& secret) { return std::string(30000, secret[0]) + secret; };
    std::vector<std::string> answered;
    for (const int killedAfter : {1, 6, 14}) {
        ServerProgram program(folder);
        std::map<std::string, std::shared_ptr<rt::WebCall>> calls;
        // Counts the map's entries, so 24 different secrets are sure. All the calls are begun
        // before the game steps, to have writes under way when the kill comes.
        while (calls.size() < 24) {
            const std::string secret = rt::ToHex(rt::SecretBytes(16));
            calls[secret] = Begin(program.address.webPort, "/auto/save",
                                  {{"id", secret}, {"fileContent", contentOf(secret), "f"}});
        }
        const auto done = [&] {
            game.Step();
            return std::ranges::count_if(calls, [](const auto& call) { return call.second->IsDone(); });
        };
        ASSERT_TRUE(Eventually([&] { return done() >= killedAfter; }));
        program.End(SIGKILL);
        // The calls that the dead server left open must end too, and they do not count as
        // answered.
        ASSERT_TRUE(Eventually([&] { return done() == 24; }));
        for (const auto& [secret, call] : calls)
            if (call->Answer().IsOk()) answered.push_back(secret);
    }
    rt::LockStep::SetOn(true);

    // An ignored signal stays ignored in programs started through exec, so without this the server
    // would never notice the hangup.
    std::signal(SIGHUP, SIG_DFL);   // also where the tests run behind `nohup`
    ServerProgram program(folder);
    // The three rounds waited for 1, 6 and 14 finished calls before the kill, and that makes 21.
    EXPECT_GE(answered.size(), 21u);
    for (const std::string& secret : answered)
        EXPECT_TRUE(Ask(program.address.webPort, "/auto/load", {{"id", secret}}).body == contentOf(secret));
    EXPECT_EQ(program.End(SIGHUP), 0) << "its terminal is closed";
}

}   // namespace
