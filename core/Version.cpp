/*
 * Reports the library's version and checks content stamps against an inclusive range.
 */
#include "core/Version.h"

const char* GetMorvikVersion() {
    return "01.2213.01";
}
int GetMorvikVersionMajor() {
    return morvik::kVersionMajor;
}
int GetMorvikVersionMinor() {
    return morvik::kVersionMinor;
}
int GetMorvikVersionBuild() {
    return morvik::kVersionBuild;
}

int GetMorvikVersionStamp() {
    // 1, 2213 and 1 give 1221301. Order holds while the build stays below 100 and the minor number
    // below 10000.
    return GetMorvikVersionMajor() * 1'000'000 + GetMorvikVersionMinor() * 100 + GetMorvikVersionBuild();
}

unsigned GetMinimumContentVersionStamp() {
    return 0;
}
unsigned GetCurrentContentVersionStamp() {
    return 20;
}

bool IsContentVersionStampOk(unsigned stamp) {
    return GetMinimumContentVersionStamp() <= stamp && stamp <= GetCurrentContentVersionStamp();
}
