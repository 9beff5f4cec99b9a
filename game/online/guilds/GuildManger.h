#pragma once

#include <memory>
#include <optional>
#include <variant>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/protocol/GuildLimits.h"

namespace Common {
class GameMessage;
}
namespace Srv {
class AllChatMsgs;
class ChatRequestEnergy;
class ChatText;
class CreateGuildResponse;
class GuildAllInfo;
class GuildMemberInfo;
class ReceiveEnergyMsgs;
}   // namespace Srv

/// One record of a guild's feed. Borrowed until the next message.
struct IChatMsg {
    int UtcTime = 0;
    int arrival = 0;   // rises with each of its kind
    std::variant<const Srv::ChatText*, const Srv::ChatRequestEnergy*> record;
};

/// What the game knows of the player's guild. The snapshot lies in the save (`GuildSave`); feed and gifts
/// last for this run.
///
/// It listens before any screen exists, so a screen that hears a message finds it here already.
class GuildManger : public Common::Singleton<GuildManger> {   // sic
public:
    static constexpr int MinLevel = GuildLimits::LeastLevel;   // the progress that opens guilds

    GuildManger();
    ~GuildManger();
    void Init();

    /// None until the server has told; `guildId` -1: he is in no guild.
    static const Srv::GuildAllInfo* GetMyGuildInfo();
    static bool HaveGuild();
    static const Srv::GuildMemberInfo* GetMemberInfo(int id);
    static bool MemberInGuild(int id) { return GetMemberInfo(id); }
    static std::optional<int> GetMyClubCdrId();   // the leader
    static bool IsLeader();

    /// Once, when he has been removed from his guild. Call it where he is at leisure.
    static void TellOfRemoval();

    /// Oldest first; within one second texts come before requests.
    std::vector<IChatMsg> GetCurrentAllChat() const;
    const Srv::ReceiveEnergyMsgs& CurrentReciveEnergyMsgs() const;   // sic; the gifts that wait

private:
    struct Heard;

    void OnReceiveMsg(const Common::GameMessage& message);
    static void PayForGuild(const Srv::CreateGuildResponse& answer);
    void KeepSnapshot(const Srv::GuildAllInfo& info);
    void KeepRequest(const Srv::ChatRequestEnergy& request);
    void KeepFeed(const Srv::AllChatMsgs& feed);
    void KeepText(const Srv::ChatText& text);

    std::unique_ptr<Heard> heard;
};
