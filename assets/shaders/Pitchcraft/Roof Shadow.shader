// Darkens the grass; its pattern stays, and lines and aim lie on top.
mix Transparent
sides Both
depth None
queue 1110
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
    color = vec4(_Color.rgb * _Color.a, _Color.a);
}
