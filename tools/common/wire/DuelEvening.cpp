/*
 * Plays an evening of duels to its end inside the constructor, so the four result fields are
 * complete once the object exists. Each step lets the friends act one after another at the same
 * moment and then moves the world's clock. A friend is a small set of timers: a due time makes him
 * tap or report ready, and the messages from the world set the next due time. The friends share
 * one random generator, so the seed and the order of the list decide what each of them draws.
 */
#include "tools/common/wire/DuelEvening.h"

#include <algorithm>
#include <deque>
#include <limits>

#include "game/protocol/message.pb.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"
#include "tools/common/wire/TestPlayer.h"

namespace {

constexpr double eveningSeconds = 1800, stepSeconds = 0.5;

class EveningsFriend : TestPlayer {
public:
    EveningsFriend(TestWorld& world, int number, DuelEvening::Pause pause, rt::Random& chance,
                   DuelEvening& evening)
        : TestPlayer(world, std::to_string(number)),
          number(number),
          pause(pause),
          evening(evening),
          chance(chance),
          tapsAt(pause.comesAt + chance.Float(0, pause.longest / 2)) {}

    // The steps stand in the order of a duel, so an answer that comes while Send runs is handled
    // in the same call: such a match counts as a wait of 0 s. Waits are otherwise multiples of the
    // 0.5 s step.
    void Live(double now) {
        if (now >= tapsAt) {
            Send(Srv::PVP_MATCH_REQUEST, DuelRequest());
            soughtSince = now;
            // Switches the timer off: no time reaches `never`, so he taps again only after a
            // result.
            tapsAt = never;
        }
        if (const auto found = Take<Srv::PvpMatchFound>(Srv::PVP_MATCH_FOUND)) {
            duel.set_match_id(found->match_id());
            evening.waits.push_back(now - soughtSince);
            Meet(*found);
            isReadyAt = now + chance.Float(8, 14);   // they meet, and the match loads
        }
        if (now >= isReadyAt) {
            Send(Srv::PVP_READY, duel);
            isReadyAt = never;
        }
        // Several states may have come since the last step; only the newest gets an answer.
        if (const auto state = TakeLast<Srv::PvpGameState>(Srv::PVP_GAME_STATE))
            Send(state->state() == Srv::PVP_MATCH_STATE_FINISHING ? Srv::PVP_GAME_FINISH : Srv::PVP_HEARTBEAT,
                 duel);
        // With pauses of 5 to 20 s the next tap comes 8 to 24 s after the result, or 33 to 94 s
        // when he chats.
        if (Take<Srv::PvpMatchResult>(Srv::PVP_MATCH_RESULT))
            tapsAt = now + chance.Float(3, 4) +   // a cutscene, before he sees how it has ended
                     (pause.chats && chance.Int(0, 4) == 0 ? chance.Float(30, 90)
                                                           : chance.Float(pause.shortest, pause.longest));
    }

private:
    static constexpr double never = std::numeric_limits<double>::max();

    void Meet(const Srv::PvpMatchFound& found) {
        // A human opponent ends the row.
        inARow = found.opponent_is_bot() ? inARow + 1 : 0;
        evening.mostInARow = std::max(evening.mostInARow, inARow);
        if (found.opponent_is_bot())
            ++evening.withComputer[number];
        else if (const int other = rt::ToInt(found.opponent().name()); number < other)
            ++evening.meetings[{number, other}];
    }

    const int number;
    const DuelEvening::Pause pause;
    DuelEvening& evening;
    rt::Random& chance;
    double tapsAt, soughtSince = 0, isReadyAt = never;
    Srv::PvpHeartbeat duel;   // each message of a duel begins with its id
    int inARow = 0;
};

}   // namespace

DuelEvening::DuelEvening(const std::vector<Pause>& pauses, int seed) : withComputer(pauses.size()) {
    TestWorld world;
    rt::Random chance(seed);
    std::deque<EveningsFriend> friends;
    // The size before the insertion is the friend's number, and so his index in withComputer.
    for (const Pause& pause : pauses) friends.emplace_back(world, int(friends.size()), pause, chance, *this);
    for (double now = 0; now < eveningSeconds; now += stepSeconds, world.Jump(stepSeconds))
        for (EveningsFriend& each : friends) each.Live(now);
}
