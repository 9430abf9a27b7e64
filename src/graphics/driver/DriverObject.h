#pragma once
// The driver's object for a texture, mesh or shader, with which it is released. It may outlive its context: it then
// counts as not made, and its owner makes it again in the next context. A copy starts as not made.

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
