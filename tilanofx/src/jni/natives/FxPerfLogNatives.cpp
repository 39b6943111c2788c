#include "core/statistics/Statistics.h"
#include "core/statistics/StatsReader.h"
#include "jni/JObject.h"

namespace morvik::fx {

namespace {

// The reader of the process, which serves one thread at a time, for the length of an expression.
class LockedReader {
public:
    StatsReader* operator->() const { return &StatsReader::Instance(); }

private:
    static Mutex& GetMutex() {
        static Mutex& mutex = *new Mutex;
        return mutex;
    }

    AutoLock<Mutex> m_lock{GetMutex()};
};

}

// ---- Reports

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxPerfLog_perfReportsEnabled(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    return Statistics::PerfReportsEnabled();
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxPerfLog_writePerfReport(JNIEnv* env, jclass,
                                                                                         jstring path) {
    jni::NativeCall call(env);
    return Statistics::Instance().WritePerfReport(call.String(path));
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxViewObject_perfReportsEnabled(JNIEnv* env,
                                                                                               jclass javaClass) {
    return Java_com_korvi_morvik_fx_FxPerfLog_perfReportsEnabled(env, javaClass);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxViewObject_writePerfReport(JNIEnv* env,
                                                                                            jclass javaClass,
                                                                                            jstring path) {
    return Java_com_korvi_morvik_fx_FxPerfLog_writePerfReport(env, javaClass, path);
}

// ---- Writing a log

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxPerfLog_getFrame(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    return Statistics::Instance().GetCurrentFrame();
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxPerfLog_startLogging(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    return Statistics::Instance().StartLogging();
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_startLoggingAtTime(JNIEnv* env, jclass, jint ms) {
    jni::NativeCall call(env);
    Statistics::Instance().StartLoggingAtTime(ms);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_startLoggingAtFrame(JNIEnv* env, jclass,
                                                                                         jint frame) {
    jni::NativeCall call(env);
    Statistics::Instance().StartLoggingAtFrame(frame);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_stopLogging(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    Statistics::Instance().StopLogging();
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_stopLoggingAtTime(JNIEnv* env, jclass, jint ms) {
    jni::NativeCall call(env);
    Statistics::Instance().StopLoggingAtTime(ms);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_stopLoggingAtFrame(JNIEnv* env, jclass,
                                                                                        jint frame) {
    jni::NativeCall call(env);
    Statistics::Instance().StopLoggingAtFrame(frame);
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_morvik_fx_FxPerfLog_getLoggingFile(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    return call.Return(Statistics::Instance().GetLoggingFile());
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxPerfLog_setLoggingFile(JNIEnv* env, jclass,
                                                                                        jstring path) {
    jni::NativeCall call(env);
    return Statistics::Instance().SetLoggingFile(call.String(path));
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxPerfLog_dumpLog(JNIEnv* env, jclass, jstring path) {
    jni::NativeCall call(env);
    return Statistics::Instance().DumpLog(call.String(path));
}

// ---- Summing a log up

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxPerfLog_openFileForSummary(JNIEnv* env, jclass,
                                                                                            jstring path) {
    jni::NativeCall call(env);
    return LockedReader()->OpenFile(call.String(path));
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_includeOnlyFrames(JNIEnv* env, jclass, jint first,
                                                                                       jint last) {
    jni::NativeCall call(env);
    LockedReader()->IncludeOnlyFrames(first, last);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_includeOnlyTime(JNIEnv* env, jclass, jdouble start,
                                                                                     jdouble end) {
    jni::NativeCall call(env);
    LockedReader()->IncludeOnlyTime(start, end);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_includeFramesWithBoundaries(JNIEnv* env, jclass,
                                                                                                 jstring column,
                                                                                                 jdouble low,
                                                                                                 jdouble high) {
    jni::NativeCall call(env);
    LockedReader()->IncludeFramesWithBoundaries(call.String(column), low, high);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_addColumnToProcess(JNIEnv* env, jclass,
                                                                                        jstring column) {
    jni::NativeCall call(env);
    LockedReader()->AddColumnToProcess(call.String(column));
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_processAllColumns(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    LockedReader()->ProcessAllColumns();
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxPerfLog_process(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    LockedReader()->Process();
}

extern "C" JNIEXPORT jdouble JNICALL Java_com_korvi_morvik_fx_FxPerfLog_getAverage(JNIEnv* env, jclass,
                                                                                   jstring column) {
    jni::NativeCall call(env);
    return LockedReader()->GetAverage(call.String(column));
}

extern "C" JNIEXPORT jdouble JNICALL Java_com_korvi_morvik_fx_FxPerfLog_getStandardDeviation(JNIEnv* env, jclass,
                                                                                             jstring column) {
    jni::NativeCall call(env);
    return LockedReader()->GetStandardDeviation(call.String(column));
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxPerfLog_writeSummaryFile(JNIEnv* env, jclass,
                                                                                          jstring path) {
    jni::NativeCall call(env);
    return LockedReader()->WriteSummaryFile(call.String(path));
}

}
