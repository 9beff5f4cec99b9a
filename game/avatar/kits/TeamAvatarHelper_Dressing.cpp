// Putting the rows of a team file on the models of a match.

#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/foundation/Colors.h"

namespace {

// Turns rows of a team file into a kit and a look, puts them on the models and records them in
// each model's AppearanceData. Apply dresses a side and must come before ApplyLegends, which finds
// its players by that record and takes over the shirt, shorts and socks in it. ApplyOfficials
// dresses referees from the home team's rows in a coat from this table. ApplyClubUniform paints
// only a kit on a single renderer. The table's order matters: FixOfficialCoat takes the first
// entry that fits.
constexpr std::pair<const char*, rt::Color> RefereeUniform[] = {{"uniform_referee_1", {0.8f, 0.9f, 0}},
                                                                {"uniform_referee_2", {0, 0, 0}},
                                                                {"referee_jersey", {0, 0.89f, 0.99f}}};

void DressForMatch(rt::Object& player, const PlayerKitPathInfo& kit, const PlayerAppearancePathInfo& look,
                   bool useMatchCompression) {
    PlayerAppearanceTool::GetPlayerRenders(player).female = look.IsFemale();
    PlayerAppearanceTool::ApplyAllInfo(player, kit, look, true, {}, true, useMatchCompression);
}

// Dressing a model again overwrites its record instead of adding a second one.
void NoteWorn(rt::Object& player, const PlayerKitPathInfo& kit, const PlayerAppearancePathInfo& look) {
    auto& worn = player.GetOrAdd<AppearanceData>();
    worn.KitInfo = kit;
    worn.AppearanceInfo = look;
}

}   // namespace

void TeamAvatarHelper::Apply(Players players, int teamAvatarId, const std::optional<std::string>& cloth,
                             bool substitute, std::span<const std::pair<bool, bool>> sleeveNgloves,
                             int heroNumber, bool useMatchCompression, std::optional<int> otherKit) {
    const std::vector<Row> rows = ReadTeamRows(teamAvatarId);
    // Row 1 gives the team's colour, as row 0 is the keeper's; a file with a single row has to use
    // that one.
    const rt::Color coatColor = ColorsOfCell(rows[std::min<size_t>(1, rows.size() - 1)][1]).first;
    const auto [preset, spareKit] = GetColorClashAvatar(teamAvatarId);
    const NumberColor numberColor = GetApproximateNumberColor(teamAvatarId);
    for (size_t place = 0; place < players.size(); ++place) {
        // An empty place is skipped but still uses up its row, so the others keep theirs.
        if (!players[place]) continue;
        // Models beyond the last row repeat it: with 12 rows, place 13 wears row 11.
        const Row& row = rows[std::min(place, rows.size() - 1)];
        auto [kit, look] =
            place == 0 ? ParsePlayerInfo(row, numberColor, substitute, heroNumber,
                                         1)   // the keeper keeps his colours
                       : ParsePlayerInfo(row, numberColor, substitute, heroNumber, 1, preset, spareKit);
        if (place == 0 && otherKit) FixKeeperColor(kit, teamAvatarId, *otherKit);
        // Starts from a fresh kit in which only the name and the back number survive. Sleeves
        // therefore have to be set after this, or they would be lost.
        if (cloth && place > 0)
            kit = {.Coat = {*cloth}, .PlayerName = kit.PlayerName, .CoatNumberPath = kit.CoatNumberPath};
        // The span may be shorter than the side. False leaves what the row says; it takes nothing
        // off.
        if (place < sleeveNgloves.size()) {
            if (sleeveNgloves[place].first) kit.SleeveType = SleeveType::ShowSleeve;
            if (sleeveNgloves[place].second) look.GlovePath = GetGlovePathByName("warm_glove04");
        }
        DressForMatch(*players[place], kit, look, useMatchCompression);
        // Set after dressing, so it reaches only the record, from which ApplyLegends copies it.
        kit.CoatColor = coatColor;
        NoteWorn(*players[place], kit, look);
    }
}

bool TeamAvatarHelper::ApplyLegends(Players players, int teamAvatarId, std::vector<int>& legendIds,
                                    bool useMatchCompression) {
    const std::vector<Row> rows = ReadTeamRows(teamAvatarId);
    const size_t squad = IsHomeAvatarId(FileIdOf(teamAvatarId)) ? 14 : 11;
    // Shortens the caller's list to the rows behind the squad, which also keeps the index below in
    // range. A home file of 16 rows leaves 2 ids; one of 10 rows leaves none, and the inner min
    // stops the unsigned subtraction from wrapping.
    legendIds.resize(std::min(legendIds.size(), rows.size() - std::min(squad, rows.size())));
    const auto [preset, spareKit] = GetColorClashAvatar(teamAvatarId);
    const NumberColor numberColor = GetApproximateNumberColor(teamAvatarId);

    bool anyDressed = false;
    for (size_t legend = 0; legend < legendIds.size(); ++legend) {
        const auto [ownKit, ownLook] =
            ParsePlayerInfo(rows[squad + legend], numberColor, false, -1, 1, preset, spareKit);
        for (rt::Object* player : players) {
            const auto* info = player ? player->GetBelow<PZ::PlayerInfo>(true) : nullptr;
            const auto* worn = info ? player->Get<AppearanceData>() : nullptr;
            // `worn` is null whenever the model or its info is, so this test also guards
            // info->PlayerId. A model that has no record yet is passed over.
            if (!worn || info->PlayerId != legendIds[legend]) continue;
            // His own head, number and boots, in what the others wear today.
            PlayerKitPathInfo kit = ownKit;
            kit.Coat = worn->KitInfo.Coat;
            kit.CoatColor = worn->KitInfo.CoatColor;
            kit.Shorts = worn->KitInfo.Shorts;
            kit.Sock = worn->KitInfo.Sock;
            kit.SleeveType = worn->KitInfo.SleeveType;
            PlayerAppearancePathInfo look = ownLook;
            // Apply may have put on warm gloves that the legend's row knows nothing of.
            look.GlovePath = worn->AppearanceInfo.GlovePath;
            look.ChristmasSet = worn->AppearanceInfo.ChristmasSet;
            DressForMatch(*player, kit, look, useMatchCompression);
            NoteWorn(*player, kit, ownLook);
            anyDressed = true;
        }
    }
    return anyDressed;
}

// If the first shirt is like one side's and the second like the other's, the third is worn. When
// each of the three is like one of the sides, the first is used after all.
std::string TeamAvatarHelper::FixOfficialCoat(rt::Color myTeamColor, rt::Color oppTeamColor) {
    using Common::Util::ColorApproximate;
    for (const auto& [name, color] : RefereeUniform)
        if (!ColorApproximate(color, myTeamColor) && !ColorApproximate(color, oppTeamColor)) return name;
    return RefereeUniform[0].first;
}

void TeamAvatarHelper::ApplyOfficials(Players officials, int homeTeamAvatarId, rt::Color myTeamColor,
                                      rt::Color oppTeamColor) {
    // Away and third kits lead back to the home file: 10007 and 20007 both read 7. Negative ids
    // pass unchanged.
    const std::vector<Row> rows = ReadTeamRows(
        homeTeamAvatarId <= AVATAR_INTERVAL ? homeTeamAvatarId : homeTeamAvatarId % AVATAR_INTERVAL);
    const int count = static_cast<int>(rows.size());
    // Starts three rows before the end, but no later than row 11: 12 rows give 9, 16 give 11, and
    // 2 give 0.
    int place = std::clamp(count - 3, 0, 11);
    for (rt::Object* official : officials) {
        // A copy, because the coat cell is replaced before parsing. The place moves on even for a
        // missing official, and the last row repeats when rows run out.
        Row row = rows[static_cast<size_t>(std::min(place++, count - 1))];
        if (!official) continue;
        row[1] = FixOfficialCoat(myTeamColor, oppTeamColor);
        const auto [kit, look] = ParsePlayerInfo(row, {}, false, -1, 1);
        DressForMatch(*official, kit, look, false);
        NoteWorn(*official, kit, look);
    }
}

void TeamAvatarHelper::ApplyClubUniform(rt::Renderer& renderer, int teamAvatarId, std::optional<int> number,
                                        const std::optional<std::string>& name, bool noBackLogo) {
    PlayerKitPathInfo kit = GetTeamKitPathInfo(teamAvatarId);
    // Cleared first so that without a number, or with one below 1, the shirt stays blank instead
    // of showing the team kit's own.
    kit.CoatNumberPath.clear();
    kit.ShortsNumberPath.clear();
    if (number) ApplyNationNumber(kit, teamAvatarId, *number);
    if (name) kit.PlayerName = *name;
    if (noBackLogo) kit.KitFrontBackLogoPath.clear();
    // Updates a record that exists but adds none, unlike NoteWorn.
    if (auto* worn = renderer.Get<AppearanceData>()) worn->KitInfo = kit;
    RuntimeTextureCompression::MatchAvatarCompression::SetMainTexture(
        renderer.OwnMaterial(), PlayerAppearanceTool::GetUniformSkinTex(&kit, nullptr, true));
}
