// The drawing driver keeps some memory until the program ends. Leak detection looks away there, and only there.

extern "C" const char* __lsan_default_suppressions() {
    return "leak:_dri.so\nleak:libgallium\nleak:libEGL\nleak:libLLVM\n";
}

// Unloaded libraries have no names to recognise them by.
extern "C" int dlclose(void*) { return 0; }

// A library's memory of a thread that begins 16 bytes into a page is taken for that of an old C library, and then the
// leak checker itself crashes. What is kept there counts as reachable without this.
// Later compilers would also give each thread a second stack, which takes milliseconds.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0:detect_stack_use_after_return=0"; }
