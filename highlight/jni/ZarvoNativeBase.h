#pragma once

#include "host/ids/NativeWeakIdReferencedBase.h"
#include "jni/JavaClasses.h"

#include <memory>

namespace morvik::zarvo {

// What the id of a Java wrapper of the highlight engine names. Java holds it strongly. Any thread.
class ZarvoNativeBase : public NativeWeakIdReferencedBase {
public:
    static constexpr jni::StaticClass<"com/korvi/brevan/engine/ZarvoBaseWrapper"> s_javaWrapperClass{};

    static String GetTypeNameStatic() { return u"zarvo::ZarvoNativeBase"; }
    virtual String GetTypeName() const { return GetTypeNameStatic(); }
    virtual const jni::Class& GetJavaWrapperClass() const { return s_javaWrapperClass; }
};

// One wrapper's share of an engine object. With the Name "Theme" it is a "morvik::JNITheme", behind a ThemeWrapper.
template <class Interface, jni::FixedText Name>
class ZarvoNative : public ZarvoNativeBase {
public:
    using Native = std::shared_ptr<Interface>;

    static constexpr jni::StaticClass<jni::FixedText("com/korvi/brevan/engine/") + Name + jni::FixedText("Wrapper")>
        s_javaWrapperClass{};

    explicit ZarvoNative(Native native) : m_native(std::move(native)) {}

    static String GetTypeNameStatic() { return std::string("morvik::JNI") + Name.text; }
    String GetTypeName() const override { return GetTypeNameStatic(); }
    const jni::Class& GetJavaWrapperClass() const override { return s_javaWrapperClass; }

    const Native& getNative() const { return m_native; }

private:
    const Native m_native;
};

}
