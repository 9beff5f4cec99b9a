// A mark on the grass, below its lines and shadows. Its alpha of 0 has Cutscene/Rewind print it in red.
sides Both
depth None
queue 1190
#vertex
uniform mat4 toWorld, worldToClip;
layout(location = 0) in vec3 position;

void main() {
    gl_Position = worldToClip * toWorld * vec4(position, 1);
}

#fragment
uniform vec4 _Color;
out vec4 color;

void main() {
    color = vec4(_Color.rgb, 0);
}
