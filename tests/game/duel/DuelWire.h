/*
 * Builds server messages from a few plain numbers and injects them as packed frames, while the
 * game's own messages are decoded from the record that TestWire keeps.
 */
#pragma once

#include "game/protocol/Framing.h"
#include "game/protocol/message.pb.h"
#include "tools/common/wire/TestWire.h"

/// A wire on which a test can speak in the server's name and read what the game has said.
struct DuelWire : TestWire {
    using TestWire::TestWire;

    void Tell(Srv::OpCode op, const google::protobuf::Message& message) {
        Inject(*Framing::Pack(static_cast<uint16_t>(op), message.SerializeAsString()));
    }
    // With secondsToReturn at 0 the opponent counts as online; any other value reports him offline
    // with that many seconds to come back.
    void TellState(int64_t matchId, int remainingMs, int lastSeq = 0, int secondsToReturn = 0) {
        Srv::PvpGameState state;
        state.set_match_id(matchId);
        state.set_state(Srv::PVP_MATCH_STATE_PLAYING);
        state.set_remaining_ms(remainingMs);
        state.set_my_last_seq(lastSeq);
        state.set_opponent_online(secondsToReturn == 0);
        state.set_opponent_reconnect_seconds(secondsToReturn);
        Tell(Srv::PVP_GAME_STATE, state);
    }
    void TellLevel(int index, int levelId, double gateValue = 1) {
        Srv::PvpNextLevelResponse answer;
        answer.set_index(index);
        answer.mutable_level()->set_index(index);
        answer.mutable_level()->set_level_id(levelId);
        answer.mutable_level()->mutable_target()->set_value(gateValue);
        Tell(Srv::PVP_NEXT_LEVEL_RESPONSE, answer);
    }
    // Each match overwrites the one before, so the last wins. If nothing was sent under this code,
    // the message keeps its default values.
    template <class Message>
    Message LastSent(Srv::OpCode op) const {
        Message message;
        for (const auto& [sentOp, body] : sent)
            if (sentOp == op) message.ParseFromString(body);
        return message;
    }
};
