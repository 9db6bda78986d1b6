precision mediump float;
varying vec2 uv;
varying vec4 tint;
uniform sampler2D picture;

// Moonlight in place of the figure's own colours, and half of what stands behind shines through.
void main() {
    vec4 shown = texture2D(picture, uv) * tint;
    float light = dot(shown.rgb, vec3(0.299, 0.587, 0.114));
    vec3 moon = mix(vec3(0.25, 0.45, 0.75) * shown.a, vec3(0.8, 0.95, 1.0) * shown.a, light);
    gl_FragColor = vec4(moon, shown.a) * 0.55;
}
