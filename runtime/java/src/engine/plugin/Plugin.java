package engine.plugin;

import engine.desktop.Device;

/**
 * A plug-in that reports codes, each with a text. An answer of its methods is written with one result on
 * each line, the code first: "1", "9 10", "2".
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

    /** Whether the first result has this code. */
    static boolean beginsWith(String code, String results) {
        return results.split("[ \n]", 2)[0].equals(code);
    }
}
