// One pass of a Gaussian blur. Adds the texel and its neighbors on both sides in one direction, each with its weight.
precision mediump float;

const int kMostSamples = 64;

uniform sampler2D picture;
uniform vec2 pixelSize;
uniform vec2 direction;
uniform int radius;
uniform float weights[kMostSamples];

varying vec2 pictureAt;

void main() {
    vec4 sum = texture2D(picture, pictureAt) * weights[0];
    // GLSL ES requires a constant limit for the loop.
    for (int i = 1; i < kMostSamples; ++i) {
        if (i >= radius) break;
        vec2 away = direction * pixelSize * float(i);
        sum += (texture2D(picture, pictureAt + away) + texture2D(picture, pictureAt - away)) * weights[i];
    }
    gl_FragColor = sum;
}
