#pragma once

#include <functional>
#include <string_view>

#include "platform/Export.h"

namespace morvik::platform {

// Takes the log's messages in place of stderr: those of every priority, on the thread that writes them.
using LogSink = std::function<void(int priority, std::string_view tag, std::string_view text)>;

// Returns the sink that was set before; an empty one stands for stderr. A message that another thread is writing
// at this moment may still reach the old sink.
MORVIK_PLATFORM_API LogSink SetLogSink(LogSink sink);

}
