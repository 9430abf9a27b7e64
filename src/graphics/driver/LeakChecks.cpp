// LeakSanitizer looks for leaks when the program ends. If the graphics driver were unloaded by then, all that its
// globals point to would count as lost. So this dlclose unloads nothing.

#ifdef __SANITIZE_ADDRESS__

extern "C" int dlclose(void*) noexcept
{
    return 0;
}

// The desktop's message bus, which the window opens, keeps its connection to the end.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libdbus\n";
}

// Stops the sanitizer of GCC 12 from guessing the bounds of a loaded library's thread-local block. It guesses wrong
// when the block begins 16 bytes into a page, and the leak check then crashes. The check finds these blocks without
// that, in the loader's memory.
extern "C" const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

#endif
