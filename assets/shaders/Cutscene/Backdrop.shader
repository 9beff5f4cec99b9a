// The colours of its corners, flat and behind everything: poster stages, marks on the grass.
sides Both
depth None
queue 1100
#vertex
uniform mat4 toWorld, worldToClip;
layout(location = 0) in vec3 position;
layout(location = 3) in vec4 color;
flat out vec3 ink;

void main() {
    ink = color.rgb;
    gl_Position = worldToClip * toWorld * vec4(position, 1);
}

#fragment
flat in vec3 ink;
out vec4 color;

void main() { color = vec4(ink, 1); }
