// What a colour prints as, by the table that a PosterCamera hands out.
uniform sampler2D inkTable;

vec3 Printed(vec3 c, bool lit) {
    ivec3 cell = ivec3(clamp(c, 0.0, 1.0) * 31.0 + 0.5);
    return texelFetch(inkTable, ivec2(cell.b * 32 + cell.r, cell.g + (lit ? 0 : 32)), 0).rgb;
}
