#pragma once

#include "core/callables/function.h"
#include "core/text/StringEncoded.h"

// The file system by our paths. All return whether they succeeded.
namespace morvik {

// A file or a folder.
bool FileExists(const String& path);
bool DeleteFile(const String& path);
// Refuses to copy a file onto itself. A failure leaves the destination as it was.
bool CopyFile(const String& source, const String& destination, bool failIfExists);
// `mode` is octal digits, such as "644".
bool ChangeFilePermission(const String& path, const String& mode);

// These three take backslashes as separators too.
bool CreateDirectory(const String& path);
// True also when the folder was there already.
bool CreateDirectoryRecursive(const String& path);
bool RemoveDirectory(const String& path);

using FileVisitor = function<void(const String& folder, const String& name, bool isDirectory)>;

// Visits the entries of `directory`, which ends with "/", in no special order. Links to folders count as folders
// but are not entered. False only for an empty path: a folder that cannot be opened has no entries.
bool FileIteration(const String& directory, bool recursive, const FileVisitor& visit);

}
