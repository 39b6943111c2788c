#include "core/text/Characters.h"

#include <unicode/uchar.h>

namespace morvik {

CodePoint LowerCase(CodePoint c) {
    return u_tolower(c);
}

CodePoint UpperCase(CodePoint c) {
    return u_toupper(c);
}

CodePoint TitleCase(CodePoint c) {
    return u_totitle(c);
}

CodePoint FoldCase(CodePoint c) {
    return u_foldCase(c, U_FOLD_CASE_DEFAULT);
}

bool IsWhitespace(CodePoint c) {
    return u_isspace(c);
}

}
