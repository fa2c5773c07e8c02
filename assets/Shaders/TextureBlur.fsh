// One pass of a Gaussian blur: the texel itself, and pairs of texels on both sides of it along a direction.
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
    // The language wants a constant bound for a loop.
    for (int i = 1; i < kMostSamples; ++i) {
        if (i >= radius) break;
        vec2 away = direction * pixelSize * float(i);
        sum += (texture2D(picture, pictureAt + away) + texture2D(picture, pictureAt - away)) * weights[i];
    }
    gl_FragColor = sum;
}
