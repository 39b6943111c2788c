package com.korvi.morvik.fx;

/**
 * A node of the tree of views, scenes and controls.
 *
 * <p>Any thread may call it; the calls wait for the render thread. What is not found is null. Every object that is
 * returned is a new wrapper of the object's own type, to which it can be cast, and the caller closes it. A call on an
 * object that is gone throws a {@link NullPointerException}, and one with a class that is no type of the library an
 * {@link FxException}.
 */
public class FxObject extends FxBase {
    protected FxObject(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Empty for an object without a name. */
    public native String getName();

    /** The path from the root, which changes when the object or one above it changes its place. */
    public native String getFullID();

    public native FxObject getParent();

    public native int getChildCount();

    public native int getDescendantCount();

    public native int getChildCountByType(Class<? extends FxBase> type);

    public native int getDescendantCountByType(Class<? extends FxBase> type);

    /** The first child of that name, in whatever letter case. */
    public native FxObject getChild(String name);

    /** As {@link #getChild}; when no child has the name, their subtrees are searched one after the other. */
    public native FxObject getDescendant(String name);

    /** {@link #getChild} for each name, with one wait for all. */
    public native FxObject[] getChildren(String[] names);

    /** {@link #getDescendant} for each name, with one wait for all. */
    public native FxObject[] getDescendants(String[] names);

    /** The child that has {@code index} others of the type before it. */
    public native <T extends FxBase> T getChildByType(Class<T> type, int index);

    /** The same among all descendants, where each child is followed by its own subtree. */
    public native <T extends FxBase> T getDescendantByType(Class<T> type, int index);

    /** Stands at the first child. */
    public native ChildIterator getChildIterator();

    /**
     * A position among an object's children, for one thread at a time. It is no snapshot: each step sees the children
     * as they are then. It keeps the object alive until it is closed.
     */
    public static final class ChildIterator extends NativeReference {
        private ChildIterator(int handle) {
            super(handle);
        }

        public native boolean isBeginning();

        /** Whether it stands behind the last child. */
        public native boolean isEnd();

        /** Null at the end. */
        public native FxObject get();

        /** Does nothing at the end. */
        public native void next();

        /** Does nothing at the beginning. */
        public native void previous();

        public native void goToBeginning();

        public native void goToEnd();
    }
}
