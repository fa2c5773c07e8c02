package engine.plugin;

import java.util.HashMap;
import java.util.Map;

import engine.desktop.Engine;
import org.json.JSONObject;

/** The store's descriptions of its products, from a file in the assets that has a section for each product id. */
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

    /** Returns the description as JSON. If the file does not contain the product, the title is its id. */
    String describe(String id) {
        return new JSONObject().put("productId", id).put("title", value(id, "title", id))
                .put("description", value(id, "description", "")).put("price", value(id, "price", "1.00"))
                .put("type", "inapp").toString();
    }

    private String value(String id, String name, String defaultValue) {
        return values.getOrDefault("[" + id + "]" + name, defaultValue);
    }
}
