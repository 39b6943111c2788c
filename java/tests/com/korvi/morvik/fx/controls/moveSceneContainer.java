package com.korvi.morvik.fx.controls;

import com.korvi.morvik.fx.FxObject;
import com.korvi.morvik.fx.NativeId;
import java.lang.reflect.Field;

/** The library exports moveScene a second time, under a name that only a class of this name can call. */
public final class moveSceneContainer extends FxSceneContainer {
    /** Borrows the id of that wrapper, which must stay open. */
    public moveSceneContainer(FxSceneContainer container) throws ReflectiveOperationException {
        super(0, 0, false);
        Field id = NativeId.class.getDeclaredField("mNativeWeakId");
        id.setAccessible(true);
        id.set(this, id.get(container));
    }

    public native void setScene(FxObject target);
}
