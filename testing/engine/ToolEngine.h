#pragma once

namespace morvik::tilano {
class IHostInterface;
}

namespace morvik::test {

// Runs the engine for as long as it lives, on the temporary device and with the neutral classes: no JVM, no GL.
// Make it the first member of a fixture, so that the test's nodes and assets end before it does.
class ToolEngine {
public:
    // Tool mode, unless there is a host: see TestHost.
    explicit ToolEngine(tilano::IHostInterface* host = nullptr);
    ~ToolEngine();
    ToolEngine(const ToolEngine&) = delete;
    ToolEngine& operator=(const ToolEngine&) = delete;
};

}
