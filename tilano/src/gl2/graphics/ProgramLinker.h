#pragma once

#include <GLES2/gl2.h>

#include <span>
#include <string>

// From GLSL texts to a linked program. Render thread.
namespace morvik::tilano::gl {

// Texts that end with a zero.
using Texts = std::span<const char* const>;

// Each shader is its texts joined. An attribute's location is its index; an empty name leaves one out.
// False, with GL's complaint traced, when the program is not linked afterwards.
bool LinkProgram(GLuint program, Texts vertexShader, Texts fragmentShader, Texts attributes);

bool IsLinked(GLuint program);
std::string GetProgramLog(GLuint program);

}
