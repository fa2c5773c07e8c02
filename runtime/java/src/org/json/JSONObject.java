package org.json;

import java.util.Iterator;
import java.util.LinkedHashMap;
import java.util.Map;
import java.util.stream.Collectors;

/** A minimal JSON object with text values. The game and its device exchange no others. */
public final class JSONObject {
    private final Map<String, String> values = new LinkedHashMap<>();

    public JSONObject put(String key, String value) {
        values.put(key, value);
        return this;
    }

    public Iterator<String> keys() {
        return values.keySet().iterator();
    }

    public String getString(String key) {
        return values.get(key);
    }

    @Override
    public String toString() {
        return values.entrySet().stream()
                .map(entry -> quote(entry.getKey()) + ":" + quote(entry.getValue()))
                .collect(Collectors.joining(",", "{", "}"));
    }

    private static String quote(String text) {
        return text.chars()
                .mapToObj(unit -> unit == '"' || unit == '\\' ? "\\" + (char) unit
                        : unit < ' ' ? String.format("\\u%04x", unit) : String.valueOf((char) unit))
                .collect(Collectors.joining("", "\"", "\""));
    }
}
