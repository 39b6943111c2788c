#pragma once

#include "core/text/StringEncoded.h"

// Paths as text, with "/" between their levels. Only RelativeToAbsolute(path) and CanonicalPath ask the file
// system.
namespace morvik {

inline constexpr char16_t PathSeperators[] = u"/";

// Flags.
struct TilanoFileTypes {
    enum Enum : unsigned {
        Tilano = 1,   // ".tilano"
        Tln = 4,      // ".tln"
        Tilanom = 8,  // ".tilanom"
        Any = Tilano | Tln | Tilanom,
    };
};

// The index, or the strings' "not found", which is negative.
int FindLastPathSeperator(const String& path);

// "a/b/c.txt" gives "a/b/". Null when it has no folder.
String GetFilePath(const String& path);
// "a/b/c.txt" gives "c.txt".
String GetFileName(const String& path);
// From the last "." on, even if that is in a folder's name. Null when there is none.
String GetFileExtension(const String& path);
String GetFilePathLessExtension(const String& path);
String GetFileNameLessExtension(const String& path);

bool IsAbsolutePath(const String& path);
bool IsRelativePath(const String& path);
// True when it has no backslash.
bool IsNativeFilePath(const String& path);
// By its extension, caselessly.
bool IsTilanoFile(const String& path, unsigned types = TilanoFileTypes::Any);

String ConvertFilePathToUnix(const String& path);
String ConvertFilePathToWindows(const String& path);
String ConvertNativeFilePath(const String& path);

// Empty: this platform names none.
String GetTemporaryPath();
String GetChunkFileFolderPath();

// Joins with one "/". Each ".." at the start of `second` takes a level off `first`, while that has a "/" left.
String ConcatenatePaths(const String& first, const String& second);

// An absolute path comes back as it is from both.
String RelativeToAbsolute(const String& base, const String& path);
// Against the working folder, with links resolved. Unchanged when there is no such file.
String RelativeToAbsolute(const String& path);
// The same text for all the paths that lead to one place, whether there is a file or not.
String CanonicalPath(const String& path);

// The way from the folder `from` to `to`, beginning with "./" or "../".
String AbsoluteToRelative(const String& from, const String& to);

}
