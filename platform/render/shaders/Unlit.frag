in vec4 vShade;
in vec3 vWorld;

#ifdef FADES_FROM_CENTER
uniform vec4 _Center;
uniform float _Size;
#endif

void main() {
#ifdef ADDS
    Result = vec4(vShade.rgb * vShade.a, 0.0) * ImageColor();
#else
    Result = vec4(ThroughHaze(vShade.rgb, vWorld), 1.0) * vShade.a * ImageColor();
#endif
#ifdef FADES_FROM_CENTER
    Result *= 1.0 - smoothstep(_Size + 2.0, _Size + 7.0, distance(vWorld.xz, _Center.xz));
#endif
}
