// The team files: rows, records, colours and numbers.

#include "game/avatar/kits/TeamAvatarHelper.h"

#include <algorithm>
#include <set>

#include "game/foundation/Colors.h"
#include "game/foundation/Util.h"
#include "game/foundation/data/Csv.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "game/ui/ThemeManager.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

using Row = TeamAvatarHelper::Row;
using ColorPair = TeamAvatarHelper::ColorPair;
using Common::Util::ColorApproximate;

/// From a row's start column.
enum KitCell : size_t {
    // The order is that of the columns in the file. With start column 1, CoatCell is row[1] and
    // NumberCell is row[4]. A new cell must stand where its column stands and before KitCellCount,
    // which is also the number of cells a row needs from its start column on.
    CoatCell,
    ShortsCell,
    SocksCell,
    NumberCell,
    SkinCell,
    ShoeCell,
    GloveCell,
    GlassesCell,
    HairCell,
    HairColorCell,
    FacesCell,
    BodyCell,
    HeadCell,
    SleevesCell,
    FlagCell,
    LogoCell,
    ShoulderLogoCell,
    SockLogoCell,
    ShortsLogoCell,
    ChestLogoCell,
    BeardColorCell,
    KitCellCount,
};

// Also the step by which a shirt number is raised for substitutes and for a clash with the hero.
constexpr int sideSize = 11;

std::string TeamFile(int id) {
    return rt::Format("teamAvatar/{0}.csv", id);
}

/// A set-up reads one file many times.
void TellOnce(const std::string& fault) {
    static rt::Static<std::set<std::string>> told;
    // The whole message is the key, so the same file with another row or another fault is still
    // reported.
    if (told->insert(fault).second) rt::Log::Error("{0}", fault);
}

/// Stands in for a row that cannot be read.
Row PlainRow(size_t place) {
    // The first cell is the column before the kit, and the number follows the place: place 2 wears
    // "black/3".
    Row row{"",
            "jersey_up_white|163,170,184|163,170,184",
            "down|27,26,58",
            "sock|163,170,184",
            rt::Format("black/{0}", place + 1),
            "skin_southeuropean",
            "",
            "",
            "",
            "hair_short",
            "0",
            "face/skin_southeuropean"};
    // The cells added here are empty, which the readers take as not given, and the row gets the
    // length that ParsePlayerInfo asks for with start column 1.
    row.resize(1 + KitCellCount);
    return row;
}

std::vector<std::string> FilledParts(const std::string& cell, char separator) {
    auto parts = rt::Split(cell, separator);
    // Empty parts vanish and later ones move up, so "a||b" has b at place 1. ReadCloth splits
    // without this, because there an empty part means that the colour is not given.
    std::erase(parts, "");
    return parts;
}

std::optional<rt::Color> ColorPart(const std::vector<std::string>& parts, size_t place) {
    if (place >= parts.size() || parts[place].empty()) return std::nullopt;
    return TeamAvatarHelper::StringToColor(parts[place], true);
}

Cloth ReadCloth(const std::string& cell, std::string_view folder) {
    if (cell.empty()) return {};
    const auto parts = rt::Split(cell, '|');
    return {TeamAvatarHelper::GetClothPathByName(parts[0], folder), ColorPart(parts, 1), ColorPart(parts, 2)};
}

std::string SpritePath(std::string_view atlas, const std::string& name) {
    return name.empty() ? "" : std::string(atlas) + name;
}

void ReadLogo(const std::string& cell, std::string& path, std::optional<rt::Color>& color) {
    const auto parts = FilledParts(cell, '|');
    if (!parts.empty()) path = SpritePath(TeamAvatarHelper::ad_logoSprite, parts[0]);
    color = ColorPart(parts, 1);
}

std::optional<BodyType> ReadBodyType(const std::string& cell) {
    if (cell.empty()) return std::nullopt;
    constexpr std::string_view names[] = {"thin", "strong", "normal"};
    const auto found = std::ranges::find(names, rt::ToLower(cell));
    if (found == std::end(names)) throw rt::Error(rt::Format("\"{0}\" is no body type", cell));
    // The place in names is cast to the enum, so the list must keep the order of BodyType.
    return static_cast<BodyType>(found - names);
}

std::vector<std::string> DigitPaths(const std::string& colorFolder, const std::string& digits) {
    std::vector<std::string> paths;
    // One picture for each digit, in reading order: "10" gives 1.png and then 0.png.
    // GetNumberByCoatPath turns such a list back into the number.
    for (const char digit : digits)
        paths.push_back(rt::Format("{0}{1}/{2}.png", TeamAvatarHelper::coatNumberFolder, colorFolder,
                                   std::string(1, digit)));
    return paths;
}

/// "white/10", or with tints for shirt and shorts: "255,0,0|0,0,255/10".
void ReadNumber(const std::string& cell, const std::optional<TeamAvatarHelper::NumberColor>& numberColor,
                bool substitute, int heroNumber, PlayerKitPathInfo& kit) {
    const size_t slash = cell.rfind('/');
    const std::string ownFolder = slash == std::string::npos ? "" : cell.substr(0, slash);
    std::string digits = cell.substr(slash + 1);   // npos + 1 = 0
    int number = rt::ToInt(digits);
    // A substitute's 7 becomes 18. The hero's number is compared after that, so if he wears 18,
    // the substitute gets 29. If neither case applies, the digits stay as they were written.
    if (substitute) digits = rt::ToText(number += sideSize);
    if (number == heroNumber) digits = rt::ToText(number + sideSize);

    const bool isTinted = cell.find('|') != std::string::npos;
    const auto tints = rt::Split(cell.substr(0, cell.find('/')), '|');
    // Tinted digits use the white pictures and take their colour from the cell. Otherwise the
    // caller's folder goes before the one named in the cell.
    kit.CoatNumberPath = DigitPaths(isTinted      ? "white"
                                    : numberColor ? numberColor->first
                                                  : ownFolder,
                                    digits);
    if (isTinted) kit.CoatNumberColor = ColorPart(tints, 0);
    // The shorts get a number only if the caller gave two different folders. In other cases the
    // shorts fields are left alone, even when the cell holds a second tint.
    if (!numberColor || numberColor->first == numberColor->second) return;
    kit.ShortsNumberPath = DigitPaths(isTinted                      ? "white"
                                      : numberColor->second.empty() ? ownFolder
                                                                    : numberColor->second,
                                      digits);
    if (isTinted) kit.ShortsNumberColor = ColorPart(tints, 1);
}

SleeveType ReadSleeves(const std::string& cell) {
    // Under this theme the cell is ignored and chance decides, so two reads of one row may differ.
    if (ThemeManager::Instance().EffectiveTheme() == ThemeManager::Theme::Christmas2026)
        return rt::Random::ForLooks().Int(0, 2) == 0 ? SleeveType::ShowLongSleeve : SleeveType::ShowSleeve;
    return rt::ToLower(cell) == "true" ? SleeveType::ShowSleeve : SleeveType::NoneSleeve;
}

PlayerAppearancePathInfo ReadAppearance(std::span<const std::string> cells) {
    using Helper = TeamAvatarHelper;
    PlayerAppearancePathInfo look;
    look.SkinPath = Helper::GetSkinPathByName(cells[SkinCell]);
    // An empty cell leaves the default of ShoePath, whereas gloves and glasses are looked up even
    // with an empty name.
    if (!cells[ShoeCell].empty()) look.ShoePath = Helper::GetShoePathByName(cells[ShoeCell]);
    look.GlovePath = Helper::GetGlovePathByName(cells[GloveCell]);
    look.GlassesPath = Helper::GetGlassesPathByName(cells[GlassesCell]);
    look.HairMeshName = cells[HairCell];
    int hair = 0;
    // An empty cell is no fault, so only other unreadable text is reported; neither stops the rest
    // of the row from being read.
    if (!rt::TryParse(cells[HairColorCell], hair) && !cells[HairColorCell].empty())
        rt::Log::Error("hair index cant parse:{0}", cells[HairColorCell]);
    look.HairColor = Helper::GetHairColorByIndex(hair)[0];
    look.HairDarkColor = Helper::GetHairColorByIndex(hair)[1];
    look.HairSpecColor = Helper::GetHairSpecColorByIndex(hair);
    for (const std::string& face : FilledParts(cells[FacesCell], ','))
        look.FaceTexturePaths.push_back(Helper::GetFacePathByName(face));
    look.BodyType = ReadBodyType(cells[BodyCell]);
    look.HeadMeshInfo.param = Helper::ParseHeadMorph(cells[HeadCell]);
    if (!cells[BeardColorCell].empty())
        look.BeardColor1 = look.BeardColor2 = look.BeardColor =
            Helper::StringToColor(cells[BeardColorCell], true);
    return look;
}

/// Throws `rt::Error` for what a query or the parser would fail on.
void CheckTeamRow(const Row& row) {
    // The results below are thrown away; the readers are called for the errors they throw, so that
    // ReadTeamRows can replace the row before anyone uses it.
    if (row.size() < 1 + KitCellCount) throw rt::Error("too few cells");
    const auto cells = std::span(row).subspan(1);
    for (const KitCell cell :
         {CoatCell, ShortsCell, SocksCell, SockLogoCell, ShortsLogoCell, ChestLogoCell}) {
        const auto parts = rt::Split(cells[cell], '|');
        // Part 0 is the name of the garment or logo, so the colours start at 1.
        for (size_t place = 1; place < parts.size(); ++place) ColorPart(parts, place);
    }
    if (const std::string& number = cells[NumberCell]; number.find('|') != std::string::npos)
        TeamAvatarHelper::ReadTwoColor(number.substr(0, number.find('/')));
    ColorPart({cells[BeardColorCell]}, 0);
    ReadBodyType(cells[BodyCell]);
}

std::string GetNumberColor(const std::string& cell, const ColorPair& ofTeam) {
    const auto parts = rt::Split(cell, '|');
    // The cell's own colours count only in the forms "name|first" and "name|first|second". With
    // anything else the colours of the team decide.
    const bool hasOwn = (parts.size() == 2 || parts.size() == 3) && !parts[1].empty();
    const auto [first, second] =
        hasOwn ? TeamAvatarHelper::ReadTwoColor(cell.substr(parts[0].size() + 1)) : ofTeam;
    const auto apart = [](rt::Color color, float grey) {
        return Common::Util::DistanceOfRGB(color, {grey, grey, grey}, 1);
    };
    // A first colour as near to white as to black, or nearer, gets black digits.
    if (apart(first, 1) <= apart(first, 0)) return "black";
    // On a dark first colour, a second one close to white calls for the outline, as in
    // "x|20,20,20|255,255,255". With "x|20,20,20" there is no second colour to mind, and the
    // digits are white.
    return parts.size() != 2 && apart(second, 1) < 0.3f ? "black_outline" : "white";
}

bool TryParseColor255(const std::string& text, rt::Color& color) {
    const auto parts = rt::Split(text, ',');
    float channels[3];
    // On failure color keeps its old value. Parts after the third are ignored.
    for (size_t i = 0; i < 3; ++i)
        if (i >= parts.size() || !rt::TryParse(parts[i], channels[i])) return false;
    color = {channels[0] / 255, channels[1] / 255, channels[2] / 255};
    return true;
}

bool TryParseCoatColors(const std::string& cell, rt::Color& color1, rt::Color& color2) {
    const auto parts = rt::Split(cell, '|');
    if (parts.size() >= 3 && TryParseColor255(parts[1], color1) && TryParseColor255(parts[2], color2))
        return true;
    // The first colour may already have been read when the second fails, so both are reset and no
    // half result gets out.
    color1 = color2 = {};
    return false;
}

}   // namespace

int TeamAvatarHelper::FileIdOf(int teamAvatarId) {
    // Negative ids, such as those of the preset colours, have no file of their own and use that of
    // the current opponent.
    return teamAvatarId < 0 ? PZ::GameDataEffective::Now().OppoTeamAvatarId : teamAvatarId;
}

bool TeamAvatarHelper::HasTeamFile(int teamAvatarId) {
    return Common::Util::IsCsvExist(TeamFile(teamAvatarId));
}

std::vector<Row> TeamAvatarHelper::ReadTeamRows(int teamAvatarId) {
    const int id = FileIdOf(teamAvatarId);
    std::vector<Row> rows = HasTeamFile(id) ? Common::Util::ReadCsv(TeamFile(id), true) : std::vector<Row>();
    // A faulty row is replaced in its place, not removed, so the rows after it keep their index.
    // The first row is reported as row 2.
    for (size_t place = 0; place < rows.size(); ++place) try {
            CheckTeamRow(rows[place]);
        } catch (const rt::Error& error) {
            TellOnce(rt::Format("{0}, row {1}: {2}", TeamFile(id), place + 2, error.what()));
            rows[place] = PlainRow(place);
        }
    // The result is never empty: a file without rows yields eleven plain ones. A file that has
    // some rows is not filled up.
    if (!rows.empty()) return rows;
    TellOnce(TeamFile(id) + " is missing or has no rows");
    while (rows.size() < sideSize) rows.push_back(PlainRow(rows.size()));
    return rows;
}

Row TeamAvatarHelper::KitRow(int teamAvatarId) {
    std::vector<Row> rows = ReadTeamRows(teamAvatarId);
    // The second row stands for the team's kit, or the first if there is no other. The subtraction
    // cannot wrap, as ReadTeamRows returns at least one row.
    return std::move(rows[std::min<size_t>(1, rows.size() - 1)]);
}

TeamAvatarHelper::PlayerLook TeamAvatarHelper::ParsePlayerInfo(
    const Row& row, const std::optional<NumberColor>& numberColor, bool substitute, int heroNumber, int idx,
    const std::optional<ColorPair>& presetAvatarColor, const std::optional<Row>& forColorClash) {
    // The sign is tested first, because a negative idx would turn into a huge size in the cast.
    // With idx 1 a row needs 22 cells.
    if (idx < 0 || row.size() < static_cast<size_t>(idx) + KitCellCount)
        throw rt::Error("a player's row has too few cells");
    const auto cells = std::span(row).subspan(static_cast<size_t>(idx));
    const auto garment = [&](KitCell cell) {
        // The spare kit has no leading column, so its coat is cell 0. It may be short; garments it
        // lacks come from the player's row, as do his number, logos and looks.
        return forColorClash && cell < forColorClash->size() ? (*forColorClash)[cell] : cells[cell];
    };

    PlayerKitPathInfo kit;
    kit.Coat = ReadCloth(garment(CoatCell), coatFolder);
    kit.Shorts = ReadCloth(garment(ShortsCell), shortsFolder);
    kit.Sock = ReadCloth(garment(SocksCell), sockFolder);
    // Comes after ReadCloth to replace the colours of the cell. The first preset colour fills both
    // shirt colours, and the shorts keep their own.
    if (presetAvatarColor) kit.Coat.MainColor = kit.Coat.AuxilColor = presetAvatarColor->first;
    ReadNumber(cells[NumberCell], numberColor, substitute, heroNumber, kit);
    kit.SleeveType = ReadSleeves(cells[SleevesCell]);
    kit.FlagPath = SpritePath(flagSprite, cells[FlagCell]);
    kit.KitFrontBackLogoPath = SpritePath(ad_logoSprite, cells[LogoCell]);
    kit.ShoulderLogoPath = SpritePath(ad_logoSprite, cells[ShoulderLogoCell]);
    ReadLogo(cells[SockLogoCell], kit.SockLogoPath, kit.SockLogoColor);
    ReadLogo(cells[ShortsLogoCell], kit.ShortsLogoPath, kit.ShortsLogoColor);
    ReadLogo(cells[ChestLogoCell], kit.ChestLogoPath, kit.ChestLogoColor);
    return {std::move(kit), ReadAppearance(cells)};
}

PlayerKitPathInfo TeamAvatarHelper::GetTeamKitPathInfo(int teamAvatarId) {
    const auto [preset, spareKit] = GetColorClashAvatar(teamAvatarId);
    // No number colours are passed, so the shirt number keeps the folder or tint of its cell and
    // the shorts get none.
    return ParsePlayerInfo(KitRow(teamAvatarId), {}, false, -1, 1, preset, spareKit).first;
}

std::map<int, ColorPair> TeamAvatarHelper::PresetAvatarColorDitc() {
    using rt::Color;
    // The first colour is the one worn on the shirt; TryGetTeamCoatColorRaw also hands out the
    // second.
    return {{-1, {Color::Hex(0xE6E60A), Color::Hex(0xE6E60A)}},
            {-2, {Color::Hex(0x14E614), Color::Hex(0xE6E6E6)}},
            {-3, {Color::Hex(0x0A1EE6), Color::Hex(0xE60A0A)}}};
}

std::pair<std::optional<ColorPair>, std::optional<Row>> TeamAvatarHelper::GetColorClashAvatar(int id) {
    const auto& spareKits = PZ::GameData::Features().ForColorClash;
    // At most one half of the result is filled: the spare kit goes first if the test is on and has
    // this id, then the preset.
    if (PZ::ABTest::AlternateJerseyOnClashNew() && spareKits.contains(id))
        return {std::nullopt, spareKits.at(id)};
    if (const auto presets = PresetAvatarColorDitc(); presets.contains(id))
        return {presets.at(id), std::nullopt};
    return {};
}

/// A finished picture has no colours in its cell; it counts as grey.
ColorPair TeamAvatarHelper::ColorsOfCell(const std::string& cell) {
    const size_t bar = cell.find('|');
    // Both "name|" and "name||1,2,3" count as having no colours, since the first one is empty.
    const bool hasColors = bar != std::string::npos && bar + 1 < cell.size() && cell[bar + 1] != '|';
    return ReadTwoColor(hasColors ? cell.substr(bar + 1) : "163,170,184");
}

/// Of the spare kit, if he wears one that has it.
static std::string WornCell(const Row& row, const std::optional<Row>& spareKit, KitCell cell) {
    // A team row has one column before the coat, a spare kit has none.
    return spareKit && cell < spareKit->size() ? (*spareKit)[cell] : row[1 + cell];
}

ColorPair TeamAvatarHelper::GetTeamCoatShortColor(int avatarId) {
    const Row row = KitRow(avatarId);
    const auto [preset, spareKit] = GetColorClashAvatar(avatarId);
    return {preset ? preset->first : ColorsOfCell(WornCell(row, spareKit, CoatCell)).first,
            ColorsOfCell(WornCell(row, spareKit, ShortsCell)).first};
}

ColorPair TeamAvatarHelper::GetTeamCoatColor(int avatarId) {
    // This is the shirt as the file has it; preset and spare kit are left out, unlike in
    // GetTeamCoatShortColor.
    return ColorsOfCell(KitRow(avatarId)[1 + CoatCell]);
}

ColorPair TeamAvatarHelper::GetTeamChipColor(int avatarId) {
    constexpr float most = 0.6f;   // of a shirt whose second colour is seen as well as its first
    const auto [preset, spareKit] = GetColorClashAvatar(avatarId);
    const std::string coat = WornCell(KitRow(avatarId), spareKit, CoatCell);
    const auto& shares = PZ::GameData::Features().JerseyUpCompareWeight;
    const auto share = shares.find(coat.substr(0, coat.find('|')));
    // At a share of 0.6 or less the chip shows both shirt colours, above that the shirt and the
    // shorts. A preset makes the shirt one colour, so it is never mixed.
    const bool isMixed = !preset && share != shares.end() && share->second <= most;
    const ColorPair chip = isMixed ? ColorsOfCell(coat) : GetTeamCoatShortColor(avatarId);
    const auto isLost = [](const rt::Color& color) {
        return Common::Util::DistanceOfRGB(color, inks::Night.color, 1) < 0.2f;
    };
    // One colour that stands out from the night ink is enough; the flag colours step in when both
    // would be lost.
    return isLost(chip.first) && isLost(chip.second) ? GetTeamFlagColor(avatarId) : chip;
}

bool TeamAvatarHelper::TryGetTeamCoatColorRaw(int avatarId, rt::Color& color1, rt::Color& color2) {
    color1 = color2 = {};
    if (avatarId >= 0) {
        if (!HasTeamFile(avatarId)) return false;
        // Reads the file itself and not through ReadTeamRows, whose plain rows would pass for real
        // colours. The second row must exist, as there is no falling back to the first here.
        const auto rows = Common::Util::ReadCsv(TeamFile(avatarId), true);
        return rows.size() > 1 && rows[1].size() > 1 && TryParseCoatColors(rows[1][1], color1, color2);
    }
    const auto& spareKits = PZ::GameData::Features().ForColorClash;
    if (spareKits.contains(avatarId) && !spareKits.at(avatarId).empty())
        return TryParseCoatColors(spareKits.at(avatarId)[0], color1, color2);
    const auto presets = PresetAvatarColorDitc();
    if (presets.contains(avatarId)) std::tie(color1, color2) = presets.at(avatarId);
    return presets.contains(avatarId);
}

ColorPair TeamAvatarHelper::GetTeamFlagColor(int avatarId) {
    const auto [coat, shorts] = GetTeamCoatShortColor(avatarId);
    // Looks for a second colour that differs from the shirt: first the shorts, then the second
    // colour of the shirt, then that of the shorts, and last the colours of the paired team.
    if (!ColorApproximate(coat, shorts)) return {coat, shorts};
    // The pairing below adds or subtracts an interval, which needs the id of a real file and not a
    // negative one.
    const int id = FileIdOf(avatarId);
    const PlayerKitPathInfo kit = GetTeamKitPathInfo(id);
    for (const auto& second : {kit.Coat.AuxilColor, kit.Shorts.AuxilColor})
        if (second && !ColorApproximate(coat, *second)) return {coat, *second};
    const auto [otherCoat, otherShorts] =
        GetTeamCoatShortColor(id <= AVATAR_INTERVAL ? id + AVATAR_INTERVAL : id - AVATAR_INTERVAL);
    // The other team's shorts are the last resort and are not compared, so the two colours may
    // still be alike.
    return {coat, ColorApproximate(coat, otherCoat) ? otherShorts : otherCoat};
}

TeamAvatarHelper::NumberColor TeamAvatarHelper::GetApproximateNumberColor(int teamAvatarId) {
    const Row row = KitRow(teamAvatarId);
    const std::string &coat = row[1 + CoatCell], &shorts = row[1 + ShortsCell];
    const ColorPair ofTeam{ColorsOfCell(coat).first, ColorsOfCell(shorts).first};
    const bool isMixed = PZ::GameData::Features().BusyCoats.contains(coat.substr(0, coat.find('|')));
    const int style = PZ::ABTest::JerseyNumberStyle();
    // Style 2 turns "white" into "white2"; styles below 2 add nothing.
    const std::string ending = style >= 2 ? rt::ToText(style) : "";
    // A shirt listed as busy gets the outline whatever its colours are; the shorts are still
    // judged by theirs.
    return {(isMixed ? "black_outline" : GetNumberColor(coat, ofTeam)) + ending,
            GetNumberColor(shorts, ofTeam) + ending};
}

std::vector<std::string> TeamAvatarHelper::NumberPaths(const std::string& colorFolder, int number) {
    return DigitPaths(colorFolder, rt::ToText(number));
}

void TeamAvatarHelper::ApplyNationNumber(PlayerKitPathInfo& kit, int teamAvatarId, int number) {
    if (number < 1) return;
    const auto [ofShirt, ofShorts] = GetApproximateNumberColor(teamAvatarId);
    kit.CoatNumberPath = NumberPaths(ofShirt, number);
    // As in ReadNumber, the shorts get a number only if their folder differs from the shirt's;
    // otherwise the kit keeps what it had.
    if (ofShorts != ofShirt) kit.ShortsNumberPath = NumberPaths(ofShorts, number);
}

int TeamAvatarHelper::GetNumberByCoatPath(const std::vector<std::string>& coatPath) {
    std::string digits;
    for (const std::string& path : coatPath) {
        // A path without a slash works too, since npos + 1 is 0. The paths ".../1.png" and
        // ".../0.png" give 10, and an empty list gives -1.
        const size_t start = path.rfind('/') + 1;
        digits += path.substr(start, path.rfind('.') - start);
    }
    return coatPath.empty() ? -1 : rt::ToInt(digits);
}
