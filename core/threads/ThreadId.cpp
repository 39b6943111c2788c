/*
 * Wraps gettid, whose number is not the pthread handle that ThreadId holds.
 */
#include "core/threads/ThreadId.h"

#include <unistd.h>

namespace morvik {

int GetTid() {
    return gettid();
}

}
