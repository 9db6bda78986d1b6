// The drawing driver keeps some memory until the program ends. Leak detection looks away there, and only there.

extern "C" const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libEGL\nleak:libLLVM\n"; }

// Unloaded libraries have no names to recognise them by.
extern "C" int dlclose(void*) { return 0; }
