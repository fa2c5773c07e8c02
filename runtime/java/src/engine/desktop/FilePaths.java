package engine.desktop;

import java.net.URI;
import java.nio.charset.StandardCharsets;
import java.nio.file.Path;
import java.util.HexFormat;

/** The game's paths are UTF-8. Java would write them in the machine's language, and fails where that is ASCII. */
public final class FilePaths {
    private FilePaths() {}

    /** Of an absolute path. Only a URI hands Java the very bytes. */
    public static Path of(String path) {
        String escaped = HexFormat.of().withPrefix("%").formatHex(path.getBytes(StandardCharsets.UTF_8));
        return Path.of(URI.create("file:///" + escaped.replace("%2f", "/")));
    }
}
