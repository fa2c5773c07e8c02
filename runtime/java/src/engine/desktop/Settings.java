package engine.desktop;

import java.io.IOException;
import java.io.Reader;
import java.io.UncheckedIOException;
import java.io.Writer;
import java.nio.file.DirectoryStream;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.util.Properties;

/**
 * The saved data of the simulated device, in the file desktop.properties. It contains the answers that a person has
 * configured, such as "IAPGooglePlay.payForProduct = 1 cancelled", generated answers such as the device id, and the
 * purchases from the store. Only the user who owns the file may read it, because it contains the guest's password.
 */
public final class Settings {
    private static final Path FOLDER = FilePaths.of(Engine.dataFolder());
    private static final Path FILE = FOLDER.resolve("desktop.properties");

    private static Properties values;

    private Settings() {}

    public static synchronized String get(String key) {
        return values().getProperty(key);
    }

    public static synchronized String save(String key, String value) {
        values().setProperty(key, value);
        try {
            Files.createDirectories(FOLDER);
            try {
                Path temporaryFile = Files.createTempFile(FOLDER, "desktop", ".tmp");  // readable only by its owner
                try (Writer writer = Files.newBufferedWriter(temporaryFile)) {
                    values.store(writer, null);
                }
                Files.move(temporaryFile, FILE, StandardCopyOption.ATOMIC_MOVE);
            } finally {
                deleteTemporaryFiles();
            }
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
        return value;
    }

    /** Deletes the files that failed saves have left behind, because they can contain a part of the password. */
    private static void deleteTemporaryFiles() throws IOException {
        try (DirectoryStream<Path> files = Files.newDirectoryStream(FOLDER, "desktop*.tmp")) {
            for (Path file : files) Files.deleteIfExists(file);
        }
    }

    static synchronized void clearCache() {
        values = null;
    }

    private static Properties values() {
        if (values == null) values = load();
        return values;
    }

    /**
     * Keeps the values before an invalid line. The guest account is not lost with the other values, because the game
     * saves its id separately.
     */
    private static Properties load() {
        Properties properties = new Properties();
        if (!Files.exists(FILE)) return properties;
        try (Reader reader = Files.newBufferedReader(FILE)) {
            properties.load(reader);
        } catch (IOException | IllegalArgumentException failure) {
            Engine.log(FILE + " is damaged: " + failure);
        }
        return properties;
    }
}
