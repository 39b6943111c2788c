#pragma once

#include <cstddef>

namespace morvik::test {

// Of this process.
ptrdiff_t CountThreads();
ptrdiff_t CountDescriptors();

// Waits a while for it: the kernel may list a thread for a moment after it was joined.
bool ThreadsComeDownTo(ptrdiff_t count);

}
