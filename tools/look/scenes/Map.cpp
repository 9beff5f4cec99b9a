/*
 * Runs the whole game in a temporary folder and brings its career map to a wanted state for
 * pictures. MapVisit fixes clock, chance and frame steps before the game opens, so that runs are
 * alike, and then passes through the start to the home page. After that, PlayUpTo writes the save
 * as if matches had been won, and ComeBack opens the map on it. DrawMap repeats this pair for each
 * sight. Time passes only in frames that Await, Wait or DrawMap itself run.
 */
#include "tools/look/scenes/Map.h"

#include <cstdio>
#include <numeric>

#include "game/app/Sides.h"
#include "game/app/Start.h"
#include "game/career/entries/MapFeatures.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/CareerRewards.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/LanguageTag.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Random.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Scene.h"
#include "tools/look/scenes/ContactSheet.h"

namespace {

void PressOnMap(const std::string& path) {
    // Raises the click directly, without a pointer, so it works wherever the map is scrolled; the
    // button must exist.
    rt::Object::FindInScenes(path)->Get<rt::Button>()->Clicked.Raise();
}

/// Every event runs, whatever the calendar says.
void OpenAllEntries() {
    MapFeatures& features = MapFeatures::Now();
    const auto yes = [] { return true; };
    for (const auto& [event, left] : std::initializer_list<std::pair<MapFeatures::Event*, const char*>>{
             {&features.jigsaw, "6D 1H"},
             {&features.minigame, "5H 12M"},
             {&features.outerBuild, "30D 23H"}}) {
        event->isOpen = yes;
        // The lambda keeps just the pointer, which is enough for literals, as they live as long as
        // the program.
        event->remain = [left] { return left; };
    }
    features.road.isOpen = features.outerBuild.canAffordUpgrade = yes;
    PZ::ABTest::SetRemoteValue("pvp_level", "0");
    // The span contains the moment at which the visit's clock is fixed.
    PZ::ABTest::SetRemoteValue("pvp_duration", "2026-1-1,2099-12-31");
    features.jigsaw.collecting = [] { return 10; };
    CareerRewards::Cards& cards = CareerRewards::Now().cards;
    cards.isEnabled = yes;
    cards.nextBagScene = [](int from) { return from + 2; };
    // Scenes 3, 7, 11 and so on carry a bag.
    cards.bagAt = [](int scene) {
        return scene % 4 == 3 ? std::optional(CareerRewards::Bag{scene, 3}) : std::nullopt;
    };
    cards.pendingBags = [] { return std::vector<CareerRewards::Bag>(); };   // none fills the album
    features.cards.remain = [] { return ""; };
    for (const char* announced :
         {saveKey::pvpStart, saveKey::championRoadStart, saveKey::newOuterbuildStart,
          saveKey::newJigsawActivityStart, saveKey::newMinigameStart, saveKey::newBadgeCollected})
        EasySave::SetInt(announced, 1);
}

}   // namespace

MapVisit::MapVisit(const Device& device) {
    // The settings down to OpenGame are made first because the game reads them while it opens.
    rt::ClockDriver::Reset();
    rt::ClockDriver::UseManualTime(1780315200000);
    rt::Random::FixSeedForTest(1);
    rt::LockStep::SetOn(true);
    rt::Folders::UseRoot(folder.path);
    if (!device.content.empty()) rt::Folders::SetData(device.content);
    // Of two sizes the game opens with the first; TakeLastSize changes to the other later.
    rt::Screen::SetWindow(device.firstWidth ? device.firstWidth : device.width,
                          device.firstWidth ? device.firstHeight : device.height);
    rt::Profile& profile = rt::Profile::Current();
    profile.languageTag = device.language;
    // "en-US" gives "en"; a tag without a hyphen is taken whole.
    profile.languageName = device.language.substr(0, device.language.find('-'));
    profile.network = rt::Profile::Network::Local;
    if (device.otherStyle) ChooseOtherStyle();
    ShowSidesOnceWide();
    OpenGame();
    MapVisit::Await([] { return rt::Scenes::Find(ScenePath::Start); }, "its start");
    // The only time at which the start scene is there and the save still has no progress from the
    // visit.
    if (device.atLoading) device.atLoading();
    // Written before the home page is awaited, so that it opens on a player who has already begun.
    GameProgress::SetProgress(2);
    SyncIntData::SetInt(Srv::select_role, 1);
    const char* const first = device.otherStyle ? "Menu" : "StartPage";
    MapVisit::Await([first] { return rt::Object::FindInScenes(first); }, first);
    PZ::GameData::SetHeroName("Tarrow");
    PlayerSetting::SetHeroNameInputted(true);
    // The same moment as the manual clock above, which counts in milliseconds.
    PZ::Utils::SetNetworkTime(std::chrono::sys_seconds(std::chrono::seconds(1780315200)));
}

MapVisit::~MapVisit() {
    // The folder is a member and is deleted after this body, so the game ends while its save still
    // exists.
    rt::Frame::End();
}

void MapVisit::Await(const std::function<bool()>& isThere, const char* what) {
    // Asks before running a frame, so nothing moves if the thing is already there. The limit is a
    // minute of game time, not of real time.
    for (int frame = 0; !isThere(); ++frame) {
        if (frame > 3600) throw rt::Error(std::string("the game does not reach ") + what);
        rt::Frame::Run(1.0 / 60);
    }
}

void MapVisit::PlayUpTo(int match) {
    std::vector<int> stars = LocalDataBase::LevelStarRecords();
    // Goes match by match, since offers may be signed on the way, and only forward: a smaller
    // match than the present one leaves the progress as it is. Progress must be at least 1, or the
    // size below would wrap around.
    for (int next = GameProgress::RawProgress(); next <= match; ++next) {
        GameProgress::SetProgress(next);
        // Fills in a record for match next - 1 where there is none; older ones stay. From progress
        // 2 without stars, match 5 gives 3, 3, 2 and 1, a total of 9.
        stars.resize(static_cast<size_t>(next - 1), next % 7 == 5 ? 1 : next % 4 == 0 ? 2 : 3);
        const int total = std::accumulate(stars.begin(), stars.end(), 0);
        SyncIntData::SetInt(Srv::hero_star_collection, total);
        if (!SceneHelper::SignFirstOffer()) continue;
        // The stars so far go to the season before the current one, and the current one gets its
        // awards.
        PlayerSeasonDataSave::RecordSeasonStar(GameProgress::SeasonID() - 1, total);
        PZ::SeasonAwardManager::InitSeasonAward(GameProgress::SeasonID());
    }
    LocalDataBase::SetLevelStarRecords(stars);
    // With chests and cards claimed up to the last match won, they do not hold up the way to the
    // map.
    LocalDataBase::SetTourChestProgress(match - 1);
    CareerRewards::Now().cards.markClaimed(match - 1);
    rt::Settings::SetInt("popped_match_info", match);
}

PZ::UI_LevelTour& MapVisit::ComeBack() {
    Common::ViewManager::Instance().CloseAllWindow(false);
    // A map that is already showing is switched off first, so that it opens anew and takes in the
    // changed save.
    if (rt::Object::FindInScenes("Tour")) SceneHelper::SetSceneRootActive(ScenePath::LevelTour, false);
    SceneHelper::SwitchToMainMenu();
    MapVisit::Await([] { return rt::Object::FindInScenes("Tour"); }, "the map");
    return *rt::Object::FindInScenes("Tour")->Get<PZ::UI_LevelTour>();
}

void MapVisit::ScrollTo(float height) {
    // The content moves down as the view goes up, hence the sign: a height of 900 is an anchored y
    // of -900. ScrolledTo reverses this.
    rt::UiBox::Of(*rt::Object::FindInScenes("Tour/Strip/Content")).SetAnchoredPosition({0, -height});
}

float MapVisit::ScrolledTo() const {
    return -rt::UiBox::Of(*rt::Object::FindInScenes("Tour/Strip/Content")).AnchoredPosition().y;
}

void MapVisit::Wait(float seconds) {
    // Any rest counts as a whole frame: 0.01 s runs one, zero none.
    for (; seconds > 0; seconds -= 1.f / 60) rt::Frame::Run(1.0 / 60);
}

MapVisit::Device MapVisit::Device::Of(const std::vector<std::string>& words) {
    Device device;
    int sizes = 0;
    // Starts at 1, as the first word is the sight.
    for (size_t i = 1; i < words.size(); ++i) {
        const Device before = device;
        if (std::sscanf(words[i].c_str(), "%dx%d", &device.width, &device.height) != 2)
            device.language = ReadLanguageTag(words[i]);
        else if (++sizes == 2)
            device.firstWidth = before.width, device.firstHeight = before.height;
    }
    return device;
}

void MapVisit::Device::TakeLastSize(MapVisit& visit) const {
    // Zero means that one size was given, and the window already has it.
    if (!firstWidth) return;
    rt::Screen::SetWindow(width, height);
    visit.Wait(1);
}

rt::Image DrawMap(const std::vector<std::string>& words) {
    const std::string sight = words.empty() ? "road" : words[0];
    const MapVisit::Device device = MapVisit::Device::Of(words);
    const auto gpu = rt::Gpu::Offscreen(device.width, device.height);
    if (!gpu) return {};
    gpu->isWatched = false;
    // Declared after the GPU and so destroyed before it: the game ends while there is still
    // something to draw on.
    MapVisit visit(device);
    ContactSheet sheet;
    const auto takeAfter = [&](float seconds) {
        visit.Wait(seconds);
        // Watched for just the one frame that goes onto the sheet, not for those spent waiting.
        gpu->isWatched = true;
        rt::Frame::Run(1.0 / 60);
        sheet.Add(gpu->WholeWindow());
        gpu->isWatched = false;
    };
    const auto arriveAt = [&](int match) {
        visit.PlayUpTo(match);
        visit.ComeBack();
    };

    arriveAt(3);
    visit.Wait(3);   // the packs come
    if (sight == "road") {
        // Ascending, because PlayUpTo does not go back.
        for (const int match : {3, 12, 20, 25, 37, 78, 138, PZ::ABTest::MaxSceneId() + 1}) {
            if (match == 37) sheet.NextRow();
            arriveAt(match);
            takeAfter(3);
        }
    } else if (sight == "entries") {
        OpenAllEntries();
        arriveAt(37);
        takeAfter(1);
        // Set while away from the map, so that coming back shows them being collected: once early,
        // once towards the end.
        EasySave::SetInt("jigsaw_activity_uncollect_coins", 4);
        MapFeatures::Now().outerBuild.uncollectedPoints = [] { return 5; };
        MapFeatures::Now().outerBuild.multiplier = [] { return 2; };
        visit.ComeBack();
        takeAfter(0.3f);
        takeAfter(2.2f);
        arriveAt(51);
        // The drone comes at its own time, so a fixed wait could miss it.
        MapVisit::Await(
            [] { return rt::Object::FindInScenes("Tour")->Find("Strip/Content/UAV")->IsActive(); },
            "the drone");
        takeAfter(2.5f);
        arriveAt(PZ::ABTest::MaxSceneId() + 1);
        visit.Wait(3);
        visit.ScrollTo(visit.ScrolledTo() + 900);   // as far as it goes
        takeAfter(2);
    } else if (sight == "end") {
        for (const int match : {PZ::ABTest::MaxSceneId(), PZ::ABTest::MaxSceneId() + 1}) {
            for (bool isAtHome = false; !isAtHome;) {   // a first visit may lead elsewhere
                arriveAt(match);
                visit.Wait(10);   // the map goes up to the cup, and then tells what is new
                isAtHome = rt::Object::FindInScenes("Tour") != nullptr;
            }
            // Closing one window may bring up the next, so this goes on, a second at a time, until
            // none is left.
            for (; Common::ViewManager::Instance().WindowCount() > 0; visit.Wait(1))
                Common::ViewManager::Instance().CloseAllWindow(false);
            takeAfter(4);
            visit.ScrollTo(visit.ScrolledTo() + 1800);   // as far as it goes
            takeAfter(2);
        }
    } else if (sight == "season") {
        arriveAt(41);
        // The waits add up: pictures at about 0.2, 1.6, 2.1 and 3.7 s after arriving.
        for (const float seconds : {0.2f, 1.4f, 0.5f, 1.6f}) takeAfter(seconds);
        sheet.NextRow();
        PZ::UI_LevelTour::SetPrizeReturn(2);
        GameProgress::SetSeasonID(2);
        // Off and on again makes the map open with the prize and season just set.
        SceneHelper::SetSceneRootActive(ScenePath::LevelTour, false);
        SceneHelper::SetSceneRootActive(ScenePath::LevelTour, true);
        for (const float seconds : {0.3f, 0.5f, 0.5f, 1.6f}) takeAfter(seconds);
    } else if (sight == "bag") {
        ABTestSave::SetString("simple_bonus_item",
                              "true");   // a received value would wait for the next start
        for (const int match : {5, 12}) {
            arriveAt(match);
            visit.Wait(1);
            PressOnMap("Tour/Strip/Content/Season1/PointLayer/Point" + std::to_string(match));
            takeAfter(1.5f);
        }
        // The prompt of match 12: coming back to the map closed the one of match 5.
        const rt::Object& prompt = Common::ViewManager::Instance().GetCurrentWindow()->Owner();
        prompt.Find("Sheet/Open/Bag")->Get<rt::Button>()->Clicked.Raise();
        takeAfter(1);
    } else {
        return {};
    }
    return sheet.Finish();
}
