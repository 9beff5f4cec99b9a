// How far the figures of docs/aiming.md may go. 20 matches leave them much to chance: each has the room that
// ten runs needed, and as much again.
#include "tools/robot/measures/Figures.h"

namespace robot {

using enum Limit::Value;
using enum Limit::Side;
// Marks a window in which a row has no bound; the judge then passes over the row without looking
// for its figure. A name must match the added figure letter for letter, since a row that finds
// none fails as too little seen. One name may stand in several rows, as with Middle and Tenth. A
// share fills only its first value and leaves 0 in the others, so its row must ask for Middle. A
// value equal to its bound holds: 94 passes "at least 94", and with "at most 0" a single case in
// any number breaks it.
static constexpr float none = Limit::none;

// clang-format off
const std::vector<Limit> limits = {
    //                                                                            upright   wide
    // When he is asked
    {"both posts when a shot makes sense",                        Middle, AtLeast,  94,      94},
    {"both posts then, when a swipe may begin",                   Middle, AtLeast,  94,      94},
    {"the hint's man, within 30 m",                               Middle, AtLeast,  55,      85},
    {"a swipe at the hint's man is refused",                      Middle, AtMost,    0,       0},
    {"the goal's width when a shot makes sense, pixels",          Middle, AtLeast, 220,     240},
    {"the man on the ball, within 30 m, pixels",                  Middle, AtLeast, 235,     200},
    {"the man on the ball, within 30 m, pixels",                  Tenth,  AtLeast,  95,     150},
    {"the man on the ball is below 100 pixels, from 9 to 30 m",   Middle, AtMost,    6,       4},
    {"neither the goal nor a mate",                               Middle, AtMost,    5,       3},
    {"within 45 m it looks more than 45 degrees away from the goal", Middle, AtMost, 6,       6},
    {"within 45 m it looks more than 60 degrees away from the goal", Middle, AtMost, 4,       4},
    {"within 45 m it looks more than 90 degrees away from the goal", Middle, AtMost, 2,       2},
    {"it turns by more than 120 degrees",                         Middle, AtMost,   18,      18},
    {"the ball is hidden",                                        Middle, AtMost,    4,       4},
    {"a ball in the air seems to lie in an opponent's hands",     Middle, AtMost,   25,      25},
    {"the lower edge cuts off a man's feet",                      Middle, AtMost,    6,       6},
    {"lawn on more than 0.6 of the picture",                      Middle, AtMost,   18,      30},
    {"the horizon in the lower half",                             Middle, AtMost,    1,       1},
    {"asked: the HUD hides the ball",                             Middle, AtMost, 0.5f,    0.5f},
    // While play runs
    {"play: the man on the ball, pixels",                         Middle, AtLeast, 150,     165},
    {"play: the man on the ball, pixels",                         Tenth,  AtLeast,  95,     110},
    {"play: a man where the ball is, also in flight, pixels",     Middle, AtLeast, 135,     135},
    {"play: a man where the ball is, also in flight, pixels",     Tenth,  AtLeast,  88,     100},
    {"play: the ball",                                            Middle, AtLeast,  96,      96},
    {"play: the whole goal",                                      Middle, AtLeast,  55,      80},
    {"play: nobody",                                              Middle, AtMost,    6,       4},
    {"play: lawn on more than 0.6 of the picture",                Middle, AtMost,   12,      12},
    {"play: the HUD hides the ball",                              Middle, AtMost,    1,       1},
    {"play: fastest turn, degrees/s",                             Tenth,  AtMost,  115,     115},
    {"play: fastest turn, degrees/s",                             Worst,  AtMost,  170,    none},
    {"play: turned out and back within 3.5 s, degrees",           Worst,  AtMost,   80,    none},
    {"play: its greatest change, degrees/s2",                     Tenth,  AtMost,  800,     800},
    {"play: its greatest jerk, degrees/s3",                       Tenth,  AtMost, 32000,   32000},
    {"play: the eye's greatest speed, m/s",                       Tenth,  AtMost,   40,      40},
    {"play: left to turn 0.6 s before he is asked, degrees",      Tenth,  AtMost,   48,      50},
    {"play: from then on he grows, times",                        Worst,  AtMost, 2.3f,    2.3f},
    {"after keeper or frame: the ball and a post",                Middle, AtLeast,  85,      85},
    {"after keeper or frame: the whole goal",                     Middle, AtLeast,  18,      60},
    {"a shot flies: without the ball",                            Middle, AtMost,    2,       2},
    {"a shot flies: the lower edge cuts a man",                   Middle, AtMost,   26,      28},
    {"a shot flies: a man where it ends, pixels",                 Middle, AtLeast,  92,     110},
    {"a lost ball rolls: without the ball",                       Middle, AtMost,    9,       9},
    // After it
    {"a goal: men before the scorer cover more than 8 %",         Middle, AtMost,   10,      10},
    {"a goal: its frame stands before the scorer",                Middle, AtMost,   10,      10},
    {"a goal: pictures without his face",                         Middle, AtMost,   12,      12},
    {"a goal: the beaten keeper, hidden",                         Middle, AtMost,    8,       8},
    {"a goal: its mouth, hidden",                                 Middle, AtMost,    4,       4},
    {"a held penalty: our keeper, hidden",                        Middle, AtMost,    5,       5},
    {"the scorer's run: his feet, hidden",                        Middle, AtMost,    4,       4},
    {"the last whistle: bodies, hidden",                          Middle, AtMost,   10,      10},
    {"a miss: the kick is drawn, and ends where it did",          Middle, AtLeast,  88,      88},
    {"a miss: who took the ball",                                 Middle, AtLeast,  90,      90},
    {"a miss: and stands at the line's end",                      Middle, AtLeast,  90,      90},
    {"a miss: the whole goal after a shot",                       Middle, AtLeast,  95,      95},
    {"a miss: the kicker",                                        Middle, AtLeast,  85,      85},
    {"a miss: its ball had a tail",                               Middle, AtMost,    3,       3},
    {"a miss: who took the ball, pixels",                         Middle, AtLeast,  75,      62},
    {"a miss: the kicker, pixels",                                Middle, AtLeast, 130,     107},
    {"a rewind: the view's longest step, heights of the picture", Worst,  AtMost, 0.4f,    0.4f},
};
// clang-format on

}   // namespace robot
