precision mediump float;
varying vec2 uv;
varying vec4 tint;
uniform sampler2D picture;
uniform vec2 resolution;   // of the picture, in pixels
uniform float blurRadius;  // in pixels
uniform float sampleNum;   // in each direction, up to 15

const int mostSamples = 15;

float place(int index) {
    return (2.0 * float(index) / max(sampleNum - 1.0, 1.0) - 1.0) * blurRadius;
}

void main() {
    vec4 sum = vec4(0.0);
    float weights = 0.0;
    for (int i = 0; i < mostSamples; ++i) {
        if (float(i) >= sampleNum) break;
        for (int j = 0; j < mostSamples; ++j) {
            if (float(j) >= sampleNum) break;
            vec2 offset = vec2(place(i), place(j));
            vec2 nearness = blurRadius + 1.0 - abs(offset);
            float weight = nearness.x * nearness.y;
            sum += texture2D(picture, uv + offset / resolution) * weight;
            weights += weight;
        }
    }
    gl_FragColor = sum / weights * tint;
}
