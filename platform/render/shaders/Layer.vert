// A rectangle of a layer that fills the whole viewport.

layout(location = 0) in vec4 Area;  // two opposite corners, in texels

uniform sampler2D Layer;

out vec2 vPlace;

void main() {
    vPlace = mix(Area.xy, Area.zw, vec2(gl_VertexID & 1, gl_VertexID >> 1)) / vec2(textureSize(Layer, 0));
    gl_Position = vec4(vPlace * 2.0 - 1.0, 0.0, 1.0);
#ifdef TOP_DOWN
    gl_Position.y = -gl_Position.y;
#endif
}
