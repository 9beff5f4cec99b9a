/*
 * Replaces drawing marks inside SVG text, such as crowd, plate or crest, with the plain SVG they
 * stand for. ExpandMarks makes one pass for each kind of mark: FindElement cuts the next one out
 * with its attributes, a drawing function turns it into text, and the search goes on behind that
 * text. Crest and Kit take their path data from the shapes passed in; the other marks are worked
 * out from their attributes alone. Unreadable numbers, unknown shapes and elements without an end
 * throw.
 */
#include "tools/contentc/pictures/Marks.h"

#include <cmath>
#include <cstdlib>
#include <sstream>
#include <vector>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"

namespace content {
namespace {

using Shapes = std::map<std::string, std::string>;

constexpr const char* night = "#1B1A3A";
constexpr const char* chalk = "#FFF6E4";
constexpr float slope = 1 / 7.f;

Attributes ReadAttributes(std::string_view tag) {
    Attributes found;
    size_t at = 0;
    // Finds values by the =" before them, so only double quotes count and no blank may stand
    // around the equals sign. A value without a closing quote ends the search, and a repeated name
    // keeps its last value.
    while ((at = tag.find("=\"", at)) != std::string_view::npos) {
        // Where no blank is found, npos + 1 wraps to 0 and the name begins with the text.
        const size_t nameStart = tag.find_last_of(" \n\t", at) + 1;
        const size_t close = tag.find('"', at + 2);
        if (close == std::string_view::npos) break;
        found[std::string(tag.substr(nameStart, at - nameStart))] = tag.substr(at + 2, close - at - 2);
        at = close + 1;
    }
    return found;
}

bool IsTag(std::string_view text, size_t at, std::string_view start) {
    if (text.substr(at, start.size()) != start) return false;
    // The name must end here, or "<kit" would also match "<kitchen". At the end of the text the
    // last character is looked at again, which keeps the index in range.
    const char next = text[std::min(text.size() - 1, at + start.size())];
    return next == ' ' || next == '>' || next == '/' || next == '\n';
}

/// Behind the end tag that belongs to an element whose inside begins at `from`.
size_t FindEnd(std::string_view text, std::string_view name, size_t from) {
    const std::string open = "<" + std::string(name), close = "</" + std::string(name) + ">";
    int depth = 1;
    // Counts nested elements of the same name, so that an inner end tag does not close the outer
    // one. One closed by "/>" has no end tag and must not be counted.
    for (size_t at = from; (at = text.find('<', at)) != std::string_view::npos; ++at) {
        if (text.substr(at, close.size()) == close) {
            if (--depth == 0) return at + close.size();
        } else if (IsTag(text, at, open) && text[text.find('>', at) - 1] != '/') {
            ++depth;
        }
    }
    throw rt::Error(rt::Format("<{0}> has no end", name));
}

// Joins texts and numbers by chained calls. Take copies what has been gathered and does not empty
// it.
class Svg {
public:
    template <class... Parts>
    Svg& operator()(const Parts&... parts) {
        (text << ... << parts);
        return *this;
    }
    std::string Take() { return text.str(); }

private:
    std::ostringstream text;
};

// Shape, ink and more go in unescaped, so they must not contain quotes that would end an attribute
// early.
std::string Path(const std::string& shape, std::string_view ink, std::string_view more = {}) {
    return Svg()("<path d=\"", shape, "\" fill=\"", ink, "\" ", more, "/>").Take();
}

// A fan: head, shoulders, up to two raised arms.
void AddFan(Svg& d, rt::Random& random, float x, float y, float r, int arms) {
    const float w = r * 1.55f, h = r * 2.6f;
    // The head is two half circles, since an SVG arc that ends where it began draws nothing.
    d("M", x - r, " ", y, "a", r, " ", r, " 0 1 1 ", 2 * r, " 0a", r, " ", r, " 0 1 1 ", -2 * r, " 0z");
    // The shoulders' top lies at y + 0.95 r, a little above the head's lowest point at y + r, so
    // the two join without a slit.
    d("M", x - w, " ", y + h, "v", -r * 0.9f, "q0 ", -r * 0.75f, " ", r * 0.9f, " ", -r * 0.75f, "h",
      2 * w - 1.8f * r, "q", r * 0.9f, " 0 ", r * 0.9f, " ", r * 0.75f, "v", r * 0.9f, "z");
    // Picks the side of the first arm; a second one takes the other side. The hands end 1.2 to 2.2
    // r above the head's middle.
    const float first = random.Int(0, 2) ? 1.f : -1.f;
    for (int arm = 0; arm < arms; ++arm) {
        const float side = arm ? -first : first, a = r * 0.42f;
        const float x0 = x + side * (w - a * 0.9f), x1 = x + side * (w + r * random.Float(0.2f, 0.9f));
        const float y0 = y + r * 1.6f, y1 = y - r * random.Float(1.2f, 2.2f);
        d("M", x0 - a, " ", y0, "L", x1 - a, " ", y1, "h", 2 * a, "L", x0 + a, " ", y0, "z");
    }
}

std::string Crowd(const Element& mark) {
    // The same seed gives the same crowd. The numbers are drawn in a fixed order, so one more or
    // one fewer draw changes the fans that come after it.
    rt::Random random(static_cast<uint64_t>(mark.Number("seed", 1)));
    const std::vector<std::string> inks = rt::Split(mark.Text("inks"), ' ');
    // Fans are gathered by ink and not by row, which leaves one path for each ink. Where fans
    // overlap, a later ink therefore lies on top, whichever row it is in. There must be at least
    // one ink, as the seat is divided by their number.
    std::vector<Svg> drawn(inks.size());
    const int rows = static_cast<int>(mark.Number("rows", 1));
    const float small = mark.Number("small", 12), large = mark.Number("large", small),
                rise = mark.Number("rise");
    float y = mark.Number("top");
    for (int row = 0; row < rows; ++row) {
        // Grows evenly from the top row down: small 12 and large 20 over five rows give 12, 14,
        // 16, 18, 20. A single row divides by 1 and keeps small.
        const float r =
            small + (large - small) * static_cast<float>(row) / static_cast<float>(std::max(1, rows - 1));
        // Odd rows start half a step to the right, so that heads show between those of the next
        // row. The step is a multiple of r, which must stay above 0 for the row to end.
        for (float x = mark.Number("from") + static_cast<float>(row % 2) * r * 1.75f; x < mark.Number("to");
             x += r * 3.5f) {
            const int seat = random.Int(0, 11);   // one in eleven is empty
            const float at = x + random.Float(-0.35f, 0.35f) * r, size = r * random.Float(0.92f, 1.06f);
            const int arms = random.Float() < 0.35f ? random.Int(1, 3) : 0;
            const float lift = random.Float(-0.3f, 0.3f) * r;
            // With three inks, seats 0, 3, 6 and 9 take the first one and three seats each go to
            // the others. Tying the row's height to at makes it climb or fall evenly by rise.
            if (seat < 10)
                AddFan(drawn[static_cast<size_t>(seat) % inks.size()], random, at, y + at * rise + lift, size,
                       arms);
        }
        // Less than the 3.6 r a fan measures from head to hem, so rows overlap.
        y += r * 2.75f;
    }
    std::string all;
    for (size_t ink = 0; ink < inks.size(); ++ink) all += Path(drawn[ink].Take(), inks[ink]);
    return all;
}

/// Specks of Paper on whatever the filter is put on: fine ones, thicker where the ink ran thin.
std::string Grain(const Element& mark, float scale) {
    // Moves the noise's red channel into alpha and clears the colours, so that the following steps
    // work on one value.
    constexpr const char* lift =
        "<feColorMatrix values=\"0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 1 0 0 0 0\" result=\"";
    // Fine noise counts half and the patches 0.175. Around the middle value 0.5 that sums to
    // 0.3375, and cut sets how far above it a speck begins: at 1 from 0.4255, fully opaque 1/14
    // later. A larger cut leaves fewer specks.
    const float patch = 0.35f, level = -14 * (0.25f + 0.25f * patch + 0.088f * mark.Number("cut", 1));
    // The fine noise's frequency falls with a scale below 1, which keeps the specks about as large
    // in pixels. The last matrix paints them in the Chalk colour, and "atop" keeps them within the
    // drawing. Colours are mixed in sRGB so that these numbers hold as written.
    return Svg()("<filter id=\"", mark.Text("id", "print"),
                 "\" x=\"0\" y=\"0\" width=\"100%\" height=\"100%\" color-interpolation-filters=\"sRGB\">"
                 "<feTurbulence type=\"fractalNoise\" baseFrequency=\"",
                 0.8f * std::min(scale, 1.f), "\" numOctaves=\"1\" seed=\"3\"/>", lift,
                 "fine\"/><feTurbulence type=\"fractalNoise\" baseFrequency=\".004 .007\" numOctaves=\"4\" "
                 "seed=\"8\"/>",
                 lift,
                 "patch\"/><feComposite in=\"fine\" in2=\"patch\" operator=\"arithmetic\" k2=\".5\" k3=\"",
                 patch / 2, "\"/><feComponentTransfer><feFuncA type=\"linear\" slope=\"14\" intercept=\"",
                 level,
                 "\"/></feComponentTransfer><feColorMatrix values=\"0 0 0 0 1 0 0 0 0 .965 0 0 0 0 .894 0 0 "
                 "0 1 0\"/>"
                 "<feComposite in2=\"SourceGraphic\" operator=\"atop\"/></filter>")
        .Take();
}

std::string Plate(const Element& mark) {
    // The sides lean by a seventh of the height: 200 x 70 gives the corners 10 0, 200 0, 190 70
    // and 0 70.
    const float w = mark.Number("width"), h = mark.Number("height"), drop = mark.Number("drop"),
                lean = h * slope;
    std::string under;
    // Follows the right and lower sides moved by drop and closes across the middle, where the
    // plate covers it. This looks like thickness and not like a second plate.
    if (drop > 0)
        under = Path(Svg()("M", w, " 0l", drop, " ", drop, "L", w - lean + drop, " ", h + drop, "H", drop,
                           "L0 ", h, "z")
                         .Take(),
                     night);
    return under +
           Path(Svg()("M", lean, " 0H", w, "L", w - lean, " ", h, "H0z").Take(), mark.Text("ink", "#fff"));
}

/// Letters on an ink: Night on light ones, else Chalk.
const char* InkOn(const std::string& field) {
    // Skips the "#" and needs six digits; with three, the value would fill only the lower bits and
    // be read as another colour.
    const long rgb = std::strtol(field.c_str() + 1, nullptr, 16);
    // Undoes the sRGB curve, so that the weighted sum below is the relative luminance. Pure red
    // comes to 0.2126 and gets Chalk, pure green to 0.7152 and gets Night.
    const auto part = [&](int shift) {
        const double value = static_cast<double>(rgb >> shift & 255) / 255;
        return value <= 0.03928 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * part(16) + 0.7152 * part(8) + 0.0722 * part(0) > 0.3 ? night : chalk;
}

std::string Shape(const Shapes& shapes, const std::string& id) {
    const auto found = shapes.find(id);
    if (found == shapes.end()) throw rt::Error(rt::Format("no shape \"{0}\" in shapes.svg", id));
    return found->second;
}

/// A box of 200 x 240.
std::string Crest(const Element& mark, const Shapes& shapes, size_t number) {
    // The clip's id carries the number, because ids must differ when several crests stand in one
    // drawing.
    const std::string outline = mark.Text("outline"), field = mark.Text("field"),
                      clip = Svg()("crest", number).Take();
    const std::string edge = Shape(shapes, "outline-" + outline);
    const std::map<std::string, float> narrow = {
        {"kite", 0.74f}, {"round", 0.94f}, {"pennant", 0.88f}, {"hexagon", 0.92f}};
    // Shrinks the charge for outlines with less room inside: a kite gives 0.74 * 1.04, about 0.77,
    // and an outline not listed 1.04.
    const float room = (narrow.contains(outline) ? narrow.at(outline) : 1) * 1.04f;
    // The order is the layering. The field covers the inner half of the 24 wide Night stroke and
    // leaves 12 outside; division and shade are clipped to the outline; the Chalk line and the
    // charge come last. The charge's transform works from right to left: its middle at 60 70 goes
    // to the origin, is scaled there, then moved into place.
    return Svg()(
               "<clipPath id=\"", clip, "\"><path d=\"", edge, "\"/></clipPath>",
               Path(edge, night,
                    Svg()("stroke=\"", night, "\" stroke-width=\"24\" stroke-linejoin=\"round\"").Take()),
               Path(edge, field), "<g clip-path=\"url(#", clip, ")\">",
               Path(Shape(shapes, "division-" + mark.Text("division", "plain")), mark.Text("second", field)),
               Path("M100 -10H220V260H100Z", night, "opacity=\".16\""), "</g>",
               Path(edge, "none",
                    Svg()("stroke=\"", chalk, "\" stroke-width=\"9\" stroke-linejoin=\"round\"").Take()),
               Path(Shape(shapes, "charge-" + mark.Text("charge")), InkOn(field),
                    Svg()("fill-rule=\"evenodd\" transform=\"translate(100 ", outline == "kite" ? 104 : 116,
                          ") scale(", room, ") translate(-60 -70)\"")
                        .Take()))
        .Take();
}

/// A box of 240 x 360; without shorts 240 x 280.
std::string Kit(const Element& mark, const Shapes& shapes, size_t number) {
    const std::string clip = Svg()("kit", number).Take(), trim = mark.Text("trim", night),
                      shorts = mark.Text("shorts");
    // Without a second colour the pattern takes the shirt's own and so does not show.
    const std::string shirt = mark.Text("shirt"), second = mark.Text("second", shirt);
    const std::string edge = Shape(shapes, "shirt");
    Svg svg;
    // Shorts are drawn first, so that the shirt hangs over them. Their hem takes the trim if the
    // second colour equals the shorts', where it would vanish.
    if (!shorts.empty())
        svg(Path(Shape(shapes, "shorts"), shorts),
            Path("M120 300L130 352H196L182 250H150Z", night, "opacity=\".2\""),
            Path("M45 344H111L110 352H44ZM129 344H195L196 352H130Z", second != shorts ? second : trim));
    // Pattern, cuffs and folds may reach past the shirt, as the clip cuts them off; the collar is
    // drawn after it, unclipped.
    svg("<clipPath id=\"", clip, "\"><path d=\"", edge, "\"/></clipPath>", Path(edge, shirt),
        "<g clip-path=\"url(#", clip, ")\">",
        Path(Shape(shapes, "pattern-" + mark.Text("pattern", "plain")), second),
        Path("M0 78L12 90L48 126L54 116L18 72ZM240 78L228 90L192 126L186 116L222 72Z", trim),
        Path("M150 290C138 220 168 170 160 110C158 84 176 60 240 60V290ZM60 102C66 126 62 160 58 190L40 110Z",
             night, "opacity=\".2\""),
        "</g>", Path("M90 14C98 34 142 34 150 14L160 17C148 48 92 48 80 17Z", trim));
    return svg.Take();
}

}   // namespace

std::string Element::Text(std::string_view name, std::string_view missing) const {
    // An attribute that is present but empty gives the empty text, not the fallback.
    const auto found = attributes.find(name);
    return found == attributes.end() ? std::string(missing) : found->second;
}

float Element::Number(std::string_view name, float missing) const {
    // Here an empty attribute does count as missing; text that is no number throws, so a slip in a
    // drawing stops the work.
    const std::string text = Text(name);
    if (text.empty()) return missing;
    float value = 0;
    if (!rt::TryParse(text, value)) throw rt::Error(rt::Format("{0}=\"{1}\" is no number", name, text));
    return value;
}

Element FindElement(std::string_view text, std::string_view name, size_t from) {
    Element element;
    // Names that merely begin alike are passed over. If nothing is found, the element comes back
    // unfilled.
    const std::string open = "<" + std::string(name);
    while ((from = text.find(open, from)) != std::string_view::npos && !IsTag(text, from, open)) ++from;
    if (from == std::string_view::npos) return element;
    // The first ">" ends the tag, so attribute values must not contain one.
    const size_t close = text.find('>', from);
    if (close == std::string_view::npos) throw rt::Error(rt::Format("<{0} has no >", name));
    element.isFound = true;
    element.begin = from;
    element.attributes = ReadAttributes(text.substr(from, close - from));
    if (text[close - 1] == '/') {
        element.end = close + 1;
    } else {
        element.end = FindEnd(text, name, close + 1);
        // Takes off the end tag, which is the name and three signs: in "<g>ab</g>" close is 2 and
        // end is 9, so 9 - 2 - 4 - 1 = 2 letters are left.
        element.inside = text.substr(close + 1, element.end - close - 4 - name.size());
    }
    return element;
}

std::string ExpandMarks(std::string text, const Shapes& shapes, float scale) {
    // Goes on behind the drawn text, so a pass does not read its own output again. Positions are
    // found afresh after each replacement, because the text changes length.
    const auto replace = [&text](std::string_view name, const auto& draw) {
        size_t from = 0;
        for (Element mark; (mark = FindElement(text, name, from)).isFound;) {
            const std::string drawn = draw(mark);
            text.replace(mark.begin, mark.end - mark.begin, drawn);
            from = mark.begin + drawn.size();
        }
    };
    replace("crowd", &Crowd);
    replace("grain", [&](const Element& mark) { return Grain(mark, scale); });
    replace("plate", &Plate);
    // The position serves as the number for ids: within one pass each mark begins further on than
    // the last, and crests and kits have different prefixes.
    replace("crest", [&](const Element& mark) { return Crest(mark, shapes, mark.begin); });
    replace("kit", [&](const Element& mark) { return Kit(mark, shapes, mark.begin); });
    return text;
}

}   // namespace content
