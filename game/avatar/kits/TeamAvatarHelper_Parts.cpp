// Paths of the pictures, and colours and shapes as the tables write them.

#include <algorithm>
#include <charconv>
#include <cmath>

#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/Colors.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "runtime/assets/Bundle.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

// Holds three lists that share one rule: a position in a list is the index of a hair colour. The
// first two come from the same rows, so one index gives a colour and its dark shade; the third
// comes from another table and may have another length.
struct HairTables {
    std::vector<uint32_t> _hairColors, _hairDarkColors, _hairSpecColors;
};
rt::Static<HairTables> hairTables;

std::string PathOfPart(std::string_view folder, std::string_view name, std::string_view ending = ".png") {
    return rt::Format("{0}{1}{2}", folder, name, ending);
}

// Reads one column as hexadecimal numbers, one for each row and in row order, because the callers
// use the position as the colour's index. A row too short for the column counts as an empty cell,
// and that throws like any other unreadable cell, since skipping it would shift all later indexes.
std::vector<uint32_t> HexColumn(const std::vector<TeamAvatarHelper::Row>& rows, size_t column,
                                const char* file) {
    std::vector<uint32_t> numbers;
    for (const auto& row : rows) {
        const std::string cell = column < row.size() ? row[column] : "";
        // The new entry is appended first and then written into, so the count already includes a
        // failing row: an error in the first row is reported with 1 + 1 = 2. Comparing the end as
        // well refuses cells that are a number only at the start, such as "ff00zz".
        const auto [end, error] =
            std::from_chars(cell.data(), cell.data() + cell.size(), numbers.emplace_back(), 16);
        if (error != std::errc() || end != cell.data() + cell.size())
            throw rt::DataError(file, numbers.size() + 1, rt::ToText(static_cast<int>(column)));
    }
    return numbers;
}

// Takes any index and goes round the table. In C++ the remainder keeps the sign of the index,
// hence the second addition: with 5 colours, -1 gives (-1 + 5) % 5 = 4, and 7 gives 2. The count
// is made signed first, or a negative index would turn into a huge unsigned one.
rt::Color WrappedColor(const std::vector<uint32_t>& table, int index, rt::Color ofEmptyTable) {
    if (table.empty()) return ofEmptyTable;
    const int count = static_cast<int>(table.size());
    return TeamAvatarHelper::int2Color(table[static_cast<size_t>((index % count + count) % count)]);
}

/// Lifts what is nearly black, and pulls what glares towards grey until its brightest channel is the limit.
void LimitKitColor(std::array<int, 3>& channels, int limit) {
    // With a limit of 230, a colour whose brightest channel is below 25 becomes an even grey of
    // 25, so its tint is lost.
    if (std::ranges::max(channels) < 255 - limit) channels.fill(255 - limit);
    // Measured after the lift, since that may have changed all the channels.
    const int most = std::ranges::max(channels);
    // A brightest channel of 127 would make the divisor below zero; that can come up when the
    // limit is under 127.
    if (most <= limit || most == 127) return;
    // The share is how far each channel moves towards 127. With limit 200, the colour 250, 100, 30
    // has a share of 50 / 123, about 0.41, and becomes 200, 111, 69. The brightest channel is set
    // to the limit directly, so rounding can't miss it.
    const double share = static_cast<double>(most - limit) / (most - 127);
    for (int& channel : channels)
        channel = std::clamp(
            channel == most ? limit : static_cast<int>(std::nearbyint(channel + share * (127 - channel))), 0,
            255);
}

}   // namespace

void TeamAvatarHelper::Initialize() {
    PlayerKitPathInfo::CoatBasePath() = coatBaseTexture;
    PlayerKitPathInfo::ShortsBasePath() = shortsBaseTexture;
    PlayerKitPathInfo::SockBasePath() = sockBaseTexture;
    PlayerAppearanceTool::Init();
}

// Two dots in a row refuse a path before either store is asked, even inside a file name. Otherwise
// it is enough that one of the two stores has the file.
bool TeamAvatarHelper::Ships(const std::string& path) {
    if (path.find("..") != std::string::npos) return false;
    return Common::ResourcesManager::Instance().IsFileExist(path) || rt::Content::Has(path);
}

// Only the .png is looked up. The .tga path is returned without a check, so a picture missing in
// both forms comes back as a .tga path, and the loader has to cope with it.
std::string TeamAvatarHelper::GetClothPathByName(std::string_view name, std::string_view folder) {
    const std::string png = PathOfPart(folder, name);
    return Ships(png) ? png : PathOfPart(folder, name, ".tga");
}

// An empty name means no glasses, and the empty path makes `TexturePool::LoadTexture2D` return
// nothing without a log line. Gloves below follow the same rule.
std::string TeamAvatarHelper::GetGlassesPathByName(std::string_view name) {
    return name.empty() ? "" : GetClothPathByName(name, glassesFolder);
}

std::string TeamAvatarHelper::GetGlovePathByName(std::string_view name) {
    return name.empty() ? "" : PathOfPart(gloveFolder, name);
}

std::string TeamAvatarHelper::GetSkinPathByName(std::string_view name) {
    return PathOfPart(skinFolder, name);
}

std::string TeamAvatarHelper::GetShoePathByName(std::string_view name) {
    return PathOfPart(shoeFolder, name);
}

std::string TeamAvatarHelper::GetFacePathByName(std::string_view name) {
    return PathOfPart(faceFolder, name);
}

std::string TeamAvatarHelper::GetBeardPathByName(std::string_view name) {
    return PathOfPart(beardFolder, name);
}

// Needs at least three whole numbers between commas and throws when one is missing or unreadable;
// further parts are ignored.
rt::Color TeamAvatarHelper::StringToColor(std::string_view color, bool teamAvatar) {
    auto parts = rt::Split(color, ',');
    // Empty parts are dropped before counting, so "255,,128,0" reads as 255, 128, 0.
    std::erase(parts, "");
    std::array<int, 3> channels{};
    for (size_t i = 0; i < channels.size(); ++i)
        if (i >= parts.size() || !rt::TryParse(parts[i], channels[i]))
            throw rt::Error(rt::Format("\"{0}\" is no colour", color));
    // The limit applies to team colours alone, and 255 switches it off. It works on whole
    // channels, so it has to come before the division by 255.
    if (const int limit = PZ::ABTest::TeamAvatarRGBCompress(); teamAvatar && limit != 255)
        LimitKitColor(channels, limit);
    const auto share = [&](size_t i) { return static_cast<float>(channels[i]) / 255; };
    return {share(0), share(1), share(2)};
}

// Reads "first|second". With "255,0,0|0,0,255" the pair is red and blue; with "255,0,0", with
// "255,0,0|" or with more than two parts, the first colour stands for both. Both go through the
// limit for team colours.
TeamAvatarHelper::ColorPair TeamAvatarHelper::ReadTwoColor(std::string_view grid) {
    const auto parts = rt::Split(grid, '|');
    const rt::Color first = StringToColor(parts[0], true);
    return {first, parts.size() == 2 && !parts[1].empty() ? StringToColor(parts[1], true) : first};
}

rt::Color TeamAvatarHelper::int2Color(uint32_t c, bool withAlpha) {
    return withAlpha ? Common::Util::HexToColor(c) : rt::Color::Hex(c);
}

// Reads entries such as "name,30|other,-5" into one weight for each name in
// `HeadMeshParamTypeString`, in the order of that array. Shapes that are not mentioned stay 0,
// unknown names are ignored, upper and lower case are alike, and the last of several entries for a
// shape wins.
std::vector<float> TeamAvatarHelper::ParseHeadMorph(std::string_view param) {
    std::vector<float> weights(std::size(HeadMeshParamTypeString));
    for (const std::string& entry : rt::Split(param, '|')) {
        const auto parts = rt::Split(entry, ',');
        // An entry without a value, such as the empty one after a closing bar, is skipped, since
        // the code below reads the second part.
        if (parts.size() < 2) continue;
        const std::string name = rt::ToLower(parts[0]);
        for (size_t shape = 0; shape < weights.size(); ++shape)
            if (rt::ToLower(HeadMeshParamTypeString[shape]) == name)
                weights[shape] = static_cast<float>(rt::ToInt(parts[1]));
    }
    return weights;
}

// Both columns are read from the same rows, which keeps colour and dark shade in step. Each list
// is replaced as a whole, so a second call does not append.
void TeamAvatarHelper::InitHairColor(const std::vector<Row>& allColor) {
    hairTables->_hairColors = HexColumn(allColor, 1, "heroAvatar/hairColorConfig.csv");
    hairTables->_hairDarkColors = HexColumn(allColor, 2, "heroAvatar/hairColorConfig.csv");
}

void TeamAvatarHelper::InitHairSpecColor(const std::vector<Row>& specColors) {
    hairTables->_hairSpecColors = HexColumn(specColors, 1, "heroAvatar/hairSpecColorConfig.csv");
}

int TeamAvatarHelper::HairColorCount() {
    return static_cast<int>(hairTables->_hairColors.size());
}

int TeamAvatarHelper::HairSpecColorCount() {
    return static_cast<int>(hairTables->_hairSpecColors.size());
}

// The colour comes first, its dark shade second. While the table is empty, any index gives brown
// hair.
std::array<rt::Color, 2> TeamAvatarHelper::GetHairColorByIndex(int idx) {
    return {WrappedColor(hairTables->_hairColors, idx, inks::BrownHair.color),
            WrappedColor(hairTables->_hairDarkColors, idx, inks::BrownHair.shade)};
}

rt::Color TeamAvatarHelper::GetHairSpecColorByIndex(int idx) {
    return WrappedColor(hairTables->_hairSpecColors, idx, inks::BrownHair.color);
}
