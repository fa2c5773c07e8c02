package engine.desktop;

import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.util.Arrays;
import java.util.List;

import com.quobi.DeviceHelper.Helper;
import com.quobi.DeviceHelper.NetworkChangedReceiver;
import com.quobi.DeviceHelper.QbLog;
import engine.app.AppActivity;
import engine.lib.MyJavascriptInterface;
import engine.plugin.AdsWrapper;
import engine.plugin.GCMHelper;
import engine.plugin.IAPWrapper;
import engine.plugin.LocationRetriever;
import engine.plugin.NearbyManager;
import engine.plugin.ShareWrapper;
import engine.plugin.UserWrapper;
import org.json.JSONObject;

/** Calls the game's native methods by name, with arguments that are given as texts. */
final class Natives {
    private static final List<Class<?>> CLASSES = List.of(QbLog.class, Helper.class, NetworkChangedReceiver.class,
            AppActivity.class, MyJavascriptInterface.class, GCMHelper.class, AdsWrapper.class, IAPWrapper.class,
            ShareWrapper.class, UserWrapper.class, NearbyManager.class, LocationRetriever.class);

    private Natives() {}

    /** Calls the method. A JSONObject is written as "?key=value&…". An array receives all remaining texts. */
    static String call(String name, String[] texts) {
        Method method = CLASSES.stream()
                .flatMap(type -> Arrays.stream(type.getDeclaredMethods()))
                .filter(found -> Modifier.isNative(found.getModifiers()))
                .filter(found -> name.equals(found.getDeclaringClass().getSimpleName() + "." + found.getName()))
                .findFirst().orElseThrow(() -> new IllegalArgumentException("no native " + name));
        Class<?>[] types = method.getParameterTypes();
        Object[] arguments = new Object[types.length];
        for (int i = 0; i < types.length; i++) {
            arguments[i] = types[i] == String[].class ? Arrays.copyOfRange(texts, i, texts.length)
                    : parseArgument(types[i], texts[i]);
        }
        try {
            Object result = method.invoke(null, arguments);
            return result == null ? "" : result.toString();
        } catch (InvocationTargetException exception) {
            if (exception.getCause() instanceof Error error) throw error;
            throw new IllegalStateException(exception.getCause());
        } catch (IllegalAccessException exception) {
            throw new IllegalStateException(exception);
        }
    }

    private static Object parseArgument(Class<?> type, String text) {
        if (type == boolean.class) return Boolean.valueOf(text);
        if (type == int.class) return Integer.valueOf(text);
        return type == JSONObject.class ? Helper.readLink(text) : text;
    }
}
