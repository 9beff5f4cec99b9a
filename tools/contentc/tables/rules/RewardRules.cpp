/*
 * Checks that rewards named in the bonus and collection tables have something behind them: a look,
 * an item, a text or a picture. Each function reads its tables afresh and reports the offending
 * row through Check, so they can run in any order. EventsPayTheirItems and BadgesHavePictures walk
 * the same ladders and share out the reward column by its sign: numbers below -1 are items,
 * numbers above 0 are badges.
 */
#include "tools/contentc/tables/rules/RewardRules.h"

#include <set>

#include "game/foundation/data/TableRow.h"
#include "game/protocol/DuelRanks.h"
#include "runtime/core/Format.h"

namespace content {

using Common::Util::TableFile;
using Common::Util::TableRow;

namespace {

/// The ladders of events, each with the end of its collection's name.
const std::pair<const char*, const char*> ladders[] = {
    {"daily_challenge_bonus.csv", "challenge"},
    {"jigsaw_activity_bonus.csv", "activity"},
    {"champion_road_bonus.csv", "champion_road"},
    {"champion_road_rotation_bonus.csv", "champion_road_rotation"},
    {"minigame_bonus.csv", "minigame"},
    {"pvp_rank_bonus.csv", "pvp_special"}};

}   // namespace

void ChestsPayLooksThatExist(Check& check) {
    const std::string folder = Common::Util::GetCsvPath();
    std::set<int> looks;
    // List returns paths that begin with the folder, while TableFile wants the name below it, so
    // the prefix is cut off.
    for (const std::string& path : check.List(folder + "heroAvatar", "Config.csv"))
        for (const TableRow row : TableFile(path.substr(folder.size()))) looks.insert(row.Int(0));
    std::set<int> membersLooks;
    for (const TableRow row : TableFile("vip_avatar.csv")) membersLooks.insert(row.NeedInt(0));
    for (const std::string& path : check.List(folder, ".csv")) {
        const std::string file = path.substr(folder.size());
        // The files are found by the start of their name, so a new collection_avatar table is
        // checked without being added here. The one named exception is passed over.
        if (!file.starts_with("collection_avatar") || file == "collection_avatar_new_plan.csv") continue;
        for (const TableRow row : TableFile(file)) {
            if (!looks.contains(row.NeedInt(0)))
                check.Fail(file, row.Number(), "avatar", "no table of heroAvatar/ has this look");
            // This is tested apart from the look's existence, so one row can fail on both counts.
            if (membersLooks.contains(row.NeedInt(0)))
                check.Fail(file, row.Number(), "avatar",
                           "vip_avatar.csv promises this look to members alone");
        }
    }
}

void CardsHaveNameAndPicture(Check& check) {
    std::set<std::string> names;
    for (const TableRow row : TableFile("card_collection_event_1.csv")) names.insert(row.Text(0));
    const std::string file = "card_collection_binder_1.csv";
    for (const TableRow row : TableFile(file)) {
        const int binder = row.NeedInt(0), card = row.NeedInt(1);
        // The text id joins the numbers directly and the picture puts underscores between them:
        // binder 1, card 2 needs the text cardname12 and the picture card_1_2.
        const std::string name = rt::Format("cardname{0}{1}", binder, card),
                          picture = rt::Format("card_{0}_{1}", binder, card);
        if (!names.contains(name)) check.Fail(file, row.Number(), "card_id", "no text " + name);
        if (!check.Exists("Assets/UI/CardCollection/SpritesEvent/Event_1/" + picture + ".png"))
            check.Fail(file, row.Number(), "card_id", "no picture " + picture + " in cards.svg");
    }
}

void EventsPayTheirItems(Check& check) {
    for (const auto& [ladder, ending] : ladders) {
        const std::string collection = rt::Format("collection_avatar_jigsaw_{0}.csv", ending);
        std::set<int> items;
        for (const TableRow row : TableFile(collection)) items.insert(row.NeedInt(0));
        // An item is stored as its negated id: -205 asks for a row 205 in the collection. Rewards
        // of -1 and 0 are checked neither here nor in BadgesHavePictures.
        for (const TableRow row : TableFile(ladder))
            if (const int reward = row.NeedInt(2); reward < -1 && !items.contains(-reward))
                check.Fail(ladder, row.Number(), "reward", rt::Format("{0} lacks {1}", collection, -reward));
    }
}

/// A rank's prize is due to whoever stands above it.
void DuelRanksCanBeLeft(Check& check) {
    const std::string file = "pvp_rank_bonus.csv";
    // The prize of a tier needs a tier above it, so the highest number allowed is DuelRanks::Tiers
    // - 1.
    for (const TableRow row : TableFile(file))
        if (const int tier = row.NeedInt(0); tier >= DuelRanks::Tiers)
            check.Fail(file, row.Number(), "tier",
                       rt::Format("nobody gets beyond tier {0}, so its prize is never paid", tier));
}

void BadgesHavePictures(Check& check) {
    // The atlas is searched as plain text. The quotes are part of what is sought, so that badge1
    // is not found inside badge12.
    const std::string badges = check.Read("Assets/GameData/SpriteAtlas/GloryRoom.spriteatlas");
    for (const auto& [ladder, ending] : ladders)
        for (const TableRow row : TableFile(ladder))
            if (const int reward = row.NeedInt(2);
                reward > 0 && badges.find(rt::Format("\"badge{0}\"", reward)) == std::string::npos)
                check.Fail(ladder, row.Number(), "reward", rt::Format("no badge{0} in badges.svg", reward));
}

}   // namespace content
