#pragma once
// Owns an object in the graphics driver, such as a texture or a buffer. If its context has ended, it counts as not
// made, and must be made again in the next one. A copy starts as not made.

namespace Engine {

class DriverObject
{
public:
    enum Kind
    {
        TEXTURE,
        BUFFER,
        VERTEX_ARRAY,
        FRAMEBUFFER,
        RENDERBUFFER,
        PROGRAM,
    };

    explicit DriverObject(Kind kind) : kind(kind) {}
    DriverObject(const DriverObject& other) : kind(other.kind) {}
    DriverObject& operator=(const DriverObject&);
    ~DriverObject() { Release(); }

    unsigned Name() const; // 0 if it isn't made in the current context
    unsigned Make();       // needs a context; releases the earlier object
    void Release();

private:
    Kind kind;
    unsigned name = 0;
    int context = 0;
};

} // namespace Engine
