package com.quobi.DeviceHelper;

import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.NoSuchFileException;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.security.SecureRandom;
import java.util.HexFormat;
import java.util.UUID;

import engine.desktop.Device;
import engine.desktop.Engine;
import engine.desktop.FilePaths;
import engine.desktop.Network;
import org.json.JSONObject;

/** Provides information about the device, and reports its events to the game. */
public final class Helper {
    private Helper() {}

    /**
     * Passes the keys and values of a link to the game. When the player reopens the game from the list of recent apps,
     * Android hands over the link of the previous start again. Do not pass on such a link: if it leads to a party, it
     * would take the player out of a running game. Its intent has the flag FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY.
     */
    public static native void deepIntegratedMessageRecieved(JSONObject message);

    public static native void deviceIdCb(boolean success, String id);

    public static native void attributionTrack(String data);

    public static native void onLocationUpdate(boolean success, String latitude, String longitude);

    public static native void externalStorageImageCb(boolean success, String path);

    public static native void advertisingIdReceived(String id);

    public static boolean isNetworkAvailable() {
        return Device.recordCall().orDefault(Network.isAvailable());
    }

    public static String getDeviceId(boolean flag) {
        return Device.recordCall(flag).orSaved(() -> UUID.randomUUID().toString());
    }

    /** This id is also the password of the guest account. So it is random, permanent and secret. */
    public static String getAndroidId() {
        return Device.recordCall().orSaved(() -> {
            byte[] id = new byte[8];
            new SecureRandom().nextBytes(id);
            return HexFormat.of().formatHex(id);
        });
    }

    public static String getApplicationName() {
        return Device.recordCall().orDefault(Helper.class.getPackage().getImplementationTitle());
    }

    public static String getAppVersionName() {
        return Device.recordCall().orDefault(Helper.class.getPackage().getImplementationVersion());
    }

    public static String getInstallerStoreName() {
        return Device.recordCall().orDefault("desktop");
    }

    public static String getDeviceOEM() {
        return Device.recordCall().orDefault("Linux");
    }

    public static String getDeviceModel() {
        return Device.recordCall().orDefault("PC");
    }

    public static String getDeviceOSVersion() {
        return Device.recordCall().orDefault(System.getProperty("os.version"));
    }

    public static String getNetworkType() {
        return Device.recordCall().orDefault("WIFI");
    }

    public static String getCurrencyCode() {
        return Device.recordCall().orDefault("USD");
    }

    public static String getOperator() {
        return Device.recordCall().orDefault("");
    }

    public static String getAllowedPermissions() {
        return Device.recordCall().orDefault("");
    }

    /** A configured answer that begins with "now " is reported during this call, and any other answer later. */
    public static void getAdvertisingId() {
        String id = Device.recordCall().orDefault("00000000-0000-0000-0000-000000000000");
        if (id.startsWith("now ")) {
            advertisingIdReceived(id.substring(4));
        } else {
            Device.runLater(() -> advertisingIdReceived(id));
        }
    }

    /** A configured answer has the form "latitude longitude". Without one, the location is unknown. */
    public static void getLocation() {
        String place = Device.recordCall().orDefault("");
        String[] coordinates = place.isEmpty() ? new String[] {"0.0", "0.0"} : place.split(" ", 2);
        Device.runLater(() -> onLocationUpdate(!place.isEmpty(), coordinates[0], coordinates[1]));
    }

    /** A configured answer is the path of the copy, or "" if the player denies the permission. */
    public static void saveAndGetExternalImagePath(String path) {
        Device.Answer answer = Device.recordCall(path);
        Device.runLater(() -> {
            String copy = answer.configured() != null ? answer.configured() : copyToShared(path);
            externalStorageImageCb(!copy.isEmpty(), copy);
        });
    }

    private static String copyToShared(String path) {
        Path image = FilePaths.of(path);
        String copy = Engine.dataFolder() + "shared/" + path.substring(path.lastIndexOf('/') + 1);
        try {
            if (!Files.isRegularFile(image)) throw new NoSuchFileException(path);
            Files.createDirectories(FilePaths.of(copy).getParent());
            Files.copy(image, FilePaths.of(copy), StandardCopyOption.REPLACE_EXISTING);
            return copy;
        } catch (IOException failure) {
            Engine.log("An image could not be copied for sharing: " + failure);
            return "";
        }
    }

    /** A configured answer is another link, which is parsed instead of this one. */
    public static JSONObject getKeyValueFromUrl(String url) {
        return readLink(Device.recordCall(url).orDefault(url));
    }

    /** Returns the keys and values of the link's query, which begins after "?" and ends before "#". */
    public static JSONObject readLink(String link) {
        JSONObject values = new JSONObject();
        int start = link.indexOf('?');
        if (start < 0) return values;
        for (String pair : link.substring(start + 1).split("#", 2)[0].split("&")) {
            String[] parts = pair.split("=", 2);
            if (!pair.isEmpty()) values.put(decode(parts[0]), parts.length == 2 ? decode(parts[1]) : "");
        }
        return values;
    }

    /** Replaces "+" with a space, and "%XX" with a byte of UTF-8. A "%" without two hexadecimal digits is kept. */
    private static String decode(String text) {
        byte[] bytes = text.replace('+', ' ').getBytes(StandardCharsets.UTF_8);
        ByteArrayOutputStream decoded = new ByteArrayOutputStream();
        for (int i = 0; i < bytes.length; i++) {
            boolean escaped = bytes[i] == '%' && i + 2 < bytes.length
                    && HexFormat.isHexDigit(bytes[i + 1]) && HexFormat.isHexDigit(bytes[i + 2]);
            decoded.write(escaped ? HexFormat.fromHexDigit(bytes[i + 1]) << 4 | HexFormat.fromHexDigit(bytes[i + 2])
                    : bytes[i]);
            if (escaped) i += 2;
        }
        return decoded.toString(StandardCharsets.UTF_8);
    }
}
