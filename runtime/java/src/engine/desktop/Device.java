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
 * The device that the game believes to run on. It notes what the game asks, answers as set by a test or in
 * the settings file, and makes all later answers and events on one thread of its own, in order.
 *
 * <p>Methods and natives are named as in "Helper.getDeviceId". An answer is the text that the method
 * gives back; what a method that answers later makes of it is said there.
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

    /** What was set as the answer of a method, if anything. */
    public record Answer(String method, String set) {
        public String or(String usual) {
            return set != null ? set : usual;
        }

        public boolean or(boolean usual) {
            return set != null ? Boolean.parseBoolean(set) : usual;
        }

        /** Makes the usual answer once and keeps it for good in the settings file. */
        public String orKept(Supplier<String> usual) {
            return set != null ? set : Settings.keep(method, usual.get());
        }
    }

    /** Notes the call of the method that asks, with its arguments. */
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

    /** The answer set for a method, or null. */
    public static String answerOf(String method) {
        String set = answers.get(method);
        return set != null ? set : Settings.get(method);
    }

    /** Runs an answer or an event on the device's thread. */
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

    /** Runs what calls a native; one that the game's library does not have is passed over. */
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

    /** Gives the calls noted so far, as "Helper.getDeviceId(false)", and forgets them. */
    public static String[] takeCalls() {
        synchronized (calls) {
            String[] taken = calls.toArray(String[]::new);
            calls.clear();
            return taken;
        }
    }

    /** Calls a native on the device's thread and waits for what it gives back. */
    public static String fire(String nativeMethod, String[] arguments) throws Exception {
        String[] result = {""};
        later(() -> result[0] = Natives.call(nativeMethod, arguments));
        waitUntilIdle();
        return result[0];
    }

    public static void waitUntilIdle() throws Exception {
        while (waiting.get() > 0) thread.submit(() -> {}).get();
    }

    /** Forgets what tests have set and what was noted, and reads the settings file anew. */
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
