/*
 * Builds the messages that the tests send in place of the game, and compiles the motions from
 * their text. A test sends the level first, then asks for frames again and again and sends a shot
 * when a question comes.
 */
#include "tests/football/Levels.h"

#include <fstream>
#include <iterator>

namespace football {

namespace wire = EngineMessages;

Motions TestMotions() {
    // A file that cannot be opened throws nothing here; CompileMotions then gets an empty text.
    std::ifstream file(SOURCE_DIR "/assets/motions/players.txt");
    return CompileMotions(std::string(std::istreambuf_iterator<char>(file), {}));
}

wire::MatchConfig TestLevel(int men) {
    wire::MatchConfig config;
    config.set_mode(wire::PZ);
    config.set_controlledplayerid(-1);
    config.set_randomseed(7);
    for (const float number : {30.f, 2.f, 0.11f}) config.add_ball_position(number);
    for (int team = 0; team < 2; ++team) {
        auto& data = *config.add_team_data();
        for (int i = 0; i < men; ++i) {
            auto& player = *data.add_players();
            player.set_playerid(100 * team + i + 1);
            player.set_base_stat(0.6f);
            player.set_height(1.75f + 0.01f * static_cast<float>(i));
            player.set_role(i == 0 ? 0 : i > 8 ? 9 : i);
            // With 11 men this is i = 9, who stands at {29.5, 2}, half a metre from the ball at
            // {30, 2}. It takes at least 3 men: with 2 the index is 0, the place of the keeper
            // wins, and nobody stands at the ball.
            const bool hasBall = team == 0 && i == men - 2;
            const Vec2 place = i == 0 ? Vec2{-52, 0}
                               : hasBall
                                   ? Vec2{29.5f, 2}
                                   : Vec2{-35 + 6 * static_cast<float>(i), 5 * static_cast<float>(i % 5 - 2)};
            for (const float number : {place.x, place.y, 0.f}) {
                player.add_start_position(number);
                player.add_formation_position(number);
            }
            player.set_angle(team == 0 ? -90 : 90);
        }
    }
    return config;
}

std::string RequestFrames(int count, bool stop) {
    wire::InputData request;
    request.set_need_framecount(count);
    if (stop) request.add_events()->set_func(wire::STOP);
    return request.SerializeAsString();
}

wire::PzInput ShotAt(Vec3 aim) {
    wire::PzInput shot;
    shot.set_func(wire::SHOT);
    shot.set_targetid(-1);
    for (const float number : {aim.x, aim.y, aim.z, 0.f, 0.f, 1.f}) shot.add_vec(number);
    return shot;
}

}   // namespace football
