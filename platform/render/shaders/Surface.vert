// Places every mesh and quad. Faces are flat, so the light is worked out here and not for each pixel.

// DrawVertex
layout(location = 0) in vec3 Position;
layout(location = 1) in vec3 Normal;
layout(location = 2) in vec3 Outwards;
layout(location = 3) in vec2 Uv;
layout(location = 4) in vec4 Color;
layout(location = 5) in vec4 Shares;  // of the side's colour, of shining by itself; and the joint
// DrawInstance
layout(location = 6) in vec4 Tint;
layout(location = 7) in vec4 SideAndGreyness;
layout(location = 8) in vec4 GlowAndGrowth;
layout(location = 9) in vec4 Outline;
layout(location = 10) in float FirstPlace;

uniform mat4 ToClip;
uniform highp sampler2D Places;  // each takes three texels, and 256 of them a row

mat3x4 PlaceOfJoint() {
    int place = int(FirstPlace) + int(Shares.z * 255.0 + 0.5);
    ivec2 texel = ivec2((place & 255) * 3, place >> 8);
    return mat3x4(texelFetch(Places, texel, 0), texelFetch(Places, texel + ivec2(1, 0), 0),
                  texelFetch(Places, texel + ivec2(2, 0), 0));
}

#ifndef DEPTH_ONLY
uniform vec3 Eye, SunDirection, SunColor, SkyColor, EquatorColor, GroundColor;
uniform mat4 ToSunClip;
uniform float ShadowTexel, PixelAtUnitDistance;
uniform float WindTime, _Scale, _Power;

out vec4 vShade;  // the colour in the shade, and the alpha
out vec3 vWorld;
#ifndef UNLIT
out vec3 vSunlit;  // what the sun adds to it
#endif
#ifdef SHADOWS
out vec3 vInShadowMap;
#endif
#ifdef TEXTURED
out vec2 vUv;
#endif

const float kOutlinePixels = 1.6;
// An outline stands this far behind its mesh, so that a figure has one around it and none around each limb.
const float kOutlineSetback = 0.22;

vec3 Sway(vec3 world) {
    float phase = WindTime * 40.0 + (world.x + world.z) * _Scale;
    return vec3(sin(phase), 0.0, cos(phase * 0.7)) * _Power * Position.y * Position.y;
}

void Shade(vec3 world, vec3 normal) {
    vec3 color = Color.rgb * mix(vec3(1.0), SideAndGreyness.rgb, Shares.x) * Tint.rgb;
    color = mix(color, vec3(dot(color, vec3(0.3, 0.59, 0.11))), SideAndGreyness.a);
#if defined(OUTLINES)
    vShade = Outline;
#elif defined(UNLIT)
    vShade = vec4(color + GlowAndGrowth.rgb, Color.a * Tint.a);
#else
    vec3 ambient = mix(EquatorColor, normal.y > 0.0 ? SkyColor : GroundColor, abs(normal.y));
    vShade = vec4(color * mix(ambient, vec3(1.1), Shares.y) + GlowAndGrowth.rgb, Color.a * Tint.a);
    vSunlit = color * SunColor * max(dot(normal, -SunDirection), 0.0) * (1.0 - Shares.y);
#endif
#ifdef SHADOWS
    // A little away from the face, which would else lie in its own shadow.
    vInShadowMap = (ToSunClip * vec4(world + (normal * 1.5 - SunDirection * 0.5) * ShadowTexel, 1.0)).xyz * 0.5 + 0.5;
#endif
#ifdef TEXTURED
    vUv = vec2(Uv.x, 1.0 - Uv.y);  // a picture's first row is its top one
#endif
    vWorld = world;
}
#endif

void main() {
    mat3x4 place = PlaceOfJoint();
    vec3 world = vec4(Position + Outwards * GlowAndGrowth.w, 1.0) * place;
#ifdef SWAYS
    world += Sway(world);
#endif
#ifdef OUTLINES
    float pixel = PixelAtUnitDistance * (ToClip * vec4(world, 1.0)).w;
    world += normalize(vec4(Outwards, 0.0) * place) * pixel * kOutlinePixels;
    world += normalize(world - Eye) * kOutlineSetback;
    // Triangles without an area are dropped.
    if (Outline.a == 0.0 || place[0].xyz == vec3(0.0)) world = vec3(0.0);
#endif
    gl_Position = ToClip * vec4(world, 1.0);
#ifndef DEPTH_ONLY
    Shade(world, normalize(vec4(Normal, 0.0) * place));
#endif
}
