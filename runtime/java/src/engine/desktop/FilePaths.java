package engine.desktop;

import java.net.URI;
import java.nio.charset.StandardCharsets;
import java.nio.file.Path;
import java.util.HexFormat;

/**
 * Converts the game's paths, which are UTF-8. Java would encode them in the character set of the system's locale. That
 * fails if the character set is ASCII.
 */
public final class FilePaths {
    private FilePaths() {}

    /** Converts an absolute path. It is passed to Java as a URI, because only a URI keeps the bytes unchanged. */
    public static Path of(String path) {
        String escaped = HexFormat.of().withPrefix("%").formatHex(path.getBytes(StandardCharsets.UTF_8));
        return Path.of(URI.create("file:///" + escaped.replace("%2f", "/")));
    }
}
