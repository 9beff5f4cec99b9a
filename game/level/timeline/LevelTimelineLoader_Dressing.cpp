/*
 * Dresses the figures of a cutscene: it settles which kits the two sides wear, gives each figure a
 * kit and a look, and puts both on him. `Dress` is the entry and works on one scene with
 * `currentLoadPara`; placeholders become figures first, then one of three ways is taken: the two
 * heroes of a real PvP match, the children of the team nodes, or the figures bound to the
 * director's tracks. The last two read rows of a club's table through `LookOfRow` and
 * `LookOfOfficial` and pass the result to `ApplyPlayerAvatarInfo`, while heroes go through
 * `ApplyHero`. The team-node way also fills `heroTagPlayers` and `finalShooterTagPlayers`, so
 * `ApplyAppearanceToShooter` has an effect only after it.
 */
#include <algorithm>
#include <bitset>

#include "game/avatar/PlayerInfo.h"
#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/model/PlayerLODTimeline.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/foundation/data/Numbers.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/level/timeline/TimelineAutoBind.h"
#include "game/level/timeline/TimelineBall.h"
#include "game/level/timeline/TimelineFigure.h"
#include "game/stadium/props/Tags.h"
#include "game/ui/Inks.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Scene.h"

/// What the two sides of one cutscene wear.
struct LevelTimelineLoader::Kits {
    // Coaches and real PvP heroes are dressed by these; table rows for the teams are read by the
    // pair below.
    int my, opp;      // as asked for
    int kit1, kit2;   // without a clash
};

namespace {

using Helper = TeamAvatarHelper;
// Index of the coat within a row. `LookOfOfficial` overwrites this cell, so it must match what
// `ParsePlayerInfo` is told to read.
constexpr int coatColumn = 1;
constexpr size_t firstOfficial = 11;   // of a club's rows: behind the players, before its legends

/// "1-7" is number 7.
int NumberOfFigure(std::string_view name) {
    // A short name or one without a number gives 0. Callers subtract 1 to get a row, so such a
    // figure asks for row -1, which `LookOfRow` treats as the keeper.
    int number = 0;
    return name.size() > 2 && Common::IntUS::TryParse(name.substr(2), number) ? number : 0;
}

// Row 0 and below is the keeper, whose colour is fitted against both kits; field players get the
// kit's clash colours instead. The table needs at least one row.
Helper::PlayerLook LookOfRow(int kit, int otherKit, int row, int heroNumber) {
    const std::vector<Helper::Row> rows = Helper::ReadTeamRows(kit);
    if (row <= 0) {
        auto keeper = Helper::ParsePlayerInfo(rows[0], Helper::GetApproximateNumberColor(kit), false,
                                              heroNumber, coatColumn);
        Helper::FixKeeperColor(keeper.first, kit, otherKit);
        return keeper;
    }
    const auto [preset, spare] = Helper::GetColorClashAvatar(kit);
    // A row past the end falls back to the last one: with 11 rows, row 14 reads row 10.
    return Helper::ParsePlayerInfo(rows[std::min(row, int(rows.size()) - 1)],
                                   Helper::GetApproximateNumberColor(kit), false, heroNumber, coatColumn,
                                   preset, spare);
}

/// By the last digit of his name, from the first of the tables that has officials; none when none has.
std::optional<Helper::PlayerLook> LookOfOfficial(const rt::Object& figure, std::string_view name,
                                                 std::initializer_list<int> tables, int kit1, int kit2) {
    // The digit comes from `name`, which is the figure's own name or his track's, depending on the
    // caller; `figure` serves the log alone. A name without a digit from 0 to 3 is logged but
    // still gets a look.
    const bool isNumbered = !name.empty() && name.back() >= '0' && name.back() <= '3';
    if (!isNumbered)
        rt::Log::Error(
            "timeline referee node need rename by convention,1:majorReferee 2: assistantReferee1 "
            "3:assistantReferee2 ,scene:{0}",
            figure.InScene().Path());
    for (const int table : tables) {
        const std::vector<Helper::Row> rows = Helper::ReadTeamRows(table);
        // A table needs at least 12 rows to count as having officials; a shorter one passes the
        // turn to the next table in the list.
        if (rows.size() <= firstOfficial) continue;
        const size_t number = isNumbered ? name.back() - '0' : 0;
        // "referee-2" gives 11 - 1 + 2 = row 12. If the table ends at row 11, the clamp takes that
        // one, so officials may share a look but the index stays in range.
        Helper::Row row = rows[std::min(firstOfficial - 1 + number, rows.size() - 1)];
        // The coat is replaced in the copied row before parsing, chosen from the coat and shorts
        // colours of both teams.
        row[coatColumn] = Helper::FixOfficialCoat(Helper::GetTeamCoatShortColor(kit1).first,
                                                  Helper::GetTeamCoatShortColor(kit2).first);
        return Helper::ParsePlayerInfo(row, {}, false, -1, coatColumn);
    }
    // Empty tells the caller to leave the figure as he is.
    return {};
}

/// An older man of the club, in plum and night blue.
Helper::PlayerLook LookOfCoach(int kit) {
    // Row 3 lends the face and the cloth shapes; the colours are replaced below. The kit is passed
    // as its own opponent because a field row ignores the other kit.
    auto [worn, look] = LookOfRow(kit, kit, 3, -1);
    // Keeps the cloth's path and sets both of its colours to the same ink, so no second team
    // colour remains.
    const auto dyed = [](const Cloth& cloth, const Ink& ink) {
        return Cloth{cloth.ClothPath, ink.color, ink.color};
    };
    // A fresh kit, not a changed copy: whatever is not named here, such as other parts of the club
    // kit, stays at its default.
    PlayerKitPathInfo suit{.Sock = dyed(worn.Sock, inks::Night),
                           .Shorts = dyed(worn.Shorts, inks::Night),
                           .Coat = dyed(worn.Coat, inks::Plum)};
    suit.SleeveType = SleeveType::ShowLongSleeve;
    look.HairColor = look.BeardColor = inks::GreyHair.color;
    look.HairDarkColor = inks::GreyHair.shade;
    look.BodyType = BodyType::Strong;
    return {suit, look};
}

// Names that a figure lacks are skipped, so one list serves different models.
void HideChildren(rt::Object& figure, std::initializer_list<const char*> names) {
    for (const char* name : names)
        if (rt::Object* child = figure.Find(name)) child->SetActive(false);
}
void HideCoarseBodies(rt::Object& figure) {
    HideChildren(figure, {"lod0", "lod1", "lod2"});
}
void HideVests(rt::Object& figure) {
    HideChildren(figure, {"Substitute_cloth", "Substitute_cloth_female"});
}

void AddFigureShadow(rt::Object& figure) {
    // A figure without a placeholder component gets a shadow; one with it can opt out by
    // `castsShadow`.
    const auto* placeholder = figure.Get<TimelineFigure>();
    if (!placeholder || placeholder->castsShadow) figure.GetOrAdd<CastPlaneShadow>();
}

}   // namespace

// Needs `director` to be set, since placeholders are embodied for it and the track way reads its
// bindings. An id of -1 in the parameter means the team of the next match.
void LevelTimelineLoader::Dress(rt::Scene& scene, bool isBound) {
    const PZ::GameDataEffective& next = PZ::GameDataEffective::Now();
    const TimeLineLoadParameter& asked = *currentLoadPara;
    const int my = asked.MyTeamAvatarId == -1 ? next.MyTeamAvatarId : asked.MyTeamAvatarId;
    const int opp = asked.OppTeamAvatarId == -1 ? next.OppoTeamAvatarId : asked.OppTeamAvatarId;

    for (const rt::Object* root : scene.Roots())
        for (TimelineFigure* figure : root->AllBelow<TimelineFigure>(true)) {
            // Coaches are embodied and dressed even in a bound scene, and they wear the id as
            // asked for, before any clash is resolved. Other placeholders are embodied only when
            // the scene is not bound.
            if (figure->isCoach) {
                const auto [suit, look] = LookOfCoach(my);
                rt::Object& coach = figure->Embody(*director);
                if (rt::Object* trousers = coach.Find("trousers")) trousers->SetActive(true);
                ApplyPlayerAvatarInfo(coach, suit, look, true);
            } else if (!isBound) {
                figure->Embody(*director);
            }
        }
    // Embodying has to be finished by here, because the ways below look for figures among the
    // nodes' children and the track bindings.
    if (isBound) return;

    // Starting values, kept only by the scenes listed below: an away id of the own team is moved
    // back by the interval, the other stays. Elsewhere both are replaced by the pair that does not
    // clash.
    Kits kits{my, opp, Helper::IsAwayAvatarId(my) ? my - Helper::AVATAR_INTERVAL : my, opp};
    constexpr std::string_view atHome[] = {"choose_nationality", "sign_contract", "transfer_return",
                                           "Joggling"};
    if (std::ranges::count(atHome, scene.Name()) == 0)
        std::tie(kits.kit1, kits.kit2) = Helper::FixTeamMyOppClothColor(my, opp, false);
    rt::Log::Info("StartTimeline: fixed my avatar id {0}, fixed opp avatar id {1}", kits.kit1, kits.kit2);

    // `ForceTeamAvatarBind` outranks `autoBind`: with it, a real PvP match dresses its two heroes
    // and any other match goes by team nodes. Without it, tracks are used whenever there is an
    // `autoBind`, in real PvP too.
    if (next.RealPvP && asked.ForceTeamAvatarBind) {
        ApplyRealPvPHeroAppearance(scene.FindRoot(k_team1NodeName), asked.Team1LocalHero, my,
                                   asked.useMatchCompression);
        ApplyRealPvPHeroAppearance(scene.FindRoot(k_team2NodeName), asked.Team2LocalHero, opp,
                                   asked.useMatchCompression);
    } else if (!autoBind || asked.ForceTeamAvatarBind) {
        DressByTeamNodes(scene, kits);
    } else {
        InitAllAvatarByTrack(kits);
        if (rt::Object* anchor = scene.FindRoot("ball_anchor")) anchor->GetOrAdd<TimelineBall>();
    }
}

void LevelTimelineLoader::DressByTeamNodes(rt::Scene& scene, const Kits& kits) {
    // Must run before the hero loop, as it is what adds this scene's heroes to `heroTagPlayers`.
    // They are first dressed as ordinary players and then dressed over by `ApplyHero`.
    const std::vector<rt::Object*> mates =
        InitAllAvatarByTeamNode(kits.kit1, kits.kit2, scene.FindRoot(k_team1NodeName),
                                PZ::GameDataEffective::Now().GetMyCoatNumber());
    const bool withGlove = scene.Name() != "transfer_player" && !scene.Name().starts_with("prize");
    for (const rt::Ref<rt::Object>& hero : heroTagPlayers) {
        rt::Log::Info("timeline apply hero");
        ApplyHero(*hero, kits.kit1, currentLoadPara->CoatNumber, false, withGlove);
    }
    if (!heroTagPlayers.empty()) {
        rt::Log::Info("timeline fix coat number");
        std::vector<rt::Object*> others = mates;
        // Heroes leave the list so that the number pass changes their mates and not the heroes
        // themselves.
        std::erase_if(others, [](const rt::Object* mate) { return mate->Tag() == Tags::Hero; });
        HeroAvatarConfig::FixCoatNumberUnique(others, currentLoadPara->CoatNumber, false,
                                              currentLoadPara->useMatchCompression);
    }
    // The second team adds nothing to the hero and shooter lists, since those are filled for
    // `k_team1NodeName` alone.
    InitAllAvatarByTeamNode(kits.kit2, kits.kit1, scene.FindRoot(k_team2NodeName), -1);

    const rt::Object* officials = scene.FindRoot(k_refereeNodeName);
    if (!officials) return;
    for (rt::Object* official : officials->Children())
        if (const auto look =
                LookOfOfficial(*official, official->Name(), {kits.kit1, kits.kit2}, kits.kit1, kits.kit2))
            ApplyPlayerAvatarInfo(*official, look->first, look->second, false);
}

std::vector<rt::Object*> LevelTimelineLoader::InitAllAvatarByTeamNode(int avatarId, int otherId,
                                                                      rt::Object* node, int heroNumber) {
    if (!node) return {};
    // The children are copied first, so the loop does not depend on the node's own list while
    // figures are being dressed; the copy is also the result.
    const std::vector<rt::Object*> figures(node->Children().begin(), node->Children().end());
    for (rt::Object* figure : figures) {
        const int number = NumberOfFigure(figure->Name());
        const auto [kit, look] = LookOfRow(avatarId, otherId, number - 1, heroNumber);
        // Holds the number from the name, not the row: "1-7" stores 7 and wears row 6. A name
        // without a number stores 0.
        figure->GetOrAdd<PZ::PlayerInfo>().PlayerId = number;
        ApplyPlayerAvatarInfo(*figure, kit, look, false);
        auto& worn = figure->GetOrAdd<AppearanceData>();
        worn.KitInfo = kit;
        worn.AppearanceInfo = look;
        // Tags count only on the first team. The lists are appended to, not cleared here.
        if (node->Name() != k_team1NodeName) continue;
        if (figure->Tag() == Tags::FinalShooter) finalShooterTagPlayers.emplace_back(figure);
        if (figure->Tag() == Tags::Hero) heroTagPlayers.emplace_back(figure);
    }
    return figures;
}

void LevelTimelineLoader::InitAllAvatarByTrack(const Kits& kits) {
    // Judged by the scene that holds the director, which need not be the one being dressed.
    const bool wearsVests = director->Owner().InScene().Name().find("training") != std::string::npos;
    const int asked = currentLoadPara->CoatNumber;
    const int heroNumber = asked == -1 ? PZ::GameDataEffective::Now().GetMyCoatNumber() : asked;
    std::bitset<11> usedRows;
    // Hands out each of the 11 rows once, so that mates do not look alike. If two figures are
    // named "1-7", the first gets row 6 and the second the lowest free row. A negative row or one
    // above 10 is replaced the same way. With all 11 gone it returns 0, the keeper's, again.
    const auto takeRow = [&](int row) {
        const auto isFree = [&](int one) { return one >= 0 && one < 11 && !usedRows[one]; };
        for (int other = 0; !isFree(row); ++other) {
            if (other == 11) return 0;
            row = other;
        }
        usedRows[row] = true;
        return row;
    };

    std::vector<const rt::Object*> dressed;   // several tracks may move one figure
    for (int track = 0; track < director->TrackCount(); ++track) {
        const std::string& name = director->TrackAt(track).name;
        rt::Object* figure = director->Bound(track);
        // The first track that moves a figure decides his role; later tracks with the same figure
        // are passed over.
        if (!figure || std::ranges::count(dressed, figure)) continue;
        dressed.push_back(figure);

        if (name.starts_with("referee-")) {
            // The home side's table is asked first for officials, then those of the two kits.
            const int home = Helper::IsHomeAvatarId(kits.my) ? kits.my : kits.opp;
            if (const auto look =
                    LookOfOfficial(*figure, name, {home, kits.kit1, kits.kit2}, kits.kit1, kits.kit2))
                ApplyPlayerAvatarInfo(*figure, look->first, look->second, true);
            if (name != "referee-1") PlayerAppearanceTool::ShowRefereeFlag(*figure, false);
            continue;
        }
        // Track names give the role, but a legend may belong to either side, so his figure's name
        // decides.
        const bool isRival = name.starts_with("2-") || (name == "legend" && figure->Name().starts_with("2-"));
        if (name == "hero" || name == "scorer" || name == "hatter") {
            ApplyHero(*figure, kits.kit1, currentLoadPara->CoatNumber, true, true);
        } else if (isRival || name.starts_with("1-") || name == "captain" || name == "legend" ||
                   name == "assister") {
            // The row comes from the figure's name even when the track is called "captain" or
            // "assister". Rivals use it directly and may repeat a look; own players go through
            // `takeRow`.
            const int row = NumberOfFigure(figure->Name()) - 1;
            const auto [kit, look] = isRival ? LookOfRow(kits.kit2, kits.kit1, row, 0)
                                             : LookOfRow(kits.kit1, kits.kit2, takeRow(row), heroNumber);
            ApplyPlayerAvatarInfo(*figure, kit, look, true);
        } else {
            continue;
        }
        // Has to follow the dressing, because `ApplyPlayerAvatarInfo` ends by hiding the vests.
        if (wearsVests)
            PlayerAppearanceTool::ShowVest(*figure, isRival ? LevelTimeLineConfig::OppTeamVestColor()
                                                            : LevelTimeLineConfig::MyTeamVestColor());
        else
            PlayerAppearanceTool::DisableVest(*figure);
    }
    // Both pairs are sent whichever scene is being dressed, so the handler can be given a scene
    // other than the current one.
    showTrophy("cup_enter_field_walk", "cup_ALL");
    showTrophy("endleague2", "hold_cup_animation");
}

void LevelTimelineLoader::ApplyHero(rt::Object& hero, int avatarId, int coatNumber, bool manualLod,
                                    bool withGlove) {
    hero.GetOrAdd<AppearanceData>();   // notes what he puts on
    HeroAvatarConfig::ApplyToHero(hero, false, avatarId, coatNumber, withGlove,
                                  currentLoadPara->useMatchCompression);
    hero.GetOrAdd<PZ::PlayerInfo>().IsHero = true;
    // Comes after `ApplyToHero`, so that the unit scale has the last word when his own height is
    // not wanted.
    if (!currentLoadPara->EnableHeroHeight) hero.Place().SetLocalScale({1, 1, 1});
    // Unlike for other players, this does not depend on `LodEnable`.
    if (manualLod) HideCoarseBodies(hero);
    if (PlaneShadowEnable) AddFigureShadow(hero);
}

void LevelTimelineLoader::ApplyPlayerAvatarInfo(rt::Object& player, const PlayerKitPathInfo& kit,
                                                const PlayerAppearancePathInfo& apperance, bool manualLod) {
    // Stops the clips' animation events from firing on a figure that is only acting in a cutscene.
    if (auto* animator = player.Get<rt::Animator>()) animator->firesEvents = false;
    // Set before `ApplyAllInfo`, as wherever a look is applied here, so the renderers know the
    // body when the clothes go on.
    PlayerAppearanceTool::GetPlayerRenders(player).female = apperance.IsFemale();
    PlayerAppearanceTool::ApplyAllInfo(player, kit, apperance, false, {}, true,
                                       currentLoadPara->useMatchCompression);
    // With `LodEnable` on, a figure either loses his coarse bodies for good or gets the component
    // that handles them, never both. With it off, neither happens.
    if (LodEnable && manualLod) HideCoarseBodies(player);
    if (LodEnable && !manualLod) player.GetOrAdd<PlayerLODTimeline>();
    if (PlaneShadowEnable) AddFigureShadow(player);
    HideVests(player);
}

void LevelTimelineLoader::ApplyAppearanceToShooter(const PlayerKitPathInfo& playerKit,
                                                   const PlayerAppearancePathInfo& appearance) {
    for (const rt::Ref<rt::Object>& shooter : finalShooterTagPlayers) {
        // The list can outlive the figures, for instance when their scene is unloaded, so empty
        // references are skipped.
        if (!shooter) continue;
        PlayerAppearanceTool::GetPlayerRenders(*shooter).female = appearance.IsFemale();
        PlayerAppearanceTool::ApplyAllInfo(*shooter, playerKit, appearance, false, {}, true,
                                           currentLoadPara->useMatchCompression);
    }
}

void LevelTimelineLoader::ApplyRealPvPHeroAppearance(rt::Object* teamNode, bool isLocalHero, int kitAvatarId,
                                                     bool useMatchCompression) {
    // A scene without this team's node, or with an empty one, is left alone. Otherwise only the
    // first child is dressed, as the team's hero.
    if (!teamNode || teamNode->ChildCount() == 0) return;
    rt::Object& figure = teamNode->Child(0);
    const PZ::GameDataEffective& next = PZ::GameDataEffective::Now();
    // The local hero is built from the player's own avatar and coat number, the other from the
    // opponent's profile.
    if (isLocalHero)
        HeroAvatarConfig::ApplyToHero(figure, true, kitAvatarId, next.GetMyCoatNumber(), true,
                                      useMatchCompression);
    else
        ApplyProfileAppearance(figure, next.PvPAIProfilePicInfo, kitAvatarId, useMatchCompression);
    HideVests(figure);
}

void LevelTimelineLoader::ApplyProfileAppearance(rt::Object& player, const ProfilePicInfo& profile,
                                                 int clubChoice, bool useMatchCompression) {
    const PlayerAppearancePathInfo look = BuildProfileAppearance(profile);
    PlayerKitPathInfo kit = Helper::GetTeamKitPathInfo(clubChoice);
    Helper::ApplyNationNumber(kit, clubChoice, profile.NationNumber);
    // Clamped before the cast, so a number outside the enum cannot become an invalid sleeve type:
    // anything below `NoneSleeve` becomes `NoneSleeve`, anything above `ShowLongSleeve` becomes
    // that.
    kit.SleeveType = static_cast<SleeveType>(
        std::clamp(profile.SleeveType, int(SleeveType::NoneSleeve), int(SleeveType::ShowLongSleeve)));
    PlayerAppearanceTool::GetPlayerRenders(player).female = look.IsFemale();
    PlayerAppearanceTool::ApplyAllInfo(player, kit, look, true, {}, true, useMatchCompression);
}

PlayerAppearancePathInfo LevelTimelineLoader::BuildProfileAppearance(const ProfilePicInfo& profile) {
    // The generator's look is the base; gloves, beard colours and body type are then overwritten
    // from the profile, so this call has to come first.
    PlayerAppearancePathInfo look = ProfilePicGenerater::AppearanceOf(profile);
    look.GlovePath =
        Helper::GetGlovePathByName(AvatarManager::Instance().ByIdOrFirst<GloveInfo>(profile.GloveId).Name);
    look.BeardColor = BeardInfo::ColorAt(profile.BeardColorIndex);
    look.BeardColor1 = BeardInfo::ColorAt(profile.BeardColor1Index);
    look.BeardColor2 = BeardInfo::ColorAt(profile.BeardColor2Index);
    // -1 becomes 0 and a value of `Count` or more becomes the last body type, since `Count` itself
    // is no body.
    look.BodyType = static_cast<BodyType>(std::clamp(profile.BodyType, 0, int(BodyType::Count) - 1));
    return look;
}
