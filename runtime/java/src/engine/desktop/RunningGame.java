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

/** Sends links to a game that is already running, through a named pipe in the data folder. ./run creates the pipe. */
public final class RunningGame {
    private RunningGame() {}

    /** Receives links until the program ends. */
    public static void receiveLinks(Consumer<String> onLink) {
        Thread receiver = new Thread(() -> {
            try (InputStream bytes = Channels.newInputStream(openPipe())) {
                new BufferedReader(new InputStreamReader(bytes, StandardCharsets.UTF_8)).lines().forEach(onLink);
            } catch (IOException failure) {
                Engine.log("No links are taken from other programs: " + failure);
            }
        }, "links");
        receiver.setDaemon(true);
        receiver.start();
    }

    public static void sendLink(String link) throws IOException {
        try (FileChannel pipe = openPipe()) {
            pipe.write(ByteBuffer.wrap((link + "\n").getBytes(StandardCharsets.UTF_8)));
        }
    }

    /**
     * Opens the pipe for reading and writing. Otherwise this call would wait for the other program, and the pipe would
     * end when that program closes it.
     */
    private static FileChannel openPipe() throws IOException {
        return FileChannel.open(FilePaths.of(Engine.dataFolder() + "links"), StandardOpenOption.READ,
                StandardOpenOption.WRITE);
    }
}
