// BarePipeline FRAMES OUTPUT PHOTO...
//
// The yardstick for whole films: the least that makes one of zooming, cross-fading JPEG photos at 720p, with nothing of
// ours in it but the exporter's settings. Two textured quads on a pbuffer are read back, and converted and encoded on
// another thread, into a bare H.264 stream without sound.

#include "platform/codecs/X264Settings.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>
#include <libyuv.h>
#include <semaphore.h>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavutil/opt.h>
#include <libswscale/swscale.h>
}

#include <array>
#include <filesystem>
#include <fstream>
#include <future>
#include <memory>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

namespace {

// Photos pass from disk to film in a chain: Slides decodes them one ahead with std::async and
// draws each frame on its Canvas, main reads the pixels into one of four buffers, and a second
// thread hands these to Encoder, which converts them to I420 and writes x264's packets. Two
// semaphores count the empty and the filled buffers, so neither thread touches a buffer while the
// other uses it. The EGL context is current on the thread that creates Slides, so drawing and
// reading back must stay there. Require turns failures into exceptions.
constexpr int kWidth = 1280;
constexpr int kHeight = 720;
constexpr int kFps = 30;
constexpr int kBytesPerPixel = 4;
constexpr int kFadeFrames = 15;
constexpr float kLargestZoom = 1.125f;
// Photos are kept at 1440 by 810, which is the size of the quad in pixels at the largest zoom, so
// enlarging does not stretch them beyond their own resolution.
constexpr int kPhotoWidth = kWidth * kLargestZoom;
constexpr int kPhotoHeight = kHeight * kLargestZoom;

using Rgba = std::vector<uint8_t>;

void Require(bool condition, const std::string& what) {
    if (!condition) {
        throw std::runtime_error("The bare pipeline cannot " + what);
    }
}

// FFmpeg's free functions take the address of a pointer in order to null it, so the deleter passes
// the address of its own copy.
template <class T>
std::shared_ptr<T> Own(T* object, void (*free)(T**)) {
    return {object, [free](T* owned) { free(&owned); }};
}

// Runs on a thread of std::async and uses no GL and nothing shared. What it throws stays in the
// future until Slides::Draw calls get(). The whole file goes into one packet, since a JPEG is a
// single picture.
Rgba DecodePhoto(const std::filesystem::path& path) {
    const auto packet = Own(av_packet_alloc(), av_packet_free);
    av_new_packet(packet.get(), static_cast<int>(file_size(path)));
    std::ifstream(path, std::ios::binary).read(reinterpret_cast<char*>(packet->data), packet->size);
    const auto codec = Own(avcodec_alloc_context3(avcodec_find_decoder(AV_CODEC_ID_MJPEG)), avcodec_free_context);
    const auto photo = Own(av_frame_alloc(), av_frame_free);
    Require(avcodec_open2(codec.get(), nullptr, nullptr) == 0 && avcodec_send_packet(codec.get(), packet.get()) == 0 &&
                avcodec_receive_frame(codec.get(), photo.get()) == 0,
            "decode " + path.string());

    Rgba pixels(kPhotoWidth * kPhotoHeight * kBytesPerPixel);
    // RGBA is one packed plane, so the other three pointers and strides stay null and zero. The
    // scaler fills 1440 by 810 whatever the photo's own proportions are.
    const std::array<uint8_t*, 4> planes{pixels.data()};
    const std::array<int, 4> strides{kPhotoWidth * kBytesPerPixel};
    SwsContext* scaler = sws_getContext(photo->width, photo->height, codec->pix_fmt, kPhotoWidth, kPhotoHeight,
                                        AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    sws_scale(scaler, photo->data, photo->linesize, 0, photo->height, planes.data(), strides.data());
    sws_freeContext(scaler);
    return pixels;
}

// A pbuffer that is current, and two textures that the photos take in turns.
class Canvas {
public:
    // The context has to be current before the first GL call. With this blend function a pixel
    // becomes new * opacity + old * (1 - opacity), where the opacity comes from glBlendColor in
    // Draw.
    Canvas() {
        MakeCurrent();
        UseProgram();
        glGenTextures(m_textures.size(), m_textures.data());
        glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
    }

    // The context is released first, because EGL keeps a current one alive beyond eglTerminate.
    // Terminating the display then frees the surface and the context, so neither needs a handle
    // here.
    ~Canvas() {
        eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglTerminate(m_display);
    }

    // Without mipmaps the default minifying filter would leave the texture incomplete, and it
    // would sample as black. ES 2 also demands clamping for sizes that are no powers of two, such
    // as 1440 by 810.
    void Upload(int photo, const Rgba& pixels) {
        Bind(photo);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, kPhotoWidth, kPhotoHeight, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    }

    void Draw(int photo, float zoom, float opacity) {
        Bind(photo);
        (opacity < 1 ? glEnable : glDisable)(GL_BLEND);
        glBlendColor(0, 0, 0, opacity);
        glUniform1f(m_zoom, zoom);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    }

private:
    // Photo 2 takes over the texture of photo 0. Two are enough, since a fade needs just a photo
    // and the one before it.
    void Bind(int photo) { glBindTexture(GL_TEXTURE_2D, m_textures[photo % m_textures.size()]); }

    void MakeCurrent() {
        constexpr EGLint wanted[] = {EGL_SURFACE_TYPE,
                                     EGL_PBUFFER_BIT,
                                     EGL_RENDERABLE_TYPE,
                                     EGL_OPENGL_ES2_BIT,
                                     EGL_ALPHA_SIZE,
                                     8,
                                     EGL_BUFFER_SIZE,
                                     32,
                                     EGL_NONE};
        constexpr EGLint size[] = {EGL_WIDTH, kWidth, EGL_HEIGHT, kHeight, EGL_NONE};
        constexpr EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint count = 0;
        Require(eglInitialize(m_display, nullptr, nullptr) && eglChooseConfig(m_display, wanted, &config, 1, &count),
                "start EGL");
        const EGLSurface surface = eglCreatePbufferSurface(m_display, config, size);
        const EGLContext context = eglCreateContext(m_display, config, EGL_NO_CONTEXT, version);
        Require(eglMakeCurrent(m_display, surface, surface, context), "draw on a pbuffer");
    }

    // The picture is drawn upside down, and so read back from its top.
    void UseProgram() {
        // Static because glVertexAttribPointer keeps the pointer alone, and the corners are read
        // in later draws, after this method has returned. Their order makes a strip of two
        // triangles that cover the picture.
        static constexpr GLfloat corners[] = {-1, -1, -1, 1, 1, -1, 1, 1};
        const GLuint program = glCreateProgram();
        const auto attach = [&](GLenum type, const char* text) {
            const GLuint shader = glCreateShader(type);
            glShaderSource(shader, 1, &text, nullptr);
            glCompileShader(shader);
            glAttachShader(program, shader);
        };
        attach(GL_VERTEX_SHADER,
               "attribute vec2 corner; uniform float zoom; varying vec2 uv;"
               "void main() { uv = corner * 0.5 + 0.5; gl_Position = vec4(corner * zoom, 0.0, 1.0); }");
        attach(GL_FRAGMENT_SHADER,
               "precision highp float; varying vec2 uv; uniform sampler2D photo;"
               "void main() { gl_FragColor = texture2D(photo, uv); }");
        glLinkProgram(program);
        glUseProgram(program);
        m_zoom = glGetUniformLocation(program, "zoom");
        glEnableVertexAttribArray(0);
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, corners);
        // A failed compile or link sets no GL error by itself, but glUseProgram does so for a
        // program that is not linked, and the error stays recorded until this check.
        Require(glGetError() == GL_NO_ERROR, "link its shaders");
    }

    // Mesa's surfaceless platform needs no window system. The initializer runs before the
    // constructor's body, where MakeCurrent already uses the display.
    const EGLDisplay m_display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    std::array<GLuint, 2> m_textures{};
    GLint m_zoom = 0;
};

class Encoder {
public:
    explicit Encoder(const std::filesystem::path& output) : m_file(output, std::ios::binary) {
        m_picture->width = m_codec->width = kWidth;
        m_picture->height = m_codec->height = kHeight;
        m_picture->format = m_codec->pix_fmt = AV_PIX_FMT_YUV420P;
        m_picture->pts = 0;
        // One tick is one frame, so Add can simply count pts up by one. The key frames are at most
        // 60 frames apart, which is two seconds.
        m_codec->time_base = {1, kFps};
        m_codec->framerate = {kFps, 1};
        m_codec->bit_rate = 3'000'000;
        m_codec->gop_size = 2 * kFps;
        m_codec->thread_count = 0;
        // The private options have to be set before avcodec_open2, which starts x264 with them.
        av_opt_set(m_codec->priv_data, "preset", morvik::platform::kX264Preset, 0);
        av_opt_set(m_codec->priv_data, "x264-params", morvik::platform::kX264Params, 0);
        Require(avcodec_open2(m_codec.get(), nullptr, nullptr) == 0 && av_frame_get_buffer(m_picture.get(), 0) == 0,
                "start x264");
    }

    void Add(const Rgba& pixels) {
        AVFrame& yuv = *m_picture;
        // The encoder may still hold a reference to the last picture. If so, this gives the frame
        // buffers of its own, so that the conversion does not overwrite what is yet to be encoded.
        av_frame_make_writable(&yuv);
        // libyuv names the channels from the highest byte of a little-endian word, so its ABGR is
        // R, G, B, A in memory, just as glReadPixels stores them.
        libyuv::ABGRToI420(pixels.data(), kWidth * kBytesPerPixel, yuv.data[0], yuv.linesize[0], yuv.data[1],
                           yuv.linesize[1], yuv.data[2], yuv.linesize[2], kWidth, kHeight);
        Encode(&yuv);
        ++yuv.pts;
    }

    // The null picture tells the encoder that no more will come and makes it give out those it
    // holds back. No Add may follow.
    void Finish() {
        Encode(nullptr);
        Require(m_file.flush().good(), "write its film");
    }

private:
    void Encode(const AVFrame* picture) {
        Require(avcodec_send_frame(m_codec.get(), picture) == 0, "encode");
        // A picture may yield no packet or several. The loop ends when the encoder wants more
        // input or, after the null picture, has nothing left.
        while (avcodec_receive_packet(m_codec.get(), m_packet.get()) == 0) {
            m_file.write(reinterpret_cast<const char*>(m_packet->data), m_packet->size);
        }
    }

    std::ofstream m_file;
    const std::shared_ptr<AVCodecContext> m_codec =
        Own(avcodec_alloc_context3(avcodec_find_encoder_by_name("libx264")), avcodec_free_context);
    const std::shared_ptr<AVFrame> m_picture = Own(av_frame_alloc(), av_frame_free);
    const std::shared_ptr<AVPacket> m_packet = Own(av_packet_alloc(), av_packet_free);
};

// Each photo fades in over the one before, while the one after is being decoded.
class Slides {
public:
    // Rounds up, so that the photos last for all frames: 100 frames of 3 photos give (100 + 2) / 3
    // = 34 each, and frame 99 belongs to photo 2. At least one photo is needed, or this divides by
    // zero. m_photos must stay declared before m_framesEach, which reads it.
    Slides(std::vector<std::filesystem::path> photos, int frames)
        : m_photos(std::move(photos)), m_framesEach((frames + std::ssize(m_photos) - 1) / std::ssize(m_photos)) {
        BeginDecoding(0);
    }

    // Frames must come in order from 0 without a gap, since a photo is uploaded at its age 0
    // alone. get() waits for the decoder and rethrows its error, and it empties m_next for the
    // next photo.
    void Draw(int frame) {
        const int photo = frame / m_framesEach;
        const int age = frame % m_framesEach;
        if (age == 0) {
            m_canvas.Upload(photo, m_next.get());
            BeginDecoding(photo + 1);
        }
        const bool isFading = photo > 0 && age < kFadeFrames;
        if (isFading) {
            // The photo before goes on zooming beneath the new one: with 34 frames each, at age 3
            // it is drawn at ZoomAt(37), about 1.094, while the new one has an opacity of 3 / 15.
            m_canvas.Draw(photo - 1, ZoomAt(m_framesEach + age), 1);
        }
        m_canvas.Draw(photo, ZoomAt(age), isFading ? static_cast<float>(age) / kFadeFrames : 1);
    }

private:
    // The age runs up to m_framesEach + kFadeFrames - 1, so the zoom starts at 1 and stays just
    // below kLargestZoom.
    float ZoomAt(int age) const { return 1 + (kLargestZoom - 1) * age / (m_framesEach + kFadeFrames); }

    // After the last photo nothing is started and m_next stays empty. Draw does not ask for it, as
    // m_framesEach is rounded up.
    void BeginDecoding(size_t photo) {
        if (photo < m_photos.size()) {
            m_next = std::async(std::launch::async, DecodePhoto, m_photos[photo]);
        }
    }

    const std::vector<std::filesystem::path> m_photos;
    const int m_framesEach;
    Canvas m_canvas;
    std::future<Rgba> m_next;
};

}

int main(int argumentCount, char** arguments) {
    constexpr int kBufferCount = 4;
    const std::vector<std::filesystem::path> words(arguments + 1, arguments + argumentCount);
    Require(words.size() > 2, "do without FRAMES OUTPUT PHOTO...");
    const int frames = std::stoi(words[0]);

    av_log_set_level(AV_LOG_ERROR);
    std::vector buffers(kBufferCount, Rgba(kWidth * kHeight * kBytesPerPixel));
    sem_t empty;
    sem_t filled;
    sem_init(&empty, /*pshared=*/0, kBufferCount);
    sem_init(&filled, /*pshared=*/0, 0);
    Slides slides({words.begin() + 2, words.end()}, frames);
    Encoder encoder(words[1]);

    // Both loops count the same frames and so agree on the buffer without passing it on: frame 5
    // goes through buffer 1 on either side.
    std::thread encoding([&] {
        for (int frame = 0; frame < frames; ++frame) {
            sem_wait(&filled);
            encoder.Add(buffers[frame % kBufferCount]);
            sem_post(&empty);
        }
    });
    for (int frame = 0; frame < frames; ++frame) {
        // Drawing needs no buffer, so it goes ahead before the wait for an empty one. glReadPixels
        // then waits until GL has drawn the frame.
        slides.Draw(frame);
        sem_wait(&empty);
        glReadPixels(0, 0, kWidth, kHeight, GL_RGBA, GL_UNSIGNED_BYTE, buffers[frame % kBufferCount].data());
        sem_post(&filled);
    }
    // The thread has to end first, because Finish uses the same codec and file as Add.
    encoding.join();
    encoder.Finish();
}
