/*
 * Passes a failed assertion to the installed handler, or to a standard one that traces a report
 * and asks for an abort. The handler only returns a verdict; MorvikAssert::AssertFail acts on it.
 */
#include "core/diagnostics/Assert.h"

#include "core/diagnostics/Trace.h"

#include <atomic>
#include <cstdio>
#include <cstdlib>

namespace morvik {
namespace {

std::atomic<IAssertHandler*> s_pAssertHandler = nullptr;

}

int StandardAssertHandler::AssertFail(const char* file, int line, const char* expression) {
    return PlatformDebug_AssertionReport(file, line, expression);
}

IAssertHandler& MorvikAssert::Instance() {
    // Never deleted, so assertions failing during static destruction still find it.
    static IAssertHandler& standard = *new StandardAssertHandler;
    // Read once, so that the test and the use see the same pointer.
    IAssertHandler* installed = s_pAssertHandler;
    return installed ? *installed : standard;
}

void MorvikAssert::SetAssertHandler(IAssertHandler& handler) {
    s_pAssertHandler = &handler;
}

void MorvikAssert::AssertFail(const char* file, int line, const char* expression) {
    const int verdict = Instance().AssertFail(file, line, expression);
    if (verdict == IAssertHandler::Break || verdict == IAssertHandler::Abort) {
        std::abort();
    }
}

int PlatformDebug_AssertionReport(const char* file, int line, const char* expression) {
    char report[1024];
    // A report beyond 1023 characters is cut, losing the line number first.
    std::snprintf(report, sizeof report,
                  "\n***** Morvik Assertion Failed *****\n\tCondition = %s\n\tSource File = %s\n\tLine = %d\n",
                  expression, file, line);
    Debug(TraceLevel::Error, file, line, "").Trace(report);
    return IAssertHandler::Abort;
}

}
