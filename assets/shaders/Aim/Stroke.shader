// The swipe. Corners are places in the picture; their z tells the part: 0 shadow, 1 paint, 2 and 3 the same of
// the ring. The whole of it lies just behind the place _Behind, so that the ball is on top.
mix Transparent
sides Both
depth Test
queue 3100
#vertex
uniform mat4 worldToClip;
uniform vec3 eye;
uniform vec4 _Behind;
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
out vec2 place;
flat out int part;

void main() {
    vec4 behind = worldToClip * vec4(_Behind.xyz + normalize(_Behind.xyz - eye) * 0.12, 1);
    float depth = _Behind.w > 0.5 && behind.w > 1.0 ? behind.z / behind.w : -0.999;
    place = uv;
    part = int(position.z + 0.5);
    gl_Position = vec4(position.xy, depth, 1);
}

#fragment
uniform vec4 _Color;
in vec2 place;   // stroke: 0 to 1 along, -1 to 1 across. Ring: -1 to 1 both ways
flat in int part;
out vec4 color;

const vec3 night = vec3(0.106, 0.102, 0.227);
// Where the hairs ran dry: middle and half width across, start and end along.
const vec4 streaks[6] = vec4[](vec4(-.67, .05, .04, .62), vec4(-.38, .04, .0, .38), vec4(-.1, .06, .08, .8),
                               vec4(.2, .04, .02, .5), vec4(.48, .06, .12, .9), vec4(.75, .03, .0, .34));

float Inside(float edge, float at, float pixel) { return clamp((edge - at) / pixel, 0.0, 1.0); }

void main() {
    float radius = length(place), ringPixel = fwidth(radius), pixel = fwidth(place.y);
    float covered, dry = part % 2 == 0 ? 1.0 : 0.0;
    if (part >= 2) {
        covered = Inside(1.0, radius, ringPixel) - Inside(0.72, radius, ringPixel);
        if (part == 3) covered += Inside(0.32, radius, ringPixel);
    } else {
        covered = Inside(1.0, abs(place.y), pixel);
        for (int i = 0; i < 6 && part == 1; ++i) {
            float way = clamp((place.x - streaks[i].z) / (streaks[i].w - streaks[i].z), 0.0, 1.0);
            float wide = streaks[i].y * 4.0 * way * (1.0 - way);
            dry = max(dry, Inside(wide + pixel / 2.0, abs(place.y - streaks[i].x), pixel) * min(2.0 * wide / pixel, 1.0));
        }
    }
    if (part == 1) dry *= clamp(2.0 - 10.0 * pixel, 0.0, 1.0);   // they would only darken a thin one
    color = vec4(mix(_Color.rgb, night, dry), 1) * covered * _Color.a;
}
