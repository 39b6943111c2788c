#pragma once

namespace morvik::test {

// For the rest of the process. Without the address sanitiser there are none anyway.
void TurnLeakChecksOff();

}
