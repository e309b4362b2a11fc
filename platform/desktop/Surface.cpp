#include "platform/desktop/Surface.h"

#include <algorithm>
#include <epoxy/gl.h>
#include <stdexcept>

namespace platform {
namespace {

constexpr GLint Samples = 4;

GraphicsName MakeBuffer(GLenum format, GLint samples, int width, int height, unsigned frame, GLenum role) {
    GraphicsName buffer(GraphicsName::Kind::Renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, role, GL_RENDERBUFFER, buffer);
    return buffer;
}

}  // namespace

void Surface::Resize(int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
    GLint mostSamples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    auto samples = std::min(Samples, mostSamples);

    sampledFrame = GraphicsName(GraphicsName::Kind::Framebuffer);
    sampledColor = MakeBuffer(GL_RGBA8, samples, width, height, sampledFrame, GL_COLOR_ATTACHMENT0);
    sampledDepth =
        MakeBuffer(GL_DEPTH_COMPONENT24, samples, width, height, sampledFrame, GL_DEPTH_ATTACHMENT);
    frame = GraphicsName(GraphicsName::Kind::Framebuffer);
    color = MakeBuffer(GL_RGBA8, 0, width, height, frame, GL_COLOR_ATTACHMENT0);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        throw std::runtime_error("The graphics driver has no room for the picture.");
    }
}

void Surface::Begin(int newWidth, int newHeight) {
    if (newWidth != width || newHeight != height) Resize(newWidth, newHeight);
    glBindFramebuffer(GL_FRAMEBUFFER, sampledFrame);
    glViewport(0, 0, width, height);
}

void Surface::Smooth() const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, sampledFrame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Surface::ShowInWindow() const {
    Smooth();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

std::shared_ptr<Picture> Surface::Read() const {
    Smooth();
    auto picture = std::make_shared<Picture>(width, height);
    auto pixels = picture->Change();
    auto row = static_cast<size_t>(width) * 4;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    for (int y = 0; y < height; ++y) {  // the card's rows begin at the bottom
        glReadPixels(0, height - 1 - y, width, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                     pixels.data() + row * static_cast<size_t>(y));
    }
    return picture;
}

}  // namespace platform
