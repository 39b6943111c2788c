/*
 * Remembers one location per uniform object, so two programs that alternate cost a lookup at each
 * change.
 */
#include "gl2/material/blocks/BlockConfigGL2.h"

#include "gl2/material/ShaderProgramGL2.h"

namespace morvik::tilano {

GLint UniformGL2::LocationIn(ShaderProgramGL2& program) {
    if (m_program != &program) {
        m_program = &program;
        m_location = program.GetUniformLocation(m_name);
    }
    return m_location;
}

}
