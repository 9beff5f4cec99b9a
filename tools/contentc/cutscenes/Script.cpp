/*
 * Reads the text of cutscenes into `Script` values, one scene at a time. The text is cut at each
 * scene, clip or folder line; the head is read first, lines taken over through `like` are merged
 * in, and then each line goes to the reader for its kind, which fills the last take. Lengths are
 * set and names checked only after that, so a cue may name someone written further down. A second
 * half, if asked for, is copied from the finished takes. Differences between men are drawn from
 * the names of scene and man, so the same text gives the same result.
 */
#include "tools/contentc/cutscenes/Script.h"

#include <map>
#include <regex>
#include <set>

#include "game/ui/sound/SoundID.h"
#include "runtime/core/Text.h"
#include "tools/contentc/cutscenes/Spots.h"
#include "tools/contentc/cutscenes/Words.h"

namespace content::cutscene {
namespace {

using football::Vec2;

/// Places behind a man: nobody hides another, and no row forms.
constexpr Vec2 wedge[] = {{-.7f, .6f},  {.7f, .8f},  {-.2f, 1.6f}, {-1.2f, 1.6f},
                          {1.2f, 1.8f}, {.5f, 2.4f}, {-.8f, 2.8f}, {1.7f, 3}};

/// 0 to 1, the same in every build.
float ChanceOf(std::string_view name, uint32_t which) {
    // `which` gives one name several separate draws. The products wrap at 32 bits, as unsigned
    // numbers do. Only 16 bits are kept at the end, so the highest result is 65535/65536 and 1 is
    // not reached. Changing a constant here would shift the places and times of loose groups.
    uint32_t bits = 2166136261u + which * 0x9E3779B1u;
    for (const char letter : name) bits = (bits ^ uint8_t(letter)) * 16777619u;
    bits = (bits ^ bits >> 15) * 0x2C1B3C6Du;
    return float((bits ^ bits >> 13) & 0xFFFF) / 0x10000;
}

bool IsSound(std::string_view name) {
    for (int number = 0; number < soundCount; ++number)
        if (NameOf(static_cast<SoundID>(number)) == name) return true;
    return false;
}

bool IsTrackOfAMan(const std::string& name) {
    // The whole name must match. `SceneWriter` relies on these forms when it tells numbered men
    // from roles by the dash.
    static const std::regex known(
        "1-([1-9]|1[0-4])|2-([1-9]|1[01])|referee-[1-3]|hero|scorer|captain|legend|assister|hatter|coach");
    return std::regex_match(name, known);
}

Vec2 ReadMark(Words& words) {
    if (!words.HasNumber()) words.Fail("unknown mark \"{0}\"", words.Peek());
    const float x = words.Number();
    return {x, words.Number()};
}

/// "1-2..1-5" or one name.
std::vector<std::string> ReadMen(Words& words) {
    // In "1-2..1-5" the part up to the dash, "1-", must be the same on both sides, and the numbers
    // 2 to 5 are counted through. A name without a dash makes `digits` 0, since npos + 1 wraps, so
    // it can stand alone but not begin a range.
    const std::string who = words.Word();
    const size_t dots = who.find("..");
    const std::string first = who.substr(0, dots), last = dots == who.npos ? first : who.substr(dots + 2);
    if (!IsTrackOfAMan(first) || !IsTrackOfAMan(last)) words.Fail("unknown man \"{0}\"", who);
    if (first == last) return {first};
    const size_t digits = first.find('-') + 1;
    if (digits == 0 || first.compare(0, digits, last, 0, digits) != 0) words.Fail("unknown men \"{0}\"", who);
    std::vector<std::string> names;
    for (int number = std::stoi(first.substr(digits)); number <= std::stoi(last.substr(digits)); ++number)
        names.push_back(first.substr(0, digits) + std::to_string(number));
    return names;
}

class ScriptReader {
public:
    ScriptReader(const std::string& file, const football::Motions& gestures)
        : file(file), gestures(gestures) {}

    std::vector<Script> Read(std::string_view text) {
        const std::vector<SourceLine> lines = LinesOf(text);
        // `line` is already past the head when the end is sought, or the search would stop at the
        // head itself. A folder line has no body and holds for the scenes up to the next such
        // line.
        for (auto line = lines.begin(); line != lines.end();) {
            Words head = WordsOf(*line++);
            if (head.Has("folder")) {
                folder = head.Word();
                continue;
            }
            const auto end = std::find_if(line, lines.end(), [&](const SourceLine& next) {
                const std::string word = WordsOf(next).Word();
                return word == "scene" || word == "clip" || word == "folder";
            });
            ReadScene(head, {line, end});
            line = end;
        }
        return std::move(scripts);
    }

private:
    /// What `like` takes over.
    struct Written {
        // Keeps the options but no parsed men or shots. The lines stay as text and are read anew
        // for each heir, so the random offsets follow the heir's own name.
        Script head;
        std::vector<SourceLine> lines;
    };

    Words WordsOf(const SourceLine& line) const { return {line.text, file, line.number}; }

    void ReadScene(Words& head, std::vector<SourceLine> lines) {
        const bool isClip = head.Has("clip");
        if (!isClip && !head.Has("scene")) head.Fail("a scene expected");
        const std::string name = head.Word();
        const float seconds = head.Number();
        script = {};
        // Lines before the first `take` or `group` line need a take to fill.
        script.takes.emplace_back();
        if (head.Has("like")) {
            const auto other = written.find(head.Peek());
            if (other == written.end()) head.Fail("unknown scene \"{0}\"", head.Peek());
            head.Word();
            // Brings the other's options and opening stage, and this head's own words are then set
            // over them. `halves` and `sides` are not kept in the script, so an heir must write
            // them again.
            script = other->second.head;
            lines = Replaced(other->second.lines, lines);
        }
        script.file = file;
        script.line = head.Line();
        script.name = name;
        script.folder = folder;
        script.seconds = seconds;
        script.isClip = isClip;
        const SecondHalf half = ReadOptions(head);
        // Stored before the lines are read, so an heir starts from empty takes, and with the
        // inherited lines merged in, so `like` can go on from scene to scene.
        if (!written.emplace(name, Written{script, lines}).second) head.Fail("second scene \"{0}\"", name);

        for (const SourceLine& line : lines) ReadLine(line);
        // Must come before the second half, which copies takes that already have their lengths.
        FinishTakes(head);
        if (half != SecondHalf::None) AddSecondHalf(half);
        scripts.push_back(std::move(script));
    }

    /// Own lines replace those that begin alike: a man his line, any shot all shots.
    std::vector<SourceLine> Replaced(std::vector<SourceLine> inherited,
                                     const std::vector<SourceLine>& own) const {
        // The first word is the key, for a prop together with its path. "prop cup" thus leaves
        // other props alone, and "1-2..1-5" is not the same subject as "1-2".
        const auto subject = [&](const SourceLine& line) {
            Words words = WordsOf(line);
            return words.Has("prop") ? "prop " + words.Word() : words.Word();
        };
        std::set<std::string> replaced;
        for (const SourceLine& line : own) replaced.insert(subject(line));
        std::vector<SourceLine> lines;
        for (const SourceLine& old : inherited) {   // a man keeps his turn: others may stand behind him
            if (!replaced.contains(subject(old))) lines.push_back(old);
            for (const SourceLine& line : own)
                if (subject(line) == subject(old) &&
                    !std::ranges::count(lines, line.number, &SourceLine::number))
                    lines.push_back(line);
        }
        // Subjects that the other scene did not have follow at the end, in their own order.
        for (const SourceLine& line : own)
            if (!std::ranges::count(lines, line.number, &SourceLine::number)) lines.push_back(line);
        // A line such as "1-4 none" has done its work once it has displaced the old one. With a
        // colon it stays, since a cue may well end so, as in "1-4 0 0: look none".
        std::erase_if(lines, [](const SourceLine& line) {
            return line.text.ends_with(" none") && line.text.find(':') == line.text.npos;
        });
        return lines;
    }

    // Reads one item and tells whether there was one. Otherwise the words stay as they are, for
    // the caller to try something else.
    static bool ReadStage(Words& words, Stage& stage) {
        if (words.Has("at"))
            stage.at = ReadMark(words);
        else if (words.Has("view"))
            stage.view = words.Number();
        else
            return false;
        return true;
    }

    /// Of a scene that ships twice in a row: at the other end of the pitch, or with the teams' sides changed.
    enum class SecondHalf { None, OtherEnd, OtherSides };

    SecondHalf ReadOptions(Words& words) {
        bool hasHalves = false, hasSides = false;
        // Not static like the other tables, because it points to variables of this call.
        const std::map<std::string, bool*> switches{
            {"own", &script.isOwn},         {"parts", &script.hasParts}, {"menu", &script.isMenuLoop},
            {"crowded", &script.isCrowded}, {"halves", &hasHalves},      {"sides", &hasSides}};
        while (!words.IsOver()) {
            if (ReadStage(words, script.takes[0].stage)) continue;
            if (words.Has("band")) {
                script.bandTop = words.Number();
                script.bandBottom = words.Number();
            } else if (words.Has("poster")) {
                script.poster = words.Word();
            } else {
                // The unknown word has not been taken yet, so End finds it and reports it.
                if (!switches.contains(words.Peek())) words.End();
                *switches.at(words.Word()) = true;
            }
        }
        // Where both are written, `halves` wins.
        return hasHalves ? SecondHalf::OtherEnd : hasSides ? SecondHalf::OtherSides : SecondHalf::None;
    }

    void ReadLine(const SourceLine& line) {
        // The colon marks a line of men; without it the first word decides. Kinds that share a
        // reader are only peeked at, because that reader must still see which of the two it has. A
        // first word that no branch takes is left for End to reject.
        const size_t colon = line.text.find(':');
        Words words(line.text.substr(0, colon), file, line.number);
        if (colon != line.text.npos)
            ReadRoles(words, line.text.substr(colon + 1));
        else if (words.Has("shot"))
            ReadShot(words);
        else if (words.Has("prop"))
            ReadProp(words);
        else if (words.Peek() == "sound" || words.Peek() == "effect")
            ReadMarker(words);
        else if (words.Peek() == "take" || words.Peek() == "group")
            ReadTake(words);
        words.End();
    }

    void ReadTake(Words& words) {
        // The stage carries over unless this line changes it. It is copied here, before the take
        // that it comes from may be dropped.
        Take take{.stage = script.takes.back().stage};
        if (words.Word() == "take")
            take.start = words.Number();
        else
            take.group = words.Word();
        while (ReadStage(words, take.stage)) {
        }
        // A take without a shot is replaced, not followed, and the men and props it held go with
        // it. This clears the empty first take when a scene opens with `take` or `group`.
        if (script.takes.back().shots.empty()) script.takes.pop_back();
        script.takes.push_back(std::move(take));
    }

    void ReadMarker(Words& words) {
        Take& take = script.takes.back();
        const bool isSound = words.Word() == "sound";
        // Braced fields are filled from left to right, so their order is the order of the words in
        // the line.
        Marker marker{.line = words.Line(), .time = words.Number(), .name = words.Word()};
        // Effect names cannot be checked here; `SceneWriter::Add` looks them up in its book.
        if (isSound && !IsSound(marker.name)) words.Fail("unknown sound \"{0}\"", marker.name);
        if (!isSound) marker.place = football::Raise(ReadMark(words), 0);
        if (words.Has("high")) marker.place.z = words.Number();
        (isSound ? take.sounds : take.effects).push_back(std::move(marker));
    }

    void ReadProp(Words& words) {
        Prop prop{.path = words.Word(), .line = words.Line(), .form = words.Word(), .size = words.Number()};
        // Words end at spaces, so a path writes ~ for one. ReadHold changes its name in the same
        // way, or the two would not match.
        std::ranges::replace(prop.path, '~', ' ');
        prop.place = football::Raise(ReadMark(words), 0);
        if (words.Has("high")) prop.place.z = words.Number();
        if (words.Has("turn")) prop.angle = words.Number();
        if (words.Has("rise")) {
            prop.riseAt = words.Number();
            prop.riseSeconds = words.Number();
        }
        script.takes.back().props.push_back(std::move(prop));
    }

    void ReadShot(Words& words) {
        static const std::map<std::string, Shot::Size> sizes{{"chest", Shot::Size::Chest},
                                                             {"knees", Shot::Size::Knees},
                                                             {"whole", Shot::Size::Whole},
                                                             {"group", Shot::Size::Group},
                                                             {"wide", Shot::Size::Wide}};
        Shot shot{.line = words.Line(), .time = words.Number()};
        if (!sizes.contains(words.Peek())) words.Fail("unknown size \"{0}\"", words.Peek());
        shot.size = sizes.at(words.Word());
        shot.subjects = rt::Split(words.Word(), '+');
        shot.angle = words.Number();
        float distance = 1;
        // The words may come in any order. Of two that set the same field the later wins, but `up`
        // and `raise` add up: "up up raise 1" gives 1.8.
        while (!words.IsOver()) {
            if (words.Has("low"))
                shot.tilt = -12;
            else if (words.Has("high"))
                shot.tilt = 29;
            else if (words.Has("tilt"))
                shot.tilt = words.Number();
            else if (words.Has("up"))
                shot.raise += 0.4f;
            else if (words.Has("raise"))
                shot.raise += words.Number();
            else if (words.Has("aside"))
                shot.aside = words.Number();
            else if (words.Has("orbit"))
                shot.orbit = words.Number();
            else if (words.Has("far"))
                distance = words.Number();
            else if (words.Has("lean"))
                shot.leans = true;
            else if (words.Has("push"))
                shot.nearFrom = 1.25f, shot.nearTo = 0.9f, shot.pushes = true;
            else if (words.Has("pull"))
                shot.nearFrom = 0.75f, shot.nearTo = 1.2f;
            else if (words.Has("still"))
                shot.nearTo = 1, shot.stands = true;
            else
                words.End();
        }
        // Applied after the loop, so that `far` works before or after `push`: with "far 2" a push
        // goes from 2.5 to 1.8.
        shot.nearFrom *= distance;
        shot.nearTo *= distance;
        script.takes.back().shots.push_back(std::move(shot));
    }

    void ReadRoles(Words& words, const std::string& cues) {
        std::vector<Role>& roles = script.takes.back().roles;
        const std::vector<std::string> names = ReadMen(words);
        const bool isWedge = words.Has("behind");
        Vec2 mark, step;
        if (isWedge) {
            // The leader must already be written in this take, which is why Replaced keeps the
            // order of the men. His mark is copied now, because push_back below may move the roles
            // and leave `leader` dangling.
            const auto leader = std::ranges::find(roles, words.Peek(), &Role::name);
            if (leader == roles.end()) words.Fail("unknown man \"{0}\"", words.Peek());
            words.Word();
            mark = leader->mark;
        } else {
            mark = ReadMark(words);
            if (words.Has("step")) step = ReadMark(words);
        }
        const float floor = words.Has("high") ? words.Number() : 0;
        // For a single man `together` is not even read, so End rejects it on his line.
        const bool isLoose = names.size() > 1 && !words.Has("together");

        for (size_t turn = 0; turn < names.size(); ++turn) {
            if (std::ranges::count(roles, names[turn], &Role::name))
                words.Fail("{0} stands here twice", names[turn]);
            const std::string seed = script.name + names[turn];
            // Moves each coordinate by up to 0.1 m either way.
            const Vec2 off = isLoose ? Vec2{ChanceOf(seed, 1) - .5f, ChanceOf(seed, 2) - .5f} * .2f : Vec2{};
            // After eight men the places repeat: the ninth gets the first one again, apart from
            // his own offset. In a row it is the step that counts: from mark 0 0 with step 1.5 0
            // the third man stands near x 3.
            const Vec2 inWedge = wedge[turn % std::size(wedge)] + off;
            Role role{names[turn], words.Line(),      mark + (isWedge ? inWedge : step * float(turn) + off),
                      floor,       ChanceOf(seed, 3), {}};
            // A cue without a number takes the time of the one before: in "2 run 0 4, shout" both
            // begin at 2.
            float time = 0;
            for (const std::string& text : rt::Split(cues, ',')) {
                Words cueWords(Dealt(text, turn), file, words.Line());
                // Nothing after the colon, or between two commas, is no cue.
                if (cueWords.IsOver()) continue;
                if (cueWords.HasNumber()) time = cueWords.Number();
                Cue& cue = role.cues.emplace_back(ReadCue(cueWords, role, inWedge));
                cueWords.End();
                // One draw delays all his later cues by the same part of 0.3 s, so they keep their
                // distances. Cues at 0 are left alone.
                cue.time = time + (isLoose && time > 0 ? 0.3f * ChanceOf(seed, 4) : 0);
                // Walking, at 1.3, stays as it is; running, at 5, comes to between 4.4 and 5.6.
                if (isLoose && cue.speed > 2) cue.speed *= 0.88f + 0.24f * ChanceOf(seed, 5);
                // Men who act together get close, fixed habits in place of the draw: 0.5, 0.54,
                // 0.58 and so on.
                if (!isLoose && names.size() > 1) role.habit = 0.5f + 0.04f * float(turn);
            }
            // Stable, so cues of one moment keep the order in which they were written.
            std::ranges::stable_sort(role.cues, {}, &Cue::time);
            roles.push_back(std::move(role));
        }
    }

    /// Of each "a|b" the one whose turn it is.
    std::string Dealt(const std::string& text, size_t turn) const {
        std::string dealt;
        for (Words words(text, file, 0); !words.IsOver();) {
            // Each word is dealt by itself and the turn wraps: from "0|1 wave|clap" the first and
            // third man get "0 wave", the second "1 clap".
            const std::vector<std::string> choices = rt::Split(words.Word(), '|');
            dealt += choices[turn % choices.size()] + " ";
        }
        return dealt;
    }

    Cue ReadCue(Words& words, const Role& role, Vec2 inWedge) const {
        static const std::map<std::string, float> speeds{
            {"walk", 1.3f}, {"jog", 3}, {"run", 5}, {"sprint", 7}};
        static const std::map<std::string, float> smiles{{"grim", 0}, {"glad", 40}, {"shout", 100}};
        // The fixed words are tried first and whatever is left must be a gesture, so a gesture
        // named like one of them cannot be reached.
        const std::string word = words.Word();
        if (smiles.contains(word)) return {.kind = Cue::Kind::Face, .smile = smiles.at(word)};
        if (word == "hold") return ReadHold(words);
        if (word == "touch") return ReadTouch(words, role);
        if (word == "turn" || word == "look") {
            Cue cue{.kind = word == "turn" ? Cue::Kind::Turn : Cue::Kind::Look};
            if (words.HasNumber())
                cue.aim.angle = words.Number();
            else if (!words.Has("none"))
                cue.aim.name = words.Word();
            return cue;
        }
        if (!speeds.contains(word)) return ReadGesture(word, words);

        Cue cue{.kind = Cue::Kind::Move, .speed = speeds.at(word)};
        // The marks of one cue are counted from the same origin, not from each other: for a man
        // whose mark is 2 1, "walk by 0 4 0 8" leads to 2 5 and then 2 9. With `behind` he keeps
        // his own place in the wedge, so a wedge arrives as a wedge.
        Vec2 origin;
        if (words.Has("behind"))
            origin = inWedge;
        else if (words.Has("by"))
            origin = role.mark;
        // At least one mark is needed, as ReadMark fails on a line that has none.
        do cue.marks.push_back(origin + ReadMark(words));
        while (!words.IsOver());
        return cue;
    }

    static Cue ReadHold(Words& words) {
        static const std::map<std::string, Grip> grips{
            {"right", Grip::Right}, {"left", Grip::Left},   {"hip", Grip::Hip},    {"cradle", Grip::Cradle},
            {"feet", Grip::Feet},   {"whirl", Grip::Whirl}, {"staff", Grip::Staff}};
        Cue cue{.kind = Cue::Kind::Hold, .aim = {words.Word(), {}}};
        std::ranges::replace(cue.aim.name, '~', ' ');
        // The grip may be left out and is then Both. A word that is no grip stays for `arc`, or
        // for End to reject.
        if (!words.IsOver() && grips.contains(words.Peek())) cue.grip = grips.at(words.Word());
        if (words.Has("arc")) {
            cue.arcHeight = words.Number();
            cue.arcSeconds = words.Number();
        }
        return cue;
    }

    /// "1-2 shoulder", "self lips left", "none".
    static Cue ReadTouch(Words& words, const Role& role) {
        Cue cue{.kind = Cue::Kind::Touch};
        if (!words.Has("none")) {
            // `self` becomes his own name, so CheckNames finds him like any other man.
            cue.aim.name = words.Has("self") ? role.name : words.Word();
            cue.spot = words.Word();
            if (!IsSpot(cue.spot)) words.Fail("unknown spot \"{0}\"", cue.spot);
        }
        // The words are tried in this order, so `rub` has to stand before the side.
        cue.rubs = words.Has("rub");
        if (words.Has("left"))
            cue.arm = 0;
        else
            words.Has("right");   // where a group deals them out
        return cue;
    }

    /// "wave", or "tuck+wave left", which mirrors the last one. The two that meet a hand name its man.
    Cue ReadGesture(const std::string& names, Words& words) const {
        Cue cue{.kind = Cue::Kind::Gesture};
        // The other man's name comes directly after the gesture and before `left`. The gesture's
        // own word is still looked up as a clip below.
        if (names == "shake" || names == "five") {
            cue.aim.name = words.Word();
            cue.meetingHeight = names == "shake" ? 1.1f : 1.82f;
        }
        for (const std::string& name : rt::Split(names, '+')) {
            // Adds no clip, and a cue without clips means rest.
            if (name == "rest") continue;
            const football::Clip* clip = gestures.Get(gestures.Find(name));
            if (!clip || clip->samples.empty()) words.Fail("unknown gesture \"{0}\"", name);
            cue.clips.push_back(*clip);
        }
        // Changes only the cue's copy; the shared gestures keep their side for other cues.
        if (words.Has("left") && !cue.clips.empty())
            for (football::Posture& posture : cue.clips.back().samples) posture = Mirrored(posture);
        return cue;
    }

    void FinishTakes(const Words& head) {
        for (size_t place = 0; place < script.takes.size(); ++place) {
            Take& take = script.takes[place];
            // A group starts at 0 and runs for the whole scene, while a plain take ends where the
            // next begins. In a scene of 12 s, takes at 0 and 5 last 5 and 7 s. A plain take right
            // before a group gets no time, as the group's start is 0, and is refused.
            const bool isLast = place + 1 == script.takes.size() || !take.group.empty();
            take.seconds = (isLast ? script.seconds : script.takes[place + 1].start) - take.start;
            if (take.seconds <= 0) head.Fail("a take of {0} has no time", script.name);
            // Sorted before the check, so the shots of a take may be written in any order.
            std::ranges::stable_sort(take.shots, {}, &Shot::time);
            if (!script.isClip && (take.shots.empty() || take.shots[0].time != 0))
                head.Fail("a take of {0} does not begin with a shot", script.name);
            CheckNames(take);
        }
    }

    void CheckNames(const Take& take) const {
        // What a name may be depends on its use: shots, turns and looks accept a man or a prop,
        // holding only a prop, touching and meeting hands only a man. Props are compared by their
        // root, so "myflag/flag" is found as "myflag".
        const auto need = [&](const std::string& name, int line, bool mayBeMan, bool mayBeProp) {
            if (mayBeMan && std::ranges::count(take.roles, name, &Role::name)) return;
            if (mayBeProp && std::ranges::count(take.props, name, &Prop::Root)) return;
            // These words are empty and serve only to report the file and line.
            Words("", file, line).Fail("unknown {0} \"{1}\"", mayBeMan ? "man" : "prop", name);
        };
        for (const Shot& shot : take.shots)
            for (const std::string& name : shot.subjects) need(name, shot.line, true, true);
        for (const Role& role : take.roles)
            for (const Cue& cue : role.cues)
                if (!cue.aim.name.empty())
                    need(cue.aim.name, role.line, cue.kind != Cue::Kind::Hold,
                         cue.kind != Cue::Kind::Gesture && cue.kind != Cue::Kind::Touch);
    }

    /// Who stood on the left stands on the right; all keep their right hands.
    static void ChangeSides(Take& take) {
        // A missing angle stays missing, so a prop without one still faces the lens.
        const auto turn = [](std::optional<float>& angle) {
            if (angle) angle = -*angle;
        };
        // A man at x 3 who turns to 90 ends at x -3 and turns to -90. Depth stays, and with it the
        // directions 0 and 180. Grips, arms and clips are left out, as mirroring them would change
        // hands.
        for (Role& role : take.roles) {
            role.mark.x = -role.mark.x;
            for (Cue& cue : role.cues) {
                for (Vec2& mark : cue.marks) mark.x = -mark.x;
                turn(cue.aim.angle);
            }
        }
        for (Prop& prop : take.props) {
            prop.place.x = -prop.place.x;
            turn(prop.angle);
        }
        for (Marker& effect : take.effects) effect.place.x = -effect.place.x;
        // All three must flip together, or the camera would circle or aim to the wrong side of the
        // mirrored men.
        for (Shot& shot : take.shots)
            for (float* side : {&shot.angle, &shot.orbit, &shot.aside}) *side = -*side;
    }

    void AddSecondHalf(SecondHalf half) {
        // Goes through a copy, because push_back on the list being walked would invalidate the
        // loop. In a scene of 10 s the take at 4 returns at 14.
        for (Take take : std::vector(script.takes)) {
            take.start += script.seconds;
            // The other end is half a turn about the pitch's origin: a stage at 3 40 with view 0
            // comes to -3 -40 with view 180. The men's marks are relative to the stage and go
            // along unchanged.
            if (half == SecondHalf::OtherSides)
                ChangeSides(take);
            else
                take.stage = {-take.stage.at, take.stage.view + 180};
            script.takes.push_back(std::move(take));
        }
        // Not before the loop, which still needs the length of one half.
        script.seconds *= 2;
    }

    const std::string& file;
    const football::Motions& gestures;
    std::string folder;
    // By name alone, without the folder, so two folders of one text cannot both have a scene of
    // the same name.
    std::map<std::string, Written> written;
    Script script;   // that is being read
    std::vector<Script> scripts;
};

}   // namespace

std::string Script::Path() const {
    // A scene's name serves as folder and as file: folder goals and name g1 give
    // TimeLineResources/Timeline/goals/g1/g1.
    return isClip ? folder + "/" + name : rt::Format("TimeLineResources/Timeline/{0}/{1}/{1}", folder, name);
}

std::vector<Script> ReadScripts(std::string_view text, const std::string& file,
                                const football::Motions& gestures) {
    // Each text gets a new reader, so `like` reaches only scenes written earlier in the same text.
    return ScriptReader(file, gestures).Read(text);
}

}   // namespace content::cutscene
