in vec4 vShade;
in vec3 vSunlit, vWorld;

void main() {
    vec3 color = (vShade.rgb + vSunlit * Sunshine()) * ImageColor().rgb;
    Result = vec4(UnderFogOfWar(ThroughHaze(color, vWorld), vWorld), 1.0) * vShade.a;
}
