// For programs built with a sanitizer: never unloads a library. The graphics driver unloads its parts at
// exit, and with them the pointers to its memory, which the sanitizer would then report as leaked.
extern "C" int dlclose(void*) { return 0; }
