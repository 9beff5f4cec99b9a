/*
 * Photographs the stadiums from fixed places and puts the pictures on a contact sheet. Each
 * picture needs a Stage, built for one ground, climate and pair of teams, which StartLevel makes
 * ready before the first Take. The words given to DrawGrounds choose between a wide tour, one
 * ground from many cameras, and a comparison of the grounds. A StagedGame is created before the
 * stages and outlives them.
 */
#include "tools/look/scenes/Grounds.h"

#include <algorithm>

#include "game/gamedata/career/Weather.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "game/stadium/stands/Crowd.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/Template.h"
#include "tools/look/scenes/ContactSheet.h"
#include "tools/look/scenes/Stage.h"

namespace {

// The first five belong to the grounds of the same index in GroundNames, so both lists must keep
// their order. The last two serve DrawAllWeather, which counts through seven.
constexpr const char* Hosts[] = {"Club_Youth_Team",
                                 "Club_EnglishA_HarwickTown",
                                 "Club_EnglishA_SaltmereAthletic",
                                 "Club_EnglishA_WexholtRovers",
                                 "Club_SpanishA_Costabrea",
                                 "Club_SpanishA_Aldavera",
                                 "Club_EnglishA_ThornmereUnited"};

void StartLevel(Stage& stage) {
    // The boards are refreshed before the wait, so that they have settled in the first picture.
    for (AdBoardEffect* boards : stage.Ground().FindRoot("AD_2")->AllBelow<AdBoardEffect>())
        boards->Refresh();
    stage.Wait(3);
}

rt::View PlayView(rt::Vec2 size) {
    // Looks down by about 13 degrees, as 6.2 / 26.9 is 0.23; Moment::Play uses the same view.
    return Towards({22.5f, 6.2f, 0}, {49.4f, 0, 0}, 50, size);
}

rt::Image DrawFromEverywhere(const Stage::Match& staged) {
    Stage stage(staged);
    StartLevel(stage);
    ContactSheet sheet;
    constexpr rt::Vec2 window{547, 972}, small{270, 480};
    sheet.Add(*stage.Take(Towards({31, 2.95f, 0}, {46.5f, 0, 0}, 50, window)));
    sheet.Add(*stage.Take(Towards({24, 8, 22}, {42, 3, 10}, 50, window)));
    sheet.Add(*stage.Take(Towards({-80, 10, 0}, {-44, 3, 0}, 40, window)));   // behind the own keeper
    // Comes after the three calm views, since the crowd goes on celebrating in what follows.
    Crowd::Instance()->ActiveCelebration(true, false);
    stage.Wait(1);
    sheet.Add(*stage.Take(Towards({44, 1.5f, 2}, {60, 2.5f, 8}, 46, window)));

    // The replay cameras are read from the match scene's template without opening it. If it lacks
    // them, the sheet ends with the four views so far.
    const auto match = rt::Template::Load("Scenes/UI/InGame");
    const rt::Object* first = match ? match->Tree().FindBelow("Goal_Left") : nullptr;
    if (!first) return sheet.Finish();
    for (const rt::Object* camera : first->Parent()->Children()) {
        const bool isOwn = camera->Name().ends_with("_Own");   // at the other goal
        // Goal_Left has to come first among its siblings: its new row keeps pictures 480 high out
        // of the row of those 972 high. The cameras of the other goal get a row of their own.
        if (camera == first || camera->Name() == "Goal_Left_Own") sheet.NextRow();
        // Only place and field of view are the camera's own; the direction is set here, to the
        // middle of the goal line.
        sheet.Add(*stage.Take(Towards(camera->Place().LocalPosition(), {isOwn ? -52.f : 52.f, 1, 0},
                                      camera->Get<rt::Camera>()->fieldOfView, small)));
    }
    return sheet.Finish();
}

/// As far to the sides as a match shows: from the middle, from both wings, and along a goal line.
rt::Image DrawWide() {
    constexpr rt::Vec2 window{768, 320};   // 21:9
    ContactSheet sheet;
    for (size_t place = 0; place < std::size(GroundNames); ++place) {
        Stage stage({.ground = GroundNames[place], .hosts = Hosts[place]});
        StartLevel(stage);
        if (place > 0) sheet.NextRow();
        // The first entry gives the list its type, so the others can do without it. A ground fills
        // one row of six, which is 6 * (768 + 4) = 4632 wide.
        for (const auto& [eye, target] : {std::pair{rt::Vec3{22.5f, 6.2f, 0}, rt::Vec3{49.4f, 0, 0}},
                                          {{24, 6, 27}, {52, 0, 4}},
                                          {{24, 6, -27}, {52, 0, -4}},
                                          {{46, 4, -34}, {50, 0, 0}},
                                          {{56, 6, 47}, {44, 0, 4}},    // a corner
                                          {{64, 4, 22}, {50, 0, 4}}})   // from among the fans
            sheet.Add(*stage.Take(Towards(eye, target, 50, window)));
    }
    return sheet.Finish();
}

}   // namespace

rt::Image DrawGrounds(const std::vector<std::string>& words) {
    const StagedGame game;
    if (!words.empty() && words[0] == "wide") return DrawWide();
    if (!words.empty()) {
        // Compares text, as words[0] is a string. A name that is not in the list gives place 5,
        // which still has a host, and goes to the stage as it stands.
        const size_t place = std::ranges::find(GroundNames, words[0]) - GroundNames;
        Stage::Match match{
            .ground = words[0], .climate = words.size() > 1 ? std::stoi(words[1]) : 1, .hosts = Hosts[place]};
        // National hosts get a national team as guests, unless a fourth word names others.
        if (words.size() > 2)
            match.hosts = words[2],
            match.guests = match.hosts.starts_with("National") ? "National_Brazil" : match.guests;
        if (words.size() > 3) match.guests = words[3];
        return DrawFromEverywhere(match);
    }
    ContactSheet sheet;
    // Held back for the second row, because the pictures of a row must be equally high. Both kinds
    // are 405 wide, so each ground keeps its column.
    std::vector<std::shared_ptr<rt::RenderTarget>> across;
    for (size_t place = 0; place < std::size(GroundNames); ++place) {
        Stage stage({.ground = GroundNames[place], .hosts = Hosts[place]});
        StartLevel(stage);
        sheet.Add(*stage.Take(PlayView({405, 720})));
        across.push_back(stage.Take(Towards({0, 9, -25}, {55, 7, 18}, 45, {405, 300})));
    }
    sheet.NextRow();
    for (const auto& picture : across) sheet.Add(*picture);
    return sheet.Finish();
}

rt::Image DrawAllWeather() {
    const StagedGame game;
    ContactSheet sheet;
    for (int climate = 1; climate <= PZ::GameData::weatherCount; ++climate) {
        // Climates 1, 2 and 3 take s3, s1_new and s2, and so on in turn; the training ground and
        // the beach do not appear.
        Stage stage({.ground = GroundNames[1 + climate % 3],
                     .climate = climate,
                     .grass = 1 + climate % 3,
                     .hosts = Hosts[climate % 7]});
        StartLevel(stage);
        sheet.Add(*stage.Take(PlayView({405, 720})));
        // Four in the first row, the rest below.
        if (climate == 4) sheet.NextRow();
    }
    return sheet.Finish();
}
