#include "game/career/transfer/Win_ChooseClubNumber.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/activities/ActivityConfig.h"
#include "game/net/save/GameProgress.h"
#include "game/online/activities/Win_CommonLeaderboard.h"
#include "game/protocol/Framing.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "tools/common/wire/TestWire.h"
#include "tools/look/scenes/Map.h"

namespace {

CommonLeaderboardParam StarTournament() {
    return {.tag = "star_tournament",
            .themeSprite = "theme_startournament",
            .scoreSprite = "score_star",
            .themeColor = inks::Bottle,
            .leaderboardCode = Srv::STAR_TOURNAMENT_LEADERBOARD,
            .id = 1,
            .endTime = std::chrono::sys_seconds(std::chrono::seconds(rt::Clock::UtcSeconds() + 7200))};
}

Srv::CommonActivityLeaderboard Ranking() {
    Srv::CommonActivityLeaderboard board;
    for (const char* name : {"Ada", "Bruno", "Chidi", "Tarrow", "Emre", "Freja", "Goran", "Hana", "Ines"}) {
        board.add_hero_names(name);
        board.add_scores(96 - 7 * board.scores_size());
        board.add_hero_guilds(board.scores_size() % 2 ? "Polar Eleven" : "");
        board.add_profilepics();
    }
    board.set_self_rank(3);
    board.set_self_team_rank(-1);
    return board;
}

/// What a window is told by whoever opens it in the game.
std::any ParameterOf(const std::string& window) {
    constexpr int firstMatchOfSeason3 = 41;
    if (window == "Pause" || window == "SaveFile" || window == "AutoSaveFileConfirm") return true;
    if (window == "CommonLeaderboard") return StarTournament();
    if (window.starts_with("ChooseSeasonClub")) return firstMatchOfSeason3;
    if (window.starts_with("ChooseClubNumber"))
        return ChooseClubNumberParam{
            .numberChoice = {7, 11, 14, 17, 19, 21, 10, 22, 27},
            .chosenClub = PZ::GameData::GetSeasonClub(GameProgress::SeasonID(), false),
            .legendaryNumber = 10};
    return {};
}

}   // namespace

rt::Image DrawWindow(const std::vector<std::string>& words) {
    if (words.empty()) return {};
    const MapVisit::Device device = MapVisit::Device::Of(words);
    const auto gpu = rt::Gpu::Offscreen(device.width, device.height);
    if (!gpu) return {};
    gpu->isWatched = false;
    MapVisit visit(device);
    TestWire wire;
    visit.PlayUpTo(37);
    visit.ComeBack();
    visit.Wait(3);   // the packs come
    Common::ViewManager& views = Common::ViewManager::Instance();
    views.CloseAllWindow(false);
    const std::string layout = words[0] == "Pause" ? "InGameSettingSimple" : words[0];
    const std::string id = layout.find('/') == std::string::npos ? "UI/Windows/" + layout : layout;
    if (!views.OpenWindow(id, ParameterOf(words[0]))) throw rt::Error(id + " does not open by itself");
    if (words[0] == "CommonLeaderboard") {
        wire.Drop(Srv::STAR_TOURNAMENT_LEADERBOARD);
        wire.Inject(*Framing::Pack(uint16_t(Srv::STAR_TOURNAMENT_LEADERBOARD), Record::Encode(Ranking())));
    }
    visit.Wait(1);
    gpu->isWatched = true;
    rt::Frame::Run(1.0 / 60);
    return *gpu->WholeWindow().Read();
}
