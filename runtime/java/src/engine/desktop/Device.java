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
 * settings file has configured. Delayed results and events are reported in order, on a single thread.
 *
 * <p>Methods have names such as "Helper.getDeviceId". A configured answer is the text that the method returns or
 * reports later. If an answer has another format, a comment of the method, its class or the base class explains it.
 */
public final class Device {
    private static final int MAX_RECORDED_CALLS = 1000;
    private static final StackWalker STACK_WALKER = StackWalker.getInstance(StackWalker.Option.RETAIN_CLASS_REFERENCE);

    private static final Map<String, String> answers = new ConcurrentHashMap<>();
    private static final Deque<String> calls = new ArrayDeque<>();
    private static final AtomicInteger pendingCount = new AtomicInteger();
    private static final ExecutorService thread = Executors.newSingleThreadExecutor(runnable -> {
        Thread created = new Thread(runnable, "device");
        created.setDaemon(true);
        return created;
    });

    private Device() {}

    /** The answer that is configured for a method. `configured` is null if there is none. */
    public record Answer(String method, String configured) {
        public String orDefault(String defaultValue) {
            return configured != null ? configured : defaultValue;
        }

        public boolean orDefault(boolean defaultValue) {
            return configured != null ? Boolean.parseBoolean(configured) : defaultValue;
        }

        /** Without a configured answer, creates the default one and saves it permanently in the settings file. */
        public String orSaved(Supplier<String> defaultValue) {
            return configured != null ? configured : Settings.save(method, defaultValue.get());
        }
    }

    /** Records a call of the method that calls this one, and returns the answer that is configured for it. */
    public static Answer recordCall(Object... arguments) {
        StackFrame caller = STACK_WALKER.walk(frames -> frames.skip(1).findFirst()).orElseThrow();
        String method = caller.getDeclaringClass().getSimpleName() + "." + caller.getMethodName();
        synchronized (calls) {
            if (calls.size() == MAX_RECORDED_CALLS) calls.removeFirst();
            calls.add(method + describe(arguments));
        }
        return new Answer(method, configuredAnswer(method));
    }

    private static String describe(Object[] arguments) {
        return Arrays.stream(arguments)
                .map(argument -> argument instanceof Hashtable<?, ?> table ? new TreeMap<>(table)
                        : argument instanceof String[] texts ? Arrays.asList(texts) : argument)
                .map(String::valueOf)
                .collect(Collectors.joining(", ", "(", ")"));
    }

    /** Returns the answer that is configured for a method, or null. */
    public static String configuredAnswer(String method) {
        String configured = answers.get(method);
        return configured != null ? configured : Settings.get(method);
    }

    /** Reports a delayed result or an event on the device's thread. */
    public static void runLater(Runnable event) {
        pendingCount.incrementAndGet();
        thread.execute(() -> {
            try {
                runIfNativeExists(event);
            } finally {
                pendingCount.decrementAndGet();
            }
        });
    }

    /** Runs code that calls a native method. Only logs a message if the game's library does not define the method. */
    public static void runIfNativeExists(Runnable event) {
        try {
            event.run();
        } catch (UnsatisfiedLinkError missing) {
            Engine.log("The game has no " + missing.getMessage());
        }
    }

    public static void reportNetworkState() {
        Answer answer = new Answer("", configuredAnswer("Helper.isNetworkAvailable"));
        boolean available = answer.orDefault(Network.isAvailable());
        runLater(() -> NetworkChangedReceiver.reachabilityCallback(available));
    }

    // For tests.

    public static void setAnswer(String method, String answer) {
        answers.put(method, answer);
        if (method.equals("Helper.isNetworkAvailable")) reportNetworkState();
    }

    /** Returns the recorded calls, for example "Helper.getDeviceId(false)", and clears the record. */
    public static String[] takeCalls() {
        synchronized (calls) {
            String[] recorded = calls.toArray(String[]::new);
            calls.clear();
            return recorded;
        }
    }

    /** Calls a native method on the device's thread, waits for its result and returns it. */
    public static String fire(String nativeMethod, String[] arguments) throws Exception {
        String[] result = {""};
        runLater(() -> result[0] = Natives.call(nativeMethod, arguments));
        waitUntilIdle();
        return result[0];
    }

    public static void waitUntilIdle() throws Exception {
        while (pendingCount.get() > 0) thread.submit(() -> {}).get();
    }

    /** Removes the answers of tests and the recorded calls. The settings file is then read again. */
    public static void reset() throws Exception {
        waitUntilIdle();
        boolean networkWasSet = answers.containsKey("Helper.isNetworkAvailable");
        answers.clear();
        Settings.clearCache();
        if (networkWasSet) reportNetworkState();
        waitUntilIdle();
        takeCalls();
    }
}
