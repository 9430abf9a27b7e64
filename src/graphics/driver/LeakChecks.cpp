// LeakSanitizer looks for leaks when the program ends. By then the graphics driver
// would be unloaded, and all that its globals point to would count as lost.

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

#endif
