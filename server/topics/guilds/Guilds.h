#pragma once

#include <map>
#include <optional>
#include <vector>

#include "server/world/World.h"

namespace Srv {
class ChatRequestEnergy;
class ChatText;
class ConfirmReceiveEnergy;
class CreateGuild;
class EditGuildInfo;
class GuildAllInfo;
class GuildBaseInfo;
class GuildGiveEnergy;
class GuildKickPlayer;
class GuildPromote;
class JoinToGuild;
class ProcessGuildJoinApplication;
class QueryGuildInfo;
class QueryGuildInfoById;
class QueryPlayerGuildInfo;
class SearchGuild;
}   // namespace Srv

namespace server {

/// Guilds: who is in which, what they write, and the energy that they give each other.
///
/// A game learns of membership only from `GET_MY_GUILDINFO`, so every change ends with `TellMembers`. A guild
/// always has exactly one leader; it ends with its last member, and its id is never used again.
///
/// Other topics may join `guilds (id, name, flag)` and `guild_members (account, guild)`.
class Guilds : public Topic {
public:
    static constexpr int Places = 30;

    explicit Guilds(World& world);

    std::optional<int> GuildOf(AccountId account) const;
    Srv::GuildBaseInfo BaseInfo(int guild) const;   // empty for one that has ended

private:
    // Membership
    void Create(const Sender& sender, const Srv::CreateGuild& request);
    void Join(const Sender& sender, const Srv::JoinToGuild& request);
    bool IsBanned(AccountId account, int guild) const;
    void AskToComeBack(const Sender& sender, int guild);
    void LetBackIn(const Sender& sender, const Srv::ProcessGuildJoinApplication& answer);
    void Leave(const Sender& sender);
    void Kick(const Sender& sender, const Srv::GuildKickPlayer& request);
    void Promote(const Sender& sender, const Srv::GuildPromote& request);
    void Edit(const Sender& sender, const Srv::EditGuildInfo& request);
    void Admit(AccountId account, int guild);
    /// In the chat, where all members read it.
    void Announce(int guild, char news, AccountId about);
    void Write(int guild, AccountId author, const std::string& content);
    void Dismiss(AccountId account, int guild);
    void StoreSettings(int guild, const Srv::GuildBaseInfo& wished);
    void TellMembers(int guild);
    void SendToMembers(int guild, Srv::OpCode op, const Record::Message& message);
    std::optional<int> GuildLedBy(AccountId account) const;
    std::vector<AccountId> MembersOf(int guild) const;   // the oldest first
    int LevelOf(AccountId account) const;
    int Week() const;

    // Looking guilds up
    void ListenToLookups();
    Srv::GuildAllInfo AllInfo(std::optional<int> guild) const;   // none, or ended: `guildId` -1
    void SendOwn(const Sender& sender);
    void Recommend(const Sender& sender);
    void Search(const Sender& sender, const Srv::SearchGuild& request);
    void SendDetail(const Sender& sender, const Srv::QueryGuildInfo& request);
    void SendOfPlayer(const Sender& sender, const Srv::QueryPlayerGuildInfo& request);
    void SendById(const Sender& sender, const Srv::QueryGuildInfoById& request);
    void SendForBoard(const Sender& sender, std::optional<int> guild);

    // Chat and energy
    void ListenToFeed();
    void Left(const Sender& sender) override;
    void Say(const Sender& sender, const Srv::ChatText& written);
    void SendFeed(const Sender& sender);
    void SendOnlineCount(const Sender& sender);
    void AskForEnergy(const Sender& sender);
    void SendWait(const Sender& sender);
    void Give(const Sender& sender, const Srv::GuildGiveEnergy& gift);
    void SendInbox(const Sender& sender);
    void TakeGift(const Sender& sender, const Srv::ConfirmReceiveEnergy& gift);
    std::optional<Srv::ChatRequestEnergy> RequestOf(AccountId asker, int guild) const;
    int WaitOf(AccountId account) const;   // seconds until he may ask again

    World& world;
    std::map<AccountId, double> lastText;   // steady seconds, of those who are online
};

}   // namespace server
