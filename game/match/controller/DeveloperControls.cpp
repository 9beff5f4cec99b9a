/*
 * Runs the developer's buttons and the overlay of level, tick, match and difficulty. Created wires
 * the buttons to GameView, which lies above this object, or to the engine connection, then builds
 * the overlay. The show methods write into its labels and return early if it was never built.
 */
#include "game/match/controller/DeveloperControls.h"

#include "game/avatar/compression/MatchAvatarCompressionControls.h"
#include "game/engine/Connection.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/AppState.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchDifficulty.h"
#include "game/match/controller/StoredDifficulty.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiText.h"

namespace PZ {

// Looked up anew at each call; the object must sit below a GameView, since the result is
// dereferenced unchecked.
GameView& DeveloperControls::View() const {
    return *Owner().GetAbove<GameView>();
}

void DeveloperControls::Created() {
    // Finds a button by name below the owner and adds the action to its clicks. All the names
    // wired here must exist with a Button on them.
    const auto wire = [this](std::string_view button, rt::Delegate<> action) {
        Owner().Find(button)->Get<rt::Button>()->Clicked.Add(std::move(action));
    };
    wire("RestartStep", {this, [this] { View().RestartGame(false); }});
    wire("ReplayStep", {&View(), &GameView::ReplayStep});
    wire("RetryStep", {this, [this] { View().RetryStep(true); }});
    wire("QuickWin", {&View(), &GameView::OnQuickWin});
    // Only asks for the config over the connection; WriteDump is what puts a config text into a
    // file.
    wire("DumpConfig", {this, [] { Common::Connection::Instance().WriteMessage(OpCode::CsPzDumpConfig); }});
    CreateOverlay();
}

void DeveloperControls::CreateOverlay() {
    const auto model =
        Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/UI/Windows/InGameDebug");
    // Without the template the label pointers stay empty, and the methods that write to them turn
    // into no-ops, while the buttons wired above still work.
    if (!model) return;
    rt::Object& overlay = model->Copy(Owner());
    _levelName = overlay.Find("Level")->Get<rt::UiText>();
    _tick = overlay.Find("Tick")->Get<rt::UiText>();
    _matchIdText = overlay.Find("MatchID")->Get<rt::UiText>();
    _diffAdjust = overlay.Find("DiffAdjust/diff")->Get<rt::TextField>();
    _diffAdjust->Changed.Add({this, [this](const std::string& text) {
                                  const int level = Common::IntUS::Parse(text);
                                  // Only a change that doesn't come from ShowDifficultyLevel goes
                                  // on to the difficulty; otherwise displaying a level would also
                                  // apply it.
                                  if (!isWritingField)
                                      View().difficulty->MutatePlayerProperty(level, 1, 1, true);
                              }});
    RuntimeTextureCompression::MatchAvatarCompressionControls::Attach(overlay, Match::DescribeHairTextures);
    Refresh();
}

// Needs the app's debug switch on and the player's hideDebug setting off. If either fails it
// returns without hiding controls that are already up; that is left to Hide. In a cutscene, replay
// and retry are taken away and the other buttons stay.
void DeveloperControls::Show(bool isCutscene) {
    if (!AppState::Instance().ShowDebugInfo || PlayerSetting::hideDebug()) return;
    Owner().SetActive(true);
    Owner().Find("ReplayStep")->SetActive(!isCutscene);
    Owner().Find("RetryStep")->SetActive(!isCutscene);
}

void DeveloperControls::Hide() {
    Owner().SetActive(false);
}

void DeveloperControls::SetupDebugLevelUI() {
    const PZLevel::LevelData* level = MatchLevels::PlayableLevel();
    // With no playable level the difficulty shown is 0.
    difficulty = level ? level->Difficulty() : 0;
    Refresh();
}

void DeveloperControls::Refresh() {
    // CreateOverlay fills all the labels together, so this one check covers the match ID label
    // too. Past it a current match is required, as the dribble setting is read straight from it.
    if (!_levelName) return;
    _levelName->SetText(rt::Format(
        "{0}: Lv {1}-{2} | Diff {3} | Tier {4} | Rank1 {5} | Rank2 {6} | RealRank {7} | {8}",
        ABTest::ABPlan(), CurrentMode().MatchSceneId, MatchLevels::CurrentLevelId(), difficulty,
        StoredDifficulty::Tier(), ABTest::GetAutoDifficultyRank(1), ABTest::GetAutoDifficultyRank(2),
        GameData::GetCurrentPlayerRank(), Match::GetMatch()->ballDestInput->AutoDribblePast));
    _matchIdText->SetText(rt::Format("MatchID: {0}", Common::VurireMatchAI::EngineMatchId()));
}

void DeveloperControls::ShowTick() {
    if (_tick) _tick->SetText(rt::Format("Tick {0}", MatchLevels::Tick()));
}

void DeveloperControls::ShowDifficultyLevel(int level) {
    if (!_diffAdjust) return;
    // The flag has to be up while the text is set and down again after it, or the developer's own
    // typing would be ignored from then on.
    isWritingField = true;
    _diffAdjust->SetText(std::to_string(level));
    isWritingField = false;
}

void DeveloperControls::DebugCelebrationTimeline(std::string_view timeline) {
    // Appends to the text already there, so calls pile up: "L", then "L | a", then "L | a | b".
    // The next Refresh writes the whole line anew and drops them.
    if (_levelName) _levelName->SetText(rt::Format("{0} | {1}", _levelName->Text(), timeline));
}

void DeveloperControls::WriteDump(std::string_view config) {
    // The stamp goes down to the second, so two dumps within the same second get the same path.
    const std::string stamp =
        rt::FormatDate("yyyyMMddHHmmss", Utils::GetLocalTime().time_since_epoch().count());
    const std::string path = rt::Format("{0}/gameconfig-{1}.config", rt::Folders::Persistent(), stamp);
    if (rt::Files::Write(path, config))
        rt::Log::Info("[DumpConfig] game config dumped to {0}", path);
    else
        rt::Log::Error("[DumpConfig] cannot write {0}", path);
}

}   // namespace PZ
