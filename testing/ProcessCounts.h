#pragma once

#include <cstddef>

namespace morvik::test {

// Of this process.
ptrdiff_t CountThreads();
ptrdiff_t CountDescriptors();
ptrdiff_t CountResidentBytes();

// These wait a while for it. The kernel may list a thread for a moment after it was joined.
bool ThreadsComeDownTo(ptrdiff_t count);
bool ResidentBytesComeDownTo(ptrdiff_t count);

}
