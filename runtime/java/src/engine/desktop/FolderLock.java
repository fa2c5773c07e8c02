package engine.desktop;

import java.io.IOException;
import java.nio.channels.FileChannel;
import java.nio.file.StandardOpenOption;

/**
 * Prevents two games from using the same data folder. They would play as the same guest and overwrite each other's
 * files.
 */
public final class FolderLock {
    /** Stays open until the process ends. The system then releases the lock, even after a crash. */
    private static FileChannel lockFile;

    private FolderLock() {}

    /** Locks the data folder if possible. Returns false only if another program has locked it. */
    public static boolean acquire() {
        try {
            lockFile = FileChannel.open(FilePaths.of(Engine.dataFolder() + "running.lock"), StandardOpenOption.CREATE,
                    StandardOpenOption.WRITE);
            return lockFile.tryLock() != null;
        } catch (IOException failure) {
            Engine.log("The data folder cannot be locked: " + failure);
            return true;
        }
    }
}
