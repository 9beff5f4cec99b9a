/*
 * Lets a bot play the football engine to a typical moment and shows that moment through the game's
 * own picture of a match. PlayedFrame returns the state as bytes, and FillEngine hands them to the
 * picture and chooses the view.
 */
#include <fstream>
#include <iterator>

#include "football/Match.h"
#include "football/bodies/Motions.h"
#include "football/link/Frame.h"
#include "tools/look/scenes/Scenes.h"
#include "tools/measure/football_bench/Bot.h"

std::vector<std::byte> PlayedFrame() {
    std::ifstream file(SOURCE_DIR "/assets/motions/players.txt");
    football::UseMotions(football::CompileMotions(std::string(std::istreambuf_iterator<char>(file), {})));
    football::Match match;
    football::FrameWriter writer;
    match.Start(football::MakeSample(football::Samples()[2], 5));
    writer.Begin(match.Now(), match.Settings());
    int kicks = 0;
    // The bot answers the first two halts, and the third ends the loop unanswered. Should 3000
    // steps bring fewer, the last state is taken.
    for (int frame = 0; frame < 3000; ++frame) {
        if (match.Now().play.phase == football::Phase::Halted) {
            if (++kicks == 3) break;
            match.Answer(BotReply(match));
        }
        match.Step();
    }
    const auto frame = writer.Write(match.Now(), match.Settings());
    return {frame.begin(), frame.end()};
}

rt::View FillEngine(MatchPicture& picture) {
    AddTeams(picture);
    picture.Show(PlayedFrame());
    // Behind the ball, looking at the goal.
    const rt::Vec3 ball = picture.ball, goal{PitchHalfLength, 0, 0};
    // Level with the ground, so that the eye is 11 behind the ball and exactly 4.6 high wherever
    // the ball is; the view then tilts down by about 10 degrees.
    const rt::Vec3 way = rt::Normalized(rt::Vec3{goal.x - ball.x, 0, goal.z - ball.z});
    const rt::Vec3 from = ball - way * 11 + rt::Vec3{0, 4.6f - ball.y, 0};
    return {.position = from,
            .rotation = rt::Quat::LookRotation(rt::Normalized(way + rt::Vec3{0, -0.17f, 0})),
            .fieldOfView = 50,
            .near = 0.2f,
            .far = 220,
            .size = {720, 1280}};
}
