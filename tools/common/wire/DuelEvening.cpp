#include "tools/common/wire/DuelEvening.h"

#include <algorithm>
#include <deque>
#include <limits>

#include "game/protocol/message.pb.h"
#include "runtime/core/Format.h"
#include "runtime/core/Random.h"
#include "tools/common/wire/TestPlayer.h"

namespace {

constexpr double eveningSeconds = 1800, stepSeconds = 0.5;

class EveningsFriend : TestPlayer {
public:
    EveningsFriend(TestWorld& world, int number, float longestPause, rt::Random& chance, DuelEvening& evening)
        : TestPlayer(world, rt::Format("Friend {0}", number)),
          longestPause(longestPause),
          evening(evening),
          chance(chance),
          tapsAt(chance.Float(0, longestPause / 2)) {}

    void Live(double now) {
        if (now >= tapsAt) {
            Send(Srv::PVP_MATCH_REQUEST, DuelRequest());
            soughtSince = now;
            tapsAt = never;
        }
        if (const auto found = Take<Srv::PvpMatchFound>(Srv::PVP_MATCH_FOUND)) {
            duel.set_match_id(found->match_id());
            evening.waits.push_back(now - soughtSince);
            evening.withComputer += found->opponent_is_bot();
            inARow = found->opponent_is_bot() ? inARow + 1 : 0;
            evening.mostInARow = std::max(evening.mostInARow, inARow);
            isReadyAt = now + chance.Float(8, 14);   // they meet, and the match loads
        }
        if (now >= isReadyAt) {
            Send(Srv::PVP_READY, duel);
            isReadyAt = never;
        }
        if (const auto state = TakeLast<Srv::PvpGameState>(Srv::PVP_GAME_STATE))
            Send(state->state() == Srv::PVP_MATCH_STATE_FINISHING ? Srv::PVP_GAME_FINISH : Srv::PVP_HEARTBEAT,
                 duel);
        if (Take<Srv::PvpMatchResult>(Srv::PVP_MATCH_RESULT))
            tapsAt = now + chance.Float(8, longestPause);   // he sees how it has ended, and the lobby loads
    }

private:
    static constexpr double never = std::numeric_limits<double>::max();

    const float longestPause;
    DuelEvening& evening;
    rt::Random& chance;
    double tapsAt, soughtSince = 0, isReadyAt = never;
    Srv::PvpHeartbeat duel;   // each message of a duel begins with its id
    int inARow = 0;
};

}   // namespace

DuelEvening::DuelEvening(int friends, float longestPause, int seed) {
    TestWorld world;
    rt::Random chance(seed);
    std::deque<EveningsFriend> all;
    while (std::ssize(all) < friends) all.emplace_back(world, int(all.size()), longestPause, chance, *this);
    for (double now = 0; now < eveningSeconds; now += stepSeconds, world.Jump(stepSeconds))
        for (EveningsFriend& each : all) each.Live(now);
}
