/*
 * Makes the Java context and asset manager for a package whose files lie in the temporary folder.
 */
#include "testing/java/JavaPackage.h"

#include "content/JavaPackages.h"
#include "jni/JObject.h"
#include "testing/java/Jvm.h"

namespace morvik::test {

JavaPackage::JavaPackage() {
    // Comes first, as the bridge needs the JVM to make the objects below.
    jni::VM::Set(StartJvm());
    context = jni::android::content::Context.NewInstance(String(Path().string()), /*density=*/1.0f);
    assets = tilano::GetAssets(context);
}

}
