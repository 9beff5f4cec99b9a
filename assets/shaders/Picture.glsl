// The vertex stage of a plain picture on a mesh.
uniform mat4 toWorld, worldToClip;
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
out vec2 place;
out vec4 tint;

void main() {
    place = uv;
    tint = color;
    gl_Position = worldToClip * toWorld * vec4(position, 1);
}
