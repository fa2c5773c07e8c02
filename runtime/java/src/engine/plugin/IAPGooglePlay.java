package engine.plugin;

import java.util.Arrays;
import java.util.Hashtable;
import java.util.UUID;

import engine.desktop.Device;
import org.json.JSONObject;

/** The store. Everything is bought at once, for nothing; "1 cancelled" as an answer refuses a purchase. "" is no answer. */
public final class IAPGooglePlay {
    private static final String SUCCESS = "0";

    public int kind() {
        return 3;
    }

    public void setDebugMode(boolean on) {
        Device.asked(on);
    }

    public void configDeveloperInfo(Hashtable<String, String> info) {
        Device.asked(info);
    }

    public void getProductsInfo(String[] ids) {
        String answer = Device.asked((Object) ids).or(SUCCESS);
        if (answer.isEmpty()) return;
        int code = Integer.parseInt(answer);
        String[] products = code != 0 ? new String[0]
                : Arrays.stream(ids).map(new Catalogue()::describe).toArray(String[]::new);
        Device.later(() -> IAPWrapper.nativeOnQueryInventoryResult(getClass().getName(), code, products));
    }

    public void payForProduct(Hashtable<String, String> order) {
        String answer = Device.asked(order).or(SUCCESS);
        if (answer.isEmpty()) return;
        String[] result = answer.split(" ", 2);
        int code = Integer.parseInt(result[0]);
        boolean bought = code == 0;
        String purchase = !bought ? "" : new JSONObject().put("productId", order.get("IAPId"))
                .put("purchaseToken", UUID.randomUUID().toString())
                .put("developerPayload", order.get("IAPSecKey")).toString();
        Device.later(() -> IAPWrapper.nativeOnPayResult(getClass().getName(), code,
                result.length == 2 ? result[1] : "", purchase, bought ? "desktop" : ""));
    }

    public void consumeProduct(Hashtable<String, String> purchase) {
        Device.asked(purchase);
    }
}
