/*
 * Plays each take of a script and samples it into timeline tracks. One GroupBaker handles each
 * group: it opens a recording for every man and prop of the script, fills the recordings sample by
 * sample from the takes of its group, then turns each into a track. Places are converted from the
 * take's own stage to the first one on the way. Tracks and cast are matched by index, so whatever
 * adds to one list must add to the other. For a menu loop the finished tracks are regrouped and
 * copied at the end.
 */
#include "tools/contentc/cutscenes/Bake.h"

#include <deque>

#include "game/foundation/Extentions.h"
#include "tools/contentc/cutscenes/Foley.h"

namespace content::cutscene {

// Indexed by the engine's bone numbers, and searched by name when a clip is written, so order and
// spelling both matter.
const std::array<const char*, football::BoneCount> boneNames{"",
                                                             "Bip01",
                                                             "Bip01 Spine",
                                                             "Bip01 Neck",
                                                             "Bip01 L UpperArm",
                                                             "Bip01 L Forearm",
                                                             "Bip01 L Hand",
                                                             "Bip01 R UpperArm",
                                                             "Bip01 R Forearm",
                                                             "Bip01 R Hand",
                                                             "Bip01 L Thigh",
                                                             "Bip01 L Calf",
                                                             "Bip01 L Foot",
                                                             "Bip01 R Thigh",
                                                             "Bip01 R Calf",
                                                             "Bip01 R Foot"};

namespace {

using Common::Extentions::ToSceneQuaternion;
using Common::Extentions::ToSceneVector;
using Channel = rt::Timeline::Channel;

// Rounds to the nearest sample, so that a take's end and the next one's start agree even if their
// sums differ by a rounding error.
int SampleAt(float seconds) {
    return static_cast<int>(std::lround(seconds * rt::Timeline::sampleRate));
}

/// The samples of one track while they are collected. Before it is first on stage it has its first values,
/// and while it is away its last.
struct Recording {
    struct Row {
        Channel::Kind kind;
        std::string node;
        std::vector<Channel::Value> values;
    };

    void Set(Channel::Kind kind, const std::string& node, int sample, Channel::Value value) {
        auto row =
            std::ranges::find_if(rows, [&](const Row& one) { return one.kind == kind && one.node == node; });
        if (row == rows.end()) row = rows.insert(row, {kind, node, {}});
        // Fills the samples since the row was last set. First set at sample 5, a row gets that
        // value six times; set next at 9, it repeats the value of 5 at 6, 7 and 8. Samples must
        // come in rising order, since a lower one would cut off the values after it.
        row->values.resize(sample, row->values.empty() ? value : row->values.back());
        row->values.push_back(value);
    }
    void SetRotation(const std::string& node, int sample, rt::Quat q) {
        Set(Channel::Kind::Rotation, node, sample, {q.x, q.y, q.z, q.w});
    }

    std::string name;
    Baked::Cast cast;
    std::vector<Row> rows;
    std::vector<Channel::Value> onStage;
};

/// Bakes the takes that follow each other in one group, or in none.
class GroupBaker {
public:
    GroupBaker(const Script& script, Baked& baked, std::string group)
        : script(script), baked(baked), group(std::move(group)), samples(SampleAt(script.seconds) + 1) {
        // The first take of the script, not of the group, gives the offset, so that all groups
        // share it. A script needs at least one take.
        const Stage& first = script.takes[0].stage;
        offsetPosition = {first.at.x, 0, first.at.y};
        offsetRotation = rt::Quat::Euler(0, first.view, 0);
        // Whoever plays in another group needs a track that hides him in this one.
        for (const Take& take : script.takes) {
            for (const Role& role : take.roles) Of(role.name, {Baked::Kind::Man});
            for (const Prop& prop : take.props) Of(prop.Root(), {Baked::Kind::Prop, &prop});
        }
    }

    void Run() {
        for (const Take& take : script.takes)
            if (take.group == group) Record(take);
        // A man or prop that does not play in this group has no rows, and the track consists of
        // the Active channel alone, off throughout.
        for (const Recording& recording : recordings) AddTrack(recording);
        if (markers.empty()) return;
        // Each take adds its own sounds and then the foley, so the times are not in order yet.
        std::ranges::stable_sort(markers, {}, &rt::Clip::Event::time);
        baked.timeline.tracks.push_back(
            {.name = "Markers", .group = group, .stream = "Markers", .markers = markers});
        baked.cast.push_back({Baked::Kind::Markers});
    }

private:
    // The cast counts only when the name is new, which is why later calls may pass an empty one. A
    // deque keeps the reference valid while more recordings are added at its end.
    Recording& Of(const std::string& name, Baked::Cast cast) {
        const auto known = std::ranges::find(recordings, name, &Recording::name);
        if (known != recordings.end()) return *known;
        return recordings.emplace_back(Recording{name, cast, {}, std::vector<Channel::Value>(samples)});
    }

    void Record(const Take& take) {
        const Performance performance(take);
        if (!script.isClip)
            for (Flaw& flaw : FindFlaws(script, performance)) baked.flaws.push_back(std::move(flaw));
        // Takes the first stage off, since the track's offset puts it back on. With the first
        // stage at x 10, view 0, and this one at x 10, z 5, the place becomes (0, 0, 5).
        const rt::Quat toFirst = Inverse(offsetRotation);
        stagePosition = toFirst * (rt::Vec3{take.stage.at.x, 0, take.stage.at.y} - offsetPosition);
        stageRotation = toFirst * rt::Quat::Euler(0, take.stage.view, 0);

        const int first = SampleAt(take.start), end = SampleAt(take.start + take.seconds);
        if (first > 0) takeCuts.push_back(first);
        for (const Shot& shot : take.shots)
            if (const int cut = first + SampleAt(shot.time); cut > 0) shotCuts.push_back(cut);
        const bool isHeard = !script.isClip && !script.isMenuLoop;
        for (const std::vector<Marker>& sounds :
             {take.sounds, isHeard ? FoleyOf(performance) : std::vector<Marker>()})
            for (const Marker& sound : sounds)
                markers.push_back({take.start + sound.time, "PlaySound", sound.name});
        // The end belongs to the next take, except for the very last sample, which no take
        // follows. With 301 samples, a take from sample 0 to 120 records 0 to 119, and one from
        // 120 to 300 records 300 as well.
        for (int sample = first; sample < (end + 1 == samples ? samples : end); ++sample)
            RecordMoment(performance, sample, float(sample - first) / rt::Timeline::sampleRate);
    }

    void RecordMoment(const Performance& performance, int sample, float time) {
        const Take& take = performance.take;
        for (size_t role = 0; role < take.roles.size(); ++role) {
            Recording& recording = Of(take.roles[role].name, {});
            const Performance::Man man = performance.ManAt(role, time);
            Put(recording, sample, ToSceneVector(man.pose.place), {});
            for (int bone = football::Hips; bone < football::BoneCount; ++bone)
                recording.SetRotation(boneNames[bone], sample, ToSceneQuaternion(man.pose.bones[bone]));
            if (man.smile) recording.Set(Channel::Kind::Shape, "smile", sample, {*man.smile});
        }
        if (script.isClip) return;

        // Filmed before the props, because a thing without a turn of its own takes the camera's
        // yaw. It takes no pitch or roll, so it stays upright.
        const rt::View view = Film(script, performance, time);
        Recording& camera = Of("Main Camera", {Baked::Kind::Camera});
        Put(camera, sample, view.position, view.rotation);
        camera.Set(Channel::Kind::Lens, "", sample, {view.fieldOfView});

        for (size_t prop = 0; prop < take.props.size(); ++prop) {
            Recording& recording = Of(take.props[prop].Root(), {});
            const Performance::Thing thing = performance.ThingAt(prop, time);
            Put(recording, sample, ToSceneVector(thing.place),
                thing.turned ? ToSceneQuaternion(*thing.turned)
                             : rt::Quat::Euler(0, view.rotation.EulerAngles().y, 0));
            if (const Prop& cloth = take.props[prop]; cloth.riseSeconds > 0) {
                const float size = cloth.path == cloth.Root() ? cloth.size : 1;   // else a node below has it
                recording.Set(Channel::Kind::Scale, "", sample, {size, size * thing.risen, size});
            }
        }
        // Once begun, an effect stays on to the end of its take. Line and start are part of the
        // name, so that the same effect used elsewhere gets a track of its own.
        for (const Marker& effect : take.effects)
            if (time >= effect.time)
                Put(Of(rt::Format("{0} {1} {2:F1}", effect.name, effect.line, take.start),
                       {Baked::Kind::Effect, nullptr, &effect}),
                    sample, ToSceneVector(effect.place), {});
    }

    void Put(Recording& recording, int sample, rt::Vec3 onStage, rt::Quat turned) const {
        // From the take's stage to the first stage. Marking the sample here means that whatever is
        // given a place is also switched on for it.
        const rt::Vec3 place = stagePosition + stageRotation * onStage;
        recording.Set(Channel::Kind::Position, "", sample, {place.x, place.y, place.z});
        recording.SetRotation("", sample, stageRotation * turned);
        recording.onStage[sample] = {1};
    }

    void AddTrack(const Recording& recording) {
        const Baked::Kind kind = recording.cast.kind;
        // Men jump only where a take begins. The others get the cuts of the shots, since a prop
        // that follows the camera's yaw jumps with it.
        rt::Timeline::Track track{.name = recording.name,
                                  .group = recording.name == "legend" && group.empty() ? "Team 2" : group,
                                  .stream = recording.name,
                                  .offsetPosition = offsetPosition,
                                  .offsetRotation = offsetRotation,
                                  .cuts = kind == Baked::Kind::Man ? takeCuts : shotCuts};
        for (const Recording::Row& row : recording.rows)
            track.channels.emplace_back(row.kind, row.node, row.values);
        // Last: an effect begins where it is when it is switched on.
        if (kind != Baked::Kind::Camera)
            track.channels.emplace_back(Channel::Kind::Active, "", recording.onStage);
        baked.timeline.tracks.push_back(std::move(track));
        baked.cast.push_back(recording.cast);
    }

    const Script& script;
    Baked& baked;
    std::string group;
    int samples;
    rt::Vec3 offsetPosition, stagePosition;   // of the first stage on the pitch; of this take's on the first
    rt::Quat offsetRotation, stageRotation;
    std::deque<Recording> recordings;
    std::vector<int> takeCuts, shotCuts;
    std::vector<rt::Clip::Event> markers;
};

/// A menu asks for an opening and a small loop, each as three groups; here both show the same. The camera for
/// still pictures sees what the others see.
void SplitForMenu(Baked& baked) {
    std::vector<rt::Timeline::Track>& tracks = baked.timeline.tracks;
    // The count is fixed beforehand, or the copies would be split again. The cast is held by
    // value, since push_back may move the list's elements.
    for (size_t place = 0, count = tracks.size(); place < count; ++place) {
        const Baked::Cast cast = baked.cast[place];
        const auto copy = [&](const std::string& name, const std::string& group) {
            rt::Timeline::Track track = tracks[place];
            // Both names are set before the push_back, since name may refer to a track in the
            // list, which can move.
            track.name = track.stream = name;
            track.group = group;
            tracks.push_back(std::move(track));
            baked.cast.push_back(cast);
        };
        if (cast.kind == Baked::Kind::Camera) {
            tracks[place].group = "Camera 1";
            copy("Loop Camera", "Camera 2");
            copy("ScreenShotCamera", "");
        } else if (cast.kind == Baked::Kind::Man) {
            // A man named "2-9" goes to "Team Away" and his copy to "Team Away 2"; without the
            // prefix "2-" he counts as home. The group he had is replaced.
            tracks[place].group = tracks[place].name.starts_with("2-") ? "Team Away" : "Team Home";
            copy(tracks[place].name, tracks[place].group + " 2");
        }
    }
}

}   // namespace

Baked Bake(const Script& script) {
    Baked baked;
    baked.timeline.duration = script.seconds;
    std::vector<std::string> groups;
    for (const Take& take : script.takes)
        if (!std::ranges::count(groups, take.group)) groups.push_back(take.group);
    for (const std::string& group : groups) GroupBaker(script, baked, group).Run();
    if (script.isMenuLoop) SplitForMenu(baked);
    return baked;
}

}   // namespace content::cutscene
