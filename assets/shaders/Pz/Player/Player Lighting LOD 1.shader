// Every part of a player: the colour of _MainTex, printed as its ink or as its shade.
// FOLDS bends the edge between the two by _Folds, _NORMALMAP by _BumpMap; HAIR tints a hair's picture; TINTED
// multiplies by _Color; NEAR adds the shadows of his own limbs. SIMPLE_STYLE: the picture fills only a part of its
// compressed texture. SIMPLE_STYLE_HAIR_ATLAS: it lies in a page. GPU_SKINNING swings braids.
#vertex
uniform mat4 toWorld, worldToClip;
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
#ifdef USE_UV2
layout(location = 5) in vec2 uv;
#else
layout(location = 2) in vec2 uv;
#endif
#ifdef GPU_SKINNING
#include "BraidSkinning"
#endif
out vec3 direction;
out vec2 place;
#ifdef NEAR
uniform mat4 toSunlight;
out vec3 at;
#endif
#ifdef PLAYER_FIELD_LIGHTMAP
uniform sampler2D player_FieldLightMap;
uniform vec4 player_FieldLightMapUVTransform, player_FieldLightMapPosMinMax;
out float sunlight;
#endif
#ifdef VERTEX_ALPHA_OFFSET
layout(location = 3) in vec4 corner;
out float mark;
#endif

void main() {
#ifdef VERTEX_ALPHA_OFFSET
    mark = corner.a;
#endif
#ifdef GPU_SKINNING
    mat4 placed = toWorld * BraidMatrix();
#else
    mat4 placed = toWorld;
#endif
    vec4 world = placed * vec4(position, 1);
    direction = mat3(placed) * normal;
    place = uv;
#ifdef NEAR
    at = (toSunlight * world).xyz;
#endif
#ifdef PLAYER_FIELD_LIGHTMAP
    vec4 area = player_FieldLightMapPosMinMax, move = player_FieldLightMapUVTransform;
    sunlight = textureLod(player_FieldLightMap, (world.xz - area.xy) / max(area.zw - area.xy, 0.001) * move.xy + move.zw, 0.0).r;
#endif
    gl_Position = worldToClip * world;
}

#fragment
#include "Inks"
#include "HairTint"
#include "Crumble"
#include "HairPages"
uniform vec2 _MainTexUVScale;
uniform sampler2D _MainTex, _Folds, _BumpMap;
uniform vec3 sun, ambient, player_AmbientColor;
uniform float lightIntensity, _SingledOut;   // the latter marks him for Cutscene/Rewind
in vec3 direction;
in vec2 place;
out vec4 color;
#ifdef PLAYER_FIELD_LIGHTMAP
in float sunlight;
#endif

#ifdef NEAR
in vec3 at;
uniform vec4 bands[18];   // three for each limb, see OwnShadows

bool IsBehindLimb() {
    float hits = 0.0;
    for (int i = 0; i < 18; i += 3) {
        vec4 across = bands[i], along = bands[i + 1], height = bands[i + 2];
        float beside = dot(across.xy, at.xy) + across.z;   // 1: at the band's edge
        float inside = 1.0 - beside * beside, thickness = sqrt(max(inside, 0.0));
        float middle = dot(along.xy, at.xy) + along.z;   // of the way: 1 at one end, -1 at the other
        bool isBelow = height.x + middle * along.w + thickness * height.y > at.z;
        hits += inside > 0.0 && abs(middle + thickness * across.w) < 1.0 && isBelow ? 1.0 : 0.0;
    }
    return hits > 0.0;
}
#endif

void main() {
    Crumble();
#if defined SIMPLE_STYLE_HAIR_ATLAS
    vec4 c = Paged(_MainTex, place, _HairAtlasRect, _HairAtlasSampling);
#elif defined SIMPLE_STYLE
    vec4 c = texture(_MainTex, place * _MainTexUVScale, -1.5);
#else
    vec4 c = texture(_MainTex, place, -1.5);   // sharp: plain mips muddy hoops
#endif
#ifdef HAIR
    c = TintedHair(c);
#endif
#ifdef TINTED
    c.rgb *= _Color;
#endif
    float light = dot(normalize(direction), sun);
#ifdef FOLDS
    light += dot(texture(_Folds, place).rg, vec2(1, -2));
#endif
#if defined _NORMALMAP && defined SIMPLE_STYLE_HAIR_ATLAS
    light += (Paged(_BumpMap, place, _HairNormalAtlasRect, _HairNormalAtlasSampling).r - 0.5) * 0.6;
#elif defined _NORMALMAP
    light += (texture(_BumpMap, place).r - 0.5) * 0.6;
#endif
    bool isLit = light > 0.1;
#ifdef NEAR
    isLit = isLit && !IsBehindLimb();
#endif
#ifdef PLAYER_FIELD_LIGHTMAP
    isLit = isLit && sunlight > 0.5;
#endif
    vec3 ink = Printed(c.rgb, isLit);
#ifdef PLAYER_AMBIENT_COLOR
    ink *= isLit ? vec3(1) : 1.0 + (player_AmbientColor - vec3(0.212, 0.227, 0.259)) * 1.5;
#else
    ink *= isLit ? vec3(1) : 1.0 + (ambient - 0.5) * 0.6;
#endif
    ink *= lightIntensity;
    color = vec4(ink, 1.0 - _SingledOut);
}
