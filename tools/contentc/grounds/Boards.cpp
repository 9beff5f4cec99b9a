/*
 * Draws the advertising boards and sets them up around a ground. `WriteBoards` turns a list of
 * words into pictures, and adds the materials and the one mesh that all boards share. `AddBoards`
 * then fills a ground with nodes that refer to those files by path, so names must agree on both
 * sides. A ground with a fence gets single boards with one common material; the others get pairs
 * with an effect that changes their pictures.
 */
#include <cmath>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "tools/contentc/grounds/Ground.h"

using rt::Vec3;

namespace content {
namespace {

constexpr int BoardPixels = 1024, BoardRows = 76;
constexpr float BoardLength = 13.6f;   // about: each side is divided evenly

std::string BoardPicture(const std::string& name) {
    return rt::Format("{0}boards/{1}.png?mips,repeat", SharedFolder, name);
}

struct BoardWords {
    int boards = 1;
    std::vector<std::string> words;
};

// A line is a name, a digit and words between bars: "goal_1 2 GOAL|[YES]" gives a picture two
// boards long with two words. Empty lines and those that start with # are skipped. A name that
// comes again adds its words to the earlier ones and replaces the number of boards.
std::map<std::string, BoardWords> ReadBoardWords(Job& job) {
    constexpr const char* file = "assets/grounds/boards.txt";
    std::map<std::string, BoardWords> all;
    for (const std::string& line : rt::Split(job.Read(file), '\n')) {
        if (line.empty() || line.starts_with('#')) continue;
        // Without a blank both searches end at `npos`, so a bare name is refused as well.
        const size_t length = line.find_first_not_of(' ', line.find(' '));
        if (length == line.npos || line[length] < '1' || line[length] > '3')
            throw rt::DataError(file, "1 to 3 boards: " + line);
        BoardWords& picture = all[line.substr(0, line.find(' '))];
        picture.boards = line[length] - '0';
        for (const std::string& word : rt::Split(line.substr(length + 1), '|'))
            picture.words.emplace_back(rt::Trim(word));
    }
    return all;
}

/// A mask on black: red is Chalk, green the hosts' ink.
std::string BoardShapes(const BoardWords& picture, int row) {
    // Each word gets an equal share of the width: four words on two boards have 2048 / 4 = 512
    // pixels each. There must be at least one word.
    const int share = picture.boards * BoardPixels / static_cast<int>(picture.words.size());
    // A rectangle without a fill is black in SVG. Its width of 4000 covers the longest picture, 3
    // * 1024 = 3072 pixels.
    std::string shapes = rt::Format(R"~(<g transform="translate(0 {0})"><rect width="4000" height="{1}"/>)~",
                                    row * BoardRows, BoardRows);
    for (int place = 0; place < std::ssize(picture.words); ++place) {
        std::string word = rt::ToUpper(picture.words[place]);
        const char* ink = place % 2 ? "#f00" : "#0f0";
        // A word in brackets stands black on a green slanted plate. With a share of 512, the plate
        // at place 1 runs from 534 to 1012 at the top and from 524 to 1002 at the bottom, so its
        // outermost corners keep 12 pixels from either end of the share.
        if (word.starts_with('[')) {
            word = word.substr(1, word.size() - 2);
            shapes += rt::Format(R"(<path d="M{0} 5h{1}l-10 66h-{1}z" fill="#0f0"/>)", place * share + 22,
                                 share - 34);
            ink = "#000";
        }
        shapes +=
            rt::Format(R"(<text x="{0}" y="63" font-size="70" letter-spacing="2" fill="{1}">{2}</text>)",
                       place * share + share / 2, ink, word);
    }
    return shapes + "</g>";
}

Node BoardNode(const std::string& name, const std::string& material, Vec3 at, Vec3 back, float length) {
    Node board = Placed(MeshNode(name, SharedFolder + "board.mesh", SharedFolder + material), at, back);
    // The mesh is one wide and one high, so the scale is the board's size in the ground.
    board["scale"] = {length, BoardHeight, 1};
    return board;
}

/// Two boards side by side, and an advertiser's placement on each.
Node BoardGroup(const GroundSide& side, int place, float left, float length, bool isBeach) {
    const std::string sheet = BoardPicture(isBeach ? "sheet_beach" : "sheet_1");
    // `boardAd` and `boardNormal` name the children that are added below; rename them together.
    Node effect = {
        {"type", "AdBoardEffect"},
        {"boardAd", {"placement_1", "placement_2"}},
        {"boardNormal", {"board_1", "board_2"}},
        {"texture2", {BoardPicture("still_1"), BoardPicture("still_2")}},
        {"texture4_1", sheet},
        {"texture4_2", BoardPicture("sheet_2")},
        {"texture4_3", {BoardPicture("slide_1"), BoardPicture("slide_2"), BoardPicture("slide_3")}},
        {"texture4_4", BoardPicture("sheet_4")},
        {"posIndex", place}};
    // The goal pictures change after every two entries: 1, 1, 2, 2, 1, 1, 2, 2.
    for (int picture = 0; picture < 8; ++picture)
        effect["textureGoal4"].push_back(BoardPicture(picture / 2 % 2 ? "goal_2" : "goal_1"));
    Node group = ComponentNode(rt::Format("{0}_{1}", side.name, place + 1), effect);
    for (const int number : {1, 2}) {
        // The middles of the two boards: with `left` at -55 and a length of 13.75 they lie at
        // -48.125 and -34.375.
        const Vec3 at = side.At(left + length * (static_cast<float>(number) - 0.5f), 0);
        const std::string still = rt::Format("board_{0}.mat", number);
        // Moved by 0.03 along `side.back`, so that it does not share a plane with the board it
        // belongs to. It starts inactive.
        Node placement =
            BoardNode(rt::Format("placement_{0}", number), still, at + side.back * 0.03f, side.back, length);
        placement["components"].push_back({{"type", "AdPlacement"}});
        placement["active"] = false;
        group["children"].push_back(BoardNode(rt::Format("board_{0}", number), still, at, side.back, length));
        group["children"].push_back(placement);
    }
    return group;
}

// `place` holds the name of a side and two numbers for its position there. The dark face is drawn
// over a slightly larger light shape, which leaves a rim.
void AddScoreBoard(Ground& ground, const Node& place) {
    const GroundSide side = GroundSide::Named(place.at(0));
    MeshBuilder mesh;
    Flat flat(mesh, {}, {0, 0, 1});
    flat.Shape(inks::Chalk.color, {{-3.35f, -0.1f}, {-3.02f, 2.2f}, {3.35f, 2.2f}, {3.02f, -0.1f}});
    flat.Shape(Shining(inks::Night.color), {{-3.23f, 0}, {-2.93f, 2.1f}, {3.23f, 2.1f}, {2.93f, 0}});
    Node face = ground.Shown("face", mesh, ground.standMaterial);
    for (const auto& [name, x, size, text] :
         {std::tuple{"home", -2.05f, 2.1f, "0"}, {"guest", 2.05f, 2.1f, "0"}, {"time", 0.f, 0.95f, "-"}}) {
        // The text in the middle is the time, and its colour sets it apart from the two scores.
        const rt::Color ink = x == 0 ? inks::Straw.color : inks::Chalk.color;
        face["children"].push_back(ComponentNode(name, {{"type", "TextMesh"},
                                                        {"text", text},
                                                        {"size", size},
                                                        {"font", "headline"},
                                                        {"isOneSided", true},
                                                        {"color", ToNode(ink)}}));
        face["children"].back()["position"] = {x, 1.1, -0.15};
    }
    // The paths lead through the child "face" to the texts named above.
    Node board = ComponentNode("scoreboard", {{"type", "ScoreBoard3D"},
                                              {"homeScoreText", "face/home"},
                                              {"guestScoreText", "face/guest"},
                                              {"timeText", "face/time"}});
    board["children"].push_back(face);
    ground.roots.push_back(Placed(board, side.At(place.at(1), 1, place.at(2)), side.back));
}

}   // namespace

void WriteBoards(Job& job) {
    const auto all = ReadBoardWords(job);
    // With `lower` the picture has two rows, 152 pixels high, and the second picture's words stand
    // in the second row. The width follows `upper` alone.
    const auto write = [&](const std::string& name, const BoardWords& upper, const BoardWords* lower) {
        WritePicture(job, rt::Format("{0}boards/{1}.png", SharedFolder, name),
                     DrawShapes(upper.boards * BoardPixels, BoardRows * (lower ? 2 : 1),
                                BoardShapes(upper, 0) + (lower ? BoardShapes(*lower, 1) : "")));
    };
    // The fence's word lists are not written one by one but stacked into a single picture. Each
    // still gets "goal_1" as its second row; `at` throws if the list lacks it.
    for (const auto& [name, picture] : all)
        if (!name.starts_with("fence"))
            write(name, picture, name.starts_with("still") ? &all.at("goal_1") : nullptr);
    write("fence", all.at("fence_1"), &all.at("fence_2"));

    const auto material = [&](const std::string& name, const std::string& picture, const Node& tiling) {
        WriteMaterial(job, SharedFolder + name,
                      {{"shader", "Pitchcraft/Board"},
                       {"values",
                        {{"_MainTex", BoardPicture(picture)},
                         {"_MainTexTiling", tiling},
                         {"_FadeOffset", 2},
                         {"_Color", ToNode(inks::Flare.color)}}}});
    };
    // Half the height is shown, as these pictures have two rows; the last number chooses the half.
    // The fence's material halves the width as well.
    material("board_1.mat", "still_1", {1, 0.5, 0, 0.5});
    material("board_2.mat", "still_2", {1, 0.5, 0, 0.5});
    material("fence_board.mat", "fence", {0.5, 0.5, 0, 0});

    MeshBuilder board;
    // The origin is the middle of the lower edge, so a board's position is the point where it
    // stands.
    board.Quad({-0.5f, 0, 0}, {-0.5f, 1, 0}, {0.5f, 1, 0}, {0.5f, 0, 0});
    WriteMesh(job, SharedFolder + "board.mesh", board.Finish());
}

// Divides each side into pairs of boards, then adds the hoarding, the two plain boards and, if the
// source asks for them, the fence's boards and the scoreboard.
void AddBoards(Ground& ground) {
    const bool hasFence = ground.source.contains("fence"), isBowl = ground.source.contains("bowl");
    Node groups = Node::array(), onFence = Node::array();
    MeshBuilder hoarding;
    for (const GroundSide& side : GroundSides) {
        const float half = side.halfLength - (isBowl ? 11.5f : 0);   // a bowl comes nearer in the corners
        // `half` is half the side, and a pair is two boards long, so the two factors cancel. A
        // half of 55 gives 55 / 13.6, rounded to 4 pairs, and boards of 55 / 4 = 13.75, which fill
        // the side exactly.
        const int pairs = static_cast<int>(std::lround(half / BoardLength));
        const float length = half / static_cast<float>(pairs);
        Flat(hoarding, side.At(0, 0.15f), side.back)
            .Box(Shining(inks::Night.color), -half - 0.15f, 0, 2 * half + 0.3f, BoardHeight);
        for (int pair = 0; pair < pairs; ++pair) {
            // Pairs run from one end to the other: with those numbers they begin at -55, -27.5, 0
            // and 27.5.
            const float left = static_cast<float>(2 * pair) * length - half;
            if (hasFence) {
                // These are numbered on through all sides, while pairs start again at 1 on each
                // side.
                for (const float middle : {left + length / 2, left + length * 1.5f})
                    onFence.push_back(BoardNode(rt::Format("board_{0}", onFence.size() + 1),
                                                "fence_board.mat", side.At(middle, 0), side.back, length));
                continue;
            }
            groups.push_back(BoardGroup(side, pair, left, length, ground.source.value("sand", false)));
            // The paths repeat the names given to the group and its four children, so a change in
            // `BoardGroup` must be followed here.
            for (const Node& board : groups.back().at("children"))
                ground.status["customColorStairs"].push_back(rt::Format(
                    "/AD_2/{0}_{1}/{2}", side.name, pair + 1, board.at("name").get<std::string>()));
        }
    }
    ground.props.push_back(ground.Shown("hoarding", hoarding, ground.standMaterial));
    ground.roots.push_back(GroupNode("AD_2", groups));

    // For when a match switches the others off: between them and the hoarding.
    Node plain = Node::array();
    // The middles lie at 4 + 6.8 = 10.8 to either side, which leaves a gap of 8 between the two
    // boards. The 0.08 falls between the boards at 0 and the hoarding at 0.15.
    for (const float right : {-1.f, 1.f})
        plain.push_back(BoardNode(
            right < 0 ? "AD_board_LED_1" : "AD_board_LED_2", right < 0 ? "board_1.mat" : "board_2.mat",
            GroundSides[0].At(right * (4 + BoardLength / 2), 0.08f), GroundSides[0].back, BoardLength));
    ground.roots.push_back(GroupNode("AD", plain));

    if (hasFence) {
        onFence.front()["components"].push_back({{"type", "Advertisement"}});   // moves the material of all
        ground.roots.push_back(GroupNode("fence_boards", onFence));
    }
    if (ground.source.contains("scoreboard")) AddScoreBoard(ground, ground.source.at("scoreboard"));
}

}   // namespace content
