package engine.desktop;

import java.io.IOException;
import java.io.Reader;
import java.io.UncheckedIOException;
import java.io.Writer;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.util.Properties;

/**
 * What the device keeps: the answers that a person writes into desktop.properties, as in
 * "IAPGooglePlay.payForProduct = 1 cancelled", those made once, as the device's id, and what the store has sold. The
 * file holds the guest's password, so only its user may read it.
 */
public final class Settings {
    private static final Path FOLDER = FilePaths.of(Engine.dataFolder());
    private static final Path FILE = FOLDER.resolve("desktop.properties");

    private static Properties values;

    private Settings() {}

    public static synchronized String get(String key) {
        return values().getProperty(key);
    }

    public static synchronized String keep(String key, String value) {
        values().setProperty(key, value);
        try {
            Files.createDirectories(FOLDER);
            Path fresh = Files.createTempFile(FOLDER, "desktop", null);  // readable by its user alone
            try (Writer writer = Files.newBufferedWriter(fresh)) {
                values.store(writer, null);
            }
            Files.move(fresh, FILE, StandardCopyOption.ATOMIC_MOVE);
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
        return value;
    }

    static synchronized void forget() {
        values = null;
    }

    private static Properties values() {
        if (values == null) values = load();
        return values;
    }

    /** What comes before a damaged place counts. The game remembers by itself which guest it is. */
    private static Properties load() {
        Properties read = new Properties();
        if (!Files.exists(FILE)) return read;
        try (Reader reader = Files.newBufferedReader(FILE)) {
            read.load(reader);
        } catch (IOException | IllegalArgumentException damage) {
            Engine.log(FILE + " is damaged: " + damage);
        }
        return read;
    }
}
