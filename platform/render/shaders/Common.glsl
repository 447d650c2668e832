// Stands before every fragment shader.

out vec4 Result;  // multiplied by its alpha

#ifdef TEXTURED
uniform sampler2D Image;
in vec2 vUv;
vec4 ImageColor() { return texture(Image, vUv); }
#else
vec4 ImageColor() { return vec4(1.0); }
#endif

// How much of the sun reaches this point.
#ifdef SHADOWS
uniform highp sampler2DShadow ShadowMap;
uniform float ShadowStrength;
in vec3 vInShadowMap;

float Sunshine() {
#ifdef SOFT_SHADOWS
    vec2 reach = vec2(0.7, -0.7) / float(textureSize(ShadowMap, 0).x);
    float lit = 0.25 * (texture(ShadowMap, vInShadowMap + vec3(reach.xx, 0.0)) +
                        texture(ShadowMap, vInShadowMap + vec3(reach.xy, 0.0)) +
                        texture(ShadowMap, vInShadowMap + vec3(reach.yx, 0.0)) +
                        texture(ShadowMap, vInShadowMap + vec3(reach.yy, 0.0)));
#else
    float lit = texture(ShadowMap, vInShadowMap);
#endif
    return mix(1.0, lit, ShadowStrength);
}
#else
float Sunshine() { return 1.0; }
#endif

// What the player does not see now is dim and pale, what was never seen lies in a blue dusk, and so does the
// land beyond the map. The map has a texel for each cell and a border of one: red is how hidden the cell is,
// green how hidden it was.
#ifdef FOG_OF_WAR
uniform sampler2D _FogMap;
uniform vec4 _MapSize;
uniform float _FogTime;

vec3 UnderFogOfWar(vec3 color, vec3 world) {
    vec2 cell = texture(_FogMap, (world.xz + 1.0) / (_MapSize.xy + 2.0)).rg;
    float hidden = mix(cell.g, cell.r, min(_FogTime, 1.0));
    vec2 beyond = max(max(-world.xz, world.xz - _MapSize.xy), 0.0);
    hidden = max(hidden, smoothstep(-1.0, 8.0, length(beyond)) * step(0.001, length(beyond)));
    vec3 remembered = mix(color, vec3(dot(color, vec3(0.33))), 0.4) * vec3(0.5, 0.54, 0.64);
    vec3 unknown = remembered * 0.5 + vec3(0.02, 0.03, 0.055);
    return mix(mix(color, remembered, min(hidden * 2.0, 1.0)), unknown, max(hidden * 2.0 - 1.0, 0.0));
}
#else
vec3 UnderFogOfWar(vec3 color, vec3 world) { return color; }
#endif

uniform vec3 Eye;

#ifdef HAZE
uniform vec3 HazeColor;
uniform float HazeStart, HazeEnd;

vec3 ThroughHaze(vec3 color, vec3 world) {
    return mix(color, HazeColor, clamp((distance(world, Eye) - HazeStart) / max(HazeEnd - HazeStart, 0.01), 0.0, 1.0));
}
#else
vec3 ThroughHaze(vec3 color, vec3 world) { return color; }
#endif
