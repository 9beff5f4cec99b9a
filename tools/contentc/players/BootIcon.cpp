/*
 * Composes the picture of a boot from three drawn layers and the leather of the model. The outline
 * lies at the bottom, then the leather, cut to the shape of the upper, and on top collar, shade,
 * laces and sole in the leather's second ink. The layers are rendered first, and then a function
 * run for each pixel finds the matching texel of the leather and blends the four together.
 */
#include "tools/contentc/players/BootIcon.h"

#include <algorithm>
#include <map>

#include "runtime/core/Text.h"
#include "tools/contentc/pictures/Draw.h"
#include "tools/contentc/players/Paint.h"

namespace content::figure {
namespace {

constexpr float heel = 12, toe = 197, ground = 141;   // of the drawing below
constexpr int leatherFrom = 36, laceFrom = 62;        // columns of a boot's picture: it begins with the sole
constexpr const char* low =
    "M24 82C34 97 56 97 72 73L94 64C108 84 124 97 144 103C174 107 194 120 197 138C150 146 110 134 84 "
    "139C62 143 40 143 24 139C12 120 17 98 24 82z";
constexpr const char* high =
    "M28 88L33 34C48 27 76 27 90 33L95 64C108 84 124 97 144 103C174 107 194 120 197 138C150 146 110 "
    "134 84 139C62 143 40 143 24 139C14 120 20 104 28 88z";
constexpr const char *tongue = "M72 73L82 48C90 44 100 44 106 48L94 64z",
                     *cuff = "M33 34C48 27 76 27 90 33L91 46C76 40 48 40 32 47z";
constexpr const char* sole =
    "M22 139C40 143 62 143 84 139C110 134 150 146 197 138C199 146 194 152 184 152C150 156 120 146 92 149C70 "
    "152 50 153 34 "
    "152C26 151 22 146 22 139zM32 150H50L46 170H37zM58 151H76L72 170H63zM116 149H134L130 169H121zM143 "
    "152H161L157 171H148z"
    "M170 151H186L181 168H174z";
constexpr const char* shade =
    "M15 118C60 134 118 116 192 126C195 130 196 134 197 138C150 146 110 134 84 139C62 143 40 143 24 "
    "139C17 132 15 126 15 118z";
constexpr const char* laces = "M85 89L103 69M96 101L114 81M108 110L126 90M121 117L139 97";

// One view box for all layers, so that the same pixel means the same place in each of them.
rt::Image DrawLayer(const std::string& shapes) {
    return DrawSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 208 208">)" + shapes + "</svg>");
}

/// The first two inks of the leather, the commoner one first. The picture's left edge is the sole.
std::pair<rt::Color8, rt::Color8> InksOf(const rt::Image& leather) {
    // Counts texels by colour, packed as red, green and blue from the top byte down; alpha is
    // ignored. The leather has to be wider than `leatherFrom`, or there is no ink to find.
    std::map<uint32_t, int> texels;
    for (int y = 0; y < leather.height; ++y)
        for (int x = leatherFrom; x < leather.width; ++x) {
            const rt::Color8 ink = leather.Pixel(x, y);
            ++texels[uint32_t(ink.r << 16 | ink.g << 8 | ink.b)];
        }
    const auto takeCommonest = [&] {
        const auto found =
            std::ranges::max_element(texels, {}, [](const auto& entry) { return entry.second; });
        const uint32_t ink = found->first;
        // Taking an ink out makes the next call find the second one. The last ink stays, so
        // leather of a single colour gives that colour twice.
        if (texels.size() > 1) texels.erase(found);
        return rt::Color8{uint8_t(ink >> 16), uint8_t(ink >> 8), uint8_t(ink), 255};
    };
    const rt::Color8 first = takeCommonest();
    return {first, takeCommonest()};
}

}   // namespace

rt::Image DrawBootIcon(const rt::Image& leather, bool isHigh) {
    const auto path = [](std::string_view shape, std::string_view look) {
        return rt::Format(R"(<path d="{0}" {1}/>)", shape, look);
    };
    const rt::Color8 second = InksOf(leather).second;
    const std::string ink =
        rt::Format("fill=\"rgb({0},{1},{2})\"", int(second.r), int(second.g), int(second.b));
    const char *upper = isHigh ? high : low, *collar = isHigh ? cuff : tongue;
    std::string rim;
    // A stroke lies half outside its path, so 14 units give a rim of 7. All parts are in one layer
    // at the bottom, which keeps the rim from showing between them.
    for (const char* part : {upper, collar, sole})
        rim += path(part, R"(fill="#1B1A3A" stroke="#1B1A3A" stroke-width="14" stroke-linejoin="round")");
    const rt::Image behind = DrawLayer(rim), form = DrawLayer(path(upper, "fill=\"#fff\"")),
                    above =
                        DrawLayer(path(collar, ink) + path(shade, R"(fill="#4A1430" opacity=".3")") +
                                  path(laces, rt::Format(R"-(stroke="rgb({0},{1},{2})" stroke-width="6.5")-",
                                                         int(second.r), int(second.g), int(second.b))) +
                                  path(sole, ink));
    const auto over = [](rt::Color below, rt::Color8 bytes) {
        // Over a clear pixel the new colour is taken whole, otherwise soft edges would be tinted
        // by the colour of `Clear`. Alpha adds up: half over half gives 0.75.
        const float alpha = bytes.a / 255.f;
        rt::Color mixed =
            Lerp(below, {bytes.r / 255.f, bytes.g / 255.f, bytes.b / 255.f, 1}, below.a == 0 ? 1 : alpha);
        mixed.a = below.a + (1 - below.a) * alpha;
        return mixed;
    };
    return Paint(form.width, form.height, [&](float x, float y) {
        // `y` runs downwards as in the drawing, while the rows of an image count the other way.
        const int column = std::min(int(x), form.width - 1),
                  row = form.height - 1 - std::min(int(y), form.height - 1);
        // Where that lies on the model: 880 texels along a boot of 0.24 m, 1000 up for each metre.
        const float along = (x - heel) / (toe - heel) * 210 + 4, up = leatherFrom + (ground - y) * 1.25f;
        // Left of about x = 77 `along` is below 78, and the ankle may use the whole width. Further
        // forward, columns stop at 62.
        const int highest = along < 78 ? leather.width - 1 : laceFrom;   // its laces are drawn anew
        rt::Color8 skin = leather.Pixel(std::clamp(int(up), leatherFrom, highest),
                                        leather.height - 1 - std::clamp(int(along), 0, leather.height - 1));
        // Of the white form only the alpha is used: it trims the leather to the upper, soft edge
        // included.
        skin.a = form.Pixel(column, row).a;
        return over(over(over(Clear, behind.Pixel(column, row)), skin), above.Pixel(column, row));
    });
}

}   // namespace content::figure
