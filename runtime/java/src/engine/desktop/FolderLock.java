package engine.desktop;

import java.io.IOException;
import java.nio.channels.FileChannel;
import java.nio.file.StandardOpenOption;

/** Two programs on one data folder would be the same guest and overwrite each other's files. */
public final class FolderLock {
    /** Open until the process ends, however it ends. */
    private static FileChannel file;

    private FolderLock() {}

    /** False when another program holds it. */
    public static boolean take() {
        try {
            file = FileChannel.open(FilePaths.of(Engine.dataFolder() + "running.lock"), StandardOpenOption.CREATE,
                    StandardOpenOption.WRITE);
            return file.tryLock() != null;
        } catch (IOException noLocksHere) {
            Engine.log("The data folder cannot be locked: " + noLocksHere);
            return true;
        }
    }
}
