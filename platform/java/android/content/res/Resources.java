package android.content.res;

import android.util.Log;
import java.io.IOException;
import java.io.InputStream;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import javax.xml.parsers.DocumentBuilder;
import javax.xml.parsers.DocumentBuilderFactory;
import javax.xml.parsers.ParserConfigurationException;
import org.w3c.dom.Element;
import org.w3c.dom.NodeList;
import org.xml.sax.SAXException;
import org.xml.sax.helpers.DefaultHandler;

/**
 * The string resources of a package: the {@code <string name="...">} elements of its "values/strings.xml". Their ids
 * count from 1, in the order of the file.
 */
public final class Resources {
    private static final String STRINGS_ASSET = "values/strings.xml";

    private final Map<String, Integer> mIds = new HashMap<>();
    private final List<String> mStrings = new ArrayList<>();

    /** A package without that file, or with a broken one, has no strings. */
    public Resources(AssetManager assets) {
        if (!assets.contains(STRINGS_ASSET)) {
            return;
        }
        try (InputStream in = assets.open(STRINGS_ASSET)) {
            NodeList elements = newParser().parse(in).getElementsByTagName("string");
            for (int i = 0; i < elements.getLength(); i++) {
                Element element = (Element) elements.item(i);
                mStrings.add(element.getTextContent());
                mIds.put(element.getAttribute("name"), mStrings.size());
            }
        } catch (IOException | SAXException | ParserConfigurationException e) {
            Log.w("Resources", "Can't read the strings of " + assets.getFolder() + ": " + e);
        }
    }

    /** 0 when there is no such resource. */
    public int getIdentifier(String name, String type) {
        return "string".equals(type) ? mIds.getOrDefault(name, 0) : 0;
    }

    /** Null for an unknown id. */
    public String getString(int id) {
        return id >= 1 && id <= mStrings.size() ? mStrings.get(id - 1) : null;
    }

    private static DocumentBuilder newParser() throws ParserConfigurationException {
        DocumentBuilderFactory factory = DocumentBuilderFactory.newDefaultInstance();
        // The entities of a document type could pull in any file of the machine.
        factory.setFeature("http://apache.org/xml/features/disallow-doctype-decl", true);
        DocumentBuilder parser = factory.newDocumentBuilder();
        parser.setErrorHandler(new DefaultHandler()); // the default one prints to stderr
        return parser;
    }
}
