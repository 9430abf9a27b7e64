/*
 * Turns draw calls into OpenGL state, uniforms and indexed draws, and copies pictures between
 * framebuffers. Draw finds or compiles the program, sends its values, sets the state and scissor,
 * then binds the mesh. The last state, scissor and uniform values are remembered and equal ones
 * aren't sent again, so changing them in OpenGL by another way would make the memory wrong. One
 * instance lives from Open to Close, and the context's number tells DriverObject whether a name is
 * still valid.
 */
#include "graphics/driver/Driver.h"

#include "engine/device/Screen.h"

#include <epoxy/gl.h>

namespace Engine {
namespace {

Driver* currentDriver = nullptr;
int contextsSoFar = 0;

void SwitchCapability(GLenum capability, bool on)
{
    if (on)
        glEnable(capability);
    else
        glDisable(capability);
}

} // namespace

void Driver::Open()
{
    // The count never goes back, so names made in an ended context don't match a later one. The
    // first context is 1, which leaves 0 for none.
    ++contextsSoFar;
    currentDriver = new Driver;
    Screen::graphicsDevice = currentDriver->DeviceName();
    glDisable(GL_DITHER);
    glDepthFunc(GL_LEQUAL);
    // Together with the test in SetState, a pixel is drawn once per layer: layer 1 passes where
    // the stencil is 0 and leaves 1, so a second triangle of layer 1 fails there, while layer 2
    // passes.
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
}

void Driver::Finish()
{
    glFinish();
}

void Driver::Close()
{
    Finish();
    // The pointer is null before the destructor runs, so ContextNumber is already 0 and the
    // driver's own blank texture makes no OpenGL call. Its memory goes with the context.
    delete std::exchange(currentDriver, nullptr);
}

Driver* Driver::Current()
{
    return currentDriver;
}

int Driver::ContextNumber()
{
    return currentDriver ? contextsSoFar : 0;
}

std::string Driver::DeviceName() const
{
    const GLubyte* name = glGetString(GL_RENDERER);
    return name ? reinterpret_cast<const char*>(name) : "";
}

bool Driver::SupportsHalfFloat() const
{
    return epoxy_has_gl_extension("GL_EXT_color_buffer_half_float") ||
           epoxy_has_gl_extension("GL_EXT_color_buffer_float");
}

void Driver::Bind(RenderTexture& target, std::optional<glm::ivec4> area)
{
    const glm::ivec4 whole(0, 0, target.Size());
    // FramebufferOf may make and clear the target, which changes the binding and viewportIsWhole.
    // It must therefore run before the viewport is set.
    glBindFramebuffer(GL_FRAMEBUFFER, FramebufferOf(target));
    viewport = area.value_or(whole);
    viewportIsWhole = viewport == whole;
    glViewport(viewport.x, viewport.y, viewport.z, viewport.w);
}

void Driver::Clear(std::optional<Color> color)
{
    // glClear obeys the colour and depth masks, so a preceding pass that wrote no depth would
    // otherwise keep the depth from being cleared.
    SetState({.blend = Blend::OFF, .cull = Cull::BACK, .testsDepth = true, .writesDepth = true, .writesColor = true});
    // glClear ignores the viewport but obeys the scissor, so a partial viewport is cleared by way
    // of the scissor.
    SetScissor(viewportIsWhole ? std::nullopt : std::optional(viewport));
    // Targets hold colours multiplied by alpha, so the clear colour is multiplied too. Without a
    // colour, the picture stays and only depth and stencil are cleared.
    if (color)
        glClearColor(color->r * color->a, color->g * color->a, color->b * color->a, color->a);
    glClear((color ? GL_COLOR_BUFFER_BIT : 0) | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Driver::Draw(const DriverCall& call)
{
    // Added as size_t, so that the sum can't overflow an int. A range that ends beyond the indices
    // is dropped, since the driver would read past its buffer.
    const auto end = static_cast<size_t>(call.range.firstIndex) + call.range.indexCount;
    if (end > call.mesh.indices.size() || !UseProgram(call))
        return;
    const ShaderPass& pass = call.shader.passes[call.pass];
    SetState({pass.blend, pass.cull, pass.testsDepth, pass.writesDepth, pass.writesColor, call.mirrored, pass.layer});
    SetScissor(call.scissor);
    BindMesh(call.mesh);
    glDrawElements(GL_TRIANGLES, call.range.indexCount, GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(call.range.firstIndex * sizeof(uint32_t)));
}

const Program* Driver::UseProgram(const DriverCall& call)
{
    ShaderVariants& variants = *call.shader.variants;
    const auto found = std::ranges::find_if(
        variants, [&](const Program& other) { return other.pass == call.pass && other.keywords == call.keywords; });
    Program& program = found != variants.end() ? *found : variants.emplace_back(Program{call.pass, call.keywords});
    // The name is 0 for a new variant and also for one whose context has ended, so both are
    // compiled here.
    if (!program.object.Name())
        program.Compile(call.shader.name, call.shader.passes[call.pass].name, call.shader.code);
    if (program.failed)
        return nullptr;

    // glUniform calls act on the program in use, so this must come before the values are sent.
    glUseProgram(program.object.Name());
    for (Program::Uniform& uniform : program.uniforms)
        SendValue(uniform, call);
    return &program;
}

void Driver::SendValue(Program::Uniform& uniform, const DriverCall& call)
{
    static const ShaderProperty MAIN_TEXTURE("_MainTex");
    if (call.mainTexture && uniform.property == MAIN_TEXTURE)
        return BindTexture(*call.mainTexture, uniform.textureUnit);

    // Stays null if no source has the property. std::get_if then returns null, as it does for a
    // value of another type, and the uniform gets a white texture or zeros.
    const ShaderValue* value = nullptr;
    const ShaderValues* globals = &ShaderGlobals::Instance();
    for (const ShaderValues* source :
         {call.values[0], call.values[1], call.values[2], globals, &call.shader.globalDefaults, &call.shader.defaults})
        if (source && (value = source->Find(uniform.property)))
            break;

    if (uniform.type == GL_SAMPLER_2D || uniform.type == GL_SAMPLER_CUBE) {
        const bool cube = uniform.type == GL_SAMPLER_CUBE;
        const auto* reference = std::get_if<AssetRef<Texture>>(value);
        const Texture* texture = reference ? reference->Get() : nullptr;
        // A cube sampler can't read a flat texture, nor the reverse, so a texture of the wrong
        // kind is replaced by white.
        const bool fits = texture && texture->IsCube() == cube;
        return BindTexture(fits ? *texture : cube ? *Texture::WhiteCube() : *Texture::White(), uniform.textureUnit);
    }

    if (uniform.type == GL_FLOAT_MAT4) {
        const auto* given = std::get_if<glm::mat4>(value);
        const glm::mat4 matrix = given ? *given : glm::mat4(0);
        // OpenGL keeps uniforms per program, and so does this memory of what was sent.
        if (std::exchange(uniform.sent, matrix) != matrix)
            glUniformMatrix4fv(uniform.location, 1, GL_FALSE, &matrix[0].x);
        return;
    }

    const auto* given = std::get_if<glm::vec4>(value);
    const glm::vec4 vector = given ? *given : glm::vec4(0);
    // Vectors use just the first column of the remembered matrix. All four components are
    // compared, even if the shader takes fewer.
    if (std::exchange(uniform.sent[0], vector) == vector)
        return;
    const auto send = uniform.type == GL_FLOAT        ? glUniform1fv
                      : uniform.type == GL_FLOAT_VEC2 ? glUniform2fv
                      : uniform.type == GL_FLOAT_VEC3 ? glUniform3fv
                                                      : glUniform4fv;
    send(uniform.location, 1, &vector.x);
}

void Driver::SetState(const PassState& wanted)
{
    // The state is unset at first, so the first call sends everything.
    if (std::exchange(state, wanted) == wanted)
        return;
    SwitchCapability(GL_BLEND, wanted.blend != Blend::OFF);
    // The source factor is one because colours are already multiplied by alpha. ADD and MULTIPLY
    // leave the target's alpha as it is. MULTIPLY gives source * target + target * (1 - alpha):
    // 0.5 with alpha 1 over 0.8 gives 0.4, and a fully transparent black source changes nothing.
    if (wanted.blend == Blend::ALPHA)
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else if (wanted.blend == Blend::ADD)
        glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    else if (wanted.blend == Blend::MULTIPLY)
        glBlendFuncSeparate(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);

    SwitchCapability(GL_CULL_FACE, wanted.cull != Cull::OFF);
    glCullFace(wanted.cull == Cull::FRONT ? GL_FRONT : GL_BACK);
    // Front faces are clockwise. A mirroring transform reverses the winding, so the rule is
    // reversed with it.
    glFrontFace(wanted.mirrored ? GL_CCW : GL_CW);
    SwitchCapability(GL_DEPTH_TEST, wanted.testsDepth);
    // Layer 0 neither tests nor changes the stencil, since the stencil operation is off along with
    // the test.
    SwitchCapability(GL_STENCIL_TEST, wanted.layer > 0);
    glStencilFunc(GL_EQUAL, wanted.layer - 1, 0xff);
    glDepthMask(wanted.writesDepth);
    glColorMask(wanted.writesColor, wanted.writesColor, wanted.writesColor, wanted.writesColor);
}

void Driver::SetScissor(const std::optional<glm::ivec4>& area)
{
    if (std::exchange(scissor, area) == area)
        return;
    SwitchCapability(GL_SCISSOR_TEST, area.has_value());
    if (area)
        glScissor(area->x, area->y, area->z, area->w);
}

void Driver::Resolve(RenderTexture& multisampled, RenderTexture& target, const glm::ivec4& area)
{
    // This may bind and clear a new framebuffer, so it must precede the binding of the target.
    // Bind sets both the read and the draw framebuffer, so the read one is set again after it.
    const unsigned from = FramebufferOf(multisampled);
    Bind(target);
    // A blit is clipped by the scissor, so one left by an earlier draw would cut the copy.
    SetScissor(std::nullopt);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    const glm::ivec2 end(area.x + area.z, area.y + area.w);
    glBlitFramebuffer(area.x, area.y, end.x, end.y, area.x, area.y, end.x, end.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Picture Driver::Read(RenderTexture& source)
{
    Bind(source);
    Picture upsideDown(source.Width(), source.Height());
    if (source.format.color == ColorFormat::RGBA8) {
        glReadPixels(0, 0, source.Width(), source.Height(), GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.pixels.data());
    } else {
        std::vector<glm::vec4> colors(upsideDown.pixels.size());
        glReadPixels(0, 0, source.Width(), source.Height(), GL_RGBA, GL_FLOAT, colors.data());
        std::ranges::transform(colors, upsideDown.pixels.begin(), [](glm::vec4 color) { return ToPixel(color); });
    }

    Picture picture(source.Width(), source.Height());
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // OpenGL gives the bottom row first: in a picture 4 high, row 0 is taken from row 3.
            const Pixel pixel = upsideDown.At(x, picture.height - 1 - y);
            const bool translucent = pixel.a > 0 && pixel.a < 255;
            const float alpha = pixel.a;
            // Divides the alpha out of the colour again: red 64 with alpha 128 becomes 0.5. Alpha
            // 0 would divide by zero, and 255 needs no change.
            picture.At(x, y) = translucent ? ToPixel(glm::vec4(glm::vec3(pixel) / alpha, alpha / 255)) : pixel;
        }
    }
    return picture;
}

void Driver::Present(RenderTexture& source, const glm::ivec4& area, const Color& surround)
{
    const unsigned from = FramebufferOf(source);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // Makes Clear fill the whole window and leave the scissor off, so the blit isn't clipped
    // either. The remembered viewport still belongs to the last target, so Bind must come before
    // further draws.
    viewportIsWhole = true;
    Clear(surround);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    // An exact copy needs no filtering; only a change of size is smoothed.
    const bool stretched = glm::ivec2(area.z, area.w) != source.Size();
    glBlitFramebuffer(0, 0, source.Width(), source.Height(), area.x, area.y, area.x + area.z, area.y + area.w,
                      GL_COLOR_BUFFER_BIT, stretched ? GL_LINEAR : GL_NEAREST);
}

} // namespace Engine
