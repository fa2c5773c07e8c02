package engine.plugin;

import java.util.HashMap;
import java.util.Map;

import engine.desktop.Engine;
import org.json.JSONObject;

/** What the store says of its products: a shipped file with a section for each id. */
final class Catalogue {
    private final Map<String, String> values = new HashMap<>();

    Catalogue() {
        String section = "";
        for (String line : Engine.readShippedFile("store_catalogue.ini").lines().map(String::strip).toList()) {
            String[] pair = line.split("=", 2);
            if (line.startsWith("[")) section = line;
            else if (pair.length == 2) values.put(section + pair[0].strip(), pair[1].strip());
        }
    }

    /** A product that the file does not know is called by its id. */
    String describe(String id) {
        return new JSONObject().put("productId", id).put("title", value(id, "title", id))
                .put("description", value(id, "description", "")).put("price", value(id, "price", "1.00"))
                .put("type", "inapp").toString();
    }

    private String value(String id, String name, String usual) {
        return values.getOrDefault("[" + id + "]" + name, usual);
    }
}
