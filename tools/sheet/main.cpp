/*
 * A command line tool for judging how the men move, by figures or by a sheet of small pictures.
 * With `measure` the bot plays sample matches and one BodyCheck gathers figures from all of them;
 * with `man` such a match is played and one man is drawn at regular frames. With `act` no Match
 * runs: DrawAct sets up a single man and itself calls MoveBodies each frame, and MoveBall at the
 * contact. Both drawings are saved under the same path.
 */
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "football/Match.h"
#include "tools/common/ShippedMotions.h"
#include "tools/football_bench/Bot.h"
#include "tools/sheet/BodyCheck.h"
#include "tools/sheet/Picture.h"

using namespace football;

namespace {

/// Plays with the bot; `each` sees every frame.
template <typename Each>
void Play(int sample, int seed, Each each) {
    // The 4000 rounds are a bound for a match that does not reach Phase::Over. A halted one is
    // answered before it is stepped, and `each` sees a frame only if Step returned true.
    Match match;
    match.Start(MakeSample(Samples()[sample], seed));
    for (int frame = 0; frame < 4000 && match.Now().play.phase != Phase::Over; ++frame) {
        if (match.Now().play.phase == Phase::Halted) match.Answer(BotReply(match));
        if (match.Step()) each(match.Now(), match.Settings());
    }
}

void Measure(int seeds) {
    BodyCheck check;
    for (int sample = 0; sample < OpenPlaySamples; ++sample)
        for (int seed = 1; seed <= seeds; ++seed) {
            if (std::getenv("TURNS")) std::printf("level %d %d\n", sample, seed);
            Play(sample, seed, [&](const State& state, const Setup& setup) { check.Look(state, setup); });
        }
    check.Print();
}

/// One man of a sample level, frame by frame.
void DrawMan(int sample, int seed, int man, int from, int every, float yaw, float metres) {
    constexpr int columns = 10, rows = 4, width = 190, height = 230;
    sheet::Picture picture(columns * width, rows * height);
    int cell = 0;
    Play(sample, seed, [&](const State& state, const Setup& setup) {
        // With `from` 100 and `every` 4 the 40 cells show the frames 100, 104 and so on up to 256;
        // what is left of the match is played without drawing.
        if (state.frame < from || (state.frame - from) % every || cell == columns * rows) return;
        std::vector<sheet::Solid> solids;
        for (int other = 0; other < state.Count(); ++other)
            if (Distance(state.players[other].position, state.players[man].position) < 3)
                sheet::AddMan(solids, PosePlayer(state, setup, other), setup.players[other].height,
                              other < state.playerCount[0] ? sheet::Colour{0.85f, 0.25f, 0.2f}
                                                           : sheet::Colour{0.25f, 0.35f, 0.85f});
        sheet::AddBall(solids, state.ball.position);
        const Vec3 centre = Raise(state.players[man].position.Flat(), 0.9f);
        // Cells fill row by row: cell 23 lies in column 3 of row 2, at 570, 460.
        picture.Draw(cell % columns * width, cell / columns * height, width, height,
                     {centre, yaw, 10, metres}, solids);
        ++cell;
    });
    picture.Save("/tmp/ew/sheet.png");
}

// `from` and `every` count frames relative to the contact: with the defaults the 30 cells run from
// -30 to 86.
struct Scene {
    int action = 3;
    float speed = 4;   // of the run-up, m/s
    int notice = 30;   // frames from the order to the contact
    float aim = 0;     // degrees from the run-up
    Vec3 ball{0, 0, 0.11f};
    int from = -30, every = 4;
    float yaw = 90, metres = 2.3f;
    bool keeper = false;
    float face = 0;   // degrees he looks off his way
};

/// One man runs along +x and carries out an action on a ball that rests, or hangs, at the origin.
void DrawAct(const Scene& scene) {
    Setup setup;
    setup.playerCount[0] = 1;
    setup.players.resize(1);
    setup.players[0].properties.fill(0.6f);
    setup.players[0].role = scene.keeper ? 0 : 9;
    // The way he covers at steady speed up to the contact, and 0.3 m more, so that he is still
    // that far short of the origin when he meets the ball.
    const float way = scene.speed * (120 + scene.notice) * FrameTime + 0.3f;
    setup.players[0].start = scene.keeper ? Vec3{0, 0, 0} : Vec3{-way, 0, 0};
    setup.players[0].facing = -90;
    setup.ballPosition = {scene.ball.x, scene.ball.y, 0.11f};
    setup.Refresh();
    State state;
    state.playerCount[0] = 1;
    PlaceWorld(state, setup);
    constexpr int columns = 10, rows = 3, width = 190, height = 230;
    sheet::Picture picture(columns * width, rows * height);
    // The order thus falls in frame 120, whatever the notice, and he has the same time to settle
    // into his run.
    const int contact = 120 + scene.notice;
    Player& player = state.players[0];
    player.velocity = {scene.speed, 0, 0};
    BodyCheck check;
    // `cell` moves on only when a frame is drawn; 2000 frames are the bound if the sheet does not
    // fill.
    for (int cell = 0; cell < columns * rows && state.frame < 2000;) {
        ++state.frame;
        // Look goes through all events of the state, so a contact left from the frame before would
        // be counted again.
        state.eventCount = 0;
        player.intent.point = scene.keeper ? Vec3{} : Vec3{100, 0, 0};
        player.intent.speed = state.frame < contact + 10 ? scene.speed : scene.speed / 2;
        if (scene.face != 0) player.intent.faces = true, player.intent.facing = -90 + scene.face;
        // Comes last and so overrules the speed and the facing set above: for a keeper `face`
        // changes nothing.
        if (scene.keeper) player.intent.speed = 0, player.intent.faces = true, player.intent.facing = -90;
        if (state.frame == contact - scene.notice) {
            player.intent.action = static_cast<Action>(scene.action);
            player.intent.contactFrame = contact;
            player.intent.contact = scene.ball;
            player.intent.upFrame = contact + 80;
            player.intent.aim = Raise(Turn({1, 0}, Radians(scene.aim)), 0);
        }
        MoveBodies(state, setup);
        state.ball.position = scene.ball;   // it hangs there until it is met
        if (state.frame < contact) state.ball.velocity = {};
        Vec3 shown = scene.ball;
        // Only the drawn ball flies off, 0.15 m a frame along the aim, thus 3 m after 20 frames;
        // the one in the state stays where it hung.
        if (state.frame > contact) shown = scene.ball + player.intent.aim * (0.15f * (state.frame - contact));
        if (state.frame == contact) {
            MoveBall(state, setup);
            // Put back before Look, which compares this position with `act.ball`.
            state.ball.position = scene.ball;
        }
        // Ahead of the `continue` below, as BodyCheck needs every frame and not just the drawn
        // ones.
        check.Look(state, setup);
        if (getenv("DBG"))
            for (int l = 0; l < 2; ++l) {
                const Posture po = ShownPosture(player, 1.8f, state.frame);
                FootTarget ft[2];
                ShownFeet(player, po, 1.8f, state.frame, ft);
                const Foot& f = player.body.stride.feet[l];
                std::printf(
                    "%d leg %d phase %.3f planted %d leftAt %.3f ankle %.3f %.3f %.3f pitch %.2f hang %.2f "
                    "-> %.3f %.3f %.3f pitch %.2f grip %.2f yaw %.2f root %.3f v %.2f\n",
                    state.frame, l, player.body.stride.phase, f.planted, f.leftAt, f.ankle.x, f.ankle.y,
                    f.ankle.z, f.pitch, f.hang, ft[l].ankle.x, ft[l].ankle.y, ft[l].ankle.z, ft[l].pitch,
                    ft[l].grip, ft[l].yaw, player.position.x, player.velocity.x);
            }
        const int at = state.frame - contact;
        if (at < scene.from || (at - scene.from) % scene.every) continue;
        std::vector<sheet::Solid> solids;
        sheet::AddMan(solids, PosePlayer(state, setup, 0), 1.8f, {0.85f, 0.25f, 0.2f});
        sheet::AddBall(solids, shown);
        const Vec3 centre = Raise(player.position.Flat(), 0.95f);
        picture.Draw(cell % columns * width, cell / columns * height, width, height,
                     {centre, scene.yaw, 8, scene.metres}, solids);
        ++cell;
    }
    picture.Save("/tmp/ew/sheet.png");
    check.Print();
}

}   // namespace

int main(int count, char** words) {
    UseShippedMotions();
    const auto number = [&](int i, int otherwise) { return i < count ? std::atoi(words[i]) : otherwise; };
    if (count > 1 && !std::strcmp(words[1], "measure")) Measure(number(2, 5));
    if (count > 1 && !std::strcmp(words[1], "act")) {
        Scene scene;
        scene.action = number(2, 3);
        // Names and values in pairs, as in `act 3 speed 6 z 1.2`; an unknown name, or a last one
        // without a value, is passed over.
        for (int i = 3; i + 1 < count; i += 2) {
            const std::string name = words[i];
            const float value = std::atof(words[i + 1]);
            if (name == "speed") scene.speed = value;
            if (name == "notice") scene.notice = static_cast<int>(value);
            if (name == "aim") scene.aim = value;
            if (name == "x") scene.ball.x = value;
            if (name == "y") scene.ball.y = value;
            if (name == "z") scene.ball.z = value;
            if (name == "from") scene.from = static_cast<int>(value);
            if (name == "every") scene.every = static_cast<int>(value);
            if (name == "face") scene.face = value;
            if (name == "yaw") scene.yaw = value;
            if (name == "metres") scene.metres = value;
            if (name == "keeper") scene.keeper = value > 0;
        }
        DrawAct(scene);
    }
    // The last word is given in hundredths, so the default 240 becomes 2.4 metres.
    if (count > 1 && !std::strcmp(words[1], "man"))
        DrawMan(number(2, 0), number(3, 1), number(4, 0), number(5, 1), number(6, 4), number(7, 90),
                number(8, 240) / 100.0f);
}
