# What we stand on. scripts/packages.txt names the Debian packages that hold it.

find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(PNG REQUIRED)

if(NOT JAVA_HOME)
    file(GLOB JAVA_HOME /usr/lib/jvm/java-17-openjdk-*)
endif()
find_package(Java 17 REQUIRED COMPONENTS Development)
find_package(JNI REQUIRED COMPONENTS JVM)

find_package(PkgConfig REQUIRED)
pkg_check_modules(Icu REQUIRED IMPORTED_TARGET icu-uc)
pkg_check_modules(Uuid REQUIRED IMPORTED_TARGET uuid)
pkg_check_modules(Fonts REQUIRED IMPORTED_TARGET freetype2 harfbuzz)
pkg_check_modules(Fontconfig REQUIRED IMPORTED_TARGET fontconfig)
pkg_check_modules(Json REQUIRED IMPORTED_TARGET jsoncpp)
pkg_check_modules(Gles REQUIRED IMPORTED_TARGET egl glesv2)
pkg_check_modules(Codecs REQUIRED IMPORTED_TARGET libavformat libavcodec libavutil libswresample libswscale)
pkg_check_modules(Jpeg REQUIRED IMPORTED_TARGET libjpeg)
pkg_check_modules(Webp REQUIRED IMPORTED_TARGET libwebp libwebpdemux)
find_library(YUV_LIBRARY yuv REQUIRED)
