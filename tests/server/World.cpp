/*
 * Tests the rules of a whole server through TestWorld, which takes raw bytes on a line and web
 * requests from addresses of the test's choice. A TestPlayer logs in when it is constructed, and
 * its name stands for its device, so the order of declarations decides who gets which account id
 * and the same name comes back as the same account. Time passes by Pass and Jump, so limits can be
 * tested right at their edge. Several tests read or change the database directly with SQL, or
 * close a world, alter its file and open another on the same path.
 */
#include <gmock/gmock.h>

#include <deque>

#include "game/protocol/KickReason.h"
#include "game/protocol/ServerSecret.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Digest.h"
#include "server/topics/Accounts.h"
#include "tests/TestGame.h"
#include "tools/common/wire/TestPlayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Thirty-two characters, the length that a device's secret needs to be accepted. The second is for
// someone who must not reach what the first has stored.
const std::string token(32, 'a'), strangersToken(32, 'b');
const std::string faraway = "192.0.2.7";

// Leaves the address and the word of the request at their defaults. Tests that need others set
// them afterwards.
server::WebRequest Post(std::string path, std::map<std::string, std::string> fields) {
    return {"POST", std::move(path), std::move(fields)};
}

std::string Times(int count, const std::string& bytes) {
    std::string all;
    while (count-- > 0) all += bytes;
    return all;
}

TEST(World, ADeviceIsOneAccountAndItsNewerLinkEndsTheOlderAndSaysWhy) {
    std::vector<std::string> told;
    TestWorld world({.tellOwner = [&](const std::string& line) { told.push_back(line); }});
    TestPlayer ada(world, "Ada"), bo(world, "Bö\nwith a name that goes on");
    world.Restart();
    bo.LogIn();
    // Drops the lines about the logins so far, so that what follows is only about the second
    // place.
    told.clear();
    TestPlayer boAgain(world, "Bö\nwith a name that goes on", faraway);

    // The third player has the name of the second, is therefore the same device, and gets the
    // account 2 again.
    EXPECT_THAT((std::array{ada.Id(), bo.Id(), boAgain.Id()}), ElementsAre(1, 2, 2));
    EXPECT_FALSE(bo.IsConnected());
    EXPECT_EQ(bo.Take<Srv::KickOutMessage>(Srv::KICK_OUT).value().ip(), faraway);
    // The name has lost its line break and is cut to 15 characters. They are counted as characters
    // and not as bytes, or the ö would have cost one more letter.
    EXPECT_THAT(told,
                ElementsAre("Böwith a name t (player 2) is at 192.0.2.7 now, so 127.0.0.1 is sent away: "
                            "are these two machines with one id?"));
    told.clear();
    // A thousand logins within ten seconds tell the owner nothing at once. After another minute a
    // single line stands for them all, so returning in a loop cannot flood him.
    for (int time = 0; time < 1000; ++time) boAgain.LogIn(), world.Pass(0.01);
    EXPECT_THAT(told, IsEmpty());
    world.Pass(60);
    EXPECT_THAT(told, ElementsAre("Böwith a name t (player 2) has come from 192.0.2.7"));
    EXPECT_EQ(world.world->Get<server::Accounts>().Name(server::AccountId{2}), "Böwith a name t");
    boAgain.Send(Srv::HEART_BEAT);
    boAgain.Send(Srv::KICK_OUT);
    boAgain.Send(Srv::BACKUP_DOWNLOAD);
    // The other two messages get no answer, but they do not end the link either.
    EXPECT_THAT(boAgain.Waiting(), ElementsAre(Srv::BACKUP_DOWNLOAD));
}

TEST(World, CountsLooksUpAndStoresNothingForWhoeverDoesNotKnowItsWord) {
    const std::string word(32, '7'), address = "192.0.2.1";
    int lookedUp = 0;
    // Counts each question for the network card of an address and then says that it is not known.
    TestWorld world({.word = word, .machineAt = [&](const std::string&) { return ++lookedUp, ""; }});
    // True only if the line brought a single KICK_OUT with the reason NotInvited and was then
    // closed. A second frame after it would count as a failure.
    const auto isRefused = [&](const std::string& given) {
        const auto line = world.Open(address);
        Srv::LoginInfo login;
        login.set_device_id(token + given);
        world.Write(*line, *Framing::Pack(Srv::LOGIN, login.SerializeAsString()));
        Framing::Reader reader;
        reader.Add(line->arrived);
        const auto frame = reader.Next();
        Srv::KickOutMessage told;
        return frame && frame->op == Srv::KICK_OUT && told.ParseFromString(std::string(frame->body)) &&
               told.reason_code() == int(KickReason::NotInvited) && !reader.Next() && !line->isOpen;
    };
    // No word, a wrong one of the right length, one cut short and one with a character too many.
    // Twenty rounds make 80 refusals from one address, more than the 64 new devices that a machine
    // may have.
    for (int round = 0; round < 20; ++round)
        for (const std::string& given : {std::string(), std::string(32, '8'), word.substr(1), word + "7"}) {
            EXPECT_TRUE(isRefused(given)) << given;
            // Read after the login attempt, so the comparison is about the web request alone.
            const int before = lookedUp;
            server::WebRequest request = Post("/auto/save", {{"id", token}, {"fileContent", "x"}});
            request.address = address;
            request.word = given;
            EXPECT_EQ(world.Answer(request).status, 401);
            EXPECT_EQ(lookedUp, before);
        }
    EXPECT_TRUE(world.store.All("SELECT id FROM accounts").empty());
    EXPECT_TRUE(world.store.All("SELECT * FROM copies").empty());

    TestPlayer ada(world, "Ada", address);
    // The first number is still free, so the refused logins have not made accounts that were
    // removed later.
    EXPECT_EQ(ada.Id(), 1) << "from the same machine: none of its new ids is used up";
    EXPECT_EQ(world.world->Get<server::Accounts>().OfDevice(ada.DeviceId()), server::AccountId{1});
}

TEST(World, InsideAGameTheOnlyAccountGoesWithTheSaveFolderToAnotherMachine) {
    for (const bool isEmbedded : {true, false}) {
        TestWorld world({.isEmbedded = isEmbedded});
        TestPlayer ada(world, "Ada");
        world.Restart();
        TestPlayer elsewhere(world, "Ada's laptop"), guest(world, "Bo");
        // Inside a game, an unknown device takes over the account if it is the only one. Elsewhere
        // it gets one of its own.
        EXPECT_EQ(elsewhere.Id() == ada.Id(), isEmbedded);
        EXPECT_NE(guest.Id(), ada.Id());
        world.Restart();
        // By now Bo has an account too, so even inside a game a new device can no longer be
        // matched to one and gets its own.
        EXPECT_NE(TestPlayer(world, "Cy").Id(), ada.Id()) << "there are two to choose from";
    }
}

TEST(World, ClosesWhoBreaksTheRulesOfTheLinkAndNobodyElse) {
    const auto login = [](const std::string& device) {
        Srv::LoginInfo info;
        info.set_device_id(device);
        return *Framing::Pack(Srv::LOGIN, info.SerializeAsString());
    };
    const std::string in = login(token), beat = *Framing::Pack(Srv::HEART_BEAT, "");
    struct Case {
        const char* what;
        std::string bytes;
        // How long the world runs on after the last byte, before the line is looked at.
        double seconds;
        bool staysOpen;
    };
    // The cases come in pairs around each limit: 29.9 and 30 seconds for the login, 149.9 and 150
    // for silence. With the login, 199 beats make 200 messages at once, which is allowed, and one
    // more is not.
    const Case cases[] = {
        {"late login", "", 29.9, true},
        {"no login", "", 30, false},
        {"a message first", beat, 0.1, false},
        {"no secret", login("dev-1"), 0.1, false},
        {"two logins", in + login(strangersToken), 0.1, false},
        {"quiet", in, 149.9, true},
        {"silent", in, 150, false},
        {"length 1", in + std::string("\1\0\1", 3), 0.1, false},
        {"no message", in + *Framing::Pack(Srv::LEVEL_MARK, "\xff"), 0.1, false},
        {"a burst", in + Times(199, beat), 0.1, true},
        {"a flood", in + Times(200, beat), 0.1, false},
    };
    for (const auto& [what, bytes, seconds, staysOpen] : cases) {
        SCOPED_TRACE(what);
        TestWorld world;
        TestPlayer bystander(world, "Ada");
        const auto line = world.Open();
        // Byte by byte, so the server has to put each frame together from pieces.
        for (const char byte : bytes) world.Write(*line, {&byte, 1});
        world.Jump(seconds);
        EXPECT_EQ(line->isOpen, staysOpen);
        EXPECT_TRUE(bystander.IsConnected());
    }
}

/// Its neighbours have these network cards, by address.
struct Neighbourhood {
    std::map<std::string, std::string> cards;
    // The lambda reads cards at each question, so a test can change them while the world runs. An
    // address without an entry gives an empty string. As it holds this, the object must not be
    // moved or copied.
    TestWorld world{{.machineAt = [this](const std::string& address) { return cards[address]; }}};
};

TEST(World, OneMachineCannotTakeItAllWithHoweverManyAddresses) {
    // Once a single address whose card is unknown, once 250 addresses that share one card. The
    // limits must come out the same.
    for (const int addresses : {1, 250}) {
        SCOPED_TRACE(addresses);
        Neighbourhood network;
        TestWorld& world = network.world;
        // The count lives inside the lambda and goes on from call to call, so the addresses come
        // round again after the last one. With a single address it is the same each time.
        auto next = [&, count = 0]() mutable {
            const std::string address = rt::Format("192.0.2.{0}", 1 + count++ % addresses);
            network.cards[address] = addresses > 1 ? "02:00:00:00:00:01" : "";
            return address;
        };
        TestPlayer ada(world, "Ada", "198.51.100.1");

        int known = 0;
        for (int id = 0; id < 70; ++id) {
            TestPlayer newcomer(world, std::to_string(id), next());
            known += newcomer.Id() > 0;
            const auto refusal = newcomer.Take<Srv::KickOutMessage>(Srv::KICK_OUT);
            // Newcomers 0 to 63 get in, and 64 to 69 are told that there are too many new ones.
            EXPECT_EQ(refusal ? refusal->reason_code() : 0, id < 64 ? 0 : int(KickReason::TooManyNew));
            world.Pass(0.1);
        }
        EXPECT_EQ(known, 64);
        // The limit is on new devices. The name "1" has had an account since the loop and gets in,
        // even from a machine that has used up its share.
        EXPECT_GT(TestPlayer(world, "1", next()).Id(), 0) << "a known one still is";
        EXPECT_GT(TestPlayer(world, "Bo", "198.51.100.2").Id(), 0);

        int answered = 0;
        for (int request = 0; request < 15; ++request)
            answered += world.Answer({"GET", "/time", {}, next()}).status == 200;
        // No time passes between the 15 requests, so this is what one machine gets in a single
        // burst.
        EXPECT_EQ(answered, 10);

        // Opened before the flood and without a login yet, so it is the kind of line that would be
        // dropped first if the limit were not for each machine.
        const auto waiting = world.Open("198.51.100.3");   // his login is on its way
        std::vector<std::shared_ptr<TestWorld::Line>> silent;
        while (silent.size() < 300) silent.push_back(world.Open(next()));
        // Of 300 lines without a login, one machine keeps 32, whether they come from one address
        // or many.
        EXPECT_EQ(std::ranges::count(silent, true, &TestWorld::Line::isOpen), 32);
        EXPECT_TRUE(waiting->isOpen && ada.IsConnected());
    }
}

TEST(World, AWholeTeamBehindOneRepeaterComesInAtOnceEachWithACopyOfHisCareer) {
    // Declared before the team, so the world is still there when the players are destroyed.
    Neighbourhood network;
    std::deque<TestPlayer> team;
    for (int number = 0; number < 30; ++number) {
        const std::string address = rt::Format("192.0.2.{0}", number);
        // All thirty addresses show the same card and so count as one machine. Its limits must be
        // wide enough for thirty logins and thirty copies within three seconds.
        network.cards[address] = "the repeater's";
        TestPlayer& player = team.emplace_back(network.world, std::to_string(number), address);
        EXPECT_TRUE(player.IsConnected());
        server::WebRequest copy = Post("/auto/save", {{"id", player.DeviceId()}, {"fileContent", "x"}});
        copy.address = address;
        EXPECT_EQ(network.world.Answer(copy).status, 200);
        network.world.Pass(0.1);
    }
    EXPECT_EQ(std::ranges::count_if(team, &TestPlayer::IsConnected), 30);
}

TEST(World, ANewFriendGetsInHoweverManyOthersHoldTheirPlaces) {
    TestWorld world;
    std::vector<std::shared_ptr<TestWorld::Line>> silent;
    // Sixteen addresses with 32 lines each, as many as one of them may hold, make 512 lines that
    // never log in.
    for (int address = 0; address < 16; ++address)
        for (int line = 0; line < 32; ++line)
            silent.push_back(world.Open(rt::Format("192.0.2.{0}", 100 + address)));
    const auto waiting = world.Open("198.51.100.8");   // his login is on its way while more come
    for (int line = 0; line < 100; ++line) silent.push_back(world.Open("127.0.0.1"));
    EXPECT_TRUE(waiting->isOpen);
    // With the one that waits, 256 lines without a login are open. The places of those dropped
    // went to newer lines, but his was not among them.
    EXPECT_EQ(std::ranges::count(silent, true, &TestWorld::Line::isOpen), 255);

    std::deque<TestPlayer> crowd;
    while (crowd.size() < 512)
        crowd.emplace_back(world, std::to_string(crowd.size()),
                           rt::Format("192.0.2.{0}", crowd.size() % 250));
    TestPlayer ada(world, "Ada", "198.51.100.1"), bo(world, "Bo", "198.51.100.2");
    EXPECT_TRUE(ada.IsConnected() && bo.IsConnected());
    // There are 512 places for players. Ada and Bo come from addresses of their own, and two of
    // the crowd have to go for them, the last who came among them.
    EXPECT_EQ(std::ranges::count_if(crowd, &TestPlayer::IsConnected), 510);
    EXPECT_EQ(crowd[511].Take<Srv::KickOutMessage>(Srv::KICK_OUT)->reason_code(), int(KickReason::Full));

    // The players of the crowd end their links, and the world gets a moment to notice it before
    // the places are filled again.
    crowd.clear();
    world.Pass(0.1);
    while (crowd.size() < 510) crowd.emplace_back(world, std::to_string(crowd.size()));
    // Ada, Bo and 510 others fill all 512 places. This one has no address of his own to speak for
    // him, so he is the one refused.
    TestPlayer late(world, "one too many");
    EXPECT_EQ(late.Take<Srv::KickOutMessage>(Srv::KICK_OUT)->reason_code(), int(KickReason::Full));
    crowd.front().HangUp();
    // He tries while there is a gap. When the player who left it returns, that one gets in and
    // this one ends without a link.
    late.LogIn();
    crowd.front().LogIn();
    EXPECT_TRUE(crowd.front().IsConnected()) << "who was here first comes first";
    EXPECT_FALSE(late.IsConnected());
}

TEST(World, KeepsTheNewestFiftyOfWhatNobodyCanAskBack) {
    TestWorld world;
    for (const char* path : {"/auto/save_corrupt", "/auto/save_feedback", "/auto/save"})
        for (int copy = 0; copy < 60; ++copy)
            world.Answer(Post(
                path, {{"id", rt::Md5Hex(std::to_string(copy))}, {"fileContent", std::to_string(copy)}}));
    std::vector<std::string> kept;
    // The content is the copy's number, so the smallest left tells which were dropped: 50 from 10
    // means that 10 to 59 are kept. The automatic saves can be loaded again, and all 60 of them
    // stay.
    for (const server::Store::Row& row : world.store.All(
             "SELECT count(*), min(CAST(CAST(content AS TEXT) AS INTEGER)) FROM copies GROUP BY slot"))
        kept.push_back(rt::Format("{0} from {1}", row.Int(0), row.Int(1)));
    EXPECT_THAT(kept, ElementsAre("60 from 0", "50 from 10", "50 from 10"));
}

TEST(World, CopiesOfStrangersLeaveRoomForThoseOfFriendsWhichMayAlwaysGrow) {
    Neighbourhood network;
    TestWorld& world = network.world;
    const auto save = [&](const std::string& owner, size_t bytes, const std::string& address) {
        server::WebRequest request =
            Post("/auto/save", {{"id", rt::Md5Hex(owner)}, {"fileContent", std::string(bytes, 'x')}});
        request.address = address;
        // An hour passes before each save, so the limits by the hour play no part and only those
        // on space are measured.
        world.Jump(3600);   // for the limits of an hour
        return world.Answer(request).status;
    };
    // Tries 40 owners one after another and gives the number accepted, so a result below 40 is the
    // limit that was met.
    const auto storeAll = [&](const std::string& whose, size_t bytes, const std::string& address) {
        int stored = 0;
        for (int copy = 0; copy < 40; ++copy)
            stored += save(whose + std::to_string(copy), bytes, address) == 200;
        return stored;
    };
    const std::string one = "192.0.2.1", two = "192.0.2.2";
    // Two addresses, one card: what is stored through either counts for the same machine.
    network.cards = {{one, "card 1"}, {two, "card 1"}};
    EXPECT_EQ(storeAll("a", 1, one), 32);
    EXPECT_EQ(storeAll("b", 1, two), 0) << "the same machine";
    // The 32 owners with a copy may each grow to 64 KiB, while the other eight are still refused.
    EXPECT_EQ(storeAll("a", 64 << 10, two), 32) << "wherever they come from now";
    // One KiB more for each is too much: the 32 copies of 64 KiB already fill the machine's 2 MiB.
    EXPECT_EQ(storeAll("a", 65 << 10, one), 0);

    network.cards = {{one, "card 2"}, {two, "card 3"}};
    EXPECT_EQ(save("friend", 30000, one), 200) << "with the address that the stranger had";
    EXPECT_EQ(save("friend", 256 << 10, one), 200);
    EXPECT_EQ(save("friend", (256 << 10) + 1, one), 413);
    // The friend's 256 KiB count as four shares of 64 KiB, so 28 of the 32 are left, and even a
    // copy of one byte takes a whole share.
    EXPECT_EQ(storeAll("c", 1, one), 28);
    // A third card at this address, after card 1 and card 2. It gets no room, but the friend can
    // still save through it.
    network.cards[one] = "card 4";
    EXPECT_EQ(storeAll("d", 1, one), 0) << "an address has room for two machines";
    EXPECT_EQ(save("friend", 30000, one), 200);

    // Makes the server count 400 MiB more than it has, which is quicker than storing them. A new
    // owner is still accepted at this level.
    world.store.Run("INSERT INTO copy_room VALUES (0, 'many', 'x', 'x', ?)", {400 << 20});
    EXPECT_EQ(save("another friend", 1, two), 200);
    world.store.Run("UPDATE copy_room SET counted = ? WHERE secret = 'many'", {512 << 20});
    // At 512 MiB new owners are turned away with 429, which is not the 413 for a single copy that
    // is too large. An owner already there can still grow within his share.
    EXPECT_EQ(save("one more", 1, two), 429);
    EXPECT_EQ(save("another friend", 64 << 10, two), 200);
}

TEST(Store, OneThatStrangersHaveFilledHasRoomAgainAfterARestart) {
    TestGame game;
    const std::string path = rt::Folders::Persistent() + "/server.db";
    // Writes rows of 100000 bytes until the store reports that it is full, and gives the number of
    // rows in the table, with those from earlier calls.
    const auto fill = [](server::Store& store) {
        try {
            for (;;) store.Run("INSERT INTO filled VALUES (zeroblob(100000))");
        } catch (const server::StoreError&) {
        }
        return store.One("SELECT count(*) FROM filled")->Int(0);
    };
    server::Store store(path, 2 << 20);
    store.Define("filled", {"CREATE TABLE filled (bytes BLOB)"});
    const int before = fill(store);
    server::Store again(path, 2 << 20);
    // Opening a full file again grants half as much again, within two rows: 20 before would mean
    // 30 in all.
    EXPECT_NEAR(fill(again), before * 1.5, 2);
}

TEST(World, ANameThatWouldNotShowOrTurnsItsNeighboursIsNotTaken) {
    TestWorld world;
    // Logs in under the typed name and reads back the name that the account was given.
    const auto nameOf = [&](const std::string& typed) {
        return world.world->Get<server::Accounts>().Name(server::AccountId{TestPlayer(world, typed).Id()});
    };
    // Blanks of other scripts and of no width count as nothing. Twenty spaces use up the allowed
    // length before Ada begins. Marks that turn the direction are taken out, but the joiner that
    // Persian needs and the emoji's variant stay.
    const std::pair<std::string, std::string> cases[] = {
        {"   ", "Player"},
        {"\u3000\u00a0\u200b\u2800", "Player"},
        {std::string(20, ' ') + "Ada", "Player"},
        {"\u202eadA\u202c\u2028\u200f", "adA"},
        {"می\u200cروم ⚽\ufe0f", "می\u200cروم ⚽\ufe0f"},
    };
    for (const auto& [typed, name] : cases) EXPECT_EQ(nameOf(typed), name) << typed;
}

TEST(World, AServerOfBeforeGoesOnWithItsPlayersButNotWithTheirOldSecrets) {
    TestGame game;
    const std::string path = rt::Folders::Persistent() + "/server.db", pin(64, 'e');
    std::string device;
    {
        TestWorld before({}, path);
        device = TestPlayer(before, "Ada").DeviceId();
        // Both fields carry the secret because the two paths read it from different ones. The
        // content is the path itself, so each copy shows later where it was stored.
        for (const char* slot : {"/auto/save", "/cloud/save"})
            before.Answer(Post(slot, {{"id", device}, {"userToken", device}, {"fileContent", slot}}));
        // Sets the file back to an earlier state, so that the next start has to bring these topics
        // up to date and make the missing table.
        before.store.Run("UPDATE topics SET steps = 1 WHERE name IN ('accounts', 'camps', 'copies')");
        before.store.Run("DROP TABLE copy_room");
    }
    // The second start finds the secrets already changed. If it changed them again, neither the
    // account nor the copies would be found.
    for (int start = 0; start < 2; ++start) {
        TestWorld world({.pin = pin}, path);
        // What the device will send from now on: a secret made from the pin of this server and the
        // digest of the old one.
        const std::string here = ServerSecret::For(pin, rt::Sha256Hex(device));
        const auto& accounts = world.world->Get<server::Accounts>();
        EXPECT_EQ(accounts.OfDevice(here), server::AccountId{1});
        // The old secret no longer opens anything, neither the account nor the copies that were
        // stored with it.
        EXPECT_FALSE(accounts.OfDevice(device));
        for (const char* slot : {"/auto", "/cloud"}) {
            const auto load = [&](const std::string& secret) {
                return world
                    .Answer(Post(std::string(slot) + "/load", {{"id", secret}, {"userToken", secret}}))
                    .body;
            };
            EXPECT_EQ(load(here), std::string(slot) + "/save");
            EXPECT_EQ(load(device), "");
        }
    }
}

TEST(World, AnswersEachWebPath) {
    TestWorld world({.nameCodes = {{"Skip", 40}}, .place = R"({"city":"Tarrow"})"});
    // The length is given because the text has a zero in it, at which the literal would otherwise
    // end. This tests that files go through as bytes.
    const std::string file("a\0b", 3);
    struct Case {
        server::WebRequest request;
        int status;
        // Left empty when only the status matters. The check then compares the answer with itself.
        std::optional<std::string> body;
    };
    // The order matters, as each row builds on what those before it have stored or deleted. The
    // stranger's delete gives 200 but must leave the file alone, and deleting the automatic copy
    // must leave the cloud copy, which is loaded after both.
    const Case inOrder[] = {
        {Post("/cloud/load", {{"userToken", token}}), 200, ""},
        {Post("/cloud/save", {{"userToken", token}}), 400},
        {Post("/cloud/save", {{"userToken", "1"}, {"fileContent", file}}), 400},
        {Post("/cloud/save", {{"userToken", token}, {"fileContent", file}}), 200},
        {Post("/cloud/load-ios", {{"refreshToken", token}}), 200, file},
        {Post("/cloud/load", {{"userToken", strangersToken}}), 200, ""},
        {Post("/cloud/delete", {{"id", strangersToken}}), 200},
        {Post("/auto/load", {{"id", token}}), 404},
        {Post("/auto/save", {{"id", token}, {"fileContent", "auto"}}), 200},
        {Post("/auto/save_feedback", {{"id", token}, {"fileContent", "help"}}), 200},
        {Post("/auto/save_corrupt", {{"id", token}, {"fileContent", "cut"}}), 200},
        {Post("/auto/save_corrupt", {{"id", std::string(65, 'x')}, {"fileContent", "cut"}}), 400},
        {Post("/auto/load", {{"id", token}}), 200, "auto"},
        {Post("/auto/delete", {{"id", token}}), 200},
        {Post("/auto/load", {{"id", token}}), 404},
        {Post("/cloud/load", {{"userToken", token}}), 200, file},
        {Post("/cloud/delete", {{"id", token}}), 200},
        {Post("/cloud/load", {{"userToken", token}}), 200, ""},
        {Post("/cloud/refresh-ios", {{"refreshToken", token}}), 200, R"({"msg":"success","email":""})"},
        {Post("/cloud/login-ios", {{"authorizationCode", "1"}}), 200, R"({"msg":""})"},
        {{"GET", "/time"}, 200, "1780315200"},
        {{"GET", "/geoip/iso"}, 200, R"({"city":"Tarrow"})"},
        {{"GET", "/changename", {{"name", "Skip"}}}, 200, "40"},
        {{"GET", "/changename", {{"name", "Ada"}}}, 200, ""},
        {{"GET", "/cloud/load", {{"userToken", token}}}, 404},
    };
    for (const auto& [request, status, body] : inOrder) {
        SCOPED_TRACE(request.path);
        const server::WebAnswer answer = world.Answer(request);
        EXPECT_EQ(answer.status, status);
        EXPECT_EQ(answer.body, body.value_or(answer.body));
    }
}

TEST(World, LearnsNameAndLevelFromTheAutomaticCopyAndKeepsTheNewestReports) {
    TestWorld world;
    TestPlayer ada(world, "Ada");
    Srv::AllSettings save;
    save.mutable_syncdata()->set_hero_name("Ada Vell");
    save.mutable_syncdata()->set_progress(37);
    (*save.mutable_syncdata()->mutable_avatarconfig())[Srv::hair] = 3005;
    (*save.mutable_localdata()->mutable_easystring())["season_club"] = "Club_Harwick";
    // The message begins after 16 other bytes, which the server has to step over before it can
    // read the name and the level.
    world.Answer(Post("/auto/save", {{"id", ada.DeviceId()},
                                     {"fileContent", std::string(16, '#') + save.SerializeAsString()}}));
    Srv::LevelMark mark;
    // Without the tenth of a second after each report, more than 200 would arrive at once and the
    // link would be closed.
    for (int level = 1; level <= 1005; ++level, world.Jump(0.1)) {
        mark.set_levelid(level);
        ada.Send(Srv::LEVEL_MARK, mark);
    }

    const auto& accounts = world.world->Get<server::Accounts>();
    EXPECT_EQ(accounts.Name(server::AccountId{ada.Id()}), "Ada Vell");
    EXPECT_EQ(accounts.Level(server::AccountId{ada.Id()}), 37);
    EXPECT_EQ(accounts.Card(server::AccountId{ada.Id()}).hairid(), 3005);
    EXPECT_EQ(accounts.Card(server::AccountId{ada.Id()}).clubid(), "Club_Harwick");
    const auto reports = world.store.All("SELECT body FROM reports ORDER BY id");
    ASSERT_EQ(reports.size(), 1000u);
    // The last report sent is the last one stored, so with 1005 sent and 1000 kept, the five that
    // are missing are not the newest.
    EXPECT_EQ(reports.back().Text(0), mark.SerializeAsString());
    EXPECT_THAT(ada.Waiting(), IsEmpty());
}

TEST(World, WhatFailsIsNeitherStoredNorAnswered) {
    TestGame game;
    game.ExpectError("a message failed: half way");
    game.ExpectError("disk is full");
    TestWorld world;
    // A handler that changes an account, sends a message to Bo and only then fails. Both effects
    // must be undone along with it.
    world.world->OnBody(Srv::ACCOUNT_NATION, [&](const server::Sender& sender, std::string_view) {
        world.world->Get<server::Accounts>().SetLevel(sender.account, 99);
        world.world->Send(server::AccountId{2}, Srv::ACCOUNT_NATION, Srv::AccountNation());
        throw rt::Error("half way");
    });
    // Ada has to be first: the handler sends to account 2, and the level that is checked below is
    // that of account 1.
    TestPlayer ada(world, "Ada"), bo(world, "Bo");

    ada.Send(Srv::ACCOUNT_NATION);
    world.Pass(1);
    EXPECT_FALSE(ada.IsConnected());
    // Bo hears nothing although the message was sent before the error, so what a handler sends
    // must be held back until it has succeeded.
    EXPECT_THAT(bo.Waiting(), IsEmpty());
    EXPECT_EQ(world.world->Get<server::Accounts>().Level(server::AccountId{1}), 1);

    EXPECT_EQ(world.Answer(Post("/cloud/save", {{"userToken", token}, {"fileContent", "old"}})).status, 200);
    // SQLite does not go below the present size with this limit, so 1 means that the file may not
    // grow at all. The small copy is already in, and the large one finds no pages.
    world.store.All("PRAGMA max_page_count = 1");
    EXPECT_EQ(
        world.Answer(Post("/cloud/save", {{"userToken", token}, {"fileContent", std::string(200000, 'x')}}))
            .status,
        503);
    // The failed save has not removed the copy that it was to replace.
    EXPECT_EQ(world.Answer(Post("/cloud/load", {{"userToken", token}})).body, "old");
}

TEST(Store, LeavesAFileThatItCannotTrustAsItIs) {
    // Makes a step that opens the file by itself, runs one statement and closes it again, so that
    // nothing holds the file when the world starts.
    const auto running = [](const char* sql) {
        return [sql](const std::string& path) { server::Store(path).Run(sql); };
    };
    const std::pair<const char*, std::function<void(const std::string&)>> cases[] = {
        {"newer file", running("PRAGMA user_version = 2")},
        {"newer topic", running("UPDATE topics SET steps = steps + 1 WHERE name = 'reports'")},
        {"foreign", running("PRAGMA application_id = 5")},
        {"damaged",
         [](const std::string& path) {
             std::string bytes = *rt::Files::Read(path);
             // Overwrites 4096 bytes at 8192, behind the header, so the file still looks like a
             // database at first sight.
             EXPECT_TRUE(rt::Files::Write(path, bytes.replace(8192, 4096, 4096, '\x5a')));
         }},
    };
    for (const auto& [what, spoil] : cases) {
        SCOPED_TRACE(what);
        TestGame game;
        const std::string path = rt::Folders::Persistent() + "/server.db";
        {
            // In a block of its own: the world must have closed the file before it is spoiled and
            // compared.
            TestWorld world({}, path);
            TestPlayer ada(world, "Ada");
            world.Answer(Post("/cloud/save", {{"userToken", token}, {"fileContent", "x"}}));
        }
        EXPECT_EQ(rt::Files::Read(path)->find(token), std::string::npos) << "a secret lies in the file";
        spoil(path);
        // Read after the damage is done, as this is the state that the refused start has to leave
        // byte for byte.
        const auto before = rt::Files::Read(path);

        EXPECT_THROW(TestWorld({}, path), server::StoreError);

        EXPECT_TRUE(rt::Files::Read(path) == before);
    }
}

}   // namespace
