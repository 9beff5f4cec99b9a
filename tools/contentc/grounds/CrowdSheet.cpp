/*
 * Draws the crowd as a grid of cells in two pictures that line up: people in white, and a mask
 * with the scarf in black on white. WriteCrowdSheet makes one Spectator for each person and
 * moment; its constructor fixes the place of the head, and shoulders, arms and scarf take their
 * height from that. Over the moments a person sits and sways (0 to 3), rises (4 to 11) and jumps
 * (12 to 15).
 */
#include <cmath>

#include "runtime/core/Format.h"
#include "tools/contentc/grounds/Ground.h"

// The spectators' pictures: 15 people in columns of 32 pixels, 16 moments in rows of 64, sitting at the
// bottom. The shader "Pz/DynamicCrowd" crops each card to what is drawn here: change both together.

using rt::Vec2;

namespace content {
namespace {

constexpr int People = 15, Moments = 16, Cheerers = 10;   // from this one on they sit with an arm up

/// Centimetres; y is up and 0 the seat.
class Spectator {
public:
    Spectator(int person, int moment) : person(person), moment(moment) {
        // Rising adds 6.8 a moment, 54.4 at moment 11, so it meets the jumps, which go 54, 65, 73,
        // 63.
        constexpr float sway[] = {-2, 0, 2, 0}, jump[] = {0, 11, 19, 9};
        const float rise = moment < 4    ? 0
                           : moment < 12 ? static_cast<float>(moment - 3) * 6.8f
                                         : 54 + jump[moment % 4];
        // Sitting heads are 67 to 71 high; times 7 modulo 5 makes neighbours differ, as 0, 2, 4,
        // 1, 3.
        head = {moment < 4 ? sway[moment] : 0, 69 + static_cast<float>(person * 7 % 5) - 2 + rise};
    }

    std::string Body() const {
        const float half = 31 + static_cast<float>(person % 3) * 2.5f, shoulders = head.y - 19;
        std::string shapes =
            rt::Format(R"(<path d="M{0} 0L{1} {2}Q{1} {3} {4} {3}H{5}Q{6} {3} {6} {2}L{7} 0z"/>)", -half - 2,
                       head.x - half, shoulders - 17, shoulders, head.x - half + 17, head.x + half - 17,
                       head.x + half, half + 2);
        shapes += Oval(head, {17.5f, 20});
        if (person % 5 == 1) shapes += Oval(head + Vec2{0, 22}, {6, 6});       // a bobble
        if (person % 5 == 2) shapes += Oval(head + Vec2{11, 9}, {16, 4.5f});   // a cap
        if (person % 5 == 3)
            shapes += person < 5 ? Oval(head + Vec2{0, 4}, {23, 21})
                                 : Oval(head + Vec2{0, -8}, {21, 22});   // much hair
        // An arm that is fully down is not drawn.
        for (const float side : {-1.f, 1.f})
            if (Raised(side) > 0) {
                const Vec2 hand = Hand(side);
                shapes +=
                    rt::Format(
                        R"(<path d="M{0} {1}L{2} {3}" stroke="#fff" stroke-width="12.5" stroke-linecap="round"/>)",
                        head.x + side * (half - 7), shoulders - 12, hand.x, hand.y) +
                    Oval(hand, {7.5f, 8});
            }
        return shapes;
    }

    /// One of them holds it over his head.
    std::string Scarf() const {
        // The last person has both arms up at every moment by the first rule in Raised, so the
        // scarf stays overhead.
        if (person != People - 1) return "";
        const Vec2 left = Hand(-1), right = Hand(1);
        return rt::Format(R"(<path d="M{0} {1}L{2} {3}v17L{0} {4}z"/>)", left.x - 8, left.y - 3, right.x + 8,
                          right.y - 3, left.y + 14);
    }

private:
    static std::string Oval(Vec2 at, Vec2 radii) {
        return rt::Format(R"(<ellipse cx="{0}" cy="{1}" rx="{2}" ry="{3}"/>)", at.x, at.y, radii.x, radii.y);
    }

    /// 0 down, 1 stretched.
    float Raised(float side) const {
        // This test comes first: 10 to 12 keep the arm at side 1 up, 13 and 14 both. Of the
        // remaining arms, the one at side -1 stays down for every fourth person; the others go up
        // from moment 6 (0.2) to 10 (1).
        if (person >= Cheerers && (side > 0 || person >= 13)) return 1;
        if (person % 4 == 0 && side < 0) return 0;
        return rt::Clamp01(static_cast<float>(moment - 5) / 5);
    }

    Vec2 Hand(float side) const {
        // A quarter turn a moment, so the waving closes after four moments, as sway and jump do.
        const float wave = std::sin(static_cast<float>(moment) * 1.5708f + static_cast<float>(person) + side);
        return {side * (38 + 3 * wave), head.y + rt::Lerp(-12, 43, Raised(side)) + 3 * wave};
    }

    int person, moment;
    Vec2 head;
};

}   // namespace

void WriteCrowdSheet(Job& job) {
    std::string people, scarves;
    for (int moment = 0; moment < Moments; ++moment)
        for (int person = 0; person < People; ++person) {
            const Spectator spectator(person, moment);
            // The scale makes 110 x 220 cm fill 32 x 64 pixels and turns y up; moment 0 is the
            // bottom row.
            const std::string cell = rt::Format(R"~(<g transform="translate({0} {1}) scale(.2909 -.2909)">)~",
                                                person * 32 + 16, 1024 - moment * 64);
            people += cell + spectator.Body() + spectator.Scarf() + "</g>";
            scarves += cell + spectator.Scarf() + "</g>";
        }
    WritePicture(job, SharedFolder + "crowd.png",
                 DrawShapes(1024, 1024, R"(<g fill="#fff">)" + people + "</g>"));
    WritePicture(job, SharedFolder + "crowd_mask.png",
                 DrawShapes(1024, 1024,
                            R"(<path d="M0 0h1024v1024H0z" fill="#fff"/><g stroke="#000" stroke-width="5">)" +
                                scarves + "</g>"));
    WritePicture(job, SharedFolder + "chair.png",
                 DrawShapes(32, 64, R"(<path d="M8 64V52l2-2h12l2 2v12z" fill="#fff"/>)"));
    WriteMaterial(job, SharedFolder + "crowd.mat", {{"shader", "Pz/DynamicCrowd"}});
}

}   // namespace content
