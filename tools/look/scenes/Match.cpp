/*
 * Arranges posed players, a ball and aiming aids on a stage, as stills of a match. The constructor
 * runs one of three scenes by name; each sets the view and calls Field for both teams, which
 * copies, dresses and poses a man for each spot. Then the lens serves briefly as main camera, so
 * that the men choose their detail for this view. What the scenes add hangs below one root, which
 * the destructor removes.
 */
#include <utility>

#include "game/avatar/hair/MatchHair.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/model/PlayerLODController.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Scene.h"
#include "tools/look/scenes/Posing.h"
#include "tools/look/scenes/Scenes.h"

using rt::Vec3;
using namespace postures;

struct Moment::Spot {
    int row;   // of the team's file; -1 = the hero, -2 = the referee
    const Posture& posture;
    // Along is x and right is minus z, with the goal at +x. The turn is in degrees: 182 becomes a
    // yaw of -272, which equals 88.
    float along, right, turn;
};

namespace {

constexpr int Hero = -1, Referee = -2;

int HomeKit() {
    return PZ::GameDataEffective::Now().MyTeamAvatarId;
}
int AwayKit() {
    return PZ::GameDataEffective::Now().OppoTeamAvatarId;
}

/// Looks towards the goal at +x: right on the picture is -z.
rt::View Behind(Vec3 position, float pitch, float fieldOfView, rt::Vec2 size) {
    // A positive pitch looks down: 13 degrees from a height of 6.2 meets the grass about 26.9
    // ahead.
    return {.position = position,
            .rotation = rt::Quat::Euler(pitch, 90, 0),
            .fieldOfView = fieldOfView,
            .size = size};
}

}   // namespace

Moment::Moment(std::string_view name, rt::Vec2 size, const Stage::Match& match)
    : stage(match), view{.size = size}, root(rt::Object::Create("Moment")) {
    CastPlaneShadow::SetStatus(StadiumStatus::TargetStatus());
    auto& hair = root->Add<PZ::MatchHair>();
    hair.Open();
    // The men are dressed between Begin and Complete, so Field must not be called outside them.
    hair.Begin(false);
    PZ::GameData::SetHeroName("Tarrow");
    for (AdBoardEffect* boards : stage.Ground().FindRoot("AD_2")->AllBelow<AdBoardEffect>())
        boards->Refresh();
    // Any other name gives the close-up. The scenes keep the size in the view and replace the
    // rest.
    name == "aim" ? Aim() : name == "play" ? Play() : CloseUp();
    hair.Complete();

    // The men choose their level of detail by the main camera; it draws nothing meanwhile.
    rt::Camera& lens = stage.Lens();
    stage.Look(view);
    lens.Owner().SetTag("MainCamera");
    // The layers are put back below, or later pictures through this lens would be empty.
    const int layers = std::exchange(lens.layers, 0);
    lens.SetEnabled(true);
    // No time passes in these frames, so the scene stands still while the detail is chosen.
    for (int frame = 0; frame < 2; ++frame) rt::Frame::Run(0);
    lens.SetEnabled(false);
    lens.layers = layers;
    stage.Wait(3);
}

Moment::~Moment() {
    if (root) root->DestroyNow();
}

Common::FastDepthOfField& Moment::FocusOnHero() {
    auto& blur = stage.Lens().Owner().GetOrAdd<Common::FastDepthOfField>();
    // The hero is men[0] because each scene names him first in its first Field call; a new scene
    // must do the same.
    blur.focusDistance = Length(men[0]->Place().Position() - view.position);
    blur.maxTexLOD = 2;
    blur.SetEnabled(true);
    return blur;
}

void Moment::Field(int kit, const std::vector<Spot>& spots) {
    const auto model = rt::Template::Load("Assets/GameData/Player/skin");
    for (const Spot& spot : spots) {
        rt::Object& man = model->Copy(*root);
        // The helpers dress a list by position, so the man is put at the index of his row behind
        // empty places: row 3 gives three nulls and then him. Hero and referee have negative rows
        // and stand alone in the list.
        std::vector<rt::Object*> team(static_cast<size_t>(std::max(spot.row, 0)));
        team.push_back(&man);
        if (spot.row == Hero)
            HeroAvatarConfig::ApplyToHero(man, true, kit, 9, true, true);
        else if (spot.row == Referee)
            TeamAvatarHelper::ApplyOfficials(team, kit, TeamAvatarHelper::GetTeamCoatColor(HomeKit()).first,
                                             TeamAvatarHelper::GetTeamCoatColor(AwayKit()).first);
        else
            TeamAvatarHelper::Apply(team, kit, {}, false, {}, kit == HomeKit() ? 9 : -1, true);
        Pose(*man.Get<Common::PlayerBoneHolder>(), spot.posture, {spot.along, 0, -spot.right},
             -90 - spot.turn);
        men.emplace_back(man);
    }
}

void Moment::AddBall(Vec3 position) {
    HeroAvatarConfig::GetCompetitionBall()->Copy(*root).Place().SetPositionAndRotation(
        position, rt::Quat::Euler(20, 40, 0));
}

void Moment::Aim() {
    // Set first, as the swipe below is computed in pixels of this view.
    view = Behind({31.05f, 2.95f, -0.05f}, 10.8f, 50, view.size);
    const Vec3 ball{37.7f, 0.11f, -0.64f};
    AddBall(ball);
    Field(HomeKit(), {{Hero, WindUp, 36.7f, -0.22f, 6}, {6, Point, 45.6f, -2.65f, 22}});
    Field(AwayKit(), {{0, Keeper, 54, -0.55f, 182},
                      {4, Lunge, 44.9f, 1.45f, 190},
                      {3, Run, 49.9f, -1.75f, 168},
                      {5, Run, 48.5f, 4.2f, 150}});

    // The centre of the sector repeats the ball's place on the ground as text, so the two must be
    // changed together.
    const rt::Object& aids = rt::Template::Read(R"({"children": [
        {"name": "Sector", "components": [{"type": "SectorGrass"}, {"type": "SectorRadiusMaskController",
         "centerWorld": [37.7, 0, -0.64], "forwardYawDeg": -3, "enableOutsideRadius": true, "radiusFeather": 24}]},
        {"name": "Swipe", "components": [{"type": "SwipeStroke", "color": [1, 0.753, 0.118, 1]}]}]})",
                                                "aim")
                                 ->Copy(*root);
    const Vec3 start = view.ToPixels(ball), end = view.ToPixels({55, 1.99f, -2.91f});
    const rt::Vec2 from{start.x, start.y}, to{end.x, end.y};
    // Measured in picture widths, so that the curve keeps its shape at any size: at 1000 wide the
    // first bend lies 240 and 265 pixels from the ball.
    const rt::Vec2 bends[] = {from + rt::Vec2{0.24f, 0.265f} * view.size.x,
                              to + rt::Vec2{0.2f, -0.265f} * view.size.x};
    std::vector<rt::Vec2> swipe;
    for (int i = 0; i <= 60; ++i) {
        // A cubic Bézier curve in 61 points, from the ball to a spot 1.99 high at the goal.
        // Halfway, the ends weigh 0.125 each and the bends 0.375 each.
        const float u = static_cast<float>(i) / 60, v = 1 - u;
        swipe.push_back(from * (v * v * v) + bends[0] * (3 * v * v * u) + bends[1] * (3 * v * u * u) +
                        to * (u * u * u));
    }
    aids.GetBelow<SwipeStroke>()->SetPoints(swipe, view, true);
    aids.GetBelow<SwipeStroke>()->SetBehind(ball);
}

void Moment::Play() {
    view = Behind({22.5f, 6.2f, 0}, 13, 50, view.size);
    AddBall({37.5f, 0.11f, -1.0f});
    // Apart from the hero and the referee, the first number is a row of the team's file, so it
    // must not repeat within a team.
    Field(HomeKit(), {{Hero, WindUp, 36.9f, 0, 10},
                      {1, Ready, 29.6f, -0.9f, 0},
                      {2, Stand, 33.4f, -2.9f, 25},
                      {3, Stand, 33, 3.3f, -10},
                      {4, Run, 39.5f, -5, 40},
                      {5, Run, 42.5f, -4.4f, 60},
                      {6, Run, 48, 1, 0},
                      {7, Run, 45, 5.5f, -30},
                      {9, Point, 43, 2.4f, 10},
                      {10, Stand, 39, 5.2f, 190},
                      {Referee, Run, 39, -3.7f, 70}});
    Field(AwayKit(), {{1, Run, 36, -4.6f, 30},
                      {2, Lunge, 40.5f, 2.2f, 180},
                      {3, Lunge, 45.4f, -0.2f, 180},
                      {4, Stand, 43.4f, -6.6f, 200},
                      {5, Stand, 50, -1.6f, 170},
                      {6, Stand, 50.2f, 4, 180},
                      {7, Run, 42.6f, -2.2f, 150},
                      {8, Run, 43.5f, 6.2f, 210},
                      {9, Run, 36.6f, 4.1f, -60},
                      {10, Run, 47, -4.5f, 190},
                      {0, Keeper, 53.6f, -0.2f, 182}});
}

void Moment::CloseUp() {
    view = Behind({40.9f, 1.5f, 0.05f}, 2.5f, 46, view.size);
    Field(HomeKit(),
          {{Hero, Cheer, 44.3f, 0.05f, 186}, {2, Point, 45.2f, -0.85f, 165}, {4, Run, 45.7f, 1, 205}});
    // Runs before the opponent is added, so only the hero and his team-mates get the detailed head
    // and the smile.
    for (const auto& man : men) {
        man->Get<PlayerLODController>()->ForceChangeLOD3();
        man->Find("lod3/head_lod03")
            ->Get<rt::SkinnedMeshRenderer>()
            ->SetShapeWeight(static_cast<int>(HeadMeshParamType::smile), 90);
    }
    Field(AwayKit(), {{5, Stand, 48.5f, -0.9f, 180}});
}
