// What a player reads when the server that his `server.json` names cannot be reached. On the loopback.
#include <gtest/gtest.h>

#include <thread>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerLink.h"
#include "game/net/link/ServerTrouble.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "server/host/Host.h"
#include "tests/game/OpenedGame.h"

namespace {

// Its constructor brings the game to the start page, so a test begins where a login can be tried.
class NamedServer : public testing::Test, public OpenedGame {
protected:
    NamedServer() { ReachStartPage(); }

    // Port 0 leaves the choice of a free port to the system, and `Reach()` then tells which one it
    // was. The test passes a number only to bring a server back where an earlier one stood.
    server::Host::Options Options(int port = 0) const {
        return {.folder = Folder() + "/friend", .port = port, .linkTls = true};
    }
    /// Tries once, and gives the sentence that the notice shows; none: the login was answered.
    std::string SentenceFor(const ServerAddress& address) {
        ServerAddress::Use(address);
        // The log also holds the failures of earlier calls, so only a count above this one belongs
        // to the attempt. It has to be taken before `ForceReconnect()`.
        const int failures = Log().Count("cannot be reached");
        const auto hasFailed = [&] { return Log().Count("cannot be reached") > failures; };
        ServerLink::ForceReconnect();
        // Ends with a login or a new failure, whichever comes first. 30000 rounds of at least 1 ms
        // give a slow machine half a minute or more.
        for (int waited = 0; waited < 30000 && !ServerLink::LoginIn() && !hasFailed(); ++waited) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Step();
        }
        if (ServerLink::LoginIn()) return "";
        rt::ClockDriver::AdvanceRealTime(2);
        Win_NoConnection::Show("warning_can_not_connect");
        Step(30);
        const auto* notice = Common::ViewManager::Instance().GetWindow(Common::WindowID::Win_NoConnection);
        Picture(std::string("server_trouble_") + ServerTrouble::Now()->id);
        // Read while the notice is still open, because the next line closes every window.
        const std::string sentence = TextOf(notice->Name() + "/Plate/Words");
        Common::ViewManager::Instance().CloseAllWindow(false);
        ServerTrouble::HasAnswered();
        return sentence;
    }
};

TEST_F(NamedServer, EachFaultOfItHasASentence) {
    ExpectError("cannot be reached");
    // Stands outside the block, so that port, pin and word are still known once the server they
    // came from is gone.
    ServerAddress right{.host = "127.0.0.1", .isNamed = true};
    {
        const server::Host host(Options());
        right.port = host.Reach().port;
        right.webPort = host.Reach().webPort;
        right.pin = host.Reach().pin;
        right.word = host.Reach().word;
        EXPECT_EQ(SentenceFor(right), "");

        const std::string path = Folder() + "/server.json";
        // Ends inside the quotes of the pin, and whoever uses it adds the rest: `"}` closes it as
        // a line without a word, while the loop goes on with `", "word": "` and one of its two
        // endings.
        const std::string line = R"({"host": "127.0.0.1", "port": )" + std::to_string(right.port) +
                                 R"(, "webPort": )" + std::to_string(right.webPort) + R"(, "pin": ")" +
                                 right.pin;
        const std::string place = "127.0.0.1:" + std::to_string(right.port);
        for (const char* ending : {"\"}", R"(", "linkTls": false})"}) {
            ASSERT_TRUE(rt::Files::Write(path, line + R"(", "word": ")" + right.word + ending));
            EXPECT_EQ(SentenceFor(ServerAddress::Read(path).value()), "") << "its login is never plain";
        }
        ASSERT_TRUE(rt::Files::Write(path, line + "\"}"));   // a line of before
        EXPECT_EQ(SentenceFor(ServerAddress::Read(path).value()),
                  place +
                      " lets in only whoever has its whole line. Ask for the line, save it, and start the "
                      "game again.");

        // Each copy has one fault only. With the ports swapped the login goes to the web port,
        // which is why the sentence names `right.webPort`.
        ServerAddress old = right, swapped = right;
        old.pin = std::string(64, '0');
        std::swap(swapped.port, swapped.webPort);
        EXPECT_EQ(SentenceFor(old),
                  place + " has a different key from your server.json. Ask for the server's new line.");
        EXPECT_EQ(SentenceFor(swapped),
                  "Another program answers at 127.0.0.1:" + std::to_string(right.webPort) +
                      ". Ask for the server's new line.");
    }
    // The server ended with the block above, so nothing listens at its port any more.
    EXPECT_EQ(SentenceFor(right),
              "127.0.0.1:" + std::to_string(right.port) + " does not answer. Is the server running there?");
    // A new server on the same port and the same folder. The login works with the pin and the word
    // of the first one, so both have to outlast a restart.
    const server::Host late(Options(right.port));
    EXPECT_EQ(SentenceFor(right), "");
    EXPECT_FALSE(ServerTrouble::Now());
}

}   // namespace
