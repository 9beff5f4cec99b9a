// How far the figures of docs/aiming.md may go. 20 matches leave them much to chance: each has the room that
// ten runs needed, and as much again.
#include "tools/robot/measures/Figures.h"

namespace robot {

using enum Limit::Value;
using enum Limit::Side;
static constexpr float none = Limit::none;

// clang-format off
const std::vector<Limit> limits = {
    //                                                                            upright   wide
    // When he is asked
    {"both posts when a shot makes sense",                        Middle, AtLeast,  94,    none},
    {"both posts then, when a swipe may begin",                   Middle, AtLeast,  94,    none},
    {"the hint's man, within 30 m",                               Middle, AtLeast,  55,    none},
    {"the goal's width when a shot makes sense, pixels",          Middle, AtLeast, 220,    none},
    {"the man on the ball, within 30 m, pixels",                  Middle, AtLeast, 235,    none},
    {"the man on the ball, within 30 m, pixels",                  Tenth,  AtLeast,  95,    none},
    {"the man on the ball is below 100 pixels, from 9 to 30 m",   Middle, AtMost,    6,    none},
    {"neither the goal nor a mate",                               Middle, AtMost,    5,    none},
    {"within 45 m it looks more than 45 degrees away from the goal", Middle, AtMost, 6,    none},
    {"within 45 m it looks more than 60 degrees away from the goal", Middle, AtMost, 4,    none},
    {"the ball is hidden",                                        Middle, AtMost,    4,    none},
    {"a ball in the air seems to lie in an opponent's hands",     Middle, AtMost,   25,    none},
    {"the lower edge cuts off a man's feet",                      Middle, AtMost,    6,    none},
    {"lawn on more than 0.6 of the picture",                      Middle, AtMost,   18,    none},
    {"the horizon in the lower half",                             Middle, AtMost,    1,    none},
    {"asked: the HUD hides the ball",                             Middle, AtMost, 0.5f,    none},
    // While play runs
    {"play: the man on the ball, pixels",                         Middle, AtLeast, 150,    none},
    {"play: the man on the ball, pixels",                         Tenth,  AtLeast,  95,    none},
    {"play: a man where the ball is, also in flight, pixels",     Middle, AtLeast, 135,    none},
    {"play: a man where the ball is, also in flight, pixels",     Tenth,  AtLeast,  88,    none},
    {"play: the ball",                                            Middle, AtLeast,  98,    none},
    {"play: the whole goal",                                      Middle, AtLeast,  58,    none},
    {"play: nobody",                                              Middle, AtMost,    6,    none},
    {"play: lawn on more than 0.6 of the picture",                Middle, AtMost,   12,    none},
    {"play: the HUD hides the ball",                              Middle, AtMost,    1,    none},
    {"play: fastest turn, degrees/s",                             Tenth,  AtMost,  115,    none},
    {"play: fastest turn, degrees/s",                             Worst,  AtMost,  170,    none},
    {"play: turned out and back within 3.5 s, degrees",           Worst,  AtMost,   80,    none},
    {"play: its greatest change, degrees/s2",                     Tenth,  AtMost,  800,    none},
    {"play: its greatest jerk, degrees/s3",                       Tenth,  AtMost, 32000,   none},
    {"play: the eye's greatest speed, m/s",                       Tenth,  AtMost,   40,    none},
    {"play: left to turn 0.6 s before he is asked, degrees",      Tenth,  AtMost,   48,    none},
    {"play: from then on he grows, times",                        Worst,  AtMost, 2.3f,    none},
    {"after keeper or frame: the ball and a post",                Middle, AtLeast,  85,    none},
    {"after keeper or frame: the whole goal",                     Middle, AtLeast,  18,    none},
    {"a shot flies: without the ball",                            Middle, AtMost,    2,    none},
    {"a shot flies: the lower edge cuts a man",                   Middle, AtMost,   26,    none},
    {"a shot flies: a man where it ends, pixels",                 Middle, AtLeast,  92,    none},
    {"a lost ball rolls: without the ball",                       Middle, AtMost,    5,    none},
    // After it
    {"a goal: men before the scorer cover more than 8 %",         Middle, AtMost,   10,    none},
    {"a goal: its frame stands before the scorer",                Middle, AtMost,   10,    none},
    {"a goal: pictures without his face",                         Middle, AtMost,   12,    none},
    {"a miss: the kick is drawn, and ends where it did",          Middle, AtLeast,  88,    none},
    {"a miss: who took the ball",                                 Middle, AtLeast,  90,    none},
    {"a miss: and stands at the line's end",                      Middle, AtLeast,  90,    none},
    {"a miss: the whole goal after a shot",                       Middle, AtLeast,  95,    none},
    {"a miss: the kicker",                                        Middle, AtLeast,  85,    none},
    {"a miss: who took the ball, pixels",                         Middle, AtLeast,  75,    none},
    {"a miss: the kicker, pixels",                                Middle, AtLeast, 130,    none},
};
// clang-format on

}   // namespace robot
