/*
 * Draws a player's motion as a sheet of small pictures, or measures what is wrong with bodies, as
 * the first word of the command line asks. `act` steps one man by hand around a ball held in
 * place, while `play` lets PlayRound run a level and looks on through Watch. Both turn poses into
 * capsules for a Sheet, which chooses the frames, fills its cells and saves the PNG when it is
 * destroyed. `measure` gathers a BodyCheck over the career levels and then prints part of a Tally.
 */
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

#include "football/Match.h"
#include "tools/common/BodyCheck.h"
#include "tools/common/ShippedMotions.h"
#include "tools/look/sheet/Picture.h"
#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Critic.h"

// Contact sheets of the players' motions, and measures of them. Edit `assets/motions/players.txt`, run, look.

using namespace football;

namespace {

constexpr const char* Usage =
    "sheet act ACTION [key value ...]     one man and one ball, before and after their contact\n"
    "sheet play LEVEL SEED MAN [key value ...]     a man of a level that a bot plays; -1: the ball\n"
    "sheet measure [ROUNDS [1]]     what is wrong with bodies in the career; 1 names every case\n"
    "keys: from, every (frames), yaw, metres (of the view), out (file); for play also bot (a habit)\n"
    "      for act also speed, notice (frames), aim, face (degrees), x, y, z (ball), keeper\n"
    "ACTION is the number of a football::Action: 1 short pass, 3 shot, 8 header, 16 dive ...\n";

// Thirty cells make 1900 by 690 pixels; at every fourth frame they span 116 frames from first to
// last.
constexpr int Columns = 10, Rows = 3, Width = 190, Height = 230;

/// The words after the command, as "key value".
class Options {
public:
    // A last word without a partner is dropped, and a repeated key keeps its last value. Unknown
    // keys are stored but never read.
    Options(int count, char** words, int first) {
        for (int i = first; i + 1 < count; i += 2) values[words[i]] = words[i + 1];
    }
    // `otherwise` stands in only for a missing key; a value that is no number reads as 0.
    float operator()(const char* key, float otherwise) const {
        const auto found = values.find(key);
        return found == values.end() ? otherwise : static_cast<float>(std::atof(found->second.c_str()));
    }
    bots::Habit Bot() const {
        return bots::HabitNamed(values.contains("bot") ? values.at("bot") : "").value_or(bots::Habit::Plain);
    }
    std::string Out() const { return values.contains("out") ? values.at("out") : "sheet.png"; }

private:
    std::map<std::string, std::string> values;
};

/// Takes every so-many-th frame until its cells are full.
class Sheet {
public:
    Sheet(const Options& options, int from)
        : options(options),
          from(static_cast<int>(options("from", static_cast<float>(from)))),
          every(static_cast<int>(options("every", 4))),
          picture(Columns * Width, Rows * Height) {}
    // Saves even if the run ended before the sheet was full; cells left over stay white. It reads
    // `out` here, so the Options must outlive the Sheet.
    ~Sheet() { picture.Save(options.Out()); }

    bool IsFull() const { return cell == Columns * Rows; }
    // From -30 with every 4 it takes -30, -26, -22 and so on. `every` must be at least 1. Ask this
    // before Draw, which does not check that a cell is left.
    bool Wants(int frame) const { return !IsFull() && frame >= from && (frame - from) % every == 0; }

    void Draw(Vec3 centre, const std::vector<sheet::Solid>& solids) {
        // The view follows the man over the ground but keeps its height of 0.95 m, so a jump shows
        // as a rise in the cell.
        const sheet::View view{Raise(centre.Flat(), 0.95f), options("yaw", 0), 9, options("metres", 2.4f)};
        picture.Draw(cell % Columns * Width, cell / Columns * Height, Width, Height, view, solids);
        ++cell;
    }

private:
    const Options& options;
    int from, every, cell = 0;
    sheet::Picture picture;
};

/// Plays a level with a bot; `each` sees every frame.
template <typename Each>
void Watch(const CareerLevel& level, int seed, bots::Habit habit, Each each) {
    struct Watcher : Onlooker {
        explicit Watcher(Each& each) : each(each) {}
        void Stepped(const Match& match) override { each(match.Now(), match.Settings()); }
        Each& each;
    } watcher(each);
    // The watcher and `each` live only for this call, so PlayRound must not keep the pointer.
    PlayRound(level, seed, habit, &watcher);
}

void Measure(int rounds, bool talks) {
    BodyCheck check;
    check.talks = talks;
    for (const CareerLevel& level : CareerLevels())
        for (int seed = 1; seed <= rounds; ++seed) {
            if (talks) std::printf("level %d seed %d\n", level.id, seed);
            Watch(level, seed, bots::Habit::Plain,
                  [&](const State& state, const Setup& setup) { check.Look(state, setup); });
        }
    check.Print();
    Tally tally;
    Criticise(tally, bots::Habit::Plain, rounds);
    // Only the shares for set pieces and walls are printed from the tally.
    for (const auto& [name, share] : tally.All())
        if (name.starts_with("set piece") || name.starts_with("wall"))
            std::printf("%-44s %5ld  bad %7.3f %%\n", name.c_str(), share.cases, share.Percent());
}

void DrawPlay(int level, int seed, int man, const Options& options) {
    Sheet sheet(options, 1);
    Watch(LevelAsPlayed(level), seed, options.Bot(), [&](const State& state, const Setup& setup) {
        if (!sheet.Wants(state.frame)) return;
        std::vector<sheet::Solid> solids;
        // For the ball the centre is the ground beneath it, so its height does not count in the
        // distance below. A `man` of 0 or more must be an index into the players.
        const Vec3 centre = man < 0 ? Raise(state.ball.position.Flat(), 0) : state.players[man].position;
        for (int other = 0; other < state.Count(); ++other) {
            // A cell is about 2 m wide by default (2.4 * 190 / 230), so 4 m leaves a margin for
            // those partly in view.
            if (Distance(state.players[other].position, centre) > 4) continue;
            const bool own = other < state.playerCount[0];
            const sheet::Colour shirt =
                own ? sheet::Colour{0.85f, 0.25f, 0.2f} : sheet::Colour{0.25f, 0.35f, 0.85f};
            sheet::AddMan(solids, PosePlayer(state, setup, other), setup.players[other].height, shirt);
        }
        sheet::AddBall(solids, state.ball.position);
        // Far from both goals the many capsules of a net would only slow down every ray.
        if (std::fabs(centre.x) > 45) sheet::AddGoal(solids, centre.x < 0 ? -1.0f : 1.0f);
        sheet.Draw(centre, solids);
    });
}

/// He runs along +x; the ball hangs in its place until he meets it.
void DrawAct(int action, const Options& options) {
    // The order goes out at frame 120 whatever the notice, so he has a settled run before it.
    const int notice = static_cast<int>(options("notice", 30)), contact = 120 + notice;
    const float speed = options("speed", 4);
    const bool isKeeper = options("keeper", 0) > 0;
    const Vec3 ball{options("x", 0), options("y", 0), options("z", 0.11f)};
    const Vec3 aim = Raise(Turn({1, 0}, Radians(options("aim", 0))), 0);

    Setup setup;
    setup.playerCount[0] = 1;
    setup.players.resize(1);
    setup.players[0].properties.fill(0.6f);
    setup.players[0].role = isKeeper ? 0 : 9;
    // At full speed from the start he is 0.3 m short of x = 0, the ball's default place, in the
    // contact frame.
    setup.players[0].start = {isKeeper ? 0 : -speed * contact * FrameTime - 0.3f, 0, 0};
    setup.players[0].facing = -90;
    setup.Refresh();
    State state;
    state.playerCount[0] = 1;
    PlaceWorld(state, setup);
    Player& player = state.players[0];
    if (!isKeeper) player.velocity = {speed, 0, 0};

    BodyCheck check;
    Sheet sheet(options, -notice);
    while (!sheet.IsFull()) {
        ++state.frame;
        state.eventCount = 0;
        Intent& intent = player.intent;
        intent.point = isKeeper ? Vec3{} : Vec3{100, 0, 0};
        intent.speed = isKeeper ? 0 : state.frame < contact + 10 ? speed : speed / 2;
        intent.faces = isKeeper || options("face", 0) != 0;
        intent.facing = -90 + options("face", 0);
        if (state.frame == contact - notice) {
            intent.action = static_cast<Action>(action);
            intent.contactFrame = contact;
            intent.contact = ball;
            intent.upFrame = contact + 80;
            intent.aim = aim;
        }
        MoveBodies(state, setup);
        // MoveBodies runs first, then the ball is put back, so it hangs still until the single
        // MoveBall of the contact frame.
        state.ball.position = ball;
        state.ball.velocity = {};
        if (state.frame == contact) MoveBall(state, setup);
        // Looks at each frame, also those that the sheet skips.
        check.Look(state, setup);
        const int since = state.frame - contact;
        if (!sheet.Wants(since)) continue;
        std::vector<sheet::Solid> solids;
        sheet::AddMan(solids, PosePlayer(state, setup, 0), RestHeight, {0.85f, 0.25f, 0.2f});
        // The drawn ball does not come from the simulation: after contact it slides 0.15 m a frame
        // along the aim, so 4 frames later it is 0.6 m away.
        sheet::AddBall(solids, ball + aim * (0.15f * static_cast<float>(std::max(since, 0))));
        sheet.Draw(player.position, solids);
    }
    check.Print();
}

}   // namespace

int main(int count, char** words) {
    UseShippedMotions();
    const std::string command = count > 1 ? words[1] : "";
    // Gives the default only when the word is missing; atoi turns other text into 0.
    const auto number = [&](int i, int otherwise) { return i < count ? std::atoi(words[i]) : otherwise; };
    if (command == "act" && count > 2) {
        DrawAct(number(2, 0), Options(count, words, 3));
    } else if (command == "play" && count > 4) {
        DrawPlay(number(2, 0), number(3, 1), number(4, 0), Options(count, words, 5));
    } else if (command == "measure") {
        Measure(number(2, 1), number(3, 0) != 0);
    } else {
        std::fputs(Usage, stderr);
        return 2;
    }
}
