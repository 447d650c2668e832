// The colours of the vertices tell shallow from deep; two sets of waves lay light crests over them.

in vec4 vShade;
in vec3 vSunlit, vWorld;

uniform vec4 WaveTimes;
uniform float _DistortionPower;

float Waves(vec2 place) { return sin(place.x * 2.1 + 1.4 * sin(place.y * 1.3)) * sin(place.y * 2.9 + sin(place.x * 1.7)); }

void main() {
    float height = Waves(vWorld.xz + WaveTimes.xy) + Waves(vWorld.zx * 0.61 - WaveTimes.zw);
    float crest = smoothstep(1.05, 1.25, height) * 0.22 + height * 0.02;
    vec3 color = vShade.rgb + vSunlit * Sunshine() + crest * _DistortionPower;
    Result = vec4(UnderFogOfWar(ThroughHaze(color, vWorld), vWorld), 1.0) * vShade.a;
}
