precision mediump float;
varying vec2 uv;
varying vec4 tint;
uniform sampler2D picture;

void main() {
    vec4 shown = texture2D(picture, uv) * tint;
    gl_FragColor = vec4(vec3(dot(shown.rgb, vec3(0.299, 0.587, 0.114))), shown.a);
}
