/*
 * Checks that locks on a Java bitmap are counted, hold its pixels beyond recycling and can be
 * released on another thread, and that calls with a wrong object or no environment fail. The last
 * test checks which buffers a pixel pool hands out again. The bitmap tests take their `env` from
 * the fixture's base, and a weak pointer shows when the pixels are really freed.
 */
#include "platform/Bitmap.h"
#include "platform/PixelPool.h"
#include "testing/java/Jvm.h"

#include <thread>

namespace morvik::platform {
namespace {

class BitmapLock : public test::JvmTest {
protected:
    void Recycle(jobject bitmap) {
        env->CallVoidMethod(bitmap, env->GetMethodID(env->GetObjectClass(bitmap), "recycle", "()V"));
        ASSERT_FALSE(env->ExceptionCheck());
    }
};

// Two locks are taken and the bitmap is recycled under them. The first unlock must leave the
// pixels alive, the second, on another thread, must free them, and a third must fail.
TEST_F(BitmapLock, nestsCrossesThreadsAndKeepsThePixelsOfARecycledBitmap) {
    std::shared_ptr<Pixels> pixels = Pixels::Create(3, 2, ANDROID_BITMAP_FORMAT_RGB_565);
    // Holds nothing itself. The only strong pointer moves into the bitmap on the next line, so
    // this expires once the bitmap and its locks let go.
    const std::weak_ptr<Pixels> watched = pixels;
    // A global reference, because a local one is valid only on the thread that made it.
    const jobject bitmap = env->NewGlobalRef(NewBitmap(env, std::move(pixels), false));

    AndroidBitmapInfo info;
    ASSERT_EQ(AndroidBitmap_getInfo(env, bitmap, &info), 0);
    // Three pixels of two bytes make a stride of 6, and 4 is the number of RGB_565.
    EXPECT_EQ(std::tuple(info.width, info.height, info.stride, info.format), std::tuple(3, 2, 6, 4));

    void* address = nullptr;
    ASSERT_EQ(AndroidBitmap_lockPixels(env, bitmap, &address), 0);
    ASSERT_EQ(AndroidBitmap_lockPixels(env, bitmap, &address), 0);
    Recycle(bitmap);
    EXPECT_EQ(AndroidBitmap_getInfo(env, bitmap, &info), ANDROID_BITMAP_RESULT_ALLOCATION_FAILED);
    EXPECT_EQ(AndroidBitmap_unlockPixels(env, bitmap), 0);
    ASSERT_FALSE(watched.expired());
    EXPECT_EQ(address, watched.lock()->Data());

    JavaVM* vm = nullptr;
    env->GetJavaVM(&vm);
    std::thread([&] {
        JNIEnv* otherEnv = nullptr;
        // An environment belongs to one thread, so this one has to get its own.
        vm->AttachCurrentThreadAsDaemon(reinterpret_cast<void**>(&otherEnv), nullptr);
        EXPECT_EQ(AndroidBitmap_unlockPixels(otherEnv, bitmap), 0);
        vm->DetachCurrentThread();
    }).join();
    EXPECT_TRUE(watched.expired());
    EXPECT_LT(AndroidBitmap_unlockPixels(env, bitmap), 0);
    env->DeleteGlobalRef(bitmap);
}

TEST_F(BitmapLock, refusesWhatIsNoBitmap) {
    ASSERT_TRUE(NewBitmap(env, Pixels::Create(1, 1), true));
    void* address = nullptr;
    EXPECT_EQ(AndroidBitmap_lockPixels(env, nullptr, &address), ANDROID_BITMAP_RESULT_BAD_PARAMETER);
    EXPECT_EQ(AndroidBitmap_lockPixels(env, env->NewStringUTF(""), &address), ANDROID_BITMAP_RESULT_BAD_PARAMETER);
}

// The bitmap itself is good, so only the null environment can make these calls fail.
TEST_F(BitmapLock, failsWithoutAnEnvironment) {
    const jobject bitmap = NewBitmap(env, Pixels::Create(1, 1), true);
    void* address = nullptr;
    EXPECT_LT(AndroidBitmap_lockPixels(nullptr, bitmap, &address), 0);
    EXPECT_LT(AndroidBitmap_unlockPixels(nullptr, bitmap), 0);
}

TEST(PixelPool, reusesOnlyBuffersThatNobodyHoldsAndThatFit) {
    constexpr uint8_t mark = 42;
    PixelPool pool;
    auto first = pool.Acquire(2, 2);
    first->Data()[0] = mark;
    // The first buffer is still held, so the pool must give another one, without the mark.
    EXPECT_NE(pool.Acquire(2, 2)->Data()[0], mark);
    first.reset();
    // Nobody holds a buffer any more, and the mark proves that the first came back with its old
    // content.
    EXPECT_EQ(pool.Acquire(2, 2)->Data()[0], mark);
    EXPECT_EQ(pool.Acquire(3, 2)->Width(), 3);
}

}
}
