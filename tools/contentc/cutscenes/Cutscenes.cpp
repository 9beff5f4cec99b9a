/*
 * Turns the cutscene scripts into files for the game by way of jobs in the build. There is one job
 * for each script file, which bakes every script in it and writes either a clip for one man or a
 * scene with its timeline. Another job writes the props. The job for the paths reads all the
 * scripts once more and lists their scenes, together with the sights of the celebrations.
 */
#include "tools/contentc/cutscenes/Cutscenes.h"

#include "game/gamedata/match/Timeline.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "tools/contentc/cutscenes/Props.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/tables/CsvText.h"

namespace content {
namespace {

using cutscene::Script;

/// Roots and nodes that the game looks for in a scene, by their paths.
const std::pair<const char*, const char*> wantedProps[] = {
    {"admission_1", "Holding the ball Walk/Hedra002"},
    {"admission_2", "ball_anchor"},
    {"kickoff_word", "ball_anchor"},
    {"kickoff_face", "ball_anchor"},
    {"kickoff_whistle", "ball_anchor"},
    {"hattrick", "ball_anchor"},
    {"tifo", "tifo_main/tifo_main,tifo_mosaic/Dummy001/tifo_mosaic171"},
    {"national_anthem", "myflag/flag,oppoflag/flag"},
    {"national_show_flag", "myflag/flag,oppoflag/flag"},
    {"cup_enter_field_open_scene", "cup_ALL"},
    {"cup_enter_field_walk", "cup_ALL"},
    {"cup_2nd_medal", "cup_ALL"},
    {"end_fail2", "hold_cup_animation"},
    {"endleague", "hold_cup_animation"},
    {"endleague2", "hold_cup_animation"},
    {"prize_1", "timeline_prize_cups"},
    {"prize_2", "timeline_prize_cups,timeline_prize_cups2"},
    {"transfer_player", "shirt_back"},
};

void WarnOfMissingProps(Job& job, const Script& script) {
    for (const auto& [scene, paths] : wantedProps) {
        if (script.name != scene) continue;
        // Each path between the commas must be the exact path of a prop in one take or another. A
        // lack is only a warning, and the build goes on.
        for (const std::string& path : rt::Split(paths, ','))
            if (std::ranges::none_of(script.takes, [&](const cutscene::Take& take) {
                    return std::ranges::count(take.props, path, &cutscene::Prop::path) > 0;
                }))
                job.Warn(script.file, rt::Format("{0} lacks \"{1}\", which the game looks for", scene, path));
    }
}

/// The gestures, and whatever the players do in a match.
football::Motions ReadGestures(Job& job) {
    football::Motions all;
    for (const char* file : {"assets/motions/gestures.txt", "assets/motions/players.txt"}) {
        // A runtime_error from reading or compiling goes on as a DataError that names the file, so
        // that one can tell which of the two is at fault.
        try {
            for (football::Clip& clip : football::CompileMotions(job.Read(file)).clips)
                all.clips.push_back(std::move(clip));
        } catch (const std::runtime_error& error) {
            throw rt::DataError(file, error.what());
        }
    }
    return all;
}

/// Where a bone is below a player's root.
std::string BonePath(int bone) {
    using namespace football;
    std::string path = cutscene::boneNames[bone];
    if (bone == Hips) return path;
    if (bone == LeftArm || bone == RightArm)
        path = (bone == LeftArm ? "Bip01 L Clavicle/" : "Bip01 R Clavicle/") + path;
    // Climbs from parent to parent up to the hips, adding the Clavicle and Pelvis nodes, which
    // boneNames lacks. If the hips are its parent, "Bip01 Spine" becomes "Bip01/Bip01 Pelvis/Bip01
    // Spine". Bone 0, the man himself, must not come here, as the climb ends only at the hips.
    return BonePath(BoneParent[bone]) + (BoneParent[bone] == Hips ? "/Bip01 Pelvis/" : "/") + path;
}

/// One man, for an animator on a player's root. It loops when he ends where he began.
Node ClipOf(const Script& script, const cutscene::Baked& baked) {
    using Kind = rt::Timeline::Channel::Kind;
    Node tracks = Node::array();
    bool loops = true;
    for (const rt::Timeline::Channel& channel : baked.timeline.tracks.at(0).channels) {
        const bool isPlace = channel.kind == Kind::Position;
        // Keeps the man's place and the turns of his bones. His own turn has an empty node and is
        // left out, as are the smile and the Active channel.
        if (!isPlace && (channel.kind != Kind::Rotation || channel.node.empty())) continue;
        Node keys = Node::array();
        for (int sample = 0; float(sample) <= script.seconds * rt::Timeline::sampleRate; ++sample) {
            const auto [x, y, z, w] = channel.Sample(sample);
            const float time = float(sample) / rt::Timeline::sampleRate;
            // The place moves from the root to the hips, hence the height added to y.
            keys.push_back(isPlace ? Node{time, x, y + football::HipHeight, z} : Node{time, x, y, z, w});
        }
        // The keys of a place are {time, x, y, z}, so [3] is z, and only z is compared: ending 0.4
        // from the start he loops, 3 away he does not.
        if (isPlace) loops = std::abs(keys.back()[3].get<float>() - keys.front()[3].get<float>()) < 1;
        const auto bone = std::ranges::find(cutscene::boneNames, channel.node) - cutscene::boneNames.begin();
        tracks.push_back({{"node", BonePath(isPlace ? football::Hips : int(bone))},
                          {"property", isPlace ? "position" : "rotation"},
                          {"keys", std::move(keys)}});
    }
    return {{"length", script.seconds}, {"loops", loops}, {"tracks", std::move(tracks)}};
}

void BuildScripts(Job& job, const std::string& file) {
    const EffectBook effects = ReadEffectBook(job);
    for (const Script& script : cutscene::ReadScripts(job.Read(file), file, ReadGestures(job))) {
        // The cast in baked points into script, so baked must not outlive this turn of the loop.
        const cutscene::Baked baked = Bake(script);
        for (const auto& [line, text] : baked.flaws) job.Warn(rt::Format("{0}:{1}", file, line), text);
        WarnOfMissingProps(job, script);
        if (script.isClip) {
            WriteTemplate(job, script.Path() + ".clip", ClipOf(script, baked));
            continue;
        }
        WriteTemplate(job, script.Path() + ".json", SceneOf(script, baked, effects));
        job.Write(script.Path() + ".timeline", baked.timeline.Write());
    }
}

/// And what the game must know before it chooses a celebration: whose fans will be behind it.
void WritePaths(Job& job) {
    const football::Motions gestures = ReadGestures(job);
    std::vector<std::string> scenes;
    CsvText sights("celebration_sights.csv", "timeline,x,z,yaw");
    for (const std::string& file : job.List("assets/cutscenes", ".txt"))
        for (const Script& script : cutscene::ReadScripts(job.Read(file), file, gestures)) {
            // Clips are left out, as BuildScripts writes no timeline for them.
            if (!script.isClip) scenes.push_back(script.Path());
            if (!script.folder.starts_with("celebration/")) continue;
            for (const auto& [eye, yaw] : SightsOf(script))
                sights.Row(script.name, std::lround(eye.x), std::lround(eye.z), std::lround(yaw));
        }
    job.Write("Assets/GameData/excels/" + sights.Name(), sights.Text());
    job.Write("Assets/GameData/excels/timelinepaths.csv",
              PZ::GameData::TimelineConfigHelper::GenerateTimelinePaths(scenes));
}

}   // namespace

void DeclareTimelinePaths(Build& build) {
    build.Add("timeline paths", "", WritePaths);
}

void DeclareCutscenes(Build& build) {
    build.Add("props", "", cutscene::WriteProps);

    // The job holds its own copy of the file name, so it does not depend on the loop variable when
    // it runs.
    for (const std::string& file : build.Sources().List("assets/cutscenes", ".txt"))
        build.Add(file, "", [file](Job& job) { BuildScripts(job, file); });
}

}   // namespace content
