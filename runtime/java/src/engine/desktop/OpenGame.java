package engine.desktop;

import java.io.BufferedReader;
import java.io.IOException;
import java.io.InputStream;
import java.io.InputStreamReader;
import java.nio.ByteBuffer;
import java.nio.channels.Channels;
import java.nio.channels.FileChannel;
import java.nio.charset.StandardCharsets;
import java.nio.file.StandardOpenOption;
import java.util.function.Consumer;

/** The way of a link to the game that is open already: a named pipe in the data folder, which ./run has made. */
public final class OpenGame {
    private OpenGame() {}

    /** For the program that holds the folder: takes links, one a line, until it ends. */
    public static void receive(Consumer<String> onLink) {
        Thread receiver = new Thread(() -> {
            try (InputStream bytes = Channels.newInputStream(pipe())) {
                new BufferedReader(new InputStreamReader(bytes, StandardCharsets.UTF_8)).lines().forEach(onLink);
            } catch (IOException failure) {
                Engine.log("No links are taken from other programs: " + failure);
            }
        }, "links");
        receiver.setDaemon(true);
        receiver.start();
    }

    /** For every other program. */
    public static void follow(String link) throws IOException {
        try (FileChannel pipe = pipe()) {
            pipe.write(ByteBuffer.wrap((link + "\n").getBytes(StandardCharsets.UTF_8)));
        }
    }

    /** Open both ways, a pipe neither waits for its other end nor ends with it. */
    private static FileChannel pipe() throws IOException {
        return FileChannel.open(FilePaths.of(Engine.dataFolder() + "links"), StandardOpenOption.READ,
                StandardOpenOption.WRITE);
    }
}
