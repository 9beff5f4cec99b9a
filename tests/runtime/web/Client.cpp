/*
 * Sends requests to a local TestServer and checks how they end: errors, limits, uploads,
 * redirects, certificates and calls that nobody waits for any more. A test first tells the server
 * what to answer on a path and then sends. Await steps the game once, after which the call must be
 * done and its answer can be read. Trouble on the way arrives as text in the answer's error, while
 * IsOk can be false without one, as for a missing page.
 */
#include "runtime/web/Client.h"

#include <gtest/gtest.h>

#include "runtime/assets/Files.h"
#include "tests/TestGame.h"
#include "tests/TestServer.h"

using namespace std::chrono_literals;

namespace {

rt::WebAnswer Await(TestGame& game, const std::shared_ptr<rt::WebCall>& call) {
    game.Step();
    EXPECT_TRUE(call->IsDone());
    return call->Answer();
}

}   // namespace

TEST(WebClient, BadServersEndInAnErrorAndNeverHang) {
    TestServer server;
    server.Answer("/good", {.body = "hello"});
    server.Answer("/silent", {.isSilent = true});
    // At one byte per 5 ms, 10000 bytes would take 50 seconds. Data keeps coming, so only a limit
    // on the whole call, not on silence, can end it after 0.3 seconds.
    server.Answer("/drops", {.body = std::string(10000, 'x'), .bytesAtOnce = 1, .pause = 5ms});
    server.Answer("/cut", {.body = "hel", .claimedLength = 5});
    server.Answer("/endless", {.body = std::string(1 << 20, 'x'), .isEndless = true});
    // The limit counts the bytes that arrive, not those claimed: five out of a claimed ten billion
    // end as a partial file, not as too long.
    server.Answer("/bomb", {.body = "hello", .claimedLength = 10'000'000'000});

    struct Case {
        const char* path;
        const char* error;
        size_t mostBytes = 8 << 20;
    };
    // The five bytes of "hello" pass under the usual 8 MiB and fail when mostBytes is 4.
    const Case cases[] = {
        {"/good", ""},
        {"/good", "the answer is too long", 4},
        {"/missing", ""},
        {"/silent", "Timeout was reached"},
        {"/drops", "Timeout was reached"},
        {"/cut", "Transferred a partial file"},
        {"/endless", "the answer is too long"},
        {"/bomb", "Transferred a partial file"},
    };
    TestGame game;
    for (const Case& each : cases) {
        SCOPED_TRACE(each.path);
        // Only the calls meant to time out get a short limit. The 120 seconds keep a slow machine
        // from turning another case into a timeout.
        const double seconds = each.error == std::string("Timeout was reached") ? 0.3 : 120;
        const rt::WebAnswer answer = Await(game, rt::WebClient::Send({.address = server.Address(each.path),
                                                                      .seconds = seconds,
                                                                      .mostBytes = each.mostBytes}));
        EXPECT_EQ(answer.error, each.error);
        EXPECT_EQ(answer.IsOk(), each.path == std::string("/good") && answer.error.empty());
    }
}

TEST(WebClient, SendsFormsAndFiles) {
    TestGame game;
    TestServer server;
    server.Answer("/", {.body = "ok"});
    const std::string file = game.Folder() + "/upload";
    ASSERT_TRUE(rt::Files::Write(file, std::string(3000, 'f')));

    Await(game, rt::WebClient::Send(
                    {.address = server.Address("/"), .form = {{"user id", "a&b"}, {"score", "7"}}}));
    Await(game, rt::WebClient::Send(
                    {.address = server.Address("/"), .form = {{"fileContent", "bytes", "save.dat"}}}));
    Await(game, rt::WebClient::Send({.address = server.Address("/"), .putFile = file}));
    // No file has this name, so the call ends in an error before a request goes out, and the
    // server counts three requests instead of four.
    const rt::WebAnswer missing =
        Await(game, rt::WebClient::Send({.address = server.Address("/"), .putFile = file + "?"}));

    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 3u);
    // Names and values are escaped, so the & within a value cannot be taken for the one between
    // two fields.
    EXPECT_EQ(requests[0].method + requests[0].body, "POSTuser%20id=a%26b&score=7");
    EXPECT_NE(requests[1].body.find("filename=\"save.dat\""), std::string::npos);
    EXPECT_EQ(requests[2].method + requests[2].body, "PUT" + std::string(3000, 'f'));
    EXPECT_FALSE(missing.error.empty());
}

TEST(WebClient, FollowsRedirectsUpToTheirLimit) {
    TestGame game;
    TestServer server;
    server.Answer("/a", {.status = 302, .headers = "Location: /b\r\n"});
    server.Answer("/b", {.body = "end"});
    // A redirect must not lead from the web to a local file.
    server.Answer("/file", {.status = 302, .headers = "Location: file:///etc/hostname\r\n"});

    EXPECT_EQ(Await(game, rt::WebClient::Send({.address = server.Address("/a")})).body, "end");
    // With no redirects allowed, the 302 itself is the answer, and its relative Location comes
    // back as a full address.
    const auto first = Await(game, rt::WebClient::Send({.address = server.Address("/a"), .redirects = 0}));
    EXPECT_EQ(first.status, 302);
    EXPECT_EQ(first.redirect, server.Address("/b"));
    EXPECT_FALSE(Await(game, rt::WebClient::Send({.address = server.Address("/file")})).IsOk());
}

TEST(WebClient, TrustsAPinnedHostByItsCertificateAlone) {
    TestGame game;
    TestServer server(true);
    server.Answer("/", {.body = "ok"});
    struct Case {
        const char* what;
        std::string pin;
        bool isTrusted;
    };
    // The order matters, since a pin stays until the next Pin for the same host: a wrong digest
    // replaces the right one, and an empty one takes it away.
    const Case cases[] = {
        {"nobody vouches for it", "", false},
        {"pinned", server.CertificateDigest(), true},
        {"another certificate", std::string(64, 'a'), false},
        {"no longer pinned", "", false},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        rt::WebClient::Pin("localhost", each.pin);
        EXPECT_EQ(Await(game, rt::WebClient::Send({.address = server.Address("/")})).IsOk(), each.isTrusted);
    }
}

TEST(WebClient, AnswersNobodyWhoHasGone) {
    TestGame game;
    TestServer server;
    server.Answer("/", {.body = "ok"});
    int answers = 0;
    rt::Object& window = rt::Object::Create("Window");
    const auto count = [&](const rt::WebAnswer&) { ++answers; };
    rt::WebClient::Send({.address = server.Address("/")}, {&window, count});
    const auto cancelled = rt::WebClient::Send({.address = server.Address("/")}, {nullptr, count});
    // Both happen before the first Step, while the calls are still unanswered. The third call then
    // steps the game, so a count of one shows that the other two had their chance and stayed
    // silent.
    window.DestroyNow();
    cancelled->Cancel();
    Await(game, rt::WebClient::Send({.address = server.Address("/")}, {nullptr, count}));
    EXPECT_EQ(answers, 1);
}
