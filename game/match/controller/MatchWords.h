#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Event.h"
#include "game/match/driver/Comment.h"
#include "game/match/driver/Miss.h"
#include "game/protocol/OpCode.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Routine.h"

namespace PZ {

class Commentary;
class Match;

/// What the player reads during a match: a line to each level, advice, what a lost attempt has taught him,
/// and the commentator's word to what happens. How that looks is `Commentary`'s. The controller owns it.
class MatchWords : public rt::Referable {
public:
    /// `hud`: its routines run there.
    MatchWords(Match& match, rt::Component& hud, Commentary& commentary, rt::Object& plotText,
               rt::Object& paidEnergy);

    // ---- The written line ----

    /// Without an id the line is composed for the moment of the match.
    void ShowPlot(bool show, std::string_view strId = {}, bool ui_string = false);
    void ShowLine(const std::string& text);
    /// None takes it away.
    void Advise(std::string_view strId);
    /// The current level's, after so many seconds.
    void TellLevel(float silence);
    /// A later decision is asked, or one again: with what it was told before, unless there is news.
    void TellAgain();

    // ---- After a loss: the next attempt begins with it ----

    void HintAfterMiss();
    /// The level of a duel begins again.
    void HintAfterFirstKick();
    /// After a rewind, once a level.
    void TellStarKept();
    bool hasPaidEnergy = false;   // for the lost attempt; told once

    // ---- Comments ----

    void StartLevel();
    void OnDecision();
    void OnComment(OpCode opCode);
    void OnPassComment(OpCode opCode, int databaseId);
    void TellGoalSwitched(bool isOpen);
    /// `player`: whom the text belongs to; none: the ball.
    void AutoCommentary(std::string_view strId, Comment::Kind kind, rt::Object* player = nullptr);
    void EndCommentary();
    Common::Event<> OnPenaltySaved;

private:
    rt::Routine TellWhenAsked(float silence);
    std::string TakeWordsAfterLoss();
    bool TellOfStars();
    rt::Routine ShowPaidEnergy();
    void TellPenaltySaved();

    Match& match;
    rt::Component& hud;
    rt::Ref<Commentary> commentary;
    rt::Ref<rt::Object> plotText, paidEnergy;
    rt::RoutineHandle tellLevelCO;
    struct Told {
        int decision = -1;   // -1: nothing yet in this level
        std::string words;
        bool teachesTurning = false;
    } told;
    std::string afterLoss, lesson;      // told one below the other
    Miss::Advice advice{};              // what the lesson is for
    std::string adviceForShot;          // waits until one is due
    std::vector<int> decreasedPlayer;   // whose gate has cost points in this level
    bool isSaveTold = false;            // of the penalty that is being taken
    bool isStarKeptTold = false;        // in this level
};

}   // namespace PZ
