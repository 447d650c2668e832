#pragma once
#include <cstdint>

/// The memory behind `new`. A battle is bound by how fast its many small objects can be reached, so the game
/// is linked with an allocator that keeps objects of one size together, on huge pages. The sanitizers bring
/// their own.
namespace zarn::Heap {

/// What the objects of this process take.
std::int64_t BytesInUse();
/// Gives the system back what they no longer take.
void Trim();

}  // namespace zarn::Heap
