precision mediump float;
varying vec2 uv;
varying vec4 tint;
uniform sampler2D picture;

void main() {
    gl_FragColor = texture2D(picture, uv) * tint;
}
