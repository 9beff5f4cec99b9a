/*
 * Turns SVG drawings into PNG pictures and sprite atlases, as a JSON plan orders. DeclarePictures
 * reads the plan and registers a job for each entry; the drawing happens when a job runs. A job
 * gets its SVG from ReadSvg with our marks already expanded, and an atlas collects its sprites
 * part by part in one vector, which WriteAtlas packs and lists.
 */
#include "tools/contentc/pictures/Pictures.h"

#include <nlohmann/json.hpp>
#include <set>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/draw/ScreenPictures.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/pictures/Draw.h"
#include "tools/contentc/pictures/Jigsaw.h"
#include "tools/contentc/pictures/Marks.h"

namespace content {
namespace {

using Json = nlohmann::json;

const std::string folder = "assets/ui/pictures/";

// A DataError passes as it is, while another rt::Error is wrapped with the path of the drawing.
// The shapes are read anew on each call.
std::string ReadSvg(Job& job, const std::string& source, float scale = 1) try {
    return ExpandMarks(job.Read(folder + source), ReadShapes(job), scale);
} catch (const rt::DataError&) {
    throw;
} catch (const rt::Error& error) {
    throw rt::DataError(folder + source, error.what());
}

std::string EncodedPng(const rt::Image& image) {
    const auto bytes = rt::EncodePng(image);
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

/// A pixel counts by its alpha, so that edges get no dark rim.
rt::Image Halved(const rt::Image& whole) {
    // Rounds down, so an odd last row or column would be lost; WriteScreenPicture asks for even
    // sides only.
    rt::Image half(whole.width / 2, whole.height / 2);
    for (int y = 0; y < half.height; ++y)
        for (int x = 0; x < half.width; ++x) {
            int alpha = 0, sums[3] = {};
            for (int corner = 0; corner < 4; ++corner) {
                const uint8_t* pixel = whole.At(2 * x + corner % 2, 2 * y + corner / 2);
                alpha += pixel[3];
                for (int channel = 0; channel < 3; ++channel) sums[channel] += pixel[channel] * pixel[3];
            }
            // Four clear pixels have no colour to mean, and the division below would be by zero.
            if (alpha == 0) continue;
            uint8_t* pixel = half.At(x, y);
            // Rounded to the nearest. One opaque pixel of 255 beside three clear ones: sum 65025,
            // alpha 255, so the colour stays 255 and the alpha becomes (255 + 2) / 4 = 64.
            for (int channel = 0; channel < 3; ++channel)
                pixel[channel] = static_cast<uint8_t>((sums[channel] + alpha / 2) / alpha);
            pixel[3] = static_cast<uint8_t>((alpha + 2) / 4);
        }
    return half;
}

/// A large one also at half its size, for small windows.
void WriteScreenPicture(Job& job, const std::string& path, const rt::Image& image) {
    constexpr int large = 1'300'000;   // pixels
    job.Write(path, EncodedPng(image));
    // Halved reads four bytes for each pixel, so an atlas kept as alpha alone gets no half. 1280 x
    // 1024 is 1,310,720 pixels and large enough, 1024 x 1024 is not.
    if (image.format == rt::PixelFormat::Rgba && image.width * image.height >= large &&
        image.width % 2 == 0 && image.height % 2 == 0)
        job.Write(rt::ScreenPictures::HalfOf(path), EncodedPng(Halved(image)));
}

// No text leaves the default border. Fewer than four numbers throw, and DrawSheet adds the path of
// the sheet to the error.
rt::SpriteBorder ReadBorder(const std::string& text) {
    rt::SpriteBorder border;
    if (!text.empty() && std::sscanf(text.c_str(), "%f %f %f %f", &border.left, &border.bottom, &border.right,
                                     &border.top) != 4)
        throw rt::Error("data-border wants left, bottom, right, top, got " + text);
    return border;
}

/// Every `<svg id="...">` inside a sheet is one sprite; the sheet's own fill, font and `<defs>` hold for all.
std::vector<SpriteDrawing> DrawSheet(Job& job, const std::string& source, float enlarged = 1) try {
    const std::string text = ReadSvg(job, source);
    const Element sheet = FindElement(text, "svg");
    const std::string shared = FindElement(sheet.inside, "defs").inside;
    std::vector<SpriteDrawing> sprites;
    // `at` counts within sheet.inside and jumps past the whole sprite before the next search.
    for (size_t at = 0;;) {
        const Element part = FindElement(sheet.inside, "svg", at);
        if (!part.isFound) return sprites;
        at = part.end;
        // Without a viewBox, a width of 64 and a height of 32 give "0 0 64 32".
        const std::string box = part.Text("viewBox", "0 0 " + part.Text("width") + " " + part.Text("height"));
        const std::string svg = rt::Format(
            "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"{0}\" fill=\"{1}\" font-family=\"Noto "
            "Sans\"><defs>{2}</defs>{3}</svg>",
            box, sheet.Text("fill", "#000"), shared, part.inside);
        // A data-scale of 2 on a sheet enlarged 4 times draws 8 pixels for each unit; the sprite
        // keeps that number, so its size in units can still be told.
        const float scale = part.Number("data-scale", 1) * enlarged;
        sprites.push_back({part.Text("id"),
                           DrawSvg(svg, scale),
                           ReadBorder(part.Text("data-border")),
                           {0.5f, 0.5f},
                           scale});
    }
} catch (const rt::DataError&) {
    throw;
} catch (const rt::Error& error) {
    throw rt::DataError(folder + source, error.what());
}

std::vector<SpriteDrawing> DrawAs(Job& job, const std::string& source, const Json& names, float scale) {
    const std::vector<SpriteDrawing> drawn = DrawSheet(job, source, scale);
    std::vector<SpriteDrawing> sprites;
    // The key is the new name, the value an id in the sheet. Two names may share one id.
    for (const auto& [name, id] : names.items()) {
        const auto found = std::ranges::find(drawn, id.get<std::string>(), &SpriteDrawing::name);
        if (found == drawn.end())
            throw rt::DataError("assets/ui/pictures.json", source + " lacks " + id.dump());
        // Renames the copy; the drawing in `drawn` keeps its id for the next name.
        sprites.emplace_back(*found).name = name;
    }
    return sprites;
}

/// What each pattern prints on a shirt, in white.
std::vector<SpriteDrawing> DrawPatterns(Job& job) {
    const auto shapes = ReadShapes(job);
    std::vector<SpriteDrawing> sprites;
    for (const auto& [word, name] : ReadPatterns(job)) {
        // The word slash looks for the shape pattern-slash. A pattern without a print still needs
        // its shape, with an empty path: a missing one is an error.
        const auto shape = shapes.find("pattern-" + word);
        if (shape == shapes.end())
            throw rt::DataError(PatternFile,
                                rt::Format("{0} needs its shape pattern-{0} in {1}shapes.svg", word, folder));
        if (shape->second.empty()) continue;   // a plain shirt
        const std::string svg = rt::Format(
            R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 276" fill="#fff">
<clipPath id="shirt"><path d="{0}"/></clipPath><path clip-path="url(#shirt)" d="{1}"/></svg>)svg",
            shapes.at("shirt"), shape->second);
        sprites.push_back({name, DrawSvg(svg, 1), {}, {0.5f, 0.5f}, 1});
    }
    return sprites;
}

/// A sheet by name, or {"sheet": "icons.svg", "ids": [...], "scale": 4, "ending": "_large"} for some of it at
/// another size. "names": {"buff_sight1": "icon_aim"} in place of "ids" gives them the names that code asks
/// for. {"whole": "logo.svg", "id": "splash_logo2"} makes one sprite of a whole picture;
/// {"jigsaw": "final.svg", "count": 3, "ending": "_3"} cuts one into pieces. "patterns" are those of shirts.
std::vector<SpriteDrawing> DrawPart(Job& job, const Json& part) {
    // Has to come before the test for a string, or this word would be read as the file name of a
    // sheet.
    if (part == "patterns") return DrawPatterns(job);
    if (part.is_string()) return DrawSheet(job, part);
    if (part.contains("jigsaw"))
        return CutJigsaw(ReadSvg(job, part.at("jigsaw")), part.at("count"), part.at("ending"));
    if (part.contains("whole"))
        return {{part.at("id"), DrawSvg(ReadSvg(job, part.at("whole")), 1), {}, {0.5f, 0.5f}, 1}};
    const std::string source = part.at("sheet"), ending = part.value("ending", "");
    if (part.contains("names")) return DrawAs(job, source, part.at("names"), part.value("scale", 1.f));
    // A set, so an id listed twice counts once when the sizes are compared below.
    const auto ids = part.at("ids").get<std::set<std::string>>();
    std::vector<SpriteDrawing> sprites = DrawSheet(job, source, part.value("scale", 1.f));
    std::erase_if(sprites, [&](const SpriteDrawing& sprite) { return !ids.contains(sprite.name); });
    if (sprites.size() != ids.size())
        throw rt::DataError("assets/ui/pictures.json", source + " lacks one of its ids");
    // Only now, as the ids above are compared without the ending.
    for (SpriteDrawing& sprite : sprites) sprite.name += ending;
    return sprites;
}

void BuildAtlas(Job& job, const std::string& name, const Json& parts) {
    std::vector<SpriteDrawing> sprites;
    for (const Json& part : parts)
        for (SpriteDrawing& sprite : DrawPart(job, part)) sprites.push_back(std::move(sprite));
    WriteAtlas(job, name, sprites);
}

/// Where everything is white, the alpha alone tells the picture: a quarter of the memory.
rt::Image WithoutColour(rt::Image image) {
    rt::Image alpha(image.width, image.height, rt::PixelFormat::Single);
    for (size_t i = 0; i < alpha.pixels.size(); ++i) {
        const uint8_t* pixel = &image.pixels[i * 4];
        // The AND is 255 only if all three channels are. The first visible pixel of another colour
        // gives the image back as it came; clear pixels may have any colour.
        if (pixel[3] > 0 && (pixel[0] & pixel[1] & pixel[2]) != 255) return image;
        alpha.pixels[i] = pixel[3];
    }
    return alpha;
}

}   // namespace

std::map<std::string, std::string> ReadShapes(Job& job) {
    std::map<std::string, std::string> shapes;
    const std::string text = job.Read(folder + "shapes.svg");
    for (size_t at = 0;;) {
        const Element path = FindElement(text, "path", at);
        if (!path.isFound) return shapes;
        shapes[path.Text("id")] = path.Text("d");
        at = path.end;
    }
}

std::map<std::string, std::string> ReadPatterns(Job& job) {
    return Json::parse(job.Read(PatternFile)).at("patterns").get<std::map<std::string, std::string>>();
}

// PackAtlas gives the places in the order of the sprites, so index i joins the two. Names must
// differ, as the list is keyed by them and a second one would write into the first one's entry.
void WriteAtlas(Job& job, const std::string& name, const std::vector<SpriteDrawing>& sprites) {
    const AtlasDrawing atlas = PackAtlas(sprites);
    Json list = Json::object();
    for (size_t i = 0; i < sprites.size(); ++i) {
        const rt::Rect& place = atlas.places[i];
        Json& entry = list[sprites[i].name];
        entry["area"] = {place.x, place.y, place.width, place.height};
        const rt::SpriteBorder& border = sprites[i].border;
        // A missing border stands for the default one, and a missing pixelsPerUnit for 1.
        if (border != rt::SpriteBorder{})
            entry["border"] = {border.left, border.bottom, border.right, border.top};
        if (sprites[i].pixelsPerUnit != 1) entry["pixelsPerUnit"] = sprites[i].pixelsPerUnit;
    }
    const std::string target = "Assets/GameData/SpriteAtlas/" + name;
    // Decided for the atlas as a whole: one tinted sprite keeps all of them in four channels.
    // isAlpha below tells which it became.
    const rt::Image image = WithoutColour(atlas.image);
    WriteScreenPicture(job, target + ".png", image);
    job.Write(target + ".spriteatlas", Json{{"picture", target + ".png"},
                                            {"isAlpha", image.format == rt::PixelFormat::Single},
                                            {"sprites", list}}
                                           .dump(1));
}

void DeclarePictures(Build& build) {
    const Json plan = Json::parse(build.Sources().Read("assets/ui/pictures.json"));
    // The jobs hold copies of name and entry, because the plan is gone when this function returns.
    for (const auto& [name, sheets] : plan.at("atlases").items())
        build.Add(name, sheets.dump(),
                  [name = name, sheets = sheets](Job& job) { BuildAtlas(job, name, sheets); });
    for (const auto& [target, sheet] : plan.at("folders").items())   // each sprite of a sheet as a picture
        build.Add(target, sheet.dump(), [target = target, sheet = sheet](Job& job) {
            for (const SpriteDrawing& sprite : DrawSheet(job, sheet))
                job.Write(target + sprite.name + ".png", EncodedPng(sprite.image));
        });
    for (const auto& [path, picture] : plan.at("pictures").items())
        build.Add(path, picture.dump(), [path = path, picture = picture](Job& job) {
            // Marks and drawing get the same scale, so that the specks fit the pixels.
            const float scale = picture.value("scale", 1.f);
            std::string svg = ReadSvg(job, picture.at("source"), scale);
            if (picture.contains("view")) {   // another part of the drawing
                // Nine is the length of the text searched for, so `from` is the first character of
                // the value. The drawing needs a viewBox, and the first in the text is replaced. A
                // view of "50 0 50 50" on "0 0 100 50" shows the right half.
                const size_t from = svg.find("viewBox=\"") + 9;
                svg.replace(from, svg.find('"', from) - from, picture.at("view").get<std::string>());
            }
            WriteScreenPicture(job, path, DrawSvg(svg, scale));
        });
}

}   // namespace content
