#pragma once
// An object that the graphics driver keeps for a texture, mesh or shader, and releases with it. It may outlive its
// context: it then counts as not made, and its owner makes it again in the next context. A copy starts as not made.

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

    unsigned Name() const; // 0 if it isn't made in the present context
    unsigned Make();       // needs a context; releases what it was before
    void Release();

private:
    Kind kind;
    unsigned name = 0;
    int context = 0;
};

} // namespace Engine
