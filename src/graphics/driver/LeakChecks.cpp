// The leak check runs when the program ends. If the graphics driver were unloaded by then, all that its globals point
// to would count as leaked. So this dlclose unloads nothing.

#ifdef __SANITIZE_ADDRESS__

extern "C" int dlclose(void*) noexcept
{
    return 0;
}

// The window connects to the desktop's message bus, whose library never frees the connection. Neither does Mesa's own
// part of GLX free what it allocates for a display.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libdbus\n"
           "leak:libGLX_mesa\n";
}

// Stops the sanitizer from guessing the bounds of a loaded library's thread-local block. It guesses wrong when the
// block begins 16 bytes into a page, and the leak check then crashes. The check finds the blocks all the same, since it
// also searches the loader's memory, where they are.
extern "C" const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

#endif
