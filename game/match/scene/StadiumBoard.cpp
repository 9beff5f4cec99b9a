/*
 * Puts the score into the order of a board, home side first, and writes it to the ScoreBoard3D.
 * The level tells its numbers as own and theirs, and HomeFirst() swaps them for an away match: 2
 * own and 1 theirs become 1 and 2.
 */
#include "game/match/scene/StadiumBoard.h"

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/link/CampScore.h"
#include "game/stadium/boards/ScoreBoard3D.h"

namespace PZ {
namespace {

std::pair<int, int> HomeFirst(int own, int theirs) {
    return StadiumBoard::IsHomeMatch() ? std::pair(own, theirs) : std::pair(theirs, own);
}

}   // namespace

bool StadiumBoard::IsHomeMatch() {
    const auto& scene = GameDataEffective::Now().Scene;
    // Without a scene the match counts as away.
    return scene && scene->IsHome;
}

std::pair<int, int> StadiumBoard::HomeAndGuest(const GameData::Level& level) {
    // The camps keep their order A, B and are not swapped by HomeFirst().
    if (GameDataEffective::Now().PKMode()) return {Utils::Camps().CampAScore, Utils::Camps().CampBScore};
    return HomeFirst(level.MyScore, level.OppoScore);
}

std::pair<int, int> StadiumBoard::PenaltiesOfHomeAndGuest(const GameData::Level& level) {
    return HomeFirst(level.MyPenalties, level.OppoPenalties);
}

void StadiumBoard::Show(const GameData::Level& level) {
    const auto [home, guest] = HomeAndGuest(level);
    const auto [homePenalties, guestPenalties] = PenaltiesOfHomeAndGuest(level);
    if (level.IsShootOut())
        ScoreBoard3D::SetTime(rt::Format("{0}-{1}", homePenalties, guestPenalties));
    else
        ShowMinute(level.Time);
    ScoreBoard3D::SetHomeScore(home);
    ScoreBoard3D::SetGuestScore(guest);
}

void StadiumBoard::ShowMinute(int minute) {
    // -1 shows "-", 0 shows "0:00" and 67 shows "67:00".
    ScoreBoard3D::SetTime(minute < 0 ? "-" : rt::Format("{0}:00", minute));   // a training has no clock
}

}   // namespace PZ
