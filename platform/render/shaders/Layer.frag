uniform sampler2D Layer;
in vec2 vPlace;

void main() { Result = texture(Layer, vPlace); }
