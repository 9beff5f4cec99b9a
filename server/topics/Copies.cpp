/*
 * Stores players' save files for the web under a slot and the digest of an id or token. Saving
 * goes through `Keep`, which checks the size, counts new secrets, has `TakeRoom` book space for
 * cloud and automatic copies, and then writes; a refusal on the way leaves the old copy as it was.
 * `copy_room` books the size against whoever brought a copy first, and `Delete` clears both
 * tables. Automatic saves are also read by `LearnAboutPlayer`, which passes name, level and looks
 * to `Accounts`.
 */
#include "server/topics/Copies.h"

#include <png.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>

#include "game/protocol/message.pb.h"
#include "runtime/core/Digest.h"
#include "server/topics/Accounts.h"

namespace server {

namespace {

constexpr size_t digestBytes = 16;   // of a save, before its record
constexpr size_t longestInstallationId = 64;
constexpr int keptForSupport = 50;   // of each kind

// A career has 20 to 30 kB. Each copy counts as one that has grown already, so it always can. A machine may
// be the repeater of a whole team, and has room for as many copies as players.
constexpr int64_t leastCounted = 64 << 10, longestCopy = 256 << 10;
// At 64 KiB each, that is 32 copies for a machine, 64 for an address and 8192 in all.
constexpr int64_t roomOfMachine = 2 << 20, roomOfAddress = 4 << 20, roomOfAll = 512 << 20;

/// Only duels bring a whole card, and the style with guilds and boards has none.
Srv::ProfilePicInfo WithLooksOf(const Srv::AllSettings& save, Srv::ProfilePicInfo card) {
    const auto& texts = save.localdata().easystring();
    if (const auto club = texts.find("season_club"); club != texts.end()) card.set_clubid(club->second);
    const Srv::SyncData& career = save.syncdata();
    const auto worn = [&](Srv::AvatarParts part) {
        const auto found = career.avatarconfig().find(part);
        return found == career.avatarconfig().end() ? 0 : found->second;
    };
    // Without this, a save that tells no looks would set them all to 0, for that is what `worn`
    // gives for a missing part.
    if (career.avatarconfig().empty()) return card;
    card.set_headid(worn(Srv::head));
    card.set_faceid(worn(Srv::face));
    card.set_hairid(worn(Srv::hair));
    card.set_haircolorindex(worn(Srv::haircolor_index));
    card.set_hairspeccolorindex(worn(Srv::hairspeccolor_index));
    card.set_beardid(worn(Srv::beard));
    card.set_glassesid(worn(Srv::glasses));
    return card;
}

/// The picture of every cloud account, as PNG: a chalk cloud on the sky.
std::string DrawCloud() {
    constexpr int size = 280;
    constexpr std::array<float, 3> sky = {0x5f, 0xb8, 0xd6}, chalk = {0xff, 0xf6, 0xe4};
    std::string pixels;
    for (float y = 0; y < size; ++y)
        for (float x = 0; x < size; ++x) {
            // How many pixels deep the point lies in the cloud, negative outside. The cloud is a
            // bar with round ends, reaching 34 to each side of y = 166, and two circles; the
            // largest of the three depths joins them.
            const float inside =
                std::max({34 - std::hypot(x - std::clamp(x, 74.f, 206.f), y - 166),
                          52 - std::hypot(x - 156, y - 128), 34 - std::hypot(x - 100, y - 132)});
            // The depth, cut to between 0 and 1, mixes the colours, which softens the edge: at a
            // depth of 0.5 red is halfway from 95 to 255, so 175.
            for (size_t ink = 0; ink < 3; ++ink)
                pixels += char(int(std::lerp(sky[ink], chalk[ink], std::clamp(inside, 0.f, 1.f))));
        }
    png_image image{.version = PNG_IMAGE_VERSION, .width = size, .height = size, .format = PNG_FORMAT_RGB};
    // As large as the raw pixels, 280 * 280 * 3 = 235200 bytes; the call puts the length really
    // used into `length`.
    std::string file(pixels.size(), '\0');
    size_t length = file.size();
    if (!png_image_write_to_memory(&image, file.data(), &length, 0, pixels.data(), 0, nullptr))
        throw rt::Error("cannot write the account's picture");
    return file.substr(0, length);
}

}   // namespace

Copies::Copies(World& world) : world(world) {
    // Both indexes hold `counted` too, so SQLite can answer the sums of `TakeRoom` from them
    // without reading the table.
    world.store.Define("copies", {R"(
        CREATE TABLE copies (
            slot INTEGER NOT NULL,
            secret TEXT NOT NULL,
            stored_at INTEGER NOT NULL,
            content BLOB NOT NULL,
            PRIMARY KEY (slot, secret)))",
                                  "UPDATE copies SET secret = as_sent_here(secret) WHERE slot <> 3",
                                  R"(
        CREATE TABLE copy_room (   -- of players' copies, since there are limits
            slot INTEGER NOT NULL,
            secret TEXT NOT NULL,
            machine TEXT NOT NULL,   -- that has brought it first
            address TEXT NOT NULL,
            counted INTEGER NOT NULL,
            PRIMARY KEY (slot, secret)) WITHOUT ROWID;
        CREATE INDEX copy_room_by_machine ON copy_room (machine, counted);
        CREATE INDEX copy_room_by_address ON copy_room (address, counted))"});
    // Both kinds share one slot and differ in the ending of the path and the name of the token's
    // field.
    ServeCloud("", "userToken");
    ServeCloud("-ios", "refreshToken");
    ServeAutomatic();
    world.OnWeb("POST", "/cloud/delete",
                [this](const WebRequest& request) { return Delete(Slot::Cloud, request.Field("id")); });
    world.OnWeb("POST", "/cloud/profile", [&world](const WebRequest& request) {
        // Called for what it throws: a malformed token is refused, while a proper one needs no
        // copy yet.
        DigestOfSecret(request.Field("userToken"));
        static const std::string picture = rt::ToBase64(DrawCloud());
        const nlohmann::json profile = {{"name", world.settings.name}, {"email", ""}, {"picture", picture}};
        return WebAnswer{200, profile.dump()};
    });
    world.OnWeb("POST", "/cloud/refresh-ios", [](const WebRequest& request) {
        DigestOfSecret(request.Field("refreshToken"));
        return WebAnswer{200, R"({"msg":"success","email":""})"};
    });
    world.OnWeb("POST", "/cloud/login-ios", [](const WebRequest& request) {
        request.Field("authorizationCode");
        return WebAnswer{200, R"({"msg":""})"};   // nobody issues codes
    });
}

void Copies::ServeCloud(const std::string& ending, const std::string& tokenField) {
    world.OnWeb("POST", "/cloud/save" + ending, [=, this](const WebRequest& request) {
        return Keep(Slot::Cloud, DigestOfSecret(request.Field(tokenField)), request);
    });
    // No copy is no failure here, or the first sign-in would be one.
    world.OnWeb("POST", "/cloud/load" + ending, [=, this](const WebRequest& request) {
        return WebAnswer{200, Find(Slot::Cloud, request.Field(tokenField)).value_or("")};
    });
}

void Copies::ServeAutomatic() {
    world.OnWeb("POST", "/auto/save", [this](const WebRequest& request) {
        LearnAboutPlayer(request);
        return Keep(Slot::Automatic, DigestOfSecret(request.Field("id")), request);
    });
    world.OnWeb("POST", "/auto/save_feedback", [this](const WebRequest& request) {
        return Keep(Slot::Feedback, DigestOfSecret(request.Field("id")), request);
    });
    world.OnWeb("POST", "/auto/save_corrupt", [this](const WebRequest& request) {
        const std::string& installation = request.Field("id");
        if (installation.size() > longestInstallationId) throw BadRequest("no id");
        // This id need not be 32 hexadecimal digits, so it is hashed as it stands.
        return Keep(Slot::Corrupt, rt::Sha256Hex(installation), request);
    });
    world.OnWeb("POST", "/auto/load", [this](const WebRequest& request) {
        const auto copy = Find(Slot::Automatic, request.Field("id"));
        return copy ? WebAnswer{200, *copy} : WebAnswer{404};
    });
    world.OnWeb("POST", "/auto/delete",
                [this](const WebRequest& request) { return Delete(Slot::Automatic, request.Field("id")); });
}

WebAnswer Copies::Keep(Slot slot, const std::string& digest, const WebRequest& request) {
    const Store::Bytes content{request.Field("fileContent")};
    if (std::ssize(content.content) > longestCopy) return {413};
    const bool isForSupport = slot == Slot::Feedback || slot == Slot::Corrupt;   // nobody asks for it back
    const bool isNew = !world.store.One("SELECT 1 FROM copies WHERE slot = ? AND secret = ?", {slot, digest});
    const Origin from = world.OriginAt(request.address);
    // Such a player was counted when `LogIn` made his account, or took over one that was there;
    // his first copy is no new secret.
    const bool isCounted =   // with his account
        slot == Slot::Automatic && world.Get<Accounts>().OfDevice(request.Field("id"));
    if (isNew && !isCounted) world.CountNewSecret(from);
    // Copies for support book no room: the newest 50 of each kind stay, with at most 256 KiB each,
    // which bounds them already.
    if (!isForSupport) TakeRoom(slot, digest, isNew, std::ssize(content.content), from);
    // REPLACE gives the row a new, highest rowid, so the order of rowids is that of the last
    // saves.
    world.store.Run("REPLACE INTO copies VALUES (?, ?, ?, ?)", {slot, digest, world.Now().utc, content});
    // Skips the newest 50 and deletes the rest; -1 means no limit, as SQLite takes no OFFSET
    // without LIMIT.
    if (isForSupport)
        world.store.Run(R"(DELETE FROM copies WHERE rowid IN (SELECT rowid FROM copies
                           WHERE slot = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?))",
                        {slot, keptForSupport});
    return {};
}

/// Throws `TooManyRequests` when there is none for a new copy, or for one beyond the size of a career. What
/// has its room keeps it.
void Copies::TakeRoom(Slot slot, const std::string& digest, bool isNew, int64_t bytes, const Origin& from) {
    const auto row = world.store.One(
        "SELECT counted, machine, address FROM copy_room WHERE slot = ? AND secret = ?", {slot, digest});
    // A copy of 30 KiB is booked as 64, so it can grow to that without asking again.
    const int64_t had = row ? row->Long(0) : 0, wanted = std::max(bytes, leastCounted);
    // A smaller save keeps what was booked. The second case is a copy without a row: it passes
    // unbooked until it goes beyond 64 KiB.
    if (wanted <= had || (!isNew && wanted == leastCounted)) return;   // the latter is older than the limits
    // Charged to whoever brought it first, wherever it comes from now.
    const Origin first = row ? Origin{row->Text(2), row->Text(1)} : from;
    // `had` is part of the sum and must come off. With a machine full at 2048 KiB, a copy that
    // grows from 64 to 100 would make 2084, and is refused.
    const auto fits = [&](int64_t room, const char* taken, Store::Values whose) {
        return world.store.One(taken, whose)->Long(0) - had + wanted <= room;
    };
    // This machine skips the first two limits, but not the one for all.
    const bool hasOwnRoom =
        first.IsHere() ||
        (fits(roomOfMachine, "SELECT sum(counted) FROM copy_room WHERE machine = ?", {first.machine}) &&
         fits(roomOfAddress, "SELECT sum(counted) FROM copy_room WHERE address = ?", {first.address}));
    if (!hasOwnRoom || !fits(roomOfAll, "SELECT sum(counted) FROM copy_room", {}))
        throw TooManyRequests("there is no room for more copies from there");
    world.store.Run("REPLACE INTO copy_room VALUES (?, ?, ?, ?, ?)",
                    {slot, digest, first.machine, first.address, wanted});
}

std::optional<std::string> Copies::Find(Slot slot, const std::string& secret) const {
    const auto row = world.store.One("SELECT content FROM copies WHERE slot = ? AND secret = ?",
                                     {slot, DigestOfSecret(secret)});
    if (!row) return std::nullopt;
    return row->Text(0);
}

WebAnswer Copies::Delete(Slot slot, const std::string& secret) {
    // The booking goes too, or the room would stay taken. Deleting what is not there is no error.
    for (const char* sql : {"DELETE FROM copies WHERE slot = ? AND secret = ?",
                            "DELETE FROM copy_room WHERE slot = ? AND secret = ?"})
        world.store.Run(sql, {slot, DigestOfSecret(secret)});
    return {};
}

/// Boards and guilds show name, level and face, and no op of the link keeps them up to date.
void Copies::LearnAboutPlayer(const WebRequest& request) {
    Accounts& accounts = world.Get<Accounts>();
    const auto account = accounts.OfDevice(request.Field("id"));
    const std::string_view file = request.Field("fileContent");
    Srv::AllSettings save;
    // The length is tested first, since `substr` beyond the end throws. A file that cannot be read
    // teaches nothing, but the request goes on to `Keep`.
    if (!account || file.size() < digestBytes || !Record::Parse(file.substr(digestBytes), save)) return;
    // Missing data would otherwise read as level 0, which `SetLevel` stores as 1.
    if (!save.has_syncdata()) return;
    accounts.SetName(*account, save.syncdata().hero_name());
    accounts.SetLevel(*account, save.syncdata().progress());
    // Starts from the stored card, so that what the save does not tell is kept.
    accounts.SetCard(*account, WithLooksOf(save, accounts.Card(*account)));
}

}   // namespace server
