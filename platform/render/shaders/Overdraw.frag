// Each layer adds a little, so that what is drawn many times over shines.
void main() { Result = vec4(0.1, 0.04, 0.02, 0.0); }
