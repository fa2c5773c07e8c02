package engine.plugin;

import java.io.IOException;
import java.io.UncheckedIOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.stream.Stream;

import engine.desktop.Engine;

/** The texts that the games of one user publish. Each game writes a file that is named after its process id. */
final class NearbyTexts {
    private static final Path FOLDER = findPrivateFolder().resolve("quiz-nearby");
    private static final Path OWN_FILE = FOLDER.resolve(String.valueOf(ProcessHandle.current().pid()));

    private NearbyTexts() {}

    /** Returns a folder in which no other user can write. Not every user has a runtime directory. */
    private static Path findPrivateFolder() {
        Path runtime = Path.of(System.getenv().getOrDefault("XDG_RUNTIME_DIR", ""));
        boolean exists = runtime.isAbsolute() && Files.isDirectory(runtime);
        return exists ? runtime : Path.of(System.getProperty("user.home"), ".cache");
    }

    static boolean createFolder() {
        try {
            Files.createDirectories(FOLDER);
            return true;
        } catch (IOException failure) {
            Engine.log("The games close by have no place to meet: " + failure);
            return false;
        }
    }

    /** Returns false if the text cannot be saved, for example because the disk is full. */
    static boolean publish(String text) {
        try {
            Path temporaryFile = Files.createTempFile(FOLDER, "new", null);
            try {
                Files.writeString(temporaryFile, text);
                Files.move(temporaryFile, OWN_FILE, StandardCopyOption.ATOMIC_MOVE);
            } finally {
                Files.deleteIfExists(temporaryFile);
            }
            return true;
        } catch (IOException failure) {
            Engine.log("The text for the games close by cannot be saved: " + failure);
            return false;
        }
    }

    static void withdraw() {
        delete(OWN_FILE);
    }

    /** Returns the texts of the other games by process id. Deletes the files of games that have ended. */
    static Map<String, String> readOthers() {
        Map<String, String> texts = new HashMap<>();
        for (Path file : files()) {
            String process = file.getFileName().toString();
            if (!process.matches("\\d{1,18}") || file.equals(OWN_FILE)) continue;
            if (ProcessHandle.of(Long.parseLong(process)).isEmpty()) {
                delete(file);
                continue;
            }
            try {
                texts.put(process, Files.readString(file));
            } catch (IOException exception) {
                // The text was withdrawn after the files were listed. Treat it as lost.
            }
        }
        return texts;
    }

    private static List<Path> files() {
        try (Stream<Path> files = Files.list(FOLDER)) {
            return files.toList();
        } catch (IOException exception) {
            return List.of();
        }
    }

    private static void delete(Path file) {
        try {
            Files.deleteIfExists(file);
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        }
    }
}
