/*
 * Stages the handing over of cups after a match. Start first settles which scene the prize belongs
 * to, then which cups are shown, and notes the prize before the cutscene loads. The loader's two
 * events drive the rest: once loaded, the curtain goes and the right cup models are switched on;
 * once over, the main menu opens. The fields config, cups, injected and sceneId carry the choices
 * from step to step, so the order in Start matters.
 */
#include "game/rewards/prize/UI_Prize.h"

#include <algorithm>

#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/SceneHelper.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/rewards/glory/TrophyShelves.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Scene.h"

using PZ::GameData::TimelineConfigHelper;

namespace {

// Gives 0 for a scene without a season; Start logs its event only for ids above 0.
int SeasonOfPrize(int sceneId) {
    const PZ::GameData::Season* season = PZ::GameData::GetSeasonByProgress(sceneId, {});
    return season ? season->Id : 0;
}

void CollectCupRoots(rt::Object& object, std::vector<rt::Object*>& roots) {
    // The name is lowered before the comparison, so CupsRootName itself must be lower case. A name
    // with something behind it still matches, and the search does not go on below a match.
    if (rt::ToLower(object.Name()).starts_with(UI_Prize::CupsRootName)) return roots.push_back(&object);
    for (rt::Object* child : object.Children()) CollectCupRoots(*child, roots);
}

}   // namespace

void UI_Prize::Describe(rt::Fields<UI_Prize>& saved) {
    saved("season", &UI_Prize::season);
    saved("cupNames", &UI_Prize::cupNames);
    saved("curtain", &UI_Prize::curtain);
}

// The order of the result counts: the first root takes the first cup, the second root the second.
std::vector<rt::Object*> UI_Prize::FindCupRoots() {
    std::vector<rt::Object*> roots;
    for (int place = 0; place < rt::Scenes::Count(); ++place)
        for (rt::Object* root : rt::Scenes::At(place)->Roots()) CollectCupRoots(*root, roots);
    return roots;
}

bool UI_Prize::CupEquals(const std::string& a, const std::string& b) {
    return rt::ToLower(a) == rt::ToLower(b);
}

bool UI_Prize::ContainsCup(const std::vector<std::string>& cups, const std::string& name) {
    return std::ranges::any_of(cups, [&](const std::string& cup) { return CupEquals(cup, name); });
}

int UI_Prize::DoubleTimelineId(int fallback) {
    const int id = TimelineConfigHelper::GetIndexByName(DoubleTimeline);
    // Ids start at 1, and anything lower means that no such timeline exists. The caller's own
    // timeline is then played instead, so the prize is still shown.
    if (id >= 1) return id;
    rt::Log::Error("[Prize] timeline '{0}' 找不到，退回单项资产", DoubleTimeline);
    return fallback;
}

// FindScene must come before ChooseCups, which reads and may change the config it sets.
void UI_Prize::Start() {
    const Occasion occasion = FindScene();
    ChooseCups(occasion.isLevelPrize);
    // Skipped only when all the cups are season awards and the scene has no prize cutscene, since
    // its own prize is not shown then.
    if (occasion.isLevelPrize || !injected) TimelinePrizeRecord::RecordPrized(sceneId);
    PlayerSetting::Save();

    const int seasonId = SeasonOfPrize(sceneId);
    ShowCaption(seasonId);
    StartTimelinePrize();
    if (seasonId > 0 && config.Parameter == DefaultCup && !PZ::SeasonAwardManager::IsActivated(seasonId))
        EventLog::LogEvent("golden_globe_new",
                           {{"season", seasonId}, {"iscurrent", int(occasion.isCurrent)}});
}

UI_Prize::Occasion UI_Prize::FindScene() {
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    // The defaults, the single timeline with the default cup, stay in force on every way out that
    // finds no prize cutscene.
    config = {.TimelineId = TimelineConfigHelper::GetIndexByName(SingleTimeline), .Parameter = DefaultCup};
    sceneId = context.Scene ? context.Scene->Id : context.MatchSceneId;
    // When the context's scene is not the one last played, the prize is that of the last scene in
    // the played season. Both flags stay false. If that season has no scenes, sceneId keeps its
    // value.
    if (sceneId != context.LastPlayedScene) {
        const auto scenes = PZ::GameData::GetScenesBySeason(SeasonOfPrize(context.LastPlayedScene));
        if (!scenes.empty()) sceneId = scenes.back()->Id;
        return {};
    }
    const bool isCurrent = !PZ::GameData::HavePrize(sceneId);
    // When HavePrize says no, the prize belongs to the scene before: from scene 41 the search goes
    // on with 40.
    if (isCurrent) --sceneId;
    for (const PZ::GameData::TimelineConfig& cutscene : PZ::GameData::GetTimelineConfigs(sceneId)) {
        // The first cutscene of the prize type wins; the others of the scene are passed over.
        if (cutscene.TimelineType != PZ::GameData::TimelineType::Prize) continue;
        config = cutscene;
        return {true, isCurrent};
    }
    return {false, isCurrent};
}

void UI_Prize::ChooseCups(bool isLevelPrize) {
    PZ::SeasonAwardManager::TakePendingPrizeCups(cups);
    // Noted before the match's own cup can join the list, because afterwards the two kinds can't
    // be told apart.
    injected = !cups.empty();
    // The match's cup joins when there are no season cups, or when the scene has its own prize and
    // that cup is not among them yet. One season cup and a different match cup make two; two
    // season cups leave no room, and the match's cup is only logged.
    if (!injected || (isLevelPrize && !ContainsCup(cups, config.Parameter))) {
        if (cups.size() < 2)
            cups.push_back(config.Parameter);
        else
            rt::Log::Error("[Prize] 已有 {0} 个赛季奖杯，逐关奖 {1} 挤不下", cups.size(), config.Parameter);
    }
    if (cups.size() > 1) config.TimelineId = DoubleTimelineId(config.TimelineId);
    // Catches an id that is still below 1, whether it came from the table or from the failed
    // search for the double timeline.
    if (config.TimelineId < 1) config.TimelineId = TimelineConfigHelper::GetIndexByName(SingleTimeline);

    std::string names;
    for (const std::string& cup : cups) names += (names.empty() ? "" : "/") + cup;
    rt::Log::Info("prize cups:{0}", names);
}

void UI_Prize::ShowCaption(int seasonId) {
    season->SetString("season_n", {seasonId});
    // Lines without a cup are hidden, so with one cup only the first caption shows.
    for (size_t line = 0; line < cupNames.size(); ++line) {
        ui::Show(cupNames[line], line < cups.size());
        if (line < cups.size()) cupNames[line]->SetString(TrophyShelves::KindOfPrize(cups[line]).Title);
    }
}

void UI_Prize::StartTimelinePrize() {
    const auto parameter = std::make_shared<TimeLineLoadParameter>();
    parameter->canSKip = parameter->enableLod = false;
    parameter->AutoUnLoad = false;   // it goes on behind the caption until the next scene replaces both
    parameter->DirectorWrapMode = rt::Director::Wrap::Linger;
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    // Both listeners are added before Load, so that neither event can be missed.
    loader.OnTimeLineLoaded.Add(this, &UI_Prize::Instance_OnTimeLineLoaded);
    loader.OnTimeLineOver.Add(this, &UI_Prize::Instance_OnTimeLineOver);
    loader.Load({config.TimelinePath()}, parameter);
}

void UI_Prize::Instance_OnTimeLineLoaded() {
    ui::Show(curtain, false);
    SoundEffect::Instance().Play(SoundID::Prize_1);
    const std::vector<rt::Object*> roots = FindCupRoots();
    // Cups are matched to roots by position. A root beyond the last cup has all its children
    // switched off, so no cup is left standing there.
    for (size_t place = 0; place < roots.size(); ++place) {
        const bool hasCup = place < cups.size();
        bool isFound = false;
        for (rt::Object* cup : roots[place]->Children()) {
            // hasCup is tested first because cups[place] does not exist for a spare root.
            cup->SetActive(hasCup && CupEquals(cup->Name(), cups[place]));
            // Read back after SetActive, so one matching child is enough to count the cup as
            // found.
            isFound |= cup->IsActive();
        }
        if (hasCup && !isFound)
            rt::Log::Error("[Prize] cups 实例 {0} 里没有叫 '{1}' 的杯子", roots[place]->Name(), cups[place]);
    }
    if (roots.empty())
        rt::Log::Error("[Prize] 场景里没有 timeline_prize_cups");
    else if (roots.size() < cups.size())
        rt::Log::Error("[Prize] cups 实例只有 {0} 个，装不下 {1} 个杯子", roots.size(), cups.size());
}

void UI_Prize::Instance_OnTimeLineOver() {
    // Only season awards set a season to return to. It has to be set before the switch, which ends
    // this scene.
    if (injected) PZ::UI_LevelTour::SetPrizeReturn(SeasonOfPrize(sceneId));
    SceneHelper::SwitchToMainMenu();
}
