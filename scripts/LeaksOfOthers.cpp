// Each program says for itself what its leak sanitizer passes over; without one, nobody asks.

/// Mesa 25 keeps some memory to the end.
extern "C" const char* __lsan_default_suppressions() { return "leak:libgallium"; }

extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
