// A plug-in that claims whatever version a test gives it.

#include <array>

#pragma GCC visibility push(default)
extern "C" {

std::array<int, 3> claimedVersion;

int GetMorvikVersionMajor() {
    return claimedVersion[0];
}
int GetMorvikVersionMinor() {
    return claimedVersion[1];
}
int GetMorvikVersionBuild() {
    return claimedVersion[2];
}
}
#pragma GCC visibility pop
