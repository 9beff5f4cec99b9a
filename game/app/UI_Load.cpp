/*
 * Takes the game from the loading screen to its first scene. `Created` hooks its listeners before
 * `Start` initializes the resource manager, whose answer reaches `ResourcesReady`; that runs the
 * screen steps and sets `resMangerInit`. `Update` polls this flag, the cut-out, the league and the
 * damage notice, then switches itself off and calls `OpenFirstScene`. Beside this, static
 * functions answer requests for sprite atlases and keep the unanswered ones in a shared state,
 * which does not hang on a living screen.
 */
#include "game/app/UI_Load.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

#include "game/app/DirectMatch.h"
#include "game/avatar/catalogue/AvatarManager.h"
#include "game/career/UI_StartSimple.h"
#include "game/foundation/AppState.h"
#include "game/foundation/GameStatus.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/start/StartError.h"
#include "game/foundation/start/StartSteps.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/activities/Activities.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Splash.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/AppLife.h"
#include "runtime/scene/Scene.h"
#include "runtime/services/Phone.h"
#include "runtime/ui/Canvas.h"

using Common::ResourcesManager;
using Common::StartSteps;

namespace {

struct LoadState {
    // Callbacks by atlas tag, in the order in which they came. A tag stays here until its atlas
    // could be loaded.
    std::map<std::string, std::vector<UI_Load::AtlasCallback>> pendingAtlasRequests;
    // While this handle is set, a new request joins the running routine instead of starting a
    // second one.
    rt::RoutineHandle atlasRetryCoroutine;
};
rt::Static<LoadState> state;

}   // namespace

void UI_Load::Describe(rt::Fields<UI_Load>& saved) {
    saved("_logo", &UI_Load::_logo);
    saved("_loading", &UI_Load::_loading);
    saved("_loading128", &UI_Load::_loading128);
    saved("_loading256", &UI_Load::_loading256);
    saved("splashes", &UI_Load::splashes);
}

void UI_Load::Created() {
    // -1 means that no plan is stored. The daily challenge wins as soon as its key exists, even
    // over a valid `splash_plan`; if its own value is -1, plan 1 is taken.
    int plan = rt::Settings::GetInt("splash_plan", -1);
    if (rt::Settings::Has("daily_challenge_splash"))
        plan = rt::Settings::GetInt("daily_challenge_splash", -1);
    Splash::SetSplashPlan(plan == -1 ? 1 : plan);

    Common::AutoGraphicQuality::SetQualityLevel(Common::AutoGraphicQuality::EstimateQualityLevel());
    ResourcesManager& resources = ResourcesManager::Instance();
    // Added before `Initialize` is called, so an answer that comes within that call is heard too.
    // Both listeners ignore the result: the logo also appears after a failure.
    resources.OnInitialized.AddListener(rt::Delegate<bool>(this, [this](const bool&) {
        if (_logo) _logo->SetActive(true);
        SceneHelper::Init();
    }));
    resources.OnInitialized.AddListener(rt::Delegate<bool>(this, [](const bool&) { PreloadLater(); }));
    rt::SpriteAtlas::SetLateHandler(&UI_Load::AtlasRequested);
    StartCoroutine(ShowLoading());
    GameStatus::SetCurrentState(GameStatus::Status::Others);
}

void UI_Load::Start() {
    ResourcesManager::Instance().OnInitialized.AddListener(this, &UI_Load::ResourcesReady);
    ResourcesManager::Instance().Initialize();
    ChooseSplash();
    rt::AppLife::SetTargetFrameRate(60);
}

void UI_Load::ChooseSplash() {
    // Plans count from 1 and places from 0, so plan 2 shows `splashes[1]`. A plan beyond the list,
    // or one whose place is empty, becomes plan 1, and the stored `splash_plan` is deleted.
    const int plan = Splash::SplashPlan();
    if (plan < 1 || plan > static_cast<int>(splashes.size()) || !splashes[static_cast<size_t>(plan - 1)]) {
        Splash::SetSplashPlan(1);
        rt::Settings::Delete("splash_plan");
    }
    for (size_t place = 0; place < splashes.size(); ++place) {
        if (!splashes[place]) continue;
        Splash::Raise(splashes[place].Get());
        splashes[place]->SetActive(Splash::SplashPlan() == static_cast<int>(place) + 1);
    }
}

void UI_Load::ResourcesReady(const bool& hasWorked) {
    if (!hasWorked) {
        rt::Log::Error("resource manager init error");
        SetEnabled(false);
        Common::ShowStartError(Common::StartTrouble::NoFiles);
        return;
    }
    rt::Log::Info("resource manger init sucess");   // sic
    if (Common::HasStartError())
        return;   // without a save the steps would ask for flags that nobody has read
    // The flag is set after the steps have returned. If one throws, `Update` and `ShowLoading`
    // still see false and no scene opens on half-read data.
    try {
        StartInit();
        resMangerInit = true;
    } catch (const std::exception& error) {   // a table tells its file and row
        SetEnabled(false);
        Common::ShowStartError(Common::StartTrouble::NoFiles, error.what());
    }
}

void UI_Load::StartInit() {
    StartSteps::Run(StartSteps::Screen);
}

/// After the career the first scene hangs on this week's league, and the save may only know last week's.
bool UI_Load::WaitsForLeague() {
    // The time adds up per call, and `Update` calls this once resources and cut-out are known, so
    // the limit runs from then and not from the opening of the screen. At 60 frames a second it is
    // about 90 calls. Unscaled time keeps a changed game speed out of it.
    constexpr float longest = 1.5f;   // s
    if (PZ::ABTest::SimpleStyle() || GameProgress::RawProgress() <= PZ::ABTest::MaxSceneId()) return false;
    waitedForLeague += rt::Clock::UnscaledDeltaTime();
    return !LegendaryMatchManager::Instance().HasConfig() && waitedForLeague < longest;
}

/// A new career that he did not begin would look like a fault of the game.
bool UI_Load::IsTellingOfDamage() {
    // The stored text is both the flag and the parameter of the message. It is deleted when the
    // window closes, and until then `Update` gets no further. If the window cannot be opened, the
    // start goes on and the text stays stored.
    const std::string kept = EasySave::GetString(PlayerSetting::DamagedSaveKey, "");
    if (kept.empty()) return false;
    if (damageNotice) return true;
    const Win_AlertBox::AlertBoxParameter message{
        .Title = "alert_title", .Content = "save_damaged", .ContentParam = kept};
    damageNotice = Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_AlertBox, message);
    if (!damageNotice) return false;
    damageNotice->OnWindowClose.Add({nullptr, [] { EasySave::DeleteString(PlayerSetting::DamagedSaveKey); }});
    return true;
}

void UI_Load::Update() {
    if (!notchInited) notchInited = rt::Phone::IsCutOutKnown();
    if (!resMangerInit || !notchInited || Common::HasStartError()) return;
    if (WaitsForLeague() || IsTellingOfDamage()) return;
    if (!PZ::ABTest::IsReady()) {   // no remote values came: the game does not wait for them
        PZ::ABTest::UsingDefaults();
        PZ::ABTest::SetReady();
    }
    // Off before the scene opens: otherwise the next frame would open it again, also after an
    // exception.
    SetEnabled(false);
    try {
        OpenFirstScene();
    } catch (const std::exception& error) {
        Common::ShowStartError(Common::StartTrouble::NoFiles, error.what());
    }
}

// Handed to the transfer scene as its callback. When a club is to be chosen it loads nothing.
static void OpenMenu(bool choosesClub) {
    if (choosesClub) return;
    if (PZ::ABTest::SimpleStyle())
        rt::Scenes::Load(ScenePath::MainMenuSimple, rt::Scenes::Mode::Only);
    else
        SceneHelper::SwitchToMainMenu();
}

// The first fitting goal wins: a direct match, the game itself for a next scene with an Id below
// 2, the transfer scene when a role is chosen, else the choice of a role. A next scene with Id 1
// thus opens the game even while `select_role` is 0. Without a next scene the role alone decides.
void UI_Load::OpenFirstScene() {
    StartSteps::Run(StartSteps::FirstScene);
    rt::Log::Info("switch to timeline mainmmenu");   // sic
    Owner().GetOrAdd<rt::UiGroup>().isInteractable = false;
    // Must come before the choice below, which reads `select_role` again and, unless a match opens
    // first, then leads to the selection.
    if (AvatarManager::Instance().GetMyFace(false).Name.starts_with("face/skin_female"))
        SyncIntData::SetInt(Srv::select_role, 0);   // the career has men only: he is chosen again
    if (LegendaryMatchManager::Instance().Available())
        (void)PZ::GameDataEffective::SetupForLegendaryMatch(false);
    // Releases `ShowLoading`. It is set ahead of the branches, so the rings can turn whichever
    // scene is loading.
    afterPolicy = true;
    PZ::AppState::Instance().GameReady = true;
    if (DirectMatch::Open()) return;
    if (!PZ::ABTest::SimpleStyle()) UI_StartSimple::ResumeCareer();   // that style has no start page
    const auto& next = PZ::GameDataEffective::Now().Scene;
    if (next && next->Id < 2)
        StartCoroutine(SceneHelper::SwitchToGame());
    else if (SyncIntData::GetInt(Srv::select_role) != 0)
        SceneHelper::SwitchToTransferScene(OpenMenu);
    else
        SceneHelper::SwitchToSelectRole();
}

// --- Atlases that come later

void UI_Load::PreloadLater() {
    // Runs on the helper and not on this component, whose scene is soon replaced.
    Common::MonoHelper::StartCoroutine(PreloadLevelTour());
}

rt::Routine UI_Load::PreloadLevelTour() {
    // A frame's pause lets the other listeners of `OnInitialized` finish first.
    co_await rt::NextFrame();
    for (const char* atlas : {"LevelTourExtra", "Activity", "HighQualityActivity"}) {
        // Caught per atlas, so a failure with the first still leaves the other two their turn.
        try {
            ResourcesManager::Instance().PreloadAtlas(atlas);
        } catch (const std::exception& error) {
            rt::Log::Error("PreloadAtlas {0} failed {1}", atlas, error.what());
        }
    }
}

/// Some pictures still ask for the atlases of the other style.
void UI_Load::AtlasRequested(const std::string& tag, AtlasCallback callback) {
    rt::Log::Info("atlasRequested {0}", tag);
    // A tag "ShopNormal" is looked up, and if need be kept waiting, as "ShopSimple".
    if (tag.find("Normal") == std::string::npos) return TryLoadAtlas(tag, std::move(callback));
    rt::Log::Error("unexpected atlas tag '{0}', remap to Simple", tag);
    TryLoadAtlas(rt::Replace(tag, "Normal", "Simple"), std::move(callback));
}

void UI_Load::TryLoadAtlas(const std::string& tag, AtlasCallback callback) {
    ResourcesManager& resources = ResourcesManager::Instance();
    // Before the manager is initialized nothing is loaded and the request waits. Otherwise the
    // callback may run within this call, so the caller must be ready for it beforehand.
    const auto atlas = resources.Initialized() ? resources.LoadSpriteAtlas(tag) : nullptr;
    if (atlas)
        callback(atlas);
    else
        AddPendingAtlasRequest(tag, std::move(callback));
}

void UI_Load::AddPendingAtlasRequest(const std::string& tag, AtlasCallback callback) {
    auto& pending = state->pendingAtlasRequests;
    if (!pending.contains(tag)) rt::Log::Info("[atlas] waiting for '{0}' (pack not ready)", tag);
    pending[tag].push_back(std::move(callback));
    if (!state->atlasRetryCoroutine)
        state->atlasRetryCoroutine = Common::MonoHelper::StartCoroutine(RetryPendingAtlasRequests());
}

rt::Routine UI_Load::RetryPendingAtlasRequests() {
    while (!state->pendingAtlasRequests.empty()) {
        co_await rt::RealSeconds(1);
        ResourcesManager& resources = ResourcesManager::Instance();
        if (!resources.Initialized()) continue;
        // A copy, because the erase below would invalidate the iterator of a loop over the map
        // itself, and callbacks may add requests while it runs.
        const auto waiting = state->pendingAtlasRequests;
        for (const auto& [tag, callbacks] : waiting) {
            const auto atlas = resources.PreloadAtlas(tag) ? resources.LoadSpriteAtlas(tag) : nullptr;
            if (!atlas) continue;
            // Taken from the live map, so callbacks that joined since the copy are answered too.
            // The entry is gone before the first callback runs: one that asks for the same tag
            // again makes a new entry, which the erase cannot swallow.
            const auto answered = std::move(state->pendingAtlasRequests[tag]);
            state->pendingAtlasRequests.erase(tag);
            rt::Log::Info("[atlas] fulfilled '{0}', {1} request(s)", tag, answered.size());
            for (const AtlasCallback& callback : answered) {
                // One failing callback must not cost the others their atlas.
                try {
                    callback(atlas);
                } catch (const std::exception& error) {
                    rt::Log::Error("[atlas] callback failed for '{0}': {1}", tag, error.what());
                }
            }
        }
    }
}

// --- The rings that turn while the first scene loads

rt::Routine UI_Load::ShowLoading() {
    co_await rt::Until([this] { return resMangerInit; });
    co_await rt::NextFrame();
    co_await rt::Until([this] { return afterPolicy; });
    // The style is asked for here and not earlier: `afterPolicy` follows the point where `Update`
    // has made remote values or defaults ready.
    if (!PZ::ABTest::SimpleStyle() || !_loading) co_return;
    _loading->SetActive(true);
    rt::Sequence rings;
    rings.SetTarget(*this);
    // Fourteen steps of 0.15 s make a round of 2.1 s, which repeats until `Destroyed` ends it.
    for (int step = 0; step < 14; ++step) {
        rings.AppendPause(0.15f);
        rings.AppendCallback([this, step] { TurnRings(step); });
    }
    rings.SetLoops(-1);
    s = rings;
}

/// The inner ring fills in six steps, the outer one follows a step behind; then both empty in the other
/// direction.
void UI_Load::TurnRings(int step) {
    using Direction = rt::UiImage::FillDirection;
    // The inner ring grows from 1/6 at step 0 to full at step 5, rests, and shrinks from 5/6 at
    // step 8 to empty at step 13. The outer is full at step 6 and empty at step 12. The fill
    // direction changes when a ring is full or empty, where the switch does not show.
    const auto share = [](int sixths) { return static_cast<float>(sixths) / 6; };
    if (step < 6) _loading128->fillAmount = share(step + 1);
    if (step >= 8) _loading128->fillAmount = share(13 - step);
    if (step >= 1 && step <= 6) _loading256->fillAmount = share(step);
    if (step >= 7 && step <= 12) _loading256->fillAmount = share(12 - step);
    if (step == 5) _loading128->fill = Direction::Clockwise;
    if (step == 6) _loading256->fill = Direction::Clockwise;
    if (step == 12) _loading256->fill = Direction::CounterClockwise;
    if (step == 13) _loading128->fill = Direction::CounterClockwise;
}

void UI_Load::Destroyed() {
    // The sequence has no end of its own and its callbacks hold `this`.
    s.Kill();
}
