package engine.desktop;

import java.util.concurrent.Executors;
import java.util.concurrent.ScheduledExecutorService;
import java.util.concurrent.TimeUnit;

/**
 * Repeats an action on a thread of its own, which does not keep the program running. Unlike java.util.Timer, it does
 * not stop for an hour when the computer's clock is set back by an hour.
 */
public final class PeriodicTask {
    private final ScheduledExecutorService executor;

    private PeriodicTask(ScheduledExecutorService executor) {
        this.executor = executor;
    }

    /** Runs the action immediately, and again after each pause. */
    public static PeriodicTask start(String threadName, long pauseMs, Runnable action) {
        ScheduledExecutorService executor = Executors.newSingleThreadScheduledExecutor(runnable -> {
            Thread created = new Thread(runnable, threadName);
            created.setDaemon(true);
            return created;
        });
        executor.scheduleWithFixedDelay(() -> runAndLogFailure(action), 0, pauseMs, TimeUnit.MILLISECONDS);
        return new PeriodicTask(executor);
    }

    public void cancel() {
        executor.shutdown();
    }

    /** An exception that leaves the action would end its repetition without a message. */
    private static void runAndLogFailure(Runnable action) {
        try {
            action.run();
        } catch (Throwable failure) {
            Engine.log("The thread \"" + Thread.currentThread().getName() + "\" continues after " + failure);
        }
    }
}
