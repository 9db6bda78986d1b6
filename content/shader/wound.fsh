precision mediump float;
varying vec2 uv;
varying vec4 tint;
uniform sampler2D picture;

// Pure red light also shows on what has no red in it.
void main() {
    vec4 texel = texture2D(picture, uv);
    vec4 lit = texel * tint;
    float glow = 0.6 * max(0.0, tint.r - 3.0 * max(tint.g, tint.b));
    lit.r += min(glow * (texel.g + texel.b), max(0.0, lit.a - lit.r));
    gl_FragColor = lit;
}
