package engine.plugin;

import engine.desktop.Device;

/**
 * The base of plug-ins whose results consist of a code and a text. A configured answer may contain several results, one
 * on each line. Each begins with the code, for example "9 10" for code 9 with the text "10".
 */
abstract class Plugin {
    interface ResultHandler {
        void report(String plugin, int code, String text);
    }

    private final int kind;
    private final ResultHandler resultHandler;

    Plugin(int kind, ResultHandler resultHandler) {
        this.kind = kind;
        this.resultHandler = resultHandler;
    }

    public final int kind() {
        return kind;
    }

    final void report(String results) {
        for (String result : results.split("\n")) {
            String[] parts = result.split(" ", 2);
            int code = Integer.parseInt(parts[0]);
            String text = parts.length == 2 ? parts[1] : "";
            Device.runLater(() -> resultHandler.report(getClass().getName(), code, text));
        }
    }

    /** Returns whether the first result has this code. */
    static boolean firstCodeIs(String code, String results) {
        return results.split("[ \n]", 2)[0].equals(code);
    }
}
