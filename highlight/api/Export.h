#pragma once

// Marks the functions of zarvoapi that are not virtual, or an application in C++ could not link against them.
#define ZARVO_API [[gnu::visibility("default")]]
