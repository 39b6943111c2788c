#pragma once

// Marks the factories, through which a C++ application reaches all the rest.
#define ZARVO_API [[gnu::visibility("default")]]
