// The strip of pitches. Only those near the screen are built and shown.

#include <algorithm>
#include <cmath>

#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/Const.h"
#include "game/foundation/DeviceUtil.h"
#include "game/foundation/data/FlatFile.h"
#include "game/foundation/data/Numbers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "runtime/assets/Bundle.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"

namespace PZ {

namespace {

// Stacks the seasons as pitches from the bottom up and builds their views while the map scrolls.
// PreparePitches chooses the templates and lays out pitchPosY, the edges between seasons; this
// must come before scrolling or asking for a pitch. OnRefresh then turns the content's position
// into a height on the strip and builds, shows or hides the pitches there. The templates repeat
// when there are more seasons than templates, so a slot is taken modulo their number. SetContentY
// goes through OnRefresh, so code that moves the map sees the right pitches at once.
constexpr float buildAhead = 2898;   // a pitch is there before its lower edge comes into view

/// Some pitches bring their own lawn.
std::string LawnOf(const std::string& pitchName, const std::string& listed) {
    static const std::map<std::string, std::string> needReplaceLawn = {
        {"13", "grass13_bg"}, {"14", "grass05_bg"}, {"16", "grass16_bg"}, {"18", "grass17_bg"},
        {"21", "grass21_bg"}, {"23", "grass23_bg"}, {"24", "grass24_bg"}};
    // This list goes before the table, and the listed lawn is the last choice. So 05 gets
    // grass02_bg and 13 gets grass13_bg, whatever their data says.
    for (const char* plain : {"02", "05", "08", "09", "10", "22", "25", "27", "28", "33", "34", "35"})
        if (pitchName == plain) return "grass02_bg";
    return needReplaceLawn.contains(pitchName) ? needReplaceLawn.at(pitchName) : listed;
}

/// None when it does not ship. The name may come from a remote flag.
std::shared_ptr<rt::Template> LoadPitchView(const std::string& name) {
    // These five come from the extra folder once it is ready: 13 is then looked up under
    // ViewsLevelTour, otherwise under Views.
    const bool isExtra = UI_LevelTour::Shared().LevelTourExtraReady &&
                         (name == "04" || name == "13" || name == "16" || name == "21" || name == "24");
    const std::string path =
        Common::Util::FileName("Assets/GameData/UI/Views{0}/TourPitch{1}", isExtra ? "LevelTour" : "", name);
    return !path.empty() && rt::Content::Has(path) ? Common::ResourcesManager::Instance().LoadPrefab(path)
                                                   : nullptr;
}

/// The column of the table that lists the files of the levels' variant.
size_t ColumnOfVariant(const Common::Util::CsvRow& head) {
    // The heads from column 3 on are variant numbers. With 1 and 2 there, variant 2 reads column
    // 4; an unlisted variant reads column 2.
    for (size_t column = 3; column < head.size(); ++column)
        if (Common::IntUS::Parse(head[column]) == ABTest::LevelsVariant()) return column;
    return 2;
}

}   // namespace

// The index is the distance to the season's first match: with a season that starts at 21, match 25
// has index 4. This relies on the ids of a season following one another. An unknown match gives
// season 1, index 0, and keeps the id asked for.
UI_LevelTour::Arrival UI_LevelTour::ArrivalAt(int sceneId) {
    const GameData::Scene* scene = GameData::GetSceneById(sceneId, {});
    const auto scenes = GameData::GetScenesBySeason(scene ? scene->SeasonId : 1);
    return {sceneId, scene ? scene->SeasonId : 1, scene ? sceneId - scenes.front()->Id : 0, 0};
}

bool UI_LevelTour::CheckLevelTourExtraReady() {
    // The atlas is touched only once the assets are there.
    return Common::Util::IsAssetsReady("leveltour") &&
           Common::ResourcesManager::Instance().PreloadAtlas(Const::SpriteAtlasLevelTourExtra);
}

std::shared_ptr<const PZLevel::TourPitchData> UI_LevelTour::LoadTourPitchData(const std::string& name) {
    const std::string path = Common::Util::FileName("Assets/GameData/TourPitchData/bytes/{0}.bytes", name);
    try {
        return Common::Util::ReadFlatFile<PZLevel::TourPitchData>(path);
    } catch (const rt::Error&) {
        rt::Log::Error("failed to load {0}", path);
        return nullptr;
    }
}

// --- At each return

void UI_LevelTour::PreparePitches() {
    SharedState& shared = Shared();
    // A change in these alters how pitches are dressed, not which templates are used, so the built
    // ones are dressed anew without being destroyed.
    const std::array<int, 4> flags{ABTest::LevelTourActivity(), ABTest::TourWidthExpand(),
                                   ABTest::GoldenGlobeNew(), ABTest::JerseyModelNew()};
    const bool isExtraReady = CheckLevelTourExtraReady();
    if (tourPitchTemplates.empty() || shared.TourNameModifierChanged ||
        isExtraReady != shared.LevelTourExtraReady) {
        shared.TourNameModifierChanged = false;
        // Has to be set before ReadTemplates, where LoadPitchView reads it to choose the folder.
        shared.LevelTourExtraReady = isExtraReady;
        ReloadTourPitch();
        ReadTemplates();
    } else if (flags != builtWith) {
        for (int slot = 0; slot < std::ssize(tourPitchList); ++slot) RefreshTourPitch(slot);
    }
    builtWith = flags;
    LayOutPitches();
    // The pitch the drone was flying over may be gone or moved, so the flight starts afresh.
    flight.isActive = false;
    ui::Show(UAV, false);
}

void UI_LevelTour::ReadTemplates() {
    auto& resources = Common::ResourcesManager::Instance();
    kept = {resources.LoadSpriteAtlas(Const::SpriteAtlasLevelTour),
            resources.LoadSpriteAtlas(Const::SpriteAtlasLevelTourCommon),
            resources.LoadPrefab("Assets/GameData/UI/Views/TourPoint"),
            resources.LoadPrefab("Assets/GameData/UI/Views/CloudShadow")};
    if (Shared().LevelTourExtraReady)
        kept.push_back(resources.LoadSpriteAtlas(Const::SpriteAtlasLevelTourExtra));

    const Common::Util::CsvRows rows = Common::Util::ReadCsv("tourpitch.csv", false);
    tourPitchTemplates.clear();
    // The variant's column is tried first, then column 2. A column ends at its first empty cell or
    // at a row too short for it. Rows whose data fails are left out, so the list can be shorter
    // than the table.
    for (const size_t wanted : {rows.empty() ? 2 : ColumnOfVariant(rows[0]), size_t{2}}) {
        for (size_t row = 1; row < rows.size() && wanted < rows[row].size() && !rows[row][wanted].empty();
             ++row)
            if (auto data = LoadTourPitchData(rows[row][wanted]))
                tourPitchTemplates.push_back(ChooseTemplate(std::move(data), rows[row][1] == "1"));
        if (!tourPitchTemplates.empty()) return;   // else a variant has no pitches of its own
    }
    // The list must not stay empty, because slots are taken modulo its size.
    throw rt::DataError("tourpitch.csv", "no pitch can be loaded");
}

UI_LevelTour::PitchTemplate UI_LevelTour::ChooseTemplate(std::shared_ptr<const PZLevel::TourPitchData> data,
                                                         bool isContinental) const {
    static const std::map<std::string, std::string> NoExtraReplace = {
        {"21", "01"}, {"24", "01"}, {"13", "14"}, {"04", "18"}, {"16", "18"}};
    const std::string own = data->Name() ? data->Name()->str() : "";
    const std::map<std::string, std::string> renamed = ABTest::TourNameModifier();
    std::string name = renamed.contains(own) ? renamed.at(own) : own;
    const GameData::Club* nation = GameData::GetNationalTeam(PlayerSetting::Nationality(), false);
    if (isContinental && ABTest::TourNameModifierContinental() && nation && nation->Continent == "American")
        name = "16";

    auto view = LoadPitchView(name);
    if (!view) view = LoadPitchView(name = own);
    if (!view && NoExtraReplace.contains(name)) view = LoadPitchView(name = NoExtraReplace.at(name));
    if (!view) view = LoadPitchView("01");
    if (!view) throw rt::DataError("Assets/GameData/UI/Views/TourPitch01", "missing");
    return {std::move(data), std::move(view), name};
}

// pitchPosY has one value more than there are seasons: season n reaches from place n-1 to place n.
// Heights of 2800 and 3000 give 0, 2800 and 5800.
void UI_LevelTour::LayOutPitches() {
    const int seasons = ArrivalAt(ABTest::MaxSceneId()).season;
    seasonId = IsDeveloper() ? seasons : ArrivalAt(GameProgress::Progress()).season;
    // The views go before the list shrinks; otherwise the cut-off ones would stay in the content
    // with nothing pointing to them.
    if (seasons < std::ssize(tourPitchList)) ReloadTourPitch();
    tourPitchList.resize(static_cast<size_t>(seasons));
    pitchPosY = {0};
    for (size_t slot = 0; slot < tourPitchList.size(); ++slot) {
        const rt::Object& view = tourPitchTemplates[slot % tourPitchTemplates.size()].view->Tree();
        pitchPosY.push_back(pitchPosY.back() + rt::UiBox::Of(view).SizeDelta().y);
        // Marks the view as out of date. OnRefresh sees a season that does not match, then places
        // and fills it again.
        if (tourPitchList[slot]) tourPitchList[slot]->SeasonId = 0;
    }

    // The upper edge of the last open season. The content ends with the one sheet above it, so
    // later seasons cannot be scrolled to.
    const float top = pitchPosY[static_cast<size_t>(seasonId)];
    content->SetHeight(top + SheetAbove().Size().y);
    lockedPitch->SetAnchoredPosition({0, top});
    rt::UiBox::Of(roadEnd->Owner()).SetAnchoredPosition({0, top});
    roadEnd->Show(GameProgress::RawProgress() > ABTest::MaxSceneId());
    StopNewSeasonFx();
    lockedText->SetString("season_n", {seasonId + 1});
    lockedNumber->SetText(std::to_string(seasonId + 1));
    props.flag->Hide();
    props.chestParticle->SetActive(false);
    ui::Show(celebration, false);
    ui::Show(celebrations, false);
}

// --- Views

UI_TourPitch* UI_LevelTour::GetTourPitch(int slot, bool build) {
    // Outside the strip there is no pitch, which lets callers pass season - 1 even for season 0.
    // Without build, only a view that already exists is returned.
    if (slot < 0 || slot >= std::ssize(tourPitchList)) return nullptr;
    const auto at = static_cast<size_t>(slot);
    if (tourPitchList[at] || !build) return tourPitchList[at].Get();

    const PitchTemplate& chosen = tourPitchTemplates[at % tourPitchTemplates.size()];
    rt::Object& view = chosen.view->Copy(content->Owner());
    view.SetName("Season" + std::to_string(slot + 1));
    view.SetAsFirstSibling();
    UI_TourPitch& pitch = *(tourPitchList[at] = view.Get<UI_TourPitch>());
    std::vector<rt::Vec2> positions;
    if (chosen.data->TourPoints())
        for (const PZLevel::TourPoint* point : *chosen.data->TourPoints())
            positions.push_back(point->Position() ? rt::Vec2{point->Position()->X(), point->Position()->Y()}
                                                  : rt::Vec2{});
    pitch.InitPoints(std::move(positions));
    pitch.InitUAV(*chosen.data);
    RefreshTourPitch(slot);
    // Left hidden and without its season. The next OnRefresh in its range puts it in place, fills
    // it and shows it.
    view.SetActive(false);
    return &pitch;
}

void UI_LevelTour::RefreshTourPitch(int slot) {
    UI_TourPitch* pitch = GetTourPitch(slot, false);
    if (!pitch) return;
    // The same modulo as when the view was built, so the pitch is dressed from its own template.
    const auto& [data, view, name] =
        tourPitchTemplates[static_cast<size_t>(slot) % tourPitchTemplates.size()];
    if (data->Lawn())
        pitch->InitLawn(slot, LawnOf(name, data->Lawn()->str()), name, data->Button(), data->Route());
    pitch->InitSundries(*data, props);
}

void UI_LevelTour::ReloadTourPitch() {
    props.flag->Owner().SetParent(content->Owner(), false);   // they would go with their point
    props.chestParticle->SetParent(content->Owner(), false);
    // The list keeps its length; a slot whose view was destroyed counts as not built and is filled
    // again on demand.
    for (const auto& pitch : tourPitchList)
        if (pitch) pitch->Owner().DestroyNow();
}

UI_TourPitch* UI_LevelTour::FindPitchOfSeason(int season) const {
    if (season < 1 || season > std::ssize(tourPitchList)) return nullptr;
    UI_TourPitch* pitch = tourPitchList[static_cast<size_t>(season - 1)].Get();
    // After LayOutPitches a built view still carries season 0 until it is refreshed, and must not
    // be taken for the season's pitch.
    return pitch && pitch->SeasonId == season ? pitch : nullptr;
}

// --- Scrolling

/// What lies above the last open season.
rt::UiBox& UI_LevelTour::SheetAbove() const {
    return seasonId == std::ssize(tourPitchList) ? rt::UiBox::Of(roadEnd->Owner()) : *lockedPitch;
}

void UI_LevelTour::OnRefresh(rt::Vec2) {
    // The daily levels' context goes back to the career only while the map is at rest, with no
    // window that may still work with it.
    if (GameDataEffective::Now().DailyLevels() && IsHome() &&
        Common::ViewManager::Instance().WindowCount() == 0)
        (void)GameDataEffective::SetupForSeason(GameProgress::Progress());

    // The height on the strip that lies at the screen's lower edge.
    const float y = -content->AnchoredPosition().y;
    for (int season = 1; season < std::ssize(pitchPosY); ++season) {
        const float bottom = pitchPosY[static_cast<size_t>(season - 1)],
                    top = pitchPosY[static_cast<size_t>(season)];
        // A pitch from 5000 to 8000 is shown while y is from 2102 up to just below 8000. Seasons
        // past the open one stay hidden however near they are.
        const bool isShown = season <= seasonId && y >= bottom - buildAhead && y < top;
        // Hidden pitches are not built for this, but those once built are kept and only switched
        // off, so coming back to them is cheap.
        UI_TourPitch* pitch = GetTourPitch(season - 1, isShown);
        if (!pitch) continue;
        pitch->Owner().SetActive(isShown);
        if (!isShown) continue;
        // Filling a pitch happens once per layout, not at each scroll step; UpdateVisibility below
        // runs each time.
        if (pitch->SeasonId != season) {
            rt::UiBox::Of(pitch->Owner()).SetAnchoredPosition({0, bottom});
            pitch->RefreshSeason(season, season == seasonId);
            if (season == std::ssize(tourPitchList)) roadEnd->DrawRoad(pitch->wayOut);
        }
        pitch->UpdateVisibility();
    }
    const rt::UiBox& above = SheetAbove();
    // The sheet's own height is added to the lead: one of 1800 at 8000 counts as near from 3302
    // on. Of the two sheets at most one is shown.
    const bool isNear = y >= above.AnchoredPosition().y - buildAhead - above.Size().y;
    ui::Show(lockedPitch, isNear && &above == lockedPitch.Get());
    ui::Show(roadEnd, isNear && &above != lockedPitch.Get());

    const int progress = GameProgress::Progress();
    const UI_TourPitch* pitch = FindPitchOfSeason(GameData::GetSceneById(progress, {})->SeasonId);
    const UI_TourPoint* current =
        pitch && pitch->PointCount() > 0 ? pitch->GetPoint((progress - 1) % pitch->PointCount()) : nullptr;
    // The button also shows when the pitch of the current match is not built or not filled yet,
    // for then the point is surely out of view.
    ui::Show(currentLevelBtn,
             ABTest::LevelTourSkipToCurrent() && !(current && current->IsActiveAndEnabled()));
}

void UI_LevelTour::SetContentY(float y) {
    content->SetAnchoredPosition({0, y});
    OnRefresh();
}

// Gives a height on the strip, which callers negate for SetContentY. It does not go below 0, so
// the map stays at its lower edge for the first points.
float UI_LevelTour::PitchLevelContentY(int season, int levelIndex) {
    const UI_TourPitch* pitch = GetTourPitch(season - 1, true);
    if (!pitch) return 0;
    return std::max(0.f, pitchPosY[static_cast<size_t>(season - 1)] + pitch->PointLayerY() +
                             pitch->PointY(levelIndex) - focusHeight);
}

rt::Routine UI_LevelTour::ScrollTo(float targetContentY, float duration) {
    const float from = content->AnchoredPosition().y;
    // Nothing moves when the map is already there or the duration is 0. Time is added before the
    // move, so the last step lands exactly on the target.
    for (float time = 0; time < duration && from != targetContentY;) {
        time += rt::Clock::DeltaTime();
        const float y = rt::Lerp(from, targetContentY, rt::Clamp01(time / duration));
        SetContentY(y);
        co_await rt::NextFrame();
        // Something else has moved the map during the frame, so the ride gives way and may end
        // short of its target.
        if (std::abs(content->AnchoredPosition().y - y) > 1) co_return;
    }
}

// --- Life on the pitches

void UI_LevelTour::PlayTourPitchEffects() {
    // During a transfer or a celebration the pitches add no effects of their own.
    if (!transferOver || std::ranges::any_of(celebrations, [](const auto& one) { return one->IsPlaying(); }))
        return;
    for (const auto& pitch : tourPitchList)
        if (pitch && pitch->IsActiveAndEnabled()) pitch->PlayEffects();
}

/// Out and back in turns, over the first shown pitch that has one.
void UI_LevelTour::FlyDrone() {
    constexpr float speed = 1000 / 6.15f * 2;
    // Half the way, at least 1000 to each side. A content 1080 wide would need only 820, so 1000
    // holds; the 2000 units at about 325 a second take 6.15 seconds.
    const float reach = std::max(1000.f, content->Size().x / 2 + 280), flightTime = 2 * reach / speed;
    if (flight.isActive) {
        flight.secondsToStart -= rt::Clock::DeltaTime();
        // The time left runs on below zero, so the share is negative during the wait and goes from
        // 0 to 1 in flight. At -3.075 seconds of a 6.15 second flight the drone is halfway.
        const float share = -flight.secondsToStart / flightTime;
        const float heading = ABTest::LevelTourActivity() > 0 || flight.goesOut ? 1 : -1;
        UAV->SetActive(share >= 0 && share < 1);
        UAVBody->SetAnchoredPosition({heading * rt::Lerp(-reach, reach, share), 18 * std::sin(share * 14)});
        // Only the direction is carried over, turned round; the other fields go back to their
        // defaults, so the next call picks a pitch and a new wait.
        if (share >= 1) flight = {.goesOut = !flight.goesOut};
        return;
    }
    for (const auto& pitch : tourPitchList) {
        if (!pitch || !pitch->drone || !pitch->IsActiveAndEnabled()) continue;
        const rt::Vec2 wait = flight.goesOut ? pitch->drone->waitToGo : pitch->drone->waitToReturn;
        // Drawn once for each flight, between the two bounds the pitch gives for this direction.
        flight.secondsToStart = rt::Random::ForLooks().Float(wait.x, wait.y);
        flight.isActive = true;
        rt::UiBox::Of(*UAV).SetAnchoredPosition(rt::UiBox::Of(pitch->Owner()).AnchoredPosition() +
                                                rt::Vec2{0, pitch->Height() / 2} + pitch->drone->UAVPos);
        UAV->Place().SetLocalEuler({0, 0, pitch->drone->UAVAngle});
        return;
    }
}

}   // namespace PZ
