#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "server/world/World.h"

namespace Srv {
class ProfilePicInfo;
}

namespace server {

/// What stands in the database for a device id or a token: its SHA-256. Throws `BadRequest` for anything but
/// 32 hexadecimal digits.
std::string DigestOfSecret(std::string_view secret);

/// Who the players are. An account is made by the first login of its device and never ends.
///
/// Other topics may join the table `accounts (id, name, level, card)`, and write to it only through this.
class Accounts : public Topic {
public:
    explicit Accounts(World& world);

    void LoggedIn(const Sender& sender) override;
    void Left(const Sender& sender) override;

    AccountId LogIn(const Srv::LoginInfo& login, const Origin& from);
    std::optional<AccountId> OfDevice(std::string_view deviceId) const;

    // An unknown account has no name, level 0 and an empty card.
    std::string Name(AccountId account) const;
    std::string NameForOwner(AccountId account) const;   // "Ada (player 1)": many have the same
    int Level(AccountId account) const;                  // progress of his career, as last told
    Srv::ProfilePicInfo Card(AccountId account) const;

    /// Cut to 15 characters; one that would not show changes nothing.
    void SetName(AccountId account, std::string_view name);
    void SetLevel(AccountId account, int level);
    /// Keeps only the numbers that the game fills.
    void SetCard(AccountId account, const Srv::ProfilePicInfo& card);

private:
    void SendEmptyBackup(const Sender& sender);
    void SendNoFlags(const Sender& sender);

    World& world;
    /// The only one of a game's own server, until this run's first login takes it over: whoever has copied
    /// his save folder to another machine has another device id there.
    std::optional<AccountId> soleAccount;
};

}   // namespace server
