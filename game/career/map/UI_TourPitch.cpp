/*
 * Builds one pitch of the career map from level data, fills it with a season and keeps it moving
 * on screen. InitLawn picks the plans, InitPoints stores the route and InitSundries stores the
 * lent props, so all three come before RefreshSeason, which uses what they set. The route is a
 * chain of curves in PointPos: a match point, then two handles, then the next point. RefreshSeason
 * also sets reachedY, by which UpdateVisibility may hide decorations further up. Clouds drift in
 * Update, and TourPitchWire shifts its own box as the view moves.
 */
#include "game/career/map/UI_TourPitch.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/Colors.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Random.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Registry.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Canvas.h"

namespace {

bool IsAmong(std::string_view name, std::initializer_list<std::string_view> names) {
    return std::ranges::count(names, name) > 0;
}

// Tries the basic atlas first and the extra one only when it is ready. Null is therefore a normal
// result, and InitLawn goes on to its substitutes.
std::shared_ptr<rt::Sprite> LawnSprite(const std::string& lawn) {
    auto& resources = Common::ResourcesManager::Instance();
    if (auto sprite = resources.GetSprite(PZ::Const::SpriteAtlasLevelTour, lawn)) return sprite;
    return PZ::UI_LevelTour::Shared().LevelTourExtraReady
               ? resources.GetSprite(PZ::Const::SpriteAtlasLevelTourExtra, lawn)
               : nullptr;
}

/// What a decoration is called while the map is dressed for a feast; empty: it is taken away.
std::string FeastName(std::string name, int activity) {
    if (activity < 1) return name.starts_with("activity") ? "" : name;
    if (IsAmong(name,
                {"sundries04", "sundries05", "sundries06", "sundries07", "sundries25", "sundries26",
                 "sundries31", "sundries32", "sundries33", "weeder1", "weeder2.1", "weeder2.2", "weeder2.3"}))
        return "";
    // With activity 3, ball2 becomes activity_ball2_3, while activity_6 in the next list becomes
    // activity_6_3. A name on none of the lists stays as it is.
    if (IsAmong(name, {"ball2", "ball4", "ball5", "cone_y4", "cone_y5"}))
        return rt::Format("activity_{0}_{1}", name, activity);
    if (IsAmong(name, {"activity_6", "activity_7", "activity_8", "activity_13", "activity_14", "activity_17",
                       "activity_18", "activity_19", "activity_24", "activity_25", "activity_28",
                       "activity_29", "activity_30"}))
        return rt::Format("{0}_{1}", name, activity);
    return name;
}

float Overlap(const rt::Rect& a, const rt::Rect& b) {
    const float width = std::min(a.Right(), b.Right()) - std::max(a.x, b.x),
                height = std::min(a.Top(), b.Top()) - std::max(a.y, b.y);
    // Each side is cut off at 0 before they are multiplied: for rectangles apart in both
    // directions, two negative sides would make a positive area.
    return std::max(width, 0.f) * std::max(height, 0.f);
}

}   // namespace

void UI_TourPitch::Props::Describe(rt::Fields<Props>& saved) {
    saved("sprinkler", &Props::sprinkler);
    saved("suit", &Props::suit);
    saved("trophies", &Props::trophies);
    saved("flag", &Props::flag);
    saved("chestParticle", &Props::chestParticle);
}

void UI_TourPitch::Describe(rt::Fields<UI_TourPitch>& saved) {
    saved("Pitch", &UI_TourPitch::Pitch);
    saved("markings", &UI_TourPitch::markings);
    saved("lawnAbove", &UI_TourPitch::lawnAbove);
    saved("linesFinished", &UI_TourPitch::linesFinished);
    saved("lines", &UI_TourPitch::lines);
    saved("seasonText", &UI_TourPitch::seasonText);
    saved("sundriesLayer", &UI_TourPitch::sundriesLayer);
    saved("pointLayer", &UI_TourPitch::pointLayer);
    saved("snow", &UI_TourPitch::snow);
    saved("lightWindow", &UI_TourPitch::lightWindow);   // on no template
    saved("coldFireworks", &UI_TourPitch::coldFireworks);
    saved("fireworks", &UI_TourPitch::fireworks);
    saved("clubInks", &UI_TourPitch::clubInks);
    saved("otherInks", &UI_TourPitch::otherInks);
    saved("gateX", &UI_TourPitch::gateX);
    saved("awardY", &UI_TourPitch::awardY);
}

rt::Vec2 UI_TourPitch::PointLerp2Center(rt::Vec2 place) {
    // Only x changes, so heights read straight from PointPos stay valid. x is held within 558 and
    // scaled by 428/558: both 558 and 700 become 428, and 279 becomes 214. Places outside the band
    // of heights keep their x.
    if (!PZ::ABTest::TourWidthExpand() || place.y < -1470 || place.y > 1670) return place;
    return {std::clamp(place.x, -558.f, 558.f) * (1 - 130.f / 558), place.y};
}

float UI_TourPitch::SundryScale(float scale) {
    return PZ::ABTest::TourWidthExpand() ? scale * 0.8f : scale;
}

// --- Building

void UI_TourPitch::InitLawn(int pitchIndex, std::string lawn, const std::string& pitchName, int button,
                            int route) {
    static const std::map<std::string, int> buttonDict = {{"22", 2}, {"23", 3}, {"24", 4}, {"26", 5}};
    const int activity = PZ::ABTest::LevelTourActivity();
    // Pitches 15 and 16 keep their plain decorations during a feast, yet the lights and wires at
    // the end of this method follow the real activity there too.
    levelTourActivity = IsAmong(pitchName, {"15", "16"}) ? 0 : activity;
    // Once the button plan is on, the caller's button is ignored: pitch 24 gets 4, and a pitch
    // that is not in the table gets 0.
    buttonPlan = PZ::ABTest::LevelButtonPlan() < 1 ? button
                 : buttonDict.contains(pitchName)  ? buttonDict.at(pitchName)
                                                   : 0;
    routePlan = route < 0 ? 1 : route;

    // Has to come before the later tests of the name: the first pitch thereby also escapes the
    // hard court colour.
    if (lawn == "grass03_bg" && pitchIndex == 0) lawn = "grass01_bg";
    auto sprite = LawnSprite(lawn);
    // Substitutes for lawns that gave no sprite, for instance because the extra atlas is not
    // ready. For the other names, or if these fail too, grass02_bg is the last resort.
    if (!sprite && IsAmong(lawn, {"grass13_bg", "grass14_bg"})) sprite = LawnSprite("grass05_bg");
    if (!sprite && IsAmong(lawn, {"grass10_bg", "grass19_bg"})) sprite = LawnSprite("grass23_bg");
    Pitch->SetSprite(sprite ? sprite : LawnSprite("grass02_bg"));
    Pitch->lightColor = {0, 0, 0, 0};
    if (lawn == "grass03_bg") markings->hardCourt = rt::Color::Hex(0x0073FF);
    RefreshRoutePlan(lawn);

    for (const auto& [name, isShown] :
         {std::pair{"Lights", activity == 3}, {"Lights2", activity == 2}, {"Wires", activity < 1}})
        if (rt::Object* dressing = Owner().Find(name)) dressing->SetActive(isShown);
}

/// The usual plan keeps the inks of the template.
void UI_TourPitch::RefreshRoutePlan(const std::string& lawn) {
    if (routePlan != 1) {
        const bool isPale = lawn == "grass19_bg";
        lines->SetColor(Common::Util::HexToColor(isPale ? 0xAFAC9FC8 : 0xFFFFFFC8));
        linesFinished->SetColor(Common::Util::HexToColor(isPale ? 0x49E312C8 : 0x00FF00C8));
    }
    // Comes last, so that black wins in every route plan. The finished part of the route keeps its
    // colour.
    if (lawn == "grass33_bg") lines->SetColor({0, 0, 0, 1});
}

void UI_TourPitch::InitPoints(std::vector<rt::Vec2> positions) {
    const auto origin = Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/UI/Views/TourPoint");
    PointPos = std::move(positions);
    // Each third entry is a match point and the two after it are handles: 7 positions give points
    // at 0, 3 and 6. Without the prefab no points are made, and RefreshSeason then stops early.
    for (size_t index = 0; origin && index < PointPos.size(); index += 3) {
        rt::Object& point = origin->Copy(pointLayer->Owner());
        point.SetAsFirstSibling();   // earlier matches lie on top
        points.emplace_back(point.Get<UI_TourPoint>());
    }
}

void UI_TourPitch::InitSundries(const PZLevel::TourPitchData& data, const Props& lent) {
    props = lent;
    // The list is emptied before its objects are destroyed, so it holds no dead ones when the new
    // ones are added.
    for (const auto& sundry : std::exchange(sundries, {})) sundry->DestroyNow();
    trophies.clear();
    ui::Show(lightWindow, PZ::UI_LevelTour::Shared().LevelTourExtraReady);
    if (!data.Sundries()) return;

    for (const PZLevel::Sundries* sundry : *data.Sundries()) {
        if (!sundry->Name() || !sundry->Position()) continue;
        const std::string name = sundry->Name()->str();
        const rt::Vec2 listed{sundry->Position()->X(), sundry->Position()->Y()},
            place = PointLerp2Center(listed);
        const float scale = SundryScale(sundry->Scale());
        if (name == "sprinkler") {
            // Sprinklers take the listed place and scale 1; neither the narrowing nor the scale in
            // the data applies to them.
            PlaceSundry(*props.sprinkler, listed, 1).Place().SetLocalEuler({0, 0, sundry->Angle()});
        } else if (name == "suit" || name == "suit_national") {
            auto& stand = name == "suit" ? suit : suitNational;
            // One stand of each kind: a second entry of the same name finds the slot filled and
            // adds nothing.
            if (!stand) stand = PlaceHonour(*props.suit, place, scale);
        } else if (name.starts_with("trophy_")) {
            PlaceTrophy(name, place, scale);
        } else if (name != "ad" && !PointPos.empty() && listed.y < PointPos.back().y) {
            // Decorations end below the last entry of the route. With PointPos empty none is
            // placed, which is why InitPoints has to run before this.
            PlaceDecoration(name, place, scale, sundry->Angle());
        }
    }
}

// The copy joins sundries, through which UpdateVisibility shows and hides it and the next
// InitSundries destroys it. It is switched on here, whatever the state of its origin.
rt::Object& UI_TourPitch::PlaceSundry(const rt::Object& origin, rt::Vec2 place, float scale) {
    rt::Object& placed = origin.Copy(sundriesLayer->Owner());
    placed.SetName(origin.Name());
    placed.SetActive(true);
    placed.Place().SetLocalScale({scale, scale, 1});
    rt::UiBox::Of(placed).SetAnchoredPosition(place);
    return *sundries.emplace_back(placed);
}

/// They come with the pack "leveltour".
void UI_TourPitch::PlaceDecoration(const std::string& name, rt::Vec2 place, float scale, float angle) {
    const std::string shown = FeastName(name, levelTourActivity);
    if (shown.empty() || !PZ::UI_LevelTour::Shared().LevelTourExtraReady) return;
    auto& resources = Common::ResourcesManager::Instance();
    auto sprite = resources.GetSprite(PZ::Const::SpriteAtlasLevelTourExtra, shown);
    // A feast may lack its own picture of a thing. Then the plain picture is used, though the
    // object still bears the feast's name.
    if (!sprite) sprite = resources.GetSprite(PZ::Const::SpriteAtlasLevelTourExtra, name);
    if (!sprite) return;

    rt::Object& placed = *sundries.emplace_back(rt::Object::Create(shown, sundriesLayer->Owner()));
    placed.Add<rt::UiBox>().SetAnchoredPosition(place);
    placed.Place().SetLocalScale(rt::Vec3{scale, scale, 1} * (name == "eu_cs_ball0" ? 1.7f : 1));
    placed.Place().SetLocalEuler({0, 0, angle});
    auto& image = placed.Add<rt::UiImage>();
    image.SetSprite(sprite);
    image.SetNativeSize();
    // Otherwise the decoration could catch touches meant for what lies behind it.
    image.takesRays = false;
}

void UI_TourPitch::InitUAV(const PZLevel::TourPitchData& data) {
    // Both the flag and a place are needed; with either missing, drone is left as it was.
    if (!data.HasUAV() || !data.UAVPos()) return;
    drone = Drone{{data.UAVPos()->X(), data.UAVPos()->Y()},
                  {data.UAVGo0(), data.UAVGo1()},
                  {data.UAVReturn0(), data.UAVReturn1()},
                  data.UAVAngle()};
}

// --- The season

UI_TourPoint* UI_TourPitch::GetPoint(int index) const {
    return index >= 0 && index < PointCount() ? points[static_cast<size_t>(index)].Get() : nullptr;
}

float UI_TourPitch::PointY(int index) const {
    // An index outside the route gives the height of its nearest end: with 10 points, -1 reads
    // point 0 and 12 reads point 9, which is entry 27.
    return points.empty() ? 0 : PointPos[static_cast<size_t>(std::clamp(index, 0, PointCount() - 1)) * 3].y;
}

/// Of the club that he had, or has, in that season.
void UI_TourPitch::PrintInClubInks() {
    constexpr float share = 0.24f;      // in the grass, which stays green
    constexpr float contrast = 0.75f;   // of the bands: they would flash when the map flies by
    const PZ::GameData::Club* club = PZ::GameData::GetSeasonClub(SeasonId, false);
    if (!club) return;
    const Ink ink = UI_ClubSide::InkOf(*club);
    markings->grassColor = Lerp(inks::Pitch.color, ink.color, share);
    // The bands go three quarters of the way from the new grass to the tinted shade, so grassColor
    // has to be set first.
    markings->bandColor = Lerp(markings->grassColor, Lerp(inks::Pitch.shade, ink.shade, share), contrast);
    lawnAbove->grassColor = markings->grassColor;
    lawnAbove->bandColor = markings->bandColor;
    const rt::Color second = TeamAvatarHelper::GetTeamFlagColor(club->AvatarId).second;
    for (const auto& part : clubInks) part->SetColor(ink.color);
    // If both colours of the club are the same, these parts would not stand out from the first
    // ones, so they turn to chalk.
    for (const auto& part : otherInks) part->SetColor(second == ink.color ? inks::Chalk.color : second);
}

void UI_TourPitch::RefreshSeason(int seasonId, bool isLast) {
    SeasonId = seasonId;
    seasonText->SetParam({seasonId});
    PrintInClubInks();
    ui::Show(lawnAbove, isLast);
    const std::vector<const PZ::GameData::Scene*> scenes = PZ::GameData::GetScenesBySeason(seasonId);
    while (points.size() > scenes.size()) {   // a route with more points than a season has matches
        points.back()->Owner().DestroyNow();
        points.pop_back();
    }
    // Past this line there are at least as many scenes as points, so scenes[0] and scenes[at]
    // exist. DrawRoute relies on it too, as it needs at least one point.
    if (points.empty()) return;

    // Progress outside the season is held at its ends. With a first Id of 41 and 10 points,
    // progress 45 gives 4, 30 gives 0 and 60 gives 9.
    const int current = std::clamp(GameProgress::Progress() - scenes[0]->Id, 0, PointCount() - 1);
    reachedY = PointY(0);
    for (int index = 0; index < PointCount(); ++index) {
        const auto at = static_cast<size_t>(index);
        rt::UiBox::Of(points[at]->Owner()).SetAnchoredPosition(PointLerp2Center(PointPos[at * 3]));
        points[at]->RefreshScene(scenes[at]->Id, *props.flag, *props.chestParticle, buttonPlan);
        if (points[at]->Shown() == UI_TourPoint::State::Current) PlantFlag(at);
        // The route may bend downwards, so the highest point up to the current one counts.
        if (index <= current) reachedY = std::max(*reachedY, PointY(index));
    }
    // At the last point the limit is lifted, and plan 1 then lets decorations at any height pass.
    if (current == PointCount() - 1) reachedY.reset();
    // The clamped index is the last point both during the last match and after it. The raw
    // progress tells the two apart.
    DrawRoute(current, GameProgress::RawProgress() > scenes.back()->Id);
    RefreshSuit(false);
    RefreshTrophy();
    ArrangeHonours();
}

/// Below all other points, so that it hides none, and where they and the season's name hide least of it.
void UI_TourPitch::PlantFlag(size_t at) {
    constexpr float outermost = 400;   // the entries begin there
    points[at]->Owner().SetAsFirstSibling();
    const rt::UiBox& name = rt::UiBox::Of(seasonText->Owner());
    // Everything beyond 400 on either side counts as taken, so a stand that reaches out there is
    // charged for it as for a covered point.
    std::vector<rt::Rect> before{{outermost, -4000, 4000, 8000}, {-outermost - 4000, -4000, 4000, 8000}};
    const auto take = [&before](rt::Vec2 middle, rt::Vec2 size) {
        before.push_back({middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y});
    };
    take(name.AnchoredPosition(), {name.Size().x, 150});
    // Places come from PointPos and not from the boxes, because RefreshSeason calls this in the
    // middle of its loop, when the later points are not yet placed.
    for (size_t other = 0; other < points.size(); ++other)
        if (other != at) take(PointLerp2Center(PointPos[other * 3]), {148, 128});
    const rt::Vec2 here = PointLerp2Center(PointPos[at * 3]);
    const auto hidden = [&](const UI_TourPointFlag::Stand& stand) {
        float area = 0;
        for (rt::Rect part : UI_TourPointFlag::CoveredAt(stand)) {
            part.x += here.x;
            part.y += here.y;
            for (const rt::Rect& thing : before) area += Overlap(part, thing);
        }
        return area;
    };
    // On a tie the first of the stands wins, so their order is an order of preference.
    props.flag->StandAt(*std::ranges::min_element(UI_TourPointFlag::stands, {}, hidden));
}

/// It comes in at the lower edge and leaves at the upper one, so that all seasons make one way.
void UI_TourPitch::DrawRoute(int current, bool isOver) {
    std::vector<rt::Vec2> chain;
    // For n points the chain takes 3n - 2 entries, ending on a point and not on a handle: 10
    // points give 28. With no points the subtraction would wrap round to a huge number.
    for (size_t at = 0; at < points.size() * 3 - 2; ++at) chain.push_back(PointLerp2Center(PointPos[at]));
    const rt::Vec2 first = chain.front(), last = chain.back(), gate{gateX, Height() / 2};
    // Half the gap between each edge and the point nearest to it. With gate.y 1000 and first.y
    // -800, in is 100, and the handles of the entry curve lie at -900 and about -833. The handles
    // next to the edges stand at gate.x, so the road crosses both edges upright.
    const float in = (first.y + gate.y) / 2, out = (gate.y - last.y) / 2;
    chain.insert(chain.begin(),
                 {{gate.x, -gate.y}, {gate.x, in - gate.y}, {(gate.x + first.x) / 2, first.y - in / 3}});
    chain.insert(chain.end(), {last + rt::Vec2{-out / 3, out}, gate - rt::Vec2{0, out}, gate});
    // Keeps the last curve as UI_RoadEnd::DrawRoad expects it, with heights counted from the upper
    // edge: the gate gets y 0 and what lies below it is negative.
    for (size_t at = 0; at < wayOut.size(); ++at)
        wayOut[at] = chain[chain.size() - wayOut.size() + at] - rt::Vec2{0, gate.y};

    // The entry curve put 3 entries in front, so point 4 is now entry 15. Both parts include the
    // split entry, or a gap would open between them. Once the season is over the split is the
    // gate, and only that single entry is left for the part ahead.
    const auto split = isOver ? chain.end() - 1 : chain.begin() + (current + 1) * 3;
    const bool isBrushed = routePlan == 1;
    linesFinished->Draw({chain.begin(), split + 1}, isBrushed ? UI_Route::Look::Brush : UI_Route::Look::Plain,
                        isBrushed ? 14 : 7);
    lines->Draw({split, chain.end()}, isBrushed ? UI_Route::Look::Dashes : UI_Route::Look::Plain, 14);
}

// --- While it is shown

bool UI_TourPitch::PassesVisibilityPlan(const rt::Object& sundry) const {
    // Stands are exempt from both the test for room and the plan.
    if (sundry.Get<UI_TourStand>()) return true;
    const rt::UiBox& box = rt::UiBox::Of(sundry);
    if (!room.IsFree({box.AnchoredPosition().x - 30, box.AnchoredPosition().y - 30, 60, 60})) return false;
    const int plan = PZ::ABTest::LevelTourVisibilityPlan();
    if (plan == 0) return true;
    // Under plan 1 a decoration shows up to a twentieth of the screen's height above reachedY: 500
    // and a screen of 2000 give a limit of 600. Plans other than 0 and 1 hide it.
    return plan == 1 && (!reachedY || rt::UiBox::Of(sundry).AnchoredPosition().y <
                                          *reachedY + 0.05f * rt::Canvas::ScreenSize().y);
}

void UI_TourPitch::UpdateVisibility() {
    constexpr float margin = 150, flagHeight = 150;
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    // The screen's lower and upper edge in the layer's own units, widened so that things are
    // switched on before they come into view.
    const float low = pointLayer->PixelToLocal({}).y - margin,
                high = pointLayer->PixelToLocal(screen).y + margin;
    const auto isNear = [&](const rt::Object& object) {
        const float y = rt::UiBox::Of(object).AnchoredPosition().y;
        // The lower limit drops by another flagHeight, since a thing that rises above its place
        // can still be seen when the place itself has left the screen.
        return y > low - flagHeight && y < high;
    };
    for (const auto& sundry : sundries) sundry->SetActive(isNear(*sundry) && PassesVisibilityPlan(*sundry));
    for (const auto& point : points) point->Owner().SetActive(isNear(point->Owner()));
    TryPlayPendingTrophyDrop();
}

void UI_TourPitch::Enabled() {
    ui::Show(snow, PZ::ABTest::LevelTourActivity() == 2 && PZ::UI_LevelTour::Shared().LevelTourExtraReady);
    // Clouds are made once and kept, while the snow above is decided anew each time.
    if (!clouds.empty()) return;
    const auto origin =
        Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/UI/Views/CloudShadow");
    // The first clouds are spread over the whole width. Later they enter from the left, as Update
    // sends them.
    rt::Random chance(static_cast<uint64_t>(Owner().Id()));
    while (origin && clouds.size() < 3)
        RandCloud(clouds.emplace_back(CloudInstance{rt::UiBox::Of(origin->Copy(Owner())), 0}),
                  chance.Float(-Edge(), Edge()));
}

/// Of the window, from the pitch's middle.
float UI_TourPitch::Edge() const {
    return std::max(621.f, rt::UiBox::Of(Owner()).Size().x / 2);
}

/// With chance of its own: how long the map was shown must not change a match.
void UI_TourPitch::RandCloud(CloudInstance& cloud, float x) const {
    // The Id in the seed lets clouds that start in the same frame differ in speed and height.
    rt::Random chance(static_cast<uint64_t>(rt::Clock::Frame() * 31 + cloud.obj->Owner().Id()));
    // The number drawn is a divisor, so a larger one means a slower cloud: 20 gives 130 units a
    // second and 40 gives 65.
    cloud.speed = static_cast<float>(2600 / chance.Int(20, 60));
    cloud.obj->SetAnchoredPosition({x, chance.Float(0, Height())});
}

void UI_TourPitch::Update() {
    for (CloudInstance& cloud : clouds) {
        const rt::Vec2 place =
            cloud.obj->AnchoredPosition() + rt::Vec2{cloud.speed * rt::Clock::DeltaTime(), 0};
        cloud.obj->SetAnchoredPosition(place);
        // A cloud starts again only when it has wholly passed the right edge. With the least Edge
        // of 621 it returns at -1300, out of sight on the left.
        if (place.x >= cloud.obj->Size().x / 2 + Edge()) RandCloud(cloud, -679 - Edge());
    }
}

void UI_TourPitch::PlayEffects() {
    if (!PZ::ABTest::EffectTourpitch()) return;
    // The sparklers start together, the fireworks 0.4 seconds apart: the third goes off 0.8
    // seconds after the first.
    for (const auto& sparkler : coldFireworks) sparkler->Play();
    StartCoroutine(PlayFireworks());
}

rt::Routine UI_TourPitch::PlayFireworks() {
    for (const auto& firework : fireworks) {
        firework->Play();
        co_await rt::Seconds(0.4f);
    }
}

void TourPitchWire::Describe(rt::Fields<TourPitchWire>& saved) {
    saved("range", &TourPitchWire::range);
}

void TourPitchWire::LateUpdate() {
    rt::UiBox& box = rt::UiBox::Of(Owner());
    const rt::UiBox& pitch = *box.ParentBox();
    // The second value is the height on the pitch that lies at the middle of the screen. At the
    // upper edge of the pitch the box is at its origin, at the pitch's middle it is raised by
    // range, and at the lower edge by twice that.
    const float half = pitch.Size().y / 2, seen = pitch.PixelToLocal(rt::Canvas::ScreenSize() / 2).y;
    // Reckoned from originPos and not from the present place, so the shift does not add up over
    // the frames. A pitch without height is passed over, as the division needs half.
    if (half > 0) box.SetAnchoredPosition({originPos.x, originPos.y - range * (seen - half) / half});
}
