package engine.desktop;

import java.lang.StackWalker.StackFrame;
import java.util.ArrayDeque;
import java.util.Arrays;
import java.util.Deque;
import java.util.Hashtable;
import java.util.Map;
import java.util.TreeMap;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;
import java.util.concurrent.atomic.AtomicInteger;
import java.util.function.Supplier;
import java.util.stream.Collectors;

import com.quobi.DeviceHelper.NetworkChangedReceiver;

/**
 * Simulates the phone on which the game runs. Records the game's calls and returns the answers that a test or the
 * settings file has configured. All delayed results and events are reported in order, on a single thread.
 *
 * <p>Methods have names such as "Helper.getDeviceId". A configured answer is the text that the method returns. If a
 * method reports its result later, its own comment explains the format of the answer.
 */
public final class Device {
    private static final int LONGEST_RECORD = 1000;
    private static final StackWalker CALLERS = StackWalker.getInstance(StackWalker.Option.RETAIN_CLASS_REFERENCE);

    private static final Map<String, String> answers = new ConcurrentHashMap<>();
    private static final Deque<String> calls = new ArrayDeque<>();
    private static final AtomicInteger waiting = new AtomicInteger();
    private static final ExecutorService thread = Executors.newSingleThreadExecutor(run -> {
        Thread made = new Thread(run, "device");
        made.setDaemon(true);
        return made;
    });

    private Device() {}

    /** The answer that is configured for a method. It is null if there is none. */
    public record Answer(String method, String set) {
        public String or(String usual) {
            return set != null ? set : usual;
        }

        public boolean or(boolean usual) {
            return set != null ? Boolean.parseBoolean(set) : usual;
        }

        /** Without a configured answer, creates the default one and saves it permanently in the settings file. */
        public String orKept(Supplier<String> usual) {
            return set != null ? set : Settings.keep(method, usual.get());
        }
    }

    /** Records a call of the method that calls this one, and returns the answer that is configured for it. */
    public static Answer asked(Object... arguments) {
        StackFrame caller = CALLERS.walk(frames -> frames.skip(1).findFirst()).orElseThrow();
        String method = caller.getDeclaringClass().getSimpleName() + "." + caller.getMethodName();
        synchronized (calls) {
            if (calls.size() == LONGEST_RECORD) calls.removeFirst();
            calls.add(method + describe(arguments));
        }
        return new Answer(method, answerOf(method));
    }

    private static String describe(Object[] arguments) {
        return Arrays.stream(arguments)
                .map(argument -> argument instanceof Hashtable<?, ?> table ? new TreeMap<>(table)
                        : argument instanceof String[] texts ? Arrays.asList(texts) : argument)
                .map(String::valueOf)
                .collect(Collectors.joining(", ", "(", ")"));
    }

    /** Returns the answer that is configured for a method, or null. */
    public static String answerOf(String method) {
        String set = answers.get(method);
        return set != null ? set : Settings.get(method);
    }

    /** Reports a delayed result or an event on the device's thread. */
    public static void later(Runnable event) {
        waiting.incrementAndGet();
        thread.execute(() -> {
            try {
                ifExported(event);
            } finally {
                waiting.decrementAndGet();
            }
        });
    }

    /** Runs code that calls a native method. Only logs a message if the game's library does not define the method. */
    public static void ifExported(Runnable event) {
        try {
            event.run();
        } catch (UnsatisfiedLinkError missing) {
            Engine.log("The game has no " + missing.getMessage());
        }
    }

    public static void reportNetwork() {
        boolean available = new Answer("", answerOf("Helper.isNetworkAvailable")).or(Network.isAvailable());
        later(() -> NetworkChangedReceiver.reachabilityCallback(available));
    }

    // For tests.

    public static void setAnswer(String method, String answer) {
        answers.put(method, answer);
        if (method.equals("Helper.isNetworkAvailable")) reportNetwork();
    }

    /** Returns the recorded calls, for example "Helper.getDeviceId(false)", and clears the record. */
    public static String[] takeCalls() {
        synchronized (calls) {
            String[] taken = calls.toArray(String[]::new);
            calls.clear();
            return taken;
        }
    }

    /** Calls a native method on the device's thread, waits for its result and returns it. */
    public static String fire(String nativeMethod, String[] arguments) throws Exception {
        String[] result = {""};
        later(() -> result[0] = Natives.call(nativeMethod, arguments));
        waitUntilIdle();
        return result[0];
    }

    public static void waitUntilIdle() throws Exception {
        while (waiting.get() > 0) thread.submit(() -> {}).get();
    }

    /** Removes the answers of tests and the recorded calls. The settings file is then read again. */
    public static void reset() throws Exception {
        waitUntilIdle();
        boolean networkWasSet = answers.containsKey("Helper.isNetworkAvailable");
        answers.clear();
        Settings.forget();
        if (networkWasSet) reportNetwork();
        waitUntilIdle();
        takeCalls();
    }
}
