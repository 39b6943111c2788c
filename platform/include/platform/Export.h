#pragma once

// Marks what libmorvikplatform.so offers; all its other symbols are hidden.
#define MORVIK_PLATFORM_API __attribute__((visibility("default")))
