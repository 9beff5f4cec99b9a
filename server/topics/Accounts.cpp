/*
 * Keeps the players in one table, where a row is found by the digest of its device id and not by
 * the id itself. `LogIn` turns a device id into an account number: it looks for the row, else
 * hands over `soleAccount`, else inserts one. The other methods read and write by that number, and
 * names, levels and cards are cleaned or limited before they are stored. Their updates compare
 * with the old value, so that an equal one writes nothing.
 */
#include "server/topics/Accounts.h"

#include <algorithm>

#include "game/protocol/message.pb.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Text.h"

namespace server {

namespace {

constexpr int longestName = 15, longestClubId = 60;

/// Numbers, and the club, which only games can tell by its name.
Srv::ProfilePicInfo KeptOf(const Srv::ProfilePicInfo& card) {
    // Filled from empty, so that whatever is not named here is dropped.
    Srv::ProfilePicInfo kept;
    kept.set_clubid(rt::CleanText(card.clubid(), longestClubId));
    const auto* fields = card.GetReflection();
    for (const char* name :
         {"hairId", "hairColorIndex", "hairSpecColorIndex", "beardId", "beardColorIndex", "beardColor1Index",
          "beardColor2Index", "headId", "faceId", "glassesId", "shoeId", "gloveId", "sleeveType", "bodyType",
          "level", "clubChoice", "nationClub", "nationNumber"}) {
        // The names must be int32 fields of the card: for an unknown one this is null, and
        // `SetInt32` cannot work with that.
        const auto* field = card.GetDescriptor()->FindFieldByName(name);
        fields->SetInt32(&kept, field, fields->GetInt32(card, field));
    }
    return kept;
}

}   // namespace

std::string DigestOfSecret(std::string_view secret) {
    if (secret.size() != 32 || secret.find_first_not_of("0123456789abcdefABCDEF") != secret.npos)
        throw BadRequest("no id or token");
    // Small letters first, so that one id gives the same digest whether it comes as "AB" or "ab".
    return rt::Sha256Hex(rt::ToLower(secret));
}

Accounts::Accounts(World& world) : world(world) {
    world.store.Define("accounts", {R"(
        CREATE TABLE accounts (
            id INTEGER PRIMARY KEY AUTOINCREMENT,
            device TEXT NOT NULL UNIQUE,
            name TEXT NOT NULL DEFAULT 'Player',
            level INTEGER NOT NULL DEFAULT 1,
            card BLOB NOT NULL DEFAULT x''))",
                                    "UPDATE accounts SET device = as_sent_here(device)"});
    // Two rows are enough to tell a sole account from several.
    const auto known = world.store.All("SELECT id FROM accounts LIMIT 2");
    if (world.settings.isEmbedded && known.size() == 1) soleAccount = AccountId{known[0].Int(0)};
    world.On(Srv::BACKUP_DOWNLOAD, this, &Accounts::SendEmptyBackup);
    world.On(Srv::REMOTE_CONFIG_LOAD, this, &Accounts::SendNoFlags);
}

/// Careers come back through the web's copies, where the player chooses. The game ignores this one.
void Accounts::SendEmptyBackup(const Sender& sender) {
    world.Send(sender.connection, Srv::BACKUP_DOWNLOAD);
}

void Accounts::SendNoFlags(const Sender& sender) {
    world.Send(sender.connection, Srv::REMOTE_CONFIG_LOAD);
}

void Accounts::LoggedIn(const Sender& sender) {
    world.TellOwner(rt::Format("player {0}", sender.account), "{0} has come from {1}",
                    NameForOwner(sender.account), world.OriginOf(sender.connection).address);
}

void Accounts::Left(const Sender& sender) {
    world.TellOwner(rt::Format("player {0}", sender.account), "{0} has left", NameForOwner(sender.account));
}

AccountId Accounts::LogIn(const Srv::LoginInfo& login, const Origin& from) {
    // Comes first because a malformed id throws here, before `soleAccount` is spent.
    auto account = OfDevice(login.device_id());
    // Spent by the first login with a proper id, even that of a known device: a later stranger
    // gets an account of his own.
    const auto inherited = std::exchange(soleAccount, std::nullopt);
    if (!account && inherited) {
        account = inherited;
        // The number stays, and with it what is stored under it; the former device id no longer
        // finds this account.
        world.store.Run("UPDATE accounts SET device = ? WHERE id = ?",
                        {DigestOfSecret(login.device_id()), *account});
    }
    if (!account) {
        world.CountNewSecret(from);
        world.store.Run("INSERT INTO accounts (device) VALUES (?)", {DigestOfSecret(login.device_id())});
        account = static_cast<AccountId>(world.store.LastId());
    }
    // Done at each login, so a new name in the game arrives here. An empty one leaves the old, or
    // "Player" in a new row.
    SetName(*account, login.hero_name());
    return *account;
}

std::optional<AccountId> Accounts::OfDevice(std::string_view deviceId) const {
    const auto row = world.store.One("SELECT id FROM accounts WHERE device = ?", {DigestOfSecret(deviceId)});
    if (!row) return std::nullopt;
    return AccountId{row->Int(0)};
}

std::string Accounts::Name(AccountId account) const {
    const auto row = world.store.One("SELECT name FROM accounts WHERE id = ?", {account});
    return row ? row->Text(0) : "";
}

std::string Accounts::NameForOwner(AccountId account) const {
    return rt::Format("{0} (player {1})", rt::CleanText(Name(account), longestName), account);
}

int Accounts::Level(AccountId account) const {
    const auto row = world.store.One("SELECT level FROM accounts WHERE id = ?", {account});
    return row ? row->Int(0) : 0;
}

Srv::ProfilePicInfo Accounts::Card(AccountId account) const {
    Srv::ProfilePicInfo card;
    const auto row = world.store.One("SELECT card FROM accounts WHERE id = ?", {account});
    // A new card and not `card`, which a failed parse may have left half filled.
    return row && Record::Parse(row->Text(0), card) ? card : Srv::ProfilePicInfo();
}

// A value that is there already is not written again: a write costs a flush.

void Accounts::SetName(AccountId account, std::string_view name) {
    const std::string clean = rt::CleanText(name, longestName);
    if (clean.empty()) return;
    world.store.Run("UPDATE accounts SET name = ?1 WHERE id = ?2 AND name <> ?1", {clean, account});
}

void Accounts::SetLevel(AccountId account, int level) {
    // 0 becomes 1, so that level 0 keeps meaning an unknown account.
    world.store.Run("UPDATE accounts SET level = ?1 WHERE id = ?2 AND level <> ?1",
                    {std::clamp(level, 1, 100000), account});
}

void Accounts::SetCard(AccountId account, const Srv::ProfilePicInfo& card) {
    const std::string bytes = Record::Encode(KeptOf(card));
    // Bound as bytes, for SQLite holds a text and a blob to be different even when their bytes
    // agree, and an equal card would be written again.
    world.store.Run("UPDATE accounts SET card = ?1 WHERE id = ?2 AND card <> ?1",
                    {Store::Bytes{bytes}, account});
}

}   // namespace server
