/*
 * Sets up a game and a ground so that pictures of a match come out alike from run to run.
 * `StagedGame` fixes the clock and the random seed and loads a save. A `Stage` then writes its
 * match into the shared `GameDataEffective`, loads the ground and takes hold of its camera. As the
 * match lives in shared state, a second stage overwrites what the first one chose. Time is moved
 * on by explicit frames, and `Take` draws on request.
 */
#include "tools/look/scenes/Stage.h"

#include "game/app/Start.h"
#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/compression/MatchAvatarCompressionSettings.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneSetting.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/ground/GoalNet.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Random.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/Template.h"
#include "tools/common/ServedFlags.h"

using PZ::GameDataEffective;

// The clock, the seed and the folders' root come before `Prepare`, which supplies and loads a save
// under that root. The served flags come last, since `Prepare` puts the A/B tests at their
// defaults.
StagedGame::StagedGame() {
    rt::ClockDriver::UseManualTime(1780315200000);
    rt::Random::FixSeedForTest(1);
    rt::Folders::UseRoot(folder.path);
    rt::LockStep::SetOn(true);
    Prepare();
    ServeFlags();
}

// `folder` is a member, so it still exists while the frames end and goes only after this body.
StagedGame::~StagedGame() {
    rt::Frame::End();
    rt::ClockDriver::Reset();
}

// The caller must have chosen the folders' root already, as the save is put into the persistent
// folder and loaded from there. Nationality and progress are set after the load, so that it can't
// replace them.
void StagedGame::Prepare() {
    rt::Folders::SetData(BUILD_DIR "/content");
    rt::Folders::SupplySave(rt::Folders::Persistent());
    RegisterGame();
    if (!PlayerSetting::Load()) throw rt::Error("the stage has no save");
    PZ::ABTest::UsingDefaults();
    PlayerSetting::SetNationality("England");
    GameProgress::SetProgress(30);
    EasySave::SetString("season_club", "Club_EnglishA_HarwickTown");
    PZ::GameData::Init();
    TeamAvatarHelper::Initialize();
    AvatarManager::Instance().Init();
    for (const auto part : {Srv::haircolor_index, Srv::hairspeccolor_index})
        AvatarSave::SetAvatar(part, 1, false);
    Common::AutoGraphicQuality::SetQualityLevel(3);
    rt::Clock::SetTimeScale(1);
}

void StagedGame::CompressTextures(int mode) {
    ABTestSave::SetString("jersey_texture_limit", "1");
    LocalDataBase::Data().set_cheated(true);
    rt::Settings::SetInt(RuntimeTextureCompression::MatchAvatarCompressionSettings::PreferenceKey, mode);
}

// Calls the component's own handler on a passing object, which is gone again before this returns.
void StagedGame::SetQuality(int level) {
    rt::Object& holder = rt::Object::Create("Quality");
    holder.Add<Common::AutoGraphicQuality>().OnGraphicLevelChanged(level, false);
    holder.DestroyNow();
}

static void SetUpMatch(const Stage::Match& match) {
    GameDataEffective& now = GameDataEffective::Now();
    // With the default clubs, `isHome` makes Harwick his club and Ravensey the opponent; without
    // it the two change places. An unknown club on either side throws before the scene is touched.
    now.MyClub = PZ::GameData::GetClubById(match.isHome ? match.hosts : match.guests);
    now.OppoClub = PZ::GameData::GetClubById(match.isHome ? match.guests : match.hosts);
    if (!now.MyClub || !now.OppoClub) throw rt::Error("no such clubs: " + match.hosts + ", " + match.guests);
    now.MyTeamAvatarId = now.MyClub->AvatarId;
    now.OppoTeamAvatarId = now.OppoClub->AvatarId;
    const bool isNational = now.MyClub->IsNationalTeam();
    if (isNational) PlayerSetting::SetNationality(now.MyClub->Nation);
    now.Scene = *PZ::GameData::GetSceneById(isNational ? 24 : 21);   // of the second season
    now.Scene->IsHome = match.isHome;
    now.Scene->StadiumType = match.ground;
    now.Scene->Climate = match.climate;
    now.Scene->Grass = match.grass;
    now.SetupStadiumData();
    SceneSetting::GetStadiumbyLevel(now.Scene->Id);
    SceneSetting::currentStadiumName() = match.ground;   // also one whose pack is not fetched
    CastPlaneShadow::SetStatus(StadiumStatus::TargetStatus());
}

Stage::Stage(const Match& match) {
    SetUpMatch(match);
    const auto load = rt::Scenes::LoadNow("Scenes/stadiums/" + match.ground, rt::Scenes::Mode::Additive);
    // A frame of no length lets the load finish without moving the clock.
    rt::Frame::Run(0);
    ground = load->Result();
    if (!ground) throw rt::Error("no ground is called " + match.ground);
    rt::Scenes::SetActive(*ground);
    StadiumStatus::Instance()->Switch();
    for (const float end : {1.f, -1.f})
        rt::Template::Load(GoalNet::TemplatePath)
            ->Copy()
            .Place()
            .SetPositionAndRotation({end * 55.06f, 0, 0}, rt::Quat::Euler(0, end * 90, 0));
    camera = ground->FindRoot("Main Camera")->Get<rt::Camera>();
    // The camera stays off during ordinary frames; `Take` asks it to render by itself.
    camera->SetEnabled(false);
    camera->Owner().SetActive(true);
    rt::Frame::Run(0);
}

Stage::~Stage() {
    if (ground) rt::Scenes::Unload(*ground);
    rt::Frame::Run(0);
}

rt::Scene& Stage::Ground() const {
    return *ground;
}

rt::Camera& Stage::Lens() const {
    return *camera;
}

void Stage::Look(const rt::View& view) {
    camera->Place().SetPositionAndRotation(view.position, view.rotation);
    camera->fieldOfView = view.fieldOfView;
}

void Stage::Wait(float seconds) {
    // Whole steps only, so the time is rounded up: 0.12 runs three frames, 0.15 seconds in all.
    for (; seconds > 0; seconds -= 0.05f) rt::Frame::Run(0.05);
}

// Leaves the camera at `view`. Each call makes a new target and hands it over, so an earlier
// picture is not drawn over.
std::shared_ptr<rt::RenderTarget> Stage::Take(const rt::View& view) {
    Look(view);
    camera->target =
        std::make_shared<rt::RenderTarget>(static_cast<int>(view.size.x), static_cast<int>(view.size.y),
                                           rt::RenderTargetOptions{.opaque = true});
    camera->Render();
    return std::exchange(camera->target, nullptr);
}

rt::View Towards(rt::Vec3 position, rt::Vec3 target, float fieldOfView, rt::Vec2 size) {
    return {.position = position,
            .rotation = rt::Quat::LookRotation(target - position),
            .fieldOfView = fieldOfView,
            .size = size};
}
