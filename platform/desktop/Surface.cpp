#include "platform/desktop/Surface.h"

#include <algorithm>
#include <epoxy/gl.h>
#include <stdexcept>

namespace platform {
namespace {

GraphicsObject MakeBuffer(GLenum format, GLint samples, int width, int height, unsigned frame, GLenum role) {
    GraphicsObject buffer(GraphicsObject::Kind::Renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, role, GL_RENDERBUFFER, buffer);
    return buffer;
}

void Copy(const Surface& from, unsigned to, int width, int height) {
    auto isStretched = width != from.Width() || height != from.Height();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.Frame());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, from.Width(), from.Height(), 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                      isStretched ? GL_LINEAR : GL_NEAREST);
}

}  // namespace

void Surface::Resize(int newWidth, int newHeight, int newSamples) {
    if (newWidth == width && newHeight == height && newSamples == samples) return;
    width = newWidth;
    height = newHeight;
    samples = newSamples;
    GLint mostSamples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    auto kept = std::min(samples, mostSamples);

    frame = GraphicsObject(GraphicsObject::Kind::Framebuffer);
    color = MakeBuffer(GL_RGBA8, kept, width, height, frame, GL_COLOR_ATTACHMENT0);
    depth = MakeBuffer(GL_DEPTH_COMPONENT24, kept, width, height, frame, GL_DEPTH_ATTACHMENT);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        throw std::runtime_error("The graphics driver has no room for the picture.");
    }
    smooth = kept > 0 ? std::make_unique<Surface>() : nullptr;
    if (smooth) smooth->Resize(width, height, 0);
}

void Surface::CopyTo(unsigned otherFrame, int otherWidth, int otherHeight) const {
    if (smooth) {  // OpenGL can't average samples and scale in the same copy
        Copy(*this, smooth->frame, width, height);
        smooth->CopyTo(otherFrame, otherWidth, otherHeight);
    } else {
        Copy(*this, otherFrame, otherWidth, otherHeight);
    }
}

std::shared_ptr<Picture> Surface::Read() const {
    auto picture = std::make_shared<Picture>(width, height);
    auto pixels = picture->Change();
    auto row = static_cast<size_t>(width) * 4;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    for (int y = 0; y < height; ++y) {  // OpenGL's first row is at the bottom
        glReadPixels(0, height - 1 - y, width, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                     pixels.data() + row * static_cast<size_t>(y));
    }
    return picture;
}

}  // namespace platform
