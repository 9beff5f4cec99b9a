// Spectators. A corner's colour holds the seat's brightness and the first frame and length of its clip. The sheet's
// rows run from sitting (0 to 3) through rising to cheering (12 to 15); the last five people always have an arm up.
// Each card is cropped to what its picture fills: drawing the empty rest would cost half a frame. A camera may stand
// among them: then whoever sits beside it is left out, and whoever sits on steps that are seen from below.
queue 2300
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform vec3 _MainColor, eye;
uniform float _UpdateTick, _Density, _CoversRows;
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 toMiddle;   // of the card, and of its picture
layout(location = 5) in vec2 delay;      // of his clip; and the angle at which he faces the pitch
out vec2 place;
out float above;         // its seat, m
flat out vec4 printed;   // the picture's share, and what is added
flat out vec4 drape;     // over his row: 0 none, 1 nobody sits there

void main() {
    uint chance = (uint(gl_VertexID / 6) + uint(toWorld[3].x * 7.0 + toWorld[3].z * 13.0 + 2000.0)) * 2654435761u;
    float column = floor((uv.x + toMiddle.w) * 64.0), person = mod(column, 32.0);

    // The clock runs round 96 ticks; a rise begins at 108.
    float first = floor(color.g * 255.0 + 0.5), frames = floor(color.b * 255.0 + 0.5);
    float frame = frames == 34.0 ? first + clamp(_UpdateTick - 107.0 - delay.x, 0.0, frames) * 2.0 : frames == 10.0 ? first : 0.0;
    float pace = frame >= 22.0 ? 2.0 : _Density > 0.5 ? 3.0 : 6.0;   // ticks a picture: a thin crowd is a quiet one
    float turn = mod(floor(_UpdateTick / pace) + float(chance >> 30), 4.0);
    float row = frame < 10.0 ? turn : frame < 22.0 ? 4.0 + floor((frame - 10.0) / 1.5) : 12.0 + turn;

    bool hasArmsUp = person >= 10.0 || row >= 4.0;
    float height = (hasArmsUp ? 1.42 : 1.0) + (row < 12.0 ? max(row - 3.0, 0.0) * 0.07 : 0.76);
    float crop = hasArmsUp ? 0.03 : 0.2, top = uv.y * 16.0;
    vec4 world = toWorld * vec4(position + toMiddle.xyz * crop, 1);
    world.y -= (2.2 - height) * top;
    place = vec2(uv.x + toMiddle.w * crop, (row + mix(0.01, height / 2.2, top)) / 16.0);
    above = height * top;
    bool isEmpty = person == 31.0, isDraped = _CoversRows > 0.0 && _Density > 0.5 && IsColorful(_MainColor);
    vec3 toEye = eye - (toWorld * vec4(position + toMiddle.xyz, 1)).xyz + vec3(0, 2.2 * top, 0);
    vec3 steps = mat3(toWorld) * vec3(0.65 * cos(delay.y), 0.42, 0.65 * sin(delay.y));   // as steep as any are
    bool isAmongThem = dot(toEye, steps) < 0.0 || length(toEye.xz) < 7.0;
    gl_Position = isAmongThem || (isEmpty && !isDraped) ? vec4(0, 0, 2, 1) : worldToClip * world;

    // Among a side's fans the dark ones are of its ink too.
    vec2 light = LightBeside(world.xyz) * vec2(color.r, 1);
    bool takesSide = column >= 32.0 && IsColorful(_MainColor);
    printed = takesSide ? vec4(Lit(Tone(_MainColor, 0.86), light), 0) : vec4(Lit(vec3(0), light), light.r * light.g);
    drape = vec4(Lit(Tone(_MainColor, 1.3), light), isDraped ? isEmpty ? 1.0 : 0.5 : 0.0);
}

#fragment
uniform sampler2D _MainTex;
in vec2 place;
in float above;
flat in vec4 printed, drape;
out vec4 color;

void main() {
    vec4 person = texture(_MainTex, place);
    bool isDrape = person.a < 0.5 || drape.a > 0.75;
    if (isDrape && (drape.a == 0.0 || above > 0.75)) discard;
    color = vec4(isDrape ? drape.rgb : person.rgb * printed.a + printed.rgb, 1);
}
