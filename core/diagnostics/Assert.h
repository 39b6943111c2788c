#pragma once

namespace morvik {

// Decides what becomes of a process whose assertion failed.
class IAssertHandler {
public:
    // Any other verdict lets the process go on too.
    enum Verdict : int { Continue, Break, Abort };

    virtual ~IAssertHandler() = default;
    virtual int AssertFail(const char* file, int line, const char* expression) = 0;
};

// Reports and aborts. Installed from the start.
class StandardAssertHandler : public IAssertHandler {
public:
    int AssertFail(const char* file, int line, const char* expression) override;
};

class MorvikAssert {
public:
    static IAssertHandler& Instance();
    // The caller keeps the handler alive.
    static void SetAssertHandler(IAssertHandler& handler);

    static void AssertFail(const char* file, int line, const char* expression);
};

// Traces the failed assertion as an error. Returns the verdict Abort.
int PlatformDebug_AssertionReport(const char* file, int line, const char* expression);

}

// For mistakes of ours, never for bad input. Release builds do not evaluate the condition.
#ifdef NDEBUG
#define MORVIK_ASSERT(...) static_cast<void>(sizeof(!(__VA_ARGS__)))
#else
#define MORVIK_ASSERT(...) \
    ((__VA_ARGS__) ? static_cast<void>(0) : ::morvik::MorvikAssert::AssertFail(__FILE__, __LINE__, #__VA_ARGS__))
#endif
