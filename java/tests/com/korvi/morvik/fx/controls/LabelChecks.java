package com.korvi.morvik.fx.controls;

import static android.text.style.DynamicDrawableSpan.ALIGN_BASELINE;
import static android.text.style.DynamicDrawableSpan.ALIGN_BOTTOM;
import static android.text.style.StyleSpan.BOLD;
import static android.text.style.StyleSpan.ITALIC;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertThrows;

import android.content.res.ColorStateList;
import android.graphics.drawable.BitmapDrawable;
import android.graphics.drawable.Drawable;
import android.text.SpannableString;
import android.text.Spanned;
import android.text.style.AbsoluteSizeSpan;
import android.text.style.CharacterStyle;
import android.text.style.ForegroundColorSpan;
import android.text.style.ImageSpan;
import android.text.style.StrikethroughSpan;
import android.text.style.StyleSpan;
import android.text.style.TextAppearanceSpan;
import android.text.style.TypefaceSpan;
import android.text.style.URLSpan;
import android.text.style.UnderlineSpan;
import com.korvi.morvik.fx.FxSceneLoader;
import com.korvi.morvik.fx.FxViewObject;
import com.korvi.platform.Screen;
import com.korvi.testing.SolidDrawable;
import com.korvi.testing.SteppedHost;
import java.util.Arrays;
import java.util.List;
import java.util.concurrent.CompletableFuture;
import java.util.stream.Collectors;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.BeforeEach;
import org.junit.jupiter.api.Test;

/**
 * The Java half of tilanofx/src/jni/tests/LabelNativesTest.cpp. Its scene has the label Label: white, 20 pixels high,
 * with its baseline from (40, 30) to (140, 30). A block is 15 pixels wide there.
 */
final class LabelChecks {
    private static final String BLOCK = "\u2588";
    private static final int BLACK = 0xff000000;
    private static final int WHITE = 0xffffffff;
    private static final int RED = 0xffff0000;
    private static final int BLUE = 0xff0000ff;

    private final FxViewObject view = FxViewObject.create(null);
    private final Screen screen = new Screen(200, 60);
    private FxTextLabel label;

    private record Span(CharacterStyle style, int start, int end) {}

    private static SpannableString spanned(String text, Span... spans) {
        SpannableString result = new SpannableString(text);
        for (Span span : spans) {
            result.setSpan(span.style, span.start, span.end, 0);
        }
        return result;
    }

    private static ImageSpan square(int color, int alignment) {
        return new ImageSpan(new SolidDrawable(10, 10, color), alignment);
    }

    private static String describe(CharacterStyle style) {
        if (style instanceof StyleSpan span) {
            return "style" + span.getStyle();
        } else if (style instanceof AbsoluteSizeSpan span) {
            return span.getSize() + "px";
        } else if (style instanceof ForegroundColorSpan span) {
            return "#%08x".formatted(span.getForegroundColor());
        } else if (style instanceof TypefaceSpan span) {
            return span.getFamily();
        } else if (style instanceof URLSpan span) {
            return span.getURL();
        } else if (style instanceof ImageSpan span) {
            int color = ((BitmapDrawable) span.getDrawable()).getBitmap().getPixel(5, 5);
            return "image%08x/%d".formatted(color, span.getVerticalAlignment());
        }
        return style instanceof UnderlineSpan ? "underline" : "strike";
    }

    /** What the label gives back once it has shown the content, such as "abc: 0-1 underline, 1-3 12px". */
    private String roundTrip(CharSequence content) {
        label.setContent(content);
        SteppedHost.showLayouts();
        Spanned text = (Spanned) label.getContent();
        return Arrays.stream(text.getSpans(0, text.length(), CharacterStyle.class))
                .map(span -> " %d-%d %s".formatted(text.getSpanStart(span), text.getSpanEnd(span), describe(span)))
                .collect(Collectors.joining(",", text + ":", ""));
    }

    private int pixel(int x, int y) {
        SteppedHost.showLayouts();
        return screen.getNewest().bitmap().getPixel(x, y);
    }

    @BeforeEach
    void show() {
        view.setClearColor(BLACK);
        view.setSurface(screen.getSurface(), FxViewObject.FORMAT_RGBA_8888, 200, 60, 200, 60);
        try (FxSceneLoader loader = FxSceneLoader.create(System.getProperty("scene.file"))) {
            label = (FxTextLabel) view.createScene(loader, true).getChild("Label");
        }
    }

    @AfterEach
    void close() {
        view.close();
        screen.close();
    }

    @Test
    void plainTextShowsAndIsMeasured() {
        assertEquals("Authored", label.getString());
        label.setString(BLOCK.repeat(2));
        assertEquals(List.of(WHITE, BLACK), List.of(pixel(62, 22), pixel(77, 22)));
        assertEquals(30, label.getLayoutSize().x, 1);
        assertEquals(20, label.getBaseFontSize());

        label.setContent(null);
        assertNull(label.getContent());
        assertEquals(BLACK, pixel(62, 22));
    }

    @Test
    void aLongTextIsEllipsizedOrFaded() {
        label.setString(BLOCK.repeat(10));
        label.setEnableMarquee(true);
        assertEquals(WHITE, pixel(122, 22));
        label.setEllipsize(FxTextLabel.ELLIPSIZE_CHARACTER);
        assertEquals(BLACK, pixel(122, 22));

        label.setFadeout(FxTextLabel.FADEOUT_LEFT, 0.5f);
        assertEquals(
                List.of(FxTextLabel.ELLIPSIZE_CHARACTER, FxTextLabel.FADEOUT_LEFT, 0.5f),
                List.of(label.getEllipsizeMode(), label.getFadeoutMode(), label.getFadeoutStrength()));
    }

    @Test
    void spansShow() {
        label.setContent(spanned(
                BLOCK + "xy" + BLOCK,
                new Span(new ForegroundColorSpan(RED), 0, 1),
                new Span(square(BLUE, ALIGN_BASELINE), 1, 2),
                new Span(square(BLUE, ALIGN_BOTTOM), 2, 3)));

        assertEquals(List.of(RED, WHITE), List.of(pixel(47, 22), pixel(82, 22)));
        assertEquals(List.of(BLUE, BLACK), List.of(pixel(60, 22), pixel(60, 32)), "on the baseline");
        assertEquals(List.of(BLACK, BLUE), List.of(pixel(70, 22), pixel(70, 32)), "at the bottom");
    }

    @Test
    void eachKindOfSpanComesBack() {
        record Case(CharacterStyle style, String back) {}
        for (Case row : List.of(
                new Case(new StyleSpan(BOLD + ITALIC), " 1-3 style3"),
                new Case(new UnderlineSpan(), " 1-3 underline"),
                new Case(new StrikethroughSpan(), " 1-3 strike"),
                new Case(new AbsoluteSizeSpan(12), " 1-3 12px"),
                new Case(new ForegroundColorSpan(0x80123456), " 1-3 #80123456"),
                new Case(new ForegroundColorSpan(BLACK), " 1-3 #ff000000"),
                new Case(new TypefaceSpan("DejaVuSerif"), " 1-3 DejaVuSerif"),
                new Case(new URLSpan("film:1"), " 1-3 film:1"),
                new Case(
                        new TextAppearanceSpan("Roboto", BOLD, 9, ColorStateList.valueOf(RED)),
                        " 1-3 Roboto, 1-3 9px, 1-3 #ffff0000, 1-3 style1"),
                new Case(new TextAppearanceSpan(null, ITALIC, -1, null), " 1-3 style2"),
                new Case(new CharacterStyle() {}, ""))) {
            assertEquals("abcd:" + row.back, roundTrip(spanned("abcd", new Span(row.style, 1, 3))));
        }
        assertEquals("plain:", roundTrip(new StringBuilder("plain")));
    }

    @Test
    void spansNestByTheirRangesAndThenByTheirOrder() {
        CharacterStyle red = new ForegroundColorSpan(RED);
        CharacterStyle blue = new ForegroundColorSpan(BLUE);
        CharacterStyle underline = new UnderlineSpan();
        record Case(String what, Span first, Span second, String back) {}
        for (Case row : List.of(
                new Case("overlap", new Span(red, 0, 4), new Span(underline, 2, 6),
                        "2-4 underline, 0-4 #ffff0000, 4-6 underline"),
                new Case("same range", new Span(red, 1, 3), new Span(blue, 1, 3), "1-3 #ff0000ff"),
                new Case("same start", new Span(red, 1, 2), new Span(blue, 1, 3), "1-2 #ffff0000, 1-3 #ff0000ff"),
                new Case("same end", new Span(red, 2, 3), new Span(blue, 1, 3), "2-3 #ffff0000, 1-3 #ff0000ff"),
                new Case("neighbours", new Span(red, 2, 3), new Span(blue, 1, 2), "1-2 #ff0000ff, 2-3 #ffff0000"),
                new Case("empty", new Span(red, 2, 4), new Span(blue, 2, 2), "2-4 #ffff0000"))) {
            assertEquals("abcdef: " + row.back, roundTrip(spanned("abcdef", row.first, row.second)), row.what);
        }
    }

    @Test
    void theLastOfThousandsOfSpansShows() {
        SpannableString text = new SpannableString("Hello");
        for (int number = 1; number <= 10_000; ++number) {
            text.setSpan(new ForegroundColorSpan(BLACK + number), 0, 5, 0);
            text.setSpan(new URLSpan("film:" + number), 0, 5, 0);
        }
        String innermost = "Hello: 0-5 film:10000, 0-5 #ff002710";
        String back = CompletableFuture.supplyAsync(() -> roundTrip(text)).join();  // on a stack of the usual size
        assertEquals(innermost, back.substring(0, innermost.length()));
    }

    @Test
    void aSpanAfterEmojisIsKept() {
        String text = "\ud83d\ude00\ud83d\ude00a";
        assertEquals(text + ": 4-5 underline", roundTrip(spanned(text, new Span(new UnderlineSpan(), 4, 5))));
    }

    @Test
    void anImageComesBackOnceWithItsPixelsAfterItWasDrawn() {
        SpannableString text =
                spanned("abcd", new Span(new UnderlineSpan(), 0, 2), new Span(square(RED, ALIGN_BASELINE), 1, 3));
        assertEquals("ad: 1-1 imageffff0000/1, 0-1 underline", roundTrip(text));
    }

    @Test
    void anImageThatThrowsIsLeftOut() {
        ImageSpan broken = new ImageSpan((Drawable) null, ALIGN_BOTTOM) {
            @Override
            public Drawable getDrawable() {
                throw new IllegalStateException("no picture");
            }
        };
        assertEquals("ac:", roundTrip(spanned("abc", new Span(broken, 1, 2))));
    }

    @Test
    void aLabelThatIsGoneThrows() {
        label.dispose();
        assertThrows(NullPointerException.class, () -> label.setContent("text"));
        assertThrows(NullPointerException.class, label::getLayoutSize);
    }
}
