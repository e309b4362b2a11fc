// For programs built with a sanitizer. The graphics driver lets go of its parts at the end, and with them of
// the places that lead to its memory, which then looks lost. So they stay.
extern "C" int dlclose(void*) { return 0; }
