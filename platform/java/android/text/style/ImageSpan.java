package android.text.style;

/** Shows a picture in place of the text. */
public class ImageSpan extends DynamicDrawableSpan {}
