// The new shirt is shown, or the hero is given his name.

#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/name/Win_EnterName.h"
#include "game/career/WindowID.h"
#include "game/career/transfer/UI_Transfer.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/SceneSetting.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/level/timeline/TimelineSelectGroup.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "game/stadium/stands/Crowd.h"
#include "game/ui/graphics/StillPicture.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Log.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Canvas.h"

namespace {

// Both cutscenes start from these settings; the one for the name adds its loop to them.
LevelTimelineLoader::Parameter UnskippableCutscene() {
    auto parameter = std::make_shared<TimeLineLoadParameter>();
    parameter->canSKip = parameter->enableLod = parameter->AutoUnLoadPrevious = false;
    parameter->AutoUnLoad = false;   // `EndCutscene` does it
    return parameter;
}

/// The ground gives the light; it stands empty of advertising.
void ShowGround(const std::string& path) {
    // Scenes are found by their bare name: "Scenes/stadiums/city_training" gives "city_training".
    // A path without a slash is used whole, since `npos + 1` wraps round to 0.
    rt::Scene* ground = rt::Scenes::Find(path.substr(path.rfind('/') + 1));
    if (!ground) return;
    rt::Scenes::SetActive(*ground);
    SceneHelper::DisableStadiumCameras();
    // Not every ground needs to have a status object, so its absence is passed over, as are
    // missing boards below.
    if (StadiumStatus* status = StadiumStatus::Instance()) status->Switch();
    for (const char* boards : {"AD", "AD_2"})
        if (rt::Object* root = ground->FindRoot(boards)) root->SetActive(false);
}

/// In the plain build of all cutscene figures, without gloves.
void RedressHeroes(int height, const std::string& name) {
    for (const rt::Ref<rt::Object>& hero : LevelTimelineLoader::Instance().GetAllHero()) {
        // An empty reference or a figure without appearance data is skipped. The rest have the
        // values written into their own data first, because `ApplyAllInfo` is given exactly that
        // data.
        AppearanceData* worn = hero ? hero->Get<AppearanceData>() : nullptr;
        if (!worn) continue;
        worn->KitInfo.PlayerName = name;
        worn->AppearanceInfo.HeroHeight = height;
        worn->AppearanceInfo.BodyType = BodyType::Normal;
        PlayerAppearanceTool::ApplyAllInfo(*hero, worn->KitInfo, worn->AppearanceInfo, false, {}, false,
                                           false);
        if (rt::Object* gloves = hero->Find("goalkeeper_gloves")) gloves->SetActive(false);
    }
}

void PrintHeldShirt(const rt::Scene& scene) {
    const PZ::GameDataEffective& next = PZ::GameDataEffective::Now();
    // Searches below every root of the cutscene, since the shirt is known only by its name and may
    // hang anywhere. Without a club nothing is printed.
    for (const rt::Object* root : scene.Roots())
        for (rt::Renderer* prop : root->AllBelow<rt::Renderer>(true))
            if (prop->Name() == "shirt_back" && next.GetMyClub()) {
                prop->Owner()
                    .GetOrAdd<AppearanceData>();   // the club's first kit, whichever he wears himself
                TeamAvatarHelper::ApplyClubUniform(*prop, next.GetMyClub()->AvatarId, next.GetMyCoatNumber(),
                                                   PZ::GameData::HeroName(), false);
            }
}

/// Sky, stand and crowd are the new club's.
void PrintPoster(const rt::Scene& scene) {
    const rt::Object* poster = scene.FindRoot("Poster");
    const PZ::GameData::Club* club = PZ::GameDataEffective::Now().GetMyClub();
    // Cutscenes without a poster, and a hero without a club, keep the colour they have.
    if (poster && club)
        poster->Get<rt::Renderer>()->block.SetColor("_Color", UI_ClubSide::InkOf(*club).color);
}

// Tells whether the season's first match is for the nation; the congratulation window, which
// belongs to a club, is then left out.
bool OpensWithNation() {
    return PZ::GameData::GetSceneById(GameProgress::Progress(), {})->IsFirstSeasonNationalMatch;
}

}   // namespace

// Brings the map back. `EndCutscene` calls it, and it also runs when the component is switched off
// in the middle of a cutscene, so that the map does not stay hidden.
void UI_Transfer::Disabled() {
    if (map) map->SetEnabled(true);
}

void UI_Transfer::EndCutscene() {
    if (standsAlone) KeepStillPicture(map->Owner());   // the main menu has yet to load
    // The order matters. The still picture is taken while the cutscene is there to be seen, then
    // the cutscene goes, the map returns and this scene becomes the active one again. `Finish`
    // comes last, because its callback may leave for another scene.
    LevelTimelineLoader::Instance().UnLoadPreTimeline();
    Disabled();
    CloseNumberWindow();
    rt::Scenes::SetActive(Owner().InScene());
    Finish();
}

// --- The new shirt

void UI_Transfer::TransferPlayerTimeLine(Move move, bool juggling) {
    Win_ChooseSeasonClub::AddNewbieTransferLog("timeline_transfer_player");
    rt::Log::Info("Transfer player timeline");
    // Staying and returning have a poster behind them whatever the scene number. A new club has
    // one unless he juggles: scene 63 plays before the poster, scene 62 in the stadium. The nation
    // passes `juggling` as false and so gets the poster too.
    const bool isPoster = move == Move::Stay || move == Move::Return || !juggling;
    const std::string stadium =
        isPoster ? "" : SceneSetting::GetStadiumbyLevel(PZ::CurrentMode().MatchSceneId);
    std::vector<std::string> scenes;
    if (!isPoster) {
        // The stadium goes into the list ahead of the cutscene that plays in it; with a poster the
        // list holds the cutscene alone.
        scenes.push_back(stadium);
        Crowd::AllMine() = true;
    }
    scenes.push_back(move == Move::Stay     ? LevelTimeLineConfig::GetSignContractTimeline()
                     : move == Move::Return ? LevelTimeLineConfig::GetTransferReturnTimeline()
                                            : LevelTimeLineConfig::GetTransferPlayerTimeline(juggling));

    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    const auto parameter = UnskippableCutscene();
    // Both listeners are in place before `Load`, so even a load that ends at once is heard. The
    // path is captured by value, as the local string is gone by then.
    loader.OnTimeLineLoaded.Add({this, [this, stadium] { TransferPlayerTimelineLoaded(stadium); }});
    loader.OnTimeLineOver.Add(this, &UI_Transfer::EndCutscene);
    loader.Load(std::move(scenes), parameter);
}

/// `stadium`: empty when the cutscene has a backdrop of its own.
void UI_Transfer::TransferPlayerTimelineLoaded(const std::string& stadium) {
    RedressHeroes(0, PZ::GameData::HeroName());
    rt::Scene& cutscene = LevelTimelineLoader::Instance().CurrentDirector()->Owner().InScene();
    // The cutscene is made active in either case; with a stadium `ShowGround` then hands that role
    // to the ground, whose light is wanted.
    rt::Scenes::SetActive(cutscene);
    if (stadium.empty()) {
        PrintPoster(cutscene);
        PrintHeldShirt(cutscene);
    } else {
        ShowGround(stadium);
    }
    // The map and the number window stay until the cutscene has loaded, so they cover the wait.
    // Taking them away earlier would leave a gap on the screen.
    if (map) map->SetEnabled(false);
    CloseNumberWindow();
    // The simple style never shows the congratulation, nor does a season that begins with the
    // nation.
    if (!PZ::ABTest::SimpleStyle() && !OpensWithNation())
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_TransferCongratulation);
}

// --- The name

void UI_Transfer::TimelineEnterName(bool instance) {
    // Kept for the whole sequence: `EnterName` and `OnNameEntered` read it to tell which hero is
    // being named.
    Instance = instance;
    const std::string stadium = SceneSetting::GetStadiumbyLevel(PZ::ABTest::SimpleStyle() ? 12 : 9);
    PZ::GameDataEffective::Now().ClearStadiumData();
    Win_ChooseSeasonClub::AddNewbieTransferLog("timeline_nameinput");
    LevelTimelineLoader::UnLoadScene("Scenes/stadiums/city_training");

    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    const auto parameter = UnskippableCutscene();
    // The player may take as long as he likes over the name, so the waiting scene repeats.
    // `OnNameEntered` ends the loop; until then the timeline does not run out by itself.
    parameter->DirectorWrapMode = rt::Director::Wrap::Loop;
    loader.OnTimeLineLoaded.Add({this, [this, stadium] { OnChoooseNationalityLoaded(stadium); }});
    // Runs after he has walked off, or after the timeline was stopped for want of a window. The
    // season is set up once more, and the music and the banner that `EnterName` changed are
    // started again.
    loader.OnTimeLineOver.Add({this, [this] {
                                   Win_ChooseSeasonClub::AddNewbieTransferLog("on_timeline_name_over");
                                   (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());
                                   SoundEffect::Instance().PlayBGM();
                                   EndCutscene();
                                   Win_ChooseSeasonClub::AddNewbieTransferLog("timeline_name_goto_tour");
                                   Win_HighlightBanner::ShowBanner("after_enter_name");
                               }});
    loader.Load({stadium, LevelTimeLineConfig::FullPath("choose_nationality")}, parameter);
}

void UI_Transfer::OnChoooseNationalityLoaded(const std::string& stadium) {
    ShowGround(stadium);
    // The timeline holds several groups of tracks; "wait" plays under the name window, and "walk"
    // takes over once it closes.
    LevelTimelineLoader::Instance().CurrentDirector()->Get<TimelineSelectGroup>()->SetActiveGroup("wait");
    if (map) map->SetEnabled(false);
    CloseNumberWindow();
    EnterName();
}

void UI_Transfer::EnterName() {
    const bool isSimple = PZ::ABTest::SimpleStyle();
    if (isSimple && !Instance)
        SoundEffect::Instance().Play(SoundID::SelectRole, {.loop = true, .isBg = true});
    Win_HighlightBanner::HideBanner();
    auto* window = Common::ViewManager::Instance().OpenWindow<Win_EnterName>(
        isSimple ? Common::WindowID::Win_EnterNameSimple1 : Common::WindowID::Win_EnterName,
        {.parameter = Instance});
    // Without the window no name can be entered and the loop would go on for good, so the timeline
    // is stopped instead.
    if (!window) return LevelTimelineLoader::Instance().StopTimeLine(true);
    window->Setup({}, false);
    window->MoveToBottomAndDisableBg();
    window->OnWindowClose.Add(this, &UI_Transfer::OnNameEntered);
}

/// He walks off; the end of that is the end of the transfer.
void UI_Transfer::OnNameEntered() {
    // Only the player's own hero counts as named. The hero of the champion road must not set this,
    // or the transfer would later skip the real name entry.
    if (!Instance) PlayerSetting::SetHeroNameInputted(true);
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    rt::Director* director = loader.CurrentDirector();
    // The window can close when the cutscene has already gone; there is then nothing left to play.
    if (!director || !loader.IsBusy()) return;
    director->Get<TimelineSelectGroup>()->SetActiveGroup("walk");
    // Without this the walk would repeat too, and the end that finishes the transfer would never
    // come. The time goes back to 0 because the loop may have stood anywhere.
    loader.CancelDirectorLoop();
    director->SetTime(0);
    director->Play();
    // The figures were dressed before the name was known, so they are dressed again with the one
    // just entered.
    RedressHeroes(180, Instance ? PZ::GameData::InstanceHeroName() : PZ::GameData::HeroName());
    Win_ChooseSeasonClub::AddNewbieTransferLog("after_enter_name");
}
