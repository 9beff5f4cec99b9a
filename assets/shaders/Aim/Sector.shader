// The lighter grass of the aim. A corner is three numbers: how far round, which arc (-1: the ground of all),
// inner or outer edge. Nothing is blurred: within a feather the arcs run thin.
sides Both
depth None
queue 1180
#vertex
#include "Aim/Boards"
uniform mat4 worldToClip;
uniform vec3 _MaskCenter, _MaskForward, grassInk;
uniform float _EnableSector, _InvertSector, _HalfAngleDeg, _AngleFeatherDeg;
uniform float _EnableOutsideRadius, _OutsideRadius, _RadiusFeather;
layout(location = 0) in vec3 position;
flat out vec3 ink;

void main() {
    float halfAngle = _EnableSector < 0.5 ? 180.0 : _InvertSector < 0.5 ? _HalfAngleDeg : 180.0 - _HalfAngleDeg;
    vec2 middle = _InvertSector < 0.5 ? _MaskForward.xz : -_MaskForward.xz;
    float aside = (position.x * 2.0 - 1.0) * halfAngle;
    float turn = atan(middle.y, middle.x) + radians(aside);
    vec2 way = vec2(cos(turn), sin(turn)), room = (boards - _MaskCenter.xz * sign(way)) / max(abs(way), 0.001);
    float reach = _EnableOutsideRadius < 0.5 ? 150.0 : _OutsideRadius;

    bool isArc = position.y >= 0.0;
    float near = isArc ? 1.2 + 1.1 * position.y : 0.5;
    float thin = clamp((reach - near) / max(_RadiusFeather, 0.001), 0.0, 1.0) *
                 clamp((halfAngle - abs(aside) + 0.001) / max(_AngleFeatherDeg, 0.001), 0.0, 1.0);
    float far = near + position.z * (isArc ? 0.5 * thin : reach);
    vec2 at = _MaskCenter.xz + way * max(min(min(far, reach), min(room.x, room.y)), 0.0);
    gl_Position = worldToClip * vec4(at.x, 0, at.y, 1);

    // Grass turns to a fresher green, sand to chalk; snow, which cannot get lighter, to the colour of the sky.
    float daylight = min(grassInk.g / 0.57, 1.0);
    vec3 brightest = grassInk + vec3(0.216 * daylight * daylight * daylight, 0.173, 0.075);
    if (grassInk.r > 0.4) brightest = mix(grassInk, vec3(1, 0.965, 0.894), 0.6);
    if (grassInk.r > 0.4 && grassInk.b > 0.82 * grassInk.r) brightest = mix(grassInk, vec3(0.37, 0.72, 0.84), 0.6);
    ink = mix(grassInk, brightest, isArc ? 1.0 : 0.42);
}

#fragment
flat in vec3 ink;
out vec4 color;

void main() { color = vec4(ink, 1); }
