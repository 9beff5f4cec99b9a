#pragma once

#include <array>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"

namespace rt {
class Object;
class Renderer;
}   // namespace rt

/// Reads the team files, "teamAvatar/ID.csv", decides what two sides wear and dresses them.
///
/// A team's home kit has an id below 10000, its away kit 10000 more, a third kit 20000 more. A negative id is
/// the next opponent in spare colours. Row 0 of a file is the keeper, row 1 tells the team's colours. Every
/// call reads its files anew; one that is missing or broken is logged and reads as a team in plain grey.
class TeamAvatarHelper {
public:
    using Row = std::vector<std::string>;
    using ColorPair = std::pair<rt::Color, rt::Color>;
    using NumberColor = std::pair<std::string, std::string>;   // folders of digits: shirt, shorts
    using PlayerLook = std::pair<PlayerKitPathInfo, PlayerAppearancePathInfo>;
    using Players = std::span<rt::Object* const>;

    static constexpr int AVATAR_INTERVAL = 10000;
    static bool IsHomeAvatarId(int id) { return id < AVATAR_INTERVAL; }
    static bool IsAwayAvatarId(int id) { return id > AVATAR_INTERVAL; }
    /// Shown without flag and nation where the player picks a side.
    static constexpr int SpecialTeamAvatar[] = {1585, 11585, 1616, 11616, 1617, 11617,
                                                1618, 11618, 3078, 13078, 3081, 13081};

    /// Once at the start.
    static void Initialize();

    // Dressing a match. Each model also gets an `AppearanceData`.

    /// Model i wears row i. `sleeveNgloves`: for each model, whether he wears arm sleeves and warm gloves.
    /// `otherKit`: of the side that they meet.
    static void Apply(Players players, int teamAvatarId, const std::optional<std::string>& cloth,
                      bool substitute, std::span<const std::pair<bool, bool>> sleeveNgloves, int heroNumber,
                      bool useMatchCompression, std::optional<int> otherKit = {});
    /// Gives the players with these `PlayerId`s the looks behind the squad's rows; drops ids for which the
    /// file has none. True when one was dressed.
    static bool ApplyLegends(Players players, int teamAvatarId, std::vector<int>& legendIds,
                             bool useMatchCompression);
    static void ApplyOfficials(Players officials, int homeTeamAvatarId, rt::Color myTeamColor,
                               rt::Color oppTeamColor);
    /// The name of a referee's shirt that is like neither.
    static std::string FixOfficialCoat(rt::Color myTeamColor, rt::Color oppTeamColor);
    static void ApplyClubUniform(rt::Renderer& renderer, int teamAvatarId, std::optional<int> number,
                                 const std::optional<std::string>& name, bool noBackLogo);

    // Rows and records.

    /// Without the header; never empty, and every row has all its cells. A negative id reads the opponent's.
    static std::vector<Row> ReadTeamRows(int teamAvatarId);
    /// `idx`: the column of the coat. A number that meets `heroNumber` grows by 11, like a substitute's.
    static PlayerLook ParsePlayerInfo(const Row& row, const std::optional<NumberColor>& numberColor,
                                      bool substitute, int heroNumber, int idx,
                                      const std::optional<ColorPair>& presetAvatarColor = {},
                                      const std::optional<Row>& forColorClash = {});
    static PlayerKitPathInfo GetTeamKitPathInfo(int teamAvatarId);
    static bool HasTeamFile(int teamAvatarId);
    /// What stands in for the kit of a negative id: a pair of colours, or coat, shorts and socks.
    static std::pair<std::optional<ColorPair>, std::optional<Row>> GetColorClashAvatar(int id);
    static std::map<int, ColorPair> PresetAvatarColorDitc();   // sic

    // Colours of a team.

    static ColorPair GetTeamCoatShortColor(int avatarId);
    static ColorPair GetTeamCoatColor(int avatarId);
    /// By which the side is known from afar: both of a shirt that is half and half, else shirt and shorts.
    /// One that is all in dark blue shows its trimmings: the boards are Night.
    static ColorPair GetTeamChipColor(int avatarId);
    /// As the file has them, without the kit limit. Both are white after false.
    static bool TryGetTeamCoatColorRaw(int avatarId, rt::Color& color1, rt::Color& color2);
    /// Two that differ.
    static ColorPair GetTeamFlagColor(int avatarId);
    static rt::Color GetApproximateCoatColor(const std::string& coatString,
                                             std::span<const rt::Color> colors);

    // Kits that do not clash.

    /// Mine, the opponent's.
    static std::pair<int, int> FixTeamMyOppClothColor(int myTeamAvatarId, int oppAvatarId, bool trainingStar);
    /// `isHome`: the home side is the player's and keeps its kit.
    static std::pair<int, int> FixHomeAwayClothColor(int homeAvatarId, int awayAvatarId, bool isHome);
    /// For two national teams. Never a spare kit: that is always the opponent's, and each is one here.
    static std::pair<int, int> KitsOfDuel(int host, int guest);
    /// Whether two coat cells differ enough, and how much.
    static std::pair<bool, float> CompareColor(const std::string& homeCell, const std::string& awayCell,
                                               const std::optional<ColorPair>& homeColors = {},
                                               const std::optional<ColorPair>& awayColors = {});

    /// A keeper in a colour of either side changes into one that nobody else wears.
    static void FixKeeperColor(PlayerKitPathInfo& keeper, int kit1, int kit2);

    // Shirt numbers.

    static NumberColor GetApproximateNumberColor(int teamAvatarId);
    static std::vector<std::string> NumberPaths(const std::string& colorFolder, int number);
    /// A number below 1 changes nothing.
    static void ApplyNationNumber(PlayerKitPathInfo& kit, int teamAvatarId, int number);
    /// -1 for none.
    static int GetNumberByCoatPath(const std::vector<std::string>& coatPath);

    // Where the pictures lie.

    static constexpr std::string_view faceFolder = "Assets/Models/player/Textures/parts/",
                                      coatFolder = "Assets/Models/player/Textures/parts/coat/",
                                      glassesFolder = "Assets/Models/player/Textures/parts/glasses/",
                                      gloveFolder = "Assets/Models/player/Textures/parts/glove/",
                                      shoeFolder = "Assets/Models/player/Textures/parts/shoe/",
                                      shortsFolder = "Assets/Models/player/Textures/parts/shorts/",
                                      skinFolder = "Assets/Models/player/Textures/parts/skin/",
                                      sockFolder = "Assets/Models/player/Textures/parts/sock/",
                                      coatNumberFolder = "Assets/Models/player/Textures/parts/coat_number/",
                                      beardFolder = "Assets/Models/player/Textures/parts/beard/",
                                      flagSprite = "NationIcons/", ad_logoSprite = "AdLogo/";
    static constexpr std::string_view coatBaseTexture =
                                          "Assets/Models/player/Textures/parts/coat/jersey_up_white.tga",
                                      shortsBaseTexture =
                                          "Assets/Models/player/Textures/parts/shorts/down.tga",
                                      sockBaseTexture = "Assets/Models/player/Textures/parts/sock/sock.tga";

    /// Whether the game has such a file. Logs nothing.
    static bool Ships(const std::string& path);
    static std::string GetClothPathByName(std::string_view name, std::string_view folder = coatFolder);
    static std::string GetGlassesPathByName(std::string_view name);   // empty for an empty name
    static std::string GetGlovePathByName(std::string_view name);     // the same
    static std::string GetSkinPathByName(std::string_view name);
    static std::string GetShoePathByName(std::string_view name);
    static std::string GetFacePathByName(std::string_view name);
    static std::string GetBeardPathByName(std::string_view name);

    // Colours and shapes as tables write them.

    /// "r,g,b"; a team's colour is kept from black and from glaring. Throws `rt::Error` for any other text.
    static rt::Color StringToColor(std::string_view color, bool teamAvatar);
    /// "r,g,b|r,g,b"; one colour counts twice.
    static ColorPair ReadTwoColor(std::string_view grid);
    static rt::Color int2Color(uint32_t c, bool withAlpha = false);
    /// "JawSize,30|smile,5": 29 weights.
    static std::vector<float> ParseHeadMorph(std::string_view param);

    static void InitHairColor(const std::vector<Row>& allColor);
    static void InitHairSpecColor(const std::vector<Row>& specColors);
    static int HairColorCount();
    static int HairSpecColorCount();
    /// The colour and its dark strands. Indexes wrap round.
    static std::array<rt::Color, 2> GetHairColorByIndex(int idx);
    static rt::Color GetHairSpecColorByIndex(int idx);

private:
    static int FileIdOf(int teamAvatarId);
    static Row KitRow(int teamAvatarId);
    static ColorPair ColorsOfCell(const std::string& cell);
};
