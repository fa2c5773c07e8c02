package engine.plugin;

import engine.desktop.Device;

/**
 * The base of plug-ins whose results consist of a code and a text. A configured answer may contain several results, one
 * on each line. Each begins with the code, for example "9 10" for code 9 with the text "10".
 */
abstract class Plugin {
    interface Wrapper {
        void report(String plugin, int code, String text);
    }

    private final int kind;
    private final Wrapper wrapper;

    Plugin(int kind, Wrapper wrapper) {
        this.kind = kind;
        this.wrapper = wrapper;
    }

    public final int kind() {
        return kind;
    }

    final void report(String results) {
        for (String result : results.split("\n")) {
            String[] parts = result.split(" ", 2);
            int code = Integer.parseInt(parts[0]);
            String text = parts.length == 2 ? parts[1] : "";
            Device.later(() -> wrapper.report(getClass().getName(), code, text));
        }
    }

    /** Returns whether the first result has this code. */
    static boolean beginsWith(String code, String results) {
        return results.split("[ \n]", 2)[0].equals(code);
    }
}
