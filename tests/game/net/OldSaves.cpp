// Careers that an earlier build has saved go on, whatever has been renamed since.
#include "game/net/save/OldSaves.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Text.h"
#include "tests/game/OpenedGame.h"
#include "tools/robot/Books.h"

namespace {

/// All the game's code in one text, but for the table of renamed keys, which would name any typo.
std::string Sources() {
    std::string all;
    const auto addCode = [&](const std::string& source) {
        for (const std::string& line : rt::Split(source, '\n')) all += line.substr(0, line.find("//")) + '\n';
    };
    for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCE_DIR "/game"))
        if ((file.path().extension() == ".cpp" || file.path().extension() == ".h") &&
            file.path().stem() != "OldSaves")
            addCode(rt::Files::Read(file.path()).value_or(""));
    return all;
}

/// The keys that no source names, without the number that some hold.
std::vector<std::string> UnknownKeys(const Srv::LocalSave& save) {
    const std::string sources = Sources();
    std::vector<std::string> unknown;
    const auto look = [&](std::string key) {
        const std::string beforeNumber = key.substr(0, key.find_first_of("0123456789"));
        const auto isNamed = [&] {   // as a text, an enumerator that gives its name, or a format
            return sources.find('"' + key + '"') != sources.npos ||
                   sources.find("X(" + key + ')') != sources.npos ||
                   sources.find('"' + beforeNumber + "{0}") != sources.npos;
        };
        if (key.ends_with("_order") || isNamed()) return;   // the first are named by a table
        key.erase(key.find_last_not_of("0123456789") + 1);
        if (!isNamed()) unknown.push_back(key);
    };
    for (const auto& [key, value] : save.easyint()) look(key);
    for (const auto& [key, value] : save.easystring()) look(key);
    return unknown;
}

std::string Owned(const Srv::AllSettings& save) {
    return rt::Replace(robot::Balance{}.ChangesTo(robot::Balance::Of(save)), " 0 -> ", " ");
}

struct Career {
    const char* file;   // the matches won
    const char* owned;
};
/// As a robot has left them. The second has played everything beside the road, and was given the keys that
/// only adverts, the store, a phone or luck bring: each key of `SaveKeys.h` stands in one of the three.
constexpr Career careers[] = {
    {"30",
     "match 31, starredMatches 30, stars 64, goals 42, assists 2, clubs 2, heroChosen 1, pieces 75, "
     "items 25, medals 250, duelTickets 7, cards 4, dailyCoins 12, chestMark 30, bagMark 28"},
    {"46",
     "match 47, starredMatches 46, stars 96, goals 54, assists 3, clubs 3, heroChosen 1, pieces 256, "
     "items 37, medals 250, cards 14, cardStars 20, binders 12, dailyCoins 24, buildUncounted 2, "
     "minigames 5, chestMark 45, bagMark 45, rankMark 3, roadMark 1"},
    {"110",
     "match 111, starredMatches 110, stars 252, goals 146, assists 10, clubs 6, heroChosen 1, pieces 595, "
     "items 76, medals 250, duelTickets 3, cardStars 54, binders 40, dailyCoins 12, jigsawCoins 250, "
     "jigsawMultiplied 1, buildPoints 14, minigames 30, chestMark 110, bagMark 110, roadMark 3, "
     "minigameMark 1, buildMark 1"}};

TEST(OldSaves, ThePlayerOwnsWhatHeHadAlsoInACopy) {
    OpenedGame game;
    game.ReachStartPage();
    for (const auto& [file, owned] : careers) {
        SCOPED_TRACE(file);
        const auto packed =
            rt::Files::Read(std::string(SOURCE_DIR "/tests/game/net/careers/") + file + ".dat.gz");
        const std::string save = rt::Gunzip(packed.value()).value();
        ASSERT_TRUE(rt::Files::Write(PlayerSetting::pathbackupExternal(), save));
        ASSERT_TRUE(SaveOnServer::LoadFromExternal());
        EXPECT_EQ(Owned(PlayerSetting::settingExternal()), owned);

        PlayerSetting::FinishWriting();
        ASSERT_TRUE(rt::Files::Write(PlayerSetting::Paths().Main(), save));
        ASSERT_TRUE(PlayerSetting::Load());
        const Srv::AllSettings& now = PlayerSetting::setting();
        EXPECT_EQ(Owned(now), owned);
        EXPECT_THAT(UnknownKeys(now.localdata()), testing::IsEmpty())
            << "a key that was renamed needs a row in OldSaves.cpp";
        for (const int item : now.syncdata().unlockedavatars())
            EXPECT_TRUE(AvatarManager::Instance().GetInfoById(item)) << "item " << item;
    }
}

TEST(OldSaves, WhatLiesUnderAnOldTextIsFoundUnderTheNewOne) {
    Srv::AllSettings save;
    Srv::LocalSave& local = *save.mutable_localdata();
    auto& numbers = *local.mutable_easyint();
    numbers["coins"] = 5;
    numbers["coins12"] = 7;       // of season 12
    numbers["coins_spent"] = 1;   // another key
    numbers["streak"] = 2;
    numbers["longest_streak"] = 4;   // a newer build has been here before
    (*local.mutable_easystring())["coins"] = "gold";
    (*local.mutable_abtest())["coins"] = "on";
    (*local.mutable_easystring())["copy_sent_to"] = "half of a digest of his id";

    OldSaves::RenameKeys(save);   // the game's own rows
    const OldSaves::RenamedKey renamed[] = {{"coins", "points"}, {"streak", "longest_streak"}};
    OldSaves::RenameKeys(save, renamed);

    using testing::Pair;
    using testing::UnorderedElementsAre;
    EXPECT_THAT(numbers, UnorderedElementsAre(Pair("points", 5), Pair("points12", 7), Pair("coins_spent", 1),
                                              Pair("longest_streak", 4)));
    EXPECT_THAT(local.easystring(), UnorderedElementsAre(Pair("points", "gold")));
    EXPECT_THAT(local.abtest(), UnorderedElementsAre(Pair("points", "on")));
}

}   // namespace
