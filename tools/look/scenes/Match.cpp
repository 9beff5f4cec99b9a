#include <cmath>

#include "game/stadium/MatchPicture.h"
#include "runtime/draw/Gpu.h"
#include "runtime/draw/RenderTarget.h"
#include "tools/look/scenes/Posing.h"
#include "tools/look/scenes/Scenes.h"
#include "tools/look/scenes/WatchTeams.h"

using rt::Vec3;

StadiumLook Harwick() {
    StadiumLook look = WatchStadium();
    look.banner = "Go on, Tarrow!";
    return look;
}

static FigureLook Home(int number, int skin, HairForm hair = HairForm::Crop) {
    FigureLook look{.kit = WatchKit(0), .number = number};
    look.face = {
        .skin = inks::Skins[skin], .hair = hair, .hairInk = skin > 1 ? inks::BlackHair : inks::BrownHair};
    return look;
}
static FigureLook Away(int number, int skin, HairForm hair = HairForm::Crop) {
    FigureLook look{.kit = WatchKit(1), .number = number, .boot = inks::Chalk};
    look.face = {.skin = inks::Skins[skin], .hair = hair, .hairInk = inks::BlackHair};
    return look;
}
static FigureLook AwayKeeper() {
    FigureLook look{.kit = {.shirt = inks::Sky,
                            .second = inks::Sky,
                            .trim = inks::Night,
                            .sock = inks::Sky,
                            .cuff = inks::Night},
                    .number = 1,
                    .longSleeves = true,
                    .gloves = true,
                    .height = 1.86f};
    look.face.skin = inks::Skins[0];
    return look;
}

static FigureLook HomeKeeper() {
    FigureLook look = AwayKeeper();
    look.kit.shirt = look.kit.second = look.kit.sock = inks::Violet;
    look.kit.number = inks::Chalk;
    return look;
}
static FigureLook Referee() {
    return {.kit = {.shirt = inks::Night,
                    .second = inks::Night,
                    .shortsHem = inks::Night,
                    .sock = inks::Night,
                    .cuff = inks::Night}};
}

/// Looks towards the goal at +x: right on the picture is -z.
static rt::View Behind(Vec3 position, float pitch, float fieldOfView) {
    return {.position = position,
            .rotation = rt::Quat::Euler(pitch, 90, 0),
            .fieldOfView = fieldOfView,
            .near = 0.2f,
            .far = 220,
            .size = {720, 1280}};
}

/// Men face away from the camera at 0.
static void Place(MatchPicture& picture, const FigureLook& look, const Posture& posture, float towardsGoal,
                  float right, float turn) {
    picture.men.SetPose(picture.men.Add(look),
                        PoseOf(posture, {towardsGoal, 0, -right}, -90 - turn, look.height));
}

static void Show(rt::View (*fill)(MatchPicture&)) {
    MatchPicture picture(Harwick());
    const rt::View view = fill(picture);
    picture.TurnSun(view);
    picture.Draw(view, rt::Gpu::Current()->Screen());
}

void AddTeams(MatchPicture& picture) {
    for (int team = 0; team < 2; ++team)
        for (int number = 1; number <= 11; ++number) {
            const int skin = (number * 7 + team) % 4;
            const auto hair = static_cast<HairForm>(1 + (number + team * 3) % 4);
            picture.men.Add(team == 0     ? number == 1 ? HomeKeeper() : Home(number, skin, hair)
                                : number == 1 ? AwayKeeper()
                                          : Away(number, skin, hair));
        }
    for (int official = 0; official < 3; ++official) picture.men.Add(Referee());
}

rt::View FillPitch(MatchPicture& picture) {
    const rt::View view = Behind({31, 2.95f, 0}, 9, 50);
    picture.ball = {37.7f, 0.11f, 0.5f};
    picture.ballRotation = rt::Quat::Euler(20, 40, 0);
    return view;
}

rt::View FillAim(MatchPicture& picture) {
    const rt::View view = Behind({31.05f, 2.95f, -0.05f}, 10.8f, 50);
    picture.ball = {37.7f, 0.11f, -0.64f};
    picture.ballRotation = rt::Quat::Euler(20, 40, 0);
    FigureLook hero = Home(9, 1, HairForm::Curls);
    hero.name = "Tarrow";
    hero.boot = inks::Sun;
    Place(picture, hero, postures::WindUp, 36.7f, -0.22f, 6);
    Place(picture, Home(7, 3), postures::Point, 45.6f, -2.65f, 22);
    Place(picture, AwayKeeper(), postures::Keeper, 54, -0.55f, 182);
    Place(picture, Away(5, 2, HairForm::Curls), postures::Lunge, 44.9f, 1.45f, 190);
    Place(picture, Away(4, 1), postures::Run, 49.9f, -1.75f, 168);
    Place(picture, Away(6, 0), postures::Run, 48.5f, 4.2f, 150);
    picture.aim = AimSector{.from = picture.ball, .angle = -3};
    const Vec3 from = view.ToPixels(picture.ball), to = view.ToPixels({55, 1.99f, -2.91f});
    const rt::Vec2 bends[] = {
        {from.x, from.y}, {from.x + 174, from.y + 191}, {to.x + 145, to.y - 191}, {to.x, to.y}};
    for (int i = 0; i <= 60; ++i) {
        const float u = static_cast<float>(i) / 60 * 0.955f, v = 1 - u;
        picture.swipe.push_back(bends[0] * (v * v * v) + bends[1] * (3 * v * v * u) +
                                bends[2] * (3 * v * u * u) + bends[3] * (u * u * u));
    }
    picture.aimRing = rt::Vec2{to.x, to.y};
    return view;
}

rt::View FillPlay(MatchPicture& picture) {
    const rt::View view = Behind({22.5f, 6.2f, 0}, 13, 50);
    picture.ball = {37.5f, 0.11f, -1.0f};
    const struct {
        float along, right, turn;
        const Posture& posture;
    } mates[] = {{36.9f, 0.0f, 10, postures::WindUp}, {29.6f, -0.9f, 0, postures::Ready},
                 {33.4f, -2.9f, 25, postures::Stand}, {33.0f, 3.3f, -10, postures::Stand},
                 {39.5f, -5.0f, 40, postures::Run},   {42.5f, -4.4f, 60, postures::Run},
                 {48.0f, 1.0f, 0, postures::Run},     {45.0f, 5.5f, -30, postures::Run},
                 {43.0f, 2.4f, 10, postures::Point},  {39.0f, 5.2f, 190, postures::Stand}};
    const struct {
        float along, right, turn;
        const Posture& posture;
    } rivals[] = {{36.0f, -4.6f, 30, postures::Run},    {40.5f, 2.2f, 180, postures::Lunge},
                  {45.4f, -0.2f, 180, postures::Lunge}, {43.4f, -6.6f, 200, postures::Stand},
                  {50.0f, -1.6f, 170, postures::Stand}, {50.2f, 4.0f, 180, postures::Stand},
                  {42.6f, -2.2f, 150, postures::Run},   {43.5f, 6.2f, 210, postures::Run},
                  {36.6f, 4.1f, -60, postures::Run},    {47.0f, -4.5f, 190, postures::Run}};
    int number = 2;
    for (const auto& [along, right, turn, posture] : mates)
        Place(picture, Home(number, number % 4, static_cast<HairForm>(1 + number % 3)), posture, along, right,
              turn),
            ++number;
    for (const auto& [along, right, turn, posture] : rivals)
        Place(picture, Away(number, number % 4, static_cast<HairForm>(1 + number % 4)), posture, along, right,
              turn),
            ++number;
    Place(picture, AwayKeeper(), postures::Keeper, 53.6f, -0.2f, 182);
    Place(picture, Referee(), postures::Run, 39.0f, -3.7f, 70);
    return view;
}

rt::View FillCloseUp(MatchPicture& picture) {
    const rt::View view = Behind({40.9f, 1.5f, 0.05f}, 2.5f, 46);
    const auto glad = [](FigureLook look, float mouth) {
        look.face.glad = 1;
        look.face.mouth = mouth;
        return look;
    };
    FigureLook hero = glad(Home(9, 1), 0.5f), friendOnLeft = glad(Home(7, 3, HairForm::Curls), 0.4f);
    hero.boot = inks::Sun;
    friendOnLeft.face.beard = true;
    Place(picture, hero, postures::Cheer, 44.3f, 0.05f, 186);
    Place(picture, friendOnLeft, postures::Point, 45.2f, -0.85f, 165);
    Place(picture, glad(Home(4, 0, HairForm::Quiff), 0.3f), postures::Run, 45.7f, 1.0f, 205);
    Place(picture, Away(6, 2, HairForm::Long), postures::Stand, 48.5f, -0.9f, 180);
    picture.ballIsVisible = false;
    return view;
}

void DrawCloseUp() {
    Show(FillCloseUp);
}
void DrawPitchScene() {
    Show(FillPitch);
}
void DrawAim() {
    Show(FillAim);
}
void DrawPlay() {
    Show(FillPlay);
}
void DrawWeather() {
    rt::RenderTarget& screen = rt::Gpu::Current()->Screen();
    rt::Batch batch;
    const Weather days[] = {Weather::Cloud, Weather::Night, Weather::Rain, Weather::Snow};
    for (int i = 0; i < 4; ++i) {
        StadiumLook look = StadiumLook::For(i % 2 ? inks::Sky : inks::Flare, days[i]);
        look.boards = Harwick().boards;
        MatchPicture picture(look);
        const rt::View view = FillPlay(picture);
        picture.TurnSun(view);
        rt::RenderTarget quarter(720, 1280);
        picture.seconds = 1;
        picture.Draw(view, quarter);
        batch.Quad(quarter.Picture().get(),
                   {static_cast<float>(i % 2) * 360, static_cast<float>(1 - i / 2) * 640, 360, 640});
        batch.Draw(screen);
    }
}
void DrawEngine() {
    Show(FillEngine);
}
