/*
 * Asks EGL for a display without a surface, makes an OpenGL ES 3 context current on it, and then
 * opens the Driver. The destructor goes the other way, so the driver closes while its context is
 * still current.
 */
#include "graphics/driver/HeadlessContext.h"

#include "graphics/driver/Driver.h"

#define EGL_NO_X11
#include <epoxy/egl.h>

#include <stdexcept>

namespace Engine {

HeadlessContext::HeadlessContext()
{
    if (Driver::Current())
        throw std::runtime_error("there is a graphics context already");
    if (!epoxy_has_egl() || !epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"))
        throw std::runtime_error("no graphics driver here can draw without a window");

    constexpr EGLint VERSION3[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (eglInitialize(display, nullptr, nullptr) && eglBindAPI(EGL_OPENGL_ES_API))
        context = eglCreateContext(display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, VERSION3);
    // If eglInitialize or eglBindAPI fails, context is still null, so this test covers those steps
    // too. The destructor doesn't run after a throw, hence the eglTerminate.
    if (!context || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) {
        eglTerminate(display);
        throw std::runtime_error(Driver::TOO_OLD);
    }
    Driver::Open();
}

HeadlessContext::~HeadlessContext()
{
    Driver::Close();
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(display, context);
    eglTerminate(display);
    eglReleaseThread();
}

} // namespace Engine
