#pragma once

#include "jni/Object.h"

// The Java classes that several modules use. A class with one user is named beside that user.
namespace morvik::jni {

namespace java::lang {
inline constexpr StaticClass<"java/lang/Object"> Object;
inline constexpr StaticClass<"java/lang/Class"> Class;
inline constexpr StaticClass<"java/lang/ClassLoader"> ClassLoader;
inline constexpr StaticClass<"java/lang/Thread"> Thread;
inline constexpr StaticClass<"java/lang/String"> String;
inline constexpr StaticClass<"java/lang/Boolean"> Boolean;
inline constexpr StaticClass<"java/lang/Byte"> Byte;
inline constexpr StaticClass<"java/lang/Character"> Character;
inline constexpr StaticClass<"java/lang/Short"> Short;
inline constexpr StaticClass<"java/lang/Integer"> Integer;
inline constexpr StaticClass<"java/lang/Long"> Long;
inline constexpr StaticClass<"java/lang/Float"> Float;
inline constexpr StaticClass<"java/lang/Double"> Double;
inline constexpr StaticClass<"java/lang/Void"> Void;
inline constexpr StaticClass<"java/lang/System"> System;
inline constexpr StaticClass<"java/lang/Enum"> Enum;
inline constexpr StaticClass<"java/lang/CharSequence"> CharSequence;
}

namespace java::lang::ref {
inline constexpr StaticClass<"java/lang/ref/WeakReference"> WeakReference;
}

namespace java::lang::reflect {
inline constexpr StaticClass<"java/lang/reflect/Field"> Field;
inline constexpr StaticClass<"java/lang/reflect/Method"> Method;
}

namespace java::nio {
inline constexpr StaticClass<"java/nio/Buffer"> Buffer;
inline constexpr StaticClass<"java/nio/ByteBuffer"> ByteBuffer;
}

namespace android::app {
inline constexpr StaticClass<"android/app/Activity"> Activity;
}

namespace android::content {
inline constexpr StaticClass<"android/content/Context"> Context;
}

namespace android::content::res {
inline constexpr StaticClass<"android/content/res/ColorStateList"> ColorStateList;
inline constexpr StaticClass<"android/content/res/AssetManager"> AssetManager;
}

namespace android::graphics {
inline constexpr StaticClass<"android/graphics/Bitmap"> Bitmap;
inline constexpr StaticClass<"android/graphics/Bitmap$Config"> Bitmap_Config;
inline constexpr StaticClass<"android/graphics/Canvas"> Canvas;
inline constexpr StaticClass<"android/graphics/Paint"> Paint;
inline constexpr StaticClass<"android/graphics/Point"> Point;
inline constexpr StaticClass<"android/graphics/PointF"> PointF;
inline constexpr StaticClass<"android/graphics/Rect"> Rect;
inline constexpr StaticClass<"android/graphics/RectF"> RectF;
inline constexpr StaticClass<"android/graphics/Matrix"> Matrix;
inline constexpr StaticClass<"android/graphics/NinePatch"> NinePatch;
inline constexpr StaticClass<"android/graphics/SurfaceTexture"> SurfaceTexture;
inline constexpr StaticClass<"android/graphics/SurfaceTexture$OnFrameAvailableListener">
    SurfaceTexture_OnFrameAvailableListener;
inline constexpr StaticClass<"android/graphics/BitmapFactory"> BitmapFactory;
inline constexpr StaticClass<"android/graphics/BitmapFactory$Options"> BitmapFactory_Options;
}

namespace android::graphics::drawable {
inline constexpr StaticClass<"android/graphics/drawable/NinePatchDrawable"> NinePatchDrawable;
inline constexpr StaticClass<"android/graphics/drawable/BitmapDrawable"> BitmapDrawable;
inline constexpr StaticClass<"android/graphics/drawable/Drawable"> Drawable;
}

namespace android::os {
inline constexpr StaticClass<"android/os/Process"> Process;
}

namespace android::text {
inline constexpr StaticClass<"android/text/Spanned"> Spanned;
inline constexpr StaticClass<"android/text/SpannableString"> SpannableString;
inline constexpr StaticClass<"android/text/TextWatcher"> TextWatcher;
inline constexpr StaticClass<"android/text/Editable"> Editable;
}

namespace android::text::style {
inline constexpr StaticClass<"android/text/style/AbsoluteSizeSpan"> AbsoluteSizeSpan;
inline constexpr StaticClass<"android/text/style/CharacterStyle"> CharacterStyle;
inline constexpr StaticClass<"android/text/style/DynamicDrawableSpan"> DynamicDrawableSpan;
inline constexpr StaticClass<"android/text/style/ForegroundColorSpan"> ForegroundColorSpan;
inline constexpr StaticClass<"android/text/style/ImageSpan"> ImageSpan;
inline constexpr StaticClass<"android/text/style/StrikethroughSpan"> StrikethroughSpan;
inline constexpr StaticClass<"android/text/style/StyleSpan"> StyleSpan;
inline constexpr StaticClass<"android/text/style/TextAppearanceSpan"> TextAppearanceSpan;
inline constexpr StaticClass<"android/text/style/TypefaceSpan"> TypefaceSpan;
inline constexpr StaticClass<"android/text/style/UnderlineSpan"> UnderlineSpan;
inline constexpr StaticClass<"android/text/style/URLSpan"> URLSpan;
}

namespace android::text::method {
inline constexpr StaticClass<"android/text/method/KeyListener"> KeyListener;
}

namespace android::view {
inline constexpr StaticClass<"android/view/Surface"> Surface;
inline constexpr StaticClass<"android/view/View"> View;
inline constexpr StaticClass<"android/view/View$OnKeyListener"> View_OnKeyListener;
inline constexpr StaticClass<"android/view/ViewConfiguration"> ViewConfiguration;
}

namespace android::widget {
inline constexpr StaticClass<"android/widget/TextView$BufferType"> TextView_BufferType;
}

namespace com::korvi::morvik {
inline constexpr StaticClass<"com/korvi/morvik/Point3F"> Point3F;
}

namespace com::korvi::morvik::tilano {
inline constexpr StaticClass<"com/korvi/morvik/tilano/BitmapLoader"> BitmapLoader;
}

namespace com::korvi::morvik::fx {
inline constexpr StaticClass<"com/korvi/morvik/fx/SurfaceTexture"> SurfaceTexture;
}

}
