/*
 * Takes paths apart and joins them as UTF-16 text, mostly by finding the last separator or point.
 * The helpers cut views without copying, and the result is copied into a String at the end.
 * ConcatenatePaths and AbsoluteToRelative work by text alone, so they know nothing of links;
 * CanonicalPath and RelativeToAbsolute with one path ask the file system, and give back their
 * input when that fails.
 */
#include "core/io/Path.h"

#include "core/io/SystemPath.h"

#include <algorithm>
#include <filesystem>
#include <string_view>

namespace morvik {
namespace {

using View = std::u16string_view;

constexpr char16_t kSeparator = PathSeperators[0];
constexpr View kParent = u"..";

int FindLast(const String& text, char16_t unit) {
    const size_t index = text.View().rfind(unit);
    return index == View::npos ? StringRange::kNotFound : static_cast<int>(index);
}

String WithUnitReplaced(const String& path, char16_t from, char16_t to) {
    if (path.View().find(from) == View::npos) {
        return path;
    }
    std::u16string text(path.View());
    std::ranges::replace(text, from, to);
    return String(text);
}

View FirstLevel(View path) {
    return path.substr(0, path.find(kSeparator));
}

View WithoutEndingSeparators(View path) {
    // With nothing but separators the search gives npos, and npos + 1 wraps to 0, so "/" becomes
    // empty.
    return path.substr(0, path.find_last_not_of(kSeparator) + 1);
}

// How many levels begin after a separator in `path`.
size_t CountLevelsAfterFirst(View path) {
    path = WithoutEndingSeparators(path);
    size_t count = 0;
    for (size_t i = 1; i < path.size(); ++i) {
        // Counts a level only where it begins, so doubled separators add nothing: "b//c/" gives 1,
        // for c. After a leading separator the first level counts too: "/b" gives 1.
        count += path[i - 1] == kSeparator && path[i] != kSeparator;
    }
    return count;
}

}

int FindLastPathSeperator(const String& path) {
    return FindLast(path, kSeparator);
}

String GetFilePath(const String& path) {
    const int separator = FindLastPathSeperator(path);
    return separator < 0 ? String() : path.Sub(0, separator + 1);
}

String GetFileName(const String& path) {
    const int separator = FindLastPathSeperator(path);
    return separator < 0 ? path : path.SubAfter(separator + 1);
}

String GetFileExtension(const String& path) {
    const int point = FindLast(path, u'.');
    return point < 0 ? String() : path.SubAfter(point);
}

// The last point may be in a folder's name: "a.b/c" gives "a".
String GetFilePathLessExtension(const String& path) {
    const int point = FindLast(path, u'.');
    return point < 0 ? path : path.Sub(0, point);
}

String GetFileNameLessExtension(const String& path) {
    // Cutting the folder off first keeps a point in its name from counting: "a.b/c" gives "c".
    return GetFilePathLessExtension(GetFileName(path));
}

bool IsAbsolutePath(const String& path) {
    return path.View().starts_with(kSeparator);
}

bool IsRelativePath(const String& path) {
    return !IsAbsolutePath(path);
}

bool IsNativeFilePath(const String& path) {
    return path.View().find(u'\\') == View::npos;
}

bool IsTilanoFile(const String& path, unsigned types) {
    const String extension = GetFileExtension(path);
    const auto is = [&](TilanoFileTypes::Enum type, const String& itsExtension) {
        return (types & type) != 0 && extension.EqualsCaseless(itsExtension);
    };
    return is(TilanoFileTypes::Tilano, u".tilano") || is(TilanoFileTypes::Tln, u".tln") ||
           is(TilanoFileTypes::Tilanom, u".tilanom");
}

String ConvertFilePathToUnix(const String& path) {
    return WithUnitReplaced(path, u'\\', kSeparator);
}

String ConvertFilePathToWindows(const String& path) {
    return WithUnitReplaced(path, kSeparator, u'\\');
}

String ConvertNativeFilePath(const String& path) {
    return ConvertFilePathToUnix(path);
}

String GetTemporaryPath() {
    return u"";
}

String GetChunkFileFolderPath() {
    return u"/data/designer/chunk/";
}

String ConcatenatePaths(const String& first, const String& second) {
    if (first.empty()) {
        return second;
    }
    View folder = WithoutEndingSeparators(first.View());
    View rest = second.View();
    // "a/b/" and "../c.txt" give "a/c.txt". With no separator left in the folder the ".." stays in
    // the text: "a" and "../c" give "a/../c".
    while (FirstLevel(rest) == kParent && folder.find(kSeparator) != View::npos) {
        folder = folder.substr(0, folder.rfind(kSeparator));
        // A ".." at the very end has no separator after it, hence the min.
        rest.remove_prefix(std::min(kParent.size() + 1, rest.size()));
    }
    return String(std::u16string(folder).append(PathSeperators).append(rest));
}

String RelativeToAbsolute(const String& base, const String& path) {
    return IsAbsolutePath(path) ? path : ConcatenatePaths(base, path);
}

String RelativeToAbsolute(const String& path) {
    if (IsAbsolutePath(path)) {
        return path;
    }
    std::error_code missing;
    const auto resolved = std::filesystem::canonical(ToSystemPath(path), missing);
    return missing ? path : String(resolved.string());
}

String CanonicalPath(const String& path) {
    std::error_code failure;
    // Made absolute first, as weakly_canonical does that only to a path whose first level exists.
    const auto absolute = std::filesystem::current_path(failure) / ToSystemPath(ConvertNativeFilePath(path));
    // Resolves the part that exists and tidies the rest as text, so a missing file is no failure.
    const auto resolved = std::filesystem::weakly_canonical(absolute, failure);
    return failure ? path : String(resolved.string());
}

String AbsoluteToRelative(const String& from, const String& to) {
    if (IsRelativePath(from) || IsRelativePath(to)) {
        return to;
    }
    const View folder = from.View();
    const View target = to.View();
    // At least 1, as both paths begin with the separator, so common - 1 below cannot wrap.
    const auto common = static_cast<size_t>(std::ranges::mismatch(folder, target).in1 - folder.begin());

    if (common == folder.size()) {
        // The shared text must stop where a level ends: "/a/b" is a folder above "/a/b/c", which
        // gives "./c", but not above "/a/bc".
        const bool separatorFollows = target.substr(common).starts_with(kSeparator);
        if (separatorFollows || folder.ends_with(kSeparator)) {
            return String(std::u16string(u"./").append(target.substr(separatorFollows ? common + 1 : common)));
        }
    }

    // Steps back to the start of the level where the paths part, as they may share some of its
    // letters. From "/a/b" to "/a/bc/d" the shared text is "/a/b", but the result goes on from
    // "bc/d": "../bc/d".
    const size_t firstOwnLevel = target.rfind(kSeparator, common - 1) + 1;
    std::u16string way;
    // One step up for the level where the paths part and one for each level below it: from
    // "/a/b/c" to "/a/d/e.txt", "b/c" is left over, which gives "../../d/e.txt".
    for (size_t levels = 1 + CountLevelsAfterFirst(folder.substr(common)); levels > 0; --levels) {
        way.append(kParent).append(PathSeperators);
    }
    return String(way.append(target.substr(firstOwnLevel)));
}

}
