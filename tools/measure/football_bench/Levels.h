#pragma once

#include <map>
#include <string>
#include <vector>

#include "football/Match.h"

/// What is counted while the bot plays levels.
struct LevelCounts {
    int levels = 0, won = 0;
    std::vector<int> firstQuestion;   // frames
    std::vector<int> pace;            // frames from an answer to the next question
    std::vector<int> decisions;       // in won levels
    int tooLong = 0;                  // answers without a next question or end in time
    int questions = 0, passes = 0, arrived = 0, shots = 0;
    int onside = 0, menAtQuestions = 0;
    int lastQuestions = 0, withRun = 0;   // in the last 40 m
    int suggestsPass = 0, twoInSector = 0;
    int somethingToDo = 0;
    long pairs = 0, crowded = 0;   // frames in which two mates stand within 3 m
    float nearestMen = 9, fastestMan = 0, ballJump = 0;
    int lastDitches = 0, wonBack = 0;
    long markerFrames = 0, markerGoalSide = 0;
    std::vector<float> markerDistance;
    std::map<int, int> causes;
    std::vector<float> footMiss, fastFootMiss, headMiss,
        handMiss;   // m from where they should be at the ball

    void Add(const LevelCounts& other);
};

/// Plays one level to its end.
LevelCounts PlayLevel(football::Setup setup);

void PrintLevels(int seeds);
