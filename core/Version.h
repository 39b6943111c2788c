#pragma once

namespace morvik {

inline constexpr unsigned kVersionMajor = 1;
inline constexpr unsigned kVersionMinor = 2213;
inline constexpr unsigned kVersionBuild = 1;

}

// The library's version. Exported with C linkage, because plug-ins are asked the same by name.
#pragma GCC visibility push(default)
extern "C" {

const char* GetMorvikVersion();
int GetMorvikVersionMajor();
int GetMorvikVersionMinor();
int GetMorvikVersionBuild();
// The three numbers in one that grows with every release.
int GetMorvikVersionStamp();

// Content files carry a stamp of their own.
unsigned GetMinimumContentVersionStamp();
unsigned GetCurrentContentVersionStamp();
bool IsContentVersionStampOk(unsigned stamp);
}
#pragma GCC visibility pop
