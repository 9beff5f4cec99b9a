/*
 * Plays the game's cutscenes, gestures and effects on a stage and lays the frames taken out on one
 * sheet. A cutscene goes through the game's loader, which is shared, so FilmCutscene loads one,
 * steps it sample by sample and stops it before the next. The camera stays disabled meanwhile and
 * draws only when TakeFrame asks. The frames come back as one list for each cutscene, which
 * SheetOf breaks into lines.
 */
#include "tools/look/scenes/Cutscenes.h"

#include <algorithm>
#include <cstdio>
#include <fstream>

#include "game/foundation/data/Csv.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/effects/Effects.h"
#include "game/level/timeline/CutSceneSetting.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/level/timeline/TimelineSelectGroup.h"
#include "game/ui/Inks.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/Template.h"
#include "tools/look/scenes/ContactSheet.h"
#include "tools/look/scenes/Grounds.h"
#include "tools/look/scenes/Stage.h"

namespace {

using Frames = std::vector<std::shared_ptr<rt::RenderTarget>>;

struct FrameSize {
    int width = 240, height = 427;
};
constexpr FrameSize widest{576, 240};   // 21:9
constexpr float sheetStep = 1 / rt::Timeline::sampleRate;

/// Each row begins a line unless they are packed; lines hold `columns` frames.
rt::Image SheetOf(const std::vector<Frames>& rows, size_t columns, bool isPacked = false) {
    ContactSheet sheet;
    size_t filled = 0;
    for (const Frames& row : rows) {
        // A full count makes the next frame open a line. Packed with 10 columns, rows of 4, 4 and
        // 4 frames give a line of 8 and one of 4, since 8 + 4 would exceed 10. A row longer than a
        // line wraps in either case.
        if (!isPacked || filled + row.size() > columns) filled = columns;
        for (const auto& frame : row) {
            if (filled++ == columns) {
                sheet.NextRow();
                filled = 1;
            }
            sheet.Add(*frame);
        }
    }
    return sheet.Finish();
}

/// Twice as large and then halved, as a phone's fine pixels would look from afar.
std::shared_ptr<rt::RenderTarget> TakeFrame(rt::Camera& camera, FrameSize size = {}) {
    const rt::RenderTargetOptions opaque{.opaque = true};
    camera.target = std::make_shared<rt::RenderTarget>(2 * size.width, 2 * size.height, opaque);
    camera.Render();
    // Taking the target back leaves the camera without one, and the large picture lives until it
    // has been drawn into the small frame.
    const auto large = std::exchange(camera.target, nullptr);
    auto frame = std::make_shared<rt::RenderTarget>(size.width, size.height, opaque);
    rt::PixelDrawing(*frame).Add(*large->Picture(), {0, 0, float(size.width), float(size.height)});
    return frame;
}

/// What windows leave free; in a wide picture also where one of 16:9 and a screen end.
void MarkFrame(rt::RenderTarget& frame, bool isAfterMatch) {
    rt::PixelDrawing drawing(frame);
    const auto width = float(frame.Width()), height = float(frame.Height());
    for (const float share : {isAfterMatch ? .25f : .10f, isAfterMatch ? .72f : .86f})
        for (const float left : {0.f, width - 10})
            drawing.Fill({left, share * height - 1, 10, 2}, inks::Sun.color);
    // At 576 by 240, 16:9 is 426.7 wide, which puts its marks at about 74 and 500; 3:4 is 180
    // wide, with marks at 197 and 377. An upright frame of 240 by 427 is narrower than both shapes
    // and gets none.
    for (const float shape : {16.f / 9, 3.f / 4})
        for (const float side : {-1.f, 1.f})
            if (width > shape * height)
                drawing.Fill({(width + side * shape * height) / 2 - 1, 0, 2, 10}, inks::Sun.color);
}

/// The samples to show: at these shares of each shot of the camera's track.
std::vector<int> MomentsOf(const rt::Director& director, std::initializer_list<float> shares) {
    // Cuts are sample numbers, framed by 0 and the end, and each neighbouring pair is a shot, so
    // they have to ascend. Cuts 0, 90 and 300 with shares .2 and .85 give the samples 18, 76, 132
    // and 268.
    std::vector<int> cuts{0}, moments;
    for (const rt::Timeline::Track& track : director.timeline->tracks)
        if (track.name == "Main Camera" && !track.isMuted)
            cuts.insert(cuts.end(), track.cuts.begin(), track.cuts.end());
    cuts.push_back(int(director.Duration() / sheetStep));
    for (size_t shot = 1; shot < cuts.size(); ++shot)
        for (const float share : shares)
            moments.push_back(int(rt::Lerp(float(cuts[shot - 1]), float(cuts[shot]), share)));
    return moments;
}

/// What the match would put into the scene.
void ShowSomeProps(const rt::Scene& scene) {
    for (const rt::Object* root : scene.Roots())
        for (const char* trophy :
             {"cup_default", root->Name().ends_with('2') ? "cup_goldenboot" : "GoldenGlobe"})
            if (rt::Object* shown = root->Find(trophy)) shown->SetActive(true);
}

/// Through the game's own loader. No shares: a frame every 0.1 s.
Frames FilmCutscene(const std::string& path, std::initializer_list<float> shares, bool isFlipped,
                    FrameSize size = {}) {
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    loader.Load({path}, std::make_shared<TimeLineLoadParameter>(TimeLineLoadParameter{
                            .DirectorWrapMode = rt::Director::Wrap::Loop, .zFlip = isFlipped}));
    // The loader takes up the request during a frame; if it is idle afterwards, the path led to
    // nothing.
    rt::Frame::Run(0);
    if (!loader.IsBusy()) throw rt::Error("no cutscene lies at " + path);
    rt::Director& director = *loader.CurrentDirector();
    // Paused, the director moves only by the SetTime calls below, which keeps the picture on the
    // exact sample.
    director.Pause();
    ShowSomeProps(director.Owner().InScene());
    rt::Camera& camera = *director.Owner().InScene().FindRoot("TimeLineCameras")->GetBelow<rt::Camera>();
    camera.SetEnabled(false);

    auto* groups = director.Get<TimelineSelectGroup>();
    if (groups && path.find("/menu/") != path.npos) groups = nullptr;
    Frames frames;
    // Without groups the list holds one empty name, so that the loop still runs once.
    for (const std::string& group : groups ? groups->GetAllGroup() : std::vector<std::string>(1)) {
        if (groups) groups->SetActiveGroup(group);
        // Asked anew for each group, after it is set, because MomentsOf leaves out tracks that are
        // muted at that moment.
        const std::vector<int> moments = MomentsOf(director, shares);
        // Samples that are not shown are played too, so that whatever builds up from frame to
        // frame has had its full run-up. The loop ends short of the duration, where a looping
        // director would begin again.
        for (int sample = 0; float(sample + 1) * sheetStep < director.Duration(); ++sample) {
            director.SetTime(float(sample) * sheetStep);
            director.Evaluate();
            rt::Frame::Run(sheetStep);
            if (shares.size() ? !std::ranges::count(moments, sample) : sample % 3 != 0) continue;
            MarkFrame(*frames.emplace_back(TakeFrame(camera, size)), path.find("/after/") != path.npos);
        }
    }
    loader.StopTimeLine(true);
    // Gives the stop a frame, in which no time passes, before another cutscene is loaded.
    rt::Frame::Run(0);
    return frames;
}

/// The heroine and her national team play.
void SendWomen() {
    PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    // The loaded data must hold a women's club; the match points to the first one there, not to a
    // copy.
    match.MyClub = &*std::ranges::find_if(PZ::GameData::Loaded().Clubs, &PZ::GameData::Club::IsWomens);
    match.MyTeamAvatarId = match.MyClub->AvatarId;
    match.InInstance = true;
}

}   // namespace

rt::Image DrawCutscenes(const std::vector<std::string>& words) {
    // Words are not checked: one that is neither an option nor a folder in a path has no effect.
    const auto has = [&](const std::string& word) { return std::ranges::count(words, word) > 0; };
    const StagedGame game;
    Stage::Match match{.climate = has("night") ? 3 : 1, .isHome = !has("away")};
    for (const char* ground : GroundNames)
        if (has(ground)) match.ground = ground;
    const Stage stage(match);
    if (has("women")) SendWomen();
    const bool isWide = has("wide");
    std::vector<Frames> rows;
    for (const auto& row : Common::Util::ReadCsv("timelinepaths.csv", true)) {
        const auto isNamed = [&](const std::string& word) {
            return row[1].find("/" + word + "/") != std::string::npos;
        };
        if (!has("all") && std::ranges::none_of(words, isNamed)) continue;
        // The names come out in the order of the rows on the sheet, which itself carries no text.
        std::printf("%s\n", row[0].c_str());
        // Named lists, because copying an initializer_list does not copy its floats: they must
        // outlive the call that reads them.
        const std::initializer_list<float> some{.02f, .5f, .98f}, two{.2f, .85f};
        rows.push_back(FilmCutscene(row[1],
                                    has("film") ? std::initializer_list<float>{}
                                    : isWide    ? some
                                                : two,
                                    has("flip"), isWide ? widest : FrameSize()));
    }
    // A line of 6 holds three shots of two frames; in wide pictures it is 3, one shot of three
    // frames. Films and packed sheets take 10, or 5 when wide.
    const size_t columns = has("film") || has("packed") ? 10 : 6;
    return SheetOf(rows, isWide ? columns / 2 : columns, has("packed"));
}

rt::Image DrawGestures() {
    const StagedGame game;
    const Stage stage({});
    // One frame from each shot of a single timeline, a little past its middle.
    return SheetOf({FilmCutscene("TimeLineResources/Timeline/unused/gestures/gestures", {.62f}, false)}, 12);
}

rt::Image DrawEffects() {
    const StagedGame game;
    Stage stage({});
    Frames frames;
    std::ifstream book(SOURCE_DIR "/assets/effects.txt");
    for (std::string line; std::getline(book, line);) {
        // The name ends at the first space, or with the line if there is none.
        if (line.empty() || line[0] == '#' || line.find(" like ") != line.npos) continue;
        const std::string name = line.substr(0, line.find(' '));
        std::printf("%s\n", name.c_str());
        const bool isLarge = name.find("yanhua") != name.npos || name.find("confetti") != name.npos ||
                             name.find("fog") != name.npos;
        const bool flies = name.find("tail") != name.npos || name.find("trail") != name.npos ||
                           name.find("fire") != name.npos;
        const rt::Vec3 place{30, name.starts_with("fx_ui_yanhua") ? 6 : 0.1f, -12};
        rt::Object& effect = rt::Template::Load(Effects::k_effect_dir + name)->Copy();
        // Large effects are seen from about 20 away instead of 6, and below they run at twice the
        // pace.
        stage.Look(Towards(place + (isLarge ? rt::Vec3{-20, 1, 0} : rt::Vec3{-6, 2, 0}),
                           place + rt::Vec3{0, 1, 0}, 45));
        for (int step = 0; step <= 10; ++step) {
            // Trails need movement to show: these effects go from -1.4 to 0.6 along z, 0.2 a step,
            // and pass the place at step 7.
            effect.Place().SetPosition(place + rt::Vec3{0, 0, flies ? 0.2f * float(step - 7) : 0});
            rt::Frame::Run(isLarge ? 2 * sheetStep : sheetStep);
            // Taken after 5 and 11 frames; twelve columns thus hold six effects a line.
            if (step == 4 || step == 10) frames.push_back(TakeFrame(stage.Lens()));
        }
        // Removed at once, or it would still be seen behind the next effect.
        effect.DestroyNow();
    }
    return SheetOf({frames}, 12);
}
