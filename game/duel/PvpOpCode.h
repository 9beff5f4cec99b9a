#pragma once

/// The duel's messages by their short names. The numbers are those of `Srv::OpCode`.
enum class PvpOpCode {
    MatchRequest = 11400,
    MatchResponse,
    CancelMatch,
    MatchFound,
    Ready,
    NextLevelRequest,
    NextLevelResponse,
    SubLevelStart,
    SubLevelFinish,
    ScoreReport,
    GameState,
    GameFinish,
    MatchResult,
    ReconnectRequest,
    ReconnectResponse,
    Heartbeat,
    Escape,
    LoadInfoRequest,
    LoadInfoResponse,
    HistoryRequest,
    HistoryResponse,
    OpponentStatus,   // nobody sends it: the state tells the same
    CheatRequest,
    CheatResponse,
    GameStarted,
};
