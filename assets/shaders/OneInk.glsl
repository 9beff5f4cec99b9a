// The fragment stage of a face whose ink its last corner has chosen.
flat in vec3 ink;
out vec4 color;

void main() {
    color = vec4(ink, 1);
}
