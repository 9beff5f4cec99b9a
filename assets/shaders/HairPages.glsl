// A picture that may be a tile of a page. `rect`: its size and place there, zero for a loose one. `sampling`:
// whether it repeats in x and y, and half a texel of it. Pages are not filtered, so no neighbour bleeds in.
uniform vec4 _HairAtlasRect, _HairAtlasSampling, _HairNormalAtlasRect, _HairNormalAtlasSampling;

vec4 TileTexel(sampler2D page, vec2 uv, vec4 rect, vec4 sampling) {
    return texture(page, mix(clamp(uv, sampling.zw, 1.0 - sampling.zw), fract(uv), sampling.xy) * rect.xy + rect.zw);
}

vec4 Paged(sampler2D page, vec2 uv, vec4 rect, vec4 sampling) {
    if (rect.x == 0.0) return texture(page, uv);
    vec2 texel = 2.0 * sampling.zw, share = fract(uv / texel - 0.5), a = uv - share * texel, b = a + texel;
    return mix(mix(TileTexel(page, a, rect, sampling), TileTexel(page, vec2(b.x, a.y), rect, sampling), share.x),
               mix(TileTexel(page, vec2(a.x, b.y), rect, sampling), TileTexel(page, b, rect, sampling), share.x), share.y);
}
