attribute vec2 position;
attribute vec2 texCoord;
attribute vec4 color;
uniform mat4 transform;
varying vec2 uv;
varying vec4 tint;

void main() {
    uv = texCoord;
    tint = color;
    gl_Position = transform * vec4(position, 0.0, 1.0);
}
