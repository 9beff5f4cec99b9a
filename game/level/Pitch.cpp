/*
 * Draws grass, chalk lines and the aim sector on a single rectangle, with no textures. The
 * fragment shader works out the distance from each pixel to the nearest line and colours it by
 * that. DrawPitch picks the shader variant with or without the sector and hands over colours and
 * measures.
 */
#include "game/level/Pitch.h"

#include "runtime/draw/Material.h"
#include "runtime/draw/Mesh.h"

static const char* const vertexShader = R"(
    uniform mat4 worldToClip;
    layout(location = 0) in vec3 position;
    out vec2 at;
    void main() {
        at = position.xz;
        gl_Position = worldToClip * vec4(position, 1);
    })";

// Distances are in metres. The box round the goal line reaches 16.5 inwards, so its front is at 55
// - 16.5 = 38.5, and the circle round the spot counts only before that, which leaves the arc.
// Stripes are 2.75 wide, as the pattern repeats every 5.5. The sector's angle runs from +x towards
// -z; a turn of 350 degrees is taken as 10, so the sector may cross the seam.
static const char* const fragmentShader = R"(
    uniform vec4 light, dark, chalk, aim, aimLight, aimDark;   // aim: where it begins, its angle, half its width
    uniform float reach;
    in vec2 at;
    out vec4 color;

    float Box(vec2 p, vec2 corner) {   // distance to the outline of a box round (0, 0)
        vec2 d = abs(p) - corner;
        return abs(length(max(d, 0.0)) + min(max(d.x, d.y), 0.0));
    }
    void main() {
        vec2 p = abs(at);   // all four quarters are alike
        vec2 fromLine = vec2(p.x - 55.0, p.y);
        float d = min(Box(p, vec2(55, 36)), p.y < 36.0 ? p.x : 9.0);
        if (p.x < 55.0) d = min(d, min(Box(fromLine, vec2(16.5, 20.15)), Box(fromLine, vec2(5.5, 9.16))));
        vec2 spot = p - vec2(44, 0);
        if (p.x < 38.5) d = min(d, abs(length(spot) - 9.15));
        d = min(d, min(abs(length(p) - 9.15), max(min(length(spot), length(p)) - 0.12, 0.0)));

        color = fract(at.x / 5.5 + 0.5) < 0.5 ? dark : light;
    #ifdef AIM
        vec2 way = at - aim.xy;
        float far = length(way), turn = abs(atan(-way.y, way.x) - aim.z);
        turn = min(turn, 6.2831853 - turn);
        if (turn < aim.w && far < reach && far > 0.3)
            color = far > 1.2 && fract((far - 1.2) / 1.1) * 1.1 < 0.5 * (1.0 - far / (reach + 1.0)) ? aimLight : aimDark;
        if (far < reach && far > 0.45 && turn < 1.5) d = min(d, abs(far * sin(turn - aim.w)) + 0.02);
    #endif
        // Far lines stay at least a pixel wide and turn paler instead.
        float wide = max(0.06, fwidth(d) * 0.55);
        if (d < wide) color = mix(color, chalk, min(1.0, 0.06 / wide + 0.35));
    })";

void DrawPitch(const rt::View& view, const StadiumLook& look, const std::optional<AimSector>& aim) {
    static rt::Shader shader("pitch", vertexShader, fragmentShader);
    // Reaches 9 metres past the lines on every side, so there is grass outside them.
    static const rt::Mesh ground({.positions = {{-64, 0, -45}, {-64, 0, 45}, {64, 0, 45}, {64, 0, -45}},
                                  .indexes = {0, 1, 2, 0, 2, 3}});
    rt::Program& program = aim ? shader.WithKeywords({"AIM"}) : shader.WithKeywords({});
    if (!program.Use()) return;
    rt::ApplyState({});
    program.Set("worldToClip", view.WorldToClip());
    program.Set("light", look.grass.color);
    program.Set("dark", look.grass.shade);
    program.Set("chalk", look.lines);
    if (aim) {
        constexpr float radians = 0.0174532925f;
        const rt::Color brightest = rt::Color::Hex(0x55BD6C);
        // The angles come in degrees, and the shader counts in radians.
        program.Set("aim",
                    rt::Vec4{aim->from.x, aim->from.z, aim->angle * radians, aim->halfWidth * radians});
        program.Set("reach", aim->reach);
        program.Set("aimDark", Lerp(look.grass.color, brightest, 0.42f));
        program.Set("aimLight", brightest);
    }
    ground.Draw();
}
