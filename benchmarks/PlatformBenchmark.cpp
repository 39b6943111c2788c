// What an export pays the platform: a swap for every frame, and a decoding and a scaling for every photo.

#include "benchmarks/Ratio.h"
#include "platform/Egl.h"
#include "testing/TemporaryFolder.h"
#include "testing/TestWindow.h"
#include "testing/engine/Clips.h"
#include "testing/java/Jvm.h"

#include <GLES2/gl2.h>

#include <string>

using namespace morvik;

namespace {

// Sets up a display, a surface and a context of its own for each kind, and ends them again, so
// that the second measurement inherits nothing from the first.
void MeasureSwap(const std::string& kind, int alphaBits) {
    constexpr int width = 1920;
    constexpr int height = 1080;
    test::TestWindow window(width, height);
    const EGLDisplay display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    eglInitialize(display, nullptr, nullptr);
    // clang-format off
    const EGLint wanted[] = {
        EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT,
        EGL_RED_SIZE, 8, EGL_GREEN_SIZE, 8, EGL_BLUE_SIZE, 8, EGL_ALPHA_SIZE, alphaBits, EGL_NONE};
    // clang-format on
    EGLConfig config = nullptr;
    EGLint count = 0;
    // The sizes are lower limits, and only the first match is asked for.
    eglChooseConfig(display, wanted, &config, 1, &count);
    const EGLSurface surface = eglCreateWindowSurface(display, config, window.Window(), nullptr);
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    eglMakeCurrent(display, surface, surface, eglCreateContext(display, config, EGL_NO_CONTEXT, version));
    glClear(GL_COLOR_BUFFER_BIT);
    // Also tells whether the set-up worked: without a current surface the swap returns false, and
    // a failing swap would be quick enough to meet the goal.
    bench::Require(eglSwapBuffers(display, surface), "a surface that swaps");

    const auto pixels = platform::Pixels::Create(width, height);
    // The yardstick reads 1920 x 1080 pixels of 4 bytes, 8,294,400 in all. A swap may take a tenth
    // longer than that.
    bench::CompareWithYardstick(
        "a swap of 1080p " + kind + " / a bare glReadPixels", 1.1, [&] { eglSwapBuffers(display, surface); },
        [&] { glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels->Data()); });

    // The context is released first, because eglTerminate only marks a current context and its
    // surface for deletion.
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglTerminate(display);
}

void MeasurePhoto() {
    const test::TemporaryFolder folder;
    const std::string photo = folder / "photo.jpg";
    // 4000 x 3000 makes the 12 megapixels. The scaling to 1280 x 960 below keeps the ratio of 4:3.
    test::RunFfmpeg({"-i", "/usr/share/backgrounds/mate/nature/Garden.jpg"}, "-s 4000x3000 -q:v 2", photo);

    JNIEnv* env = test::StartUncheckedJvm();
    const jclass loader = env->FindClass("com/korvi/morvik/tilano/BitmapLoader");
    const jclass bitmap = env->FindClass("android/graphics/Bitmap");
    const auto decode = env->GetStaticMethodID(loader, "DecodeFile", "(Ljava/lang/String;)Landroid/graphics/Bitmap;");
    const auto scale =
        env->GetStaticMethodID(bitmap, "createScaledBitmap", "(Landroid/graphics/Bitmap;IIZ)Landroid/graphics/Bitmap;");
    const double seconds = bench::SecondsOf([&] {
        // Room for the three references of one run: the path, the decoded bitmap and the scaled
        // one. Popping the frame frees them; otherwise they would pile up over the runs, since no
        // return to Java does it here.
        env->PushLocalFrame(3);
        const jobject decoded = env->CallStaticObjectMethod(loader, decode, env->NewStringUTF(photo.c_str()));
        // The order matters: a null bitmap ends the test before it reaches the scaling.
        bench::Require(decoded && env->CallStaticObjectMethod(bitmap, scale, decoded, 1280, 960, JNI_TRUE), "a photo");
        env->PopLocalFrame(nullptr);
    });
    // The allowance is one second, so the seconds are the ratio already, and half of it is the
    // goal.
    bench::Report("12 megapixels decoded and scaled / the second that the player allows", seconds, 0.5);
}

}

int main() {
    MeasureSwap("RGBA", 8);
    MeasureSwap("RGB", 0);
    MeasurePhoto();
}
