#include <SDL2/SDL.h>

#include <cstdio>

int main(int, char**) {
    std::puts("hello");
    return 0;
}
