package engine.plugin;

import java.util.Arrays;
import java.util.Hashtable;
import java.util.UUID;
import java.util.stream.Collectors;
import java.util.stream.Stream;

import engine.desktop.Device;
import engine.desktop.Settings;
import org.json.JSONObject;

/**
 * Simulates the store. By default, a purchase succeeds immediately and is free. A configured answer such as
 * "1 cancelled" rejects it, and with the answer "" the store reports no result.
 *
 * <p>The player owns a product until the game consumes it, and only then can buy it again. With the answer "missed",
 * consumeProduct has no effect. Products that were not consumed are reported to the game at the start, and when the
 * player tries to buy them again.
 */
public final class IAPGooglePlay {
    private static final String SUCCESS = "0";
    private static final String OWNED = "IAPGooglePlay.owned";  // a key in the settings; one purchase on each line

    public int kind() {
        return 3;
    }

    public void setDebugMode(boolean on) {
        Device.recordCall(on);
    }

    public void configDeveloperInfo(Hashtable<String, String> info) {
        Device.recordCall(info);
        ownedPurchases().forEach(purchase -> reportPurchase(0, "", purchase));
    }

    /** A configured answer is a code. "0 " and some IDs mean that the store knows only these products. */
    public void getProductsInfo(String[] ids) {
        String answer = Device.recordCall((Object) ids).orDefault(SUCCESS);
        if (answer.isEmpty()) return;
        String[] result = answer.split(" ", 2);
        int code = Integer.parseInt(result[0]);
        String[] known = result.length == 2 ? result[1].split(" ") : ids;
        String[] products = code != 0 ? new String[0]
                : Arrays.stream(ids).filter(Arrays.asList(known)::contains).map(new Catalogue()::describe)
                        .toArray(String[]::new);
        Device.runLater(() -> IAPWrapper.nativeOnQueryInventoryResult(getClass().getName(), code, products));
    }

    public void payForProduct(Hashtable<String, String> order) {
        String answer = Device.recordCall(order).orDefault(SUCCESS);
        if (answer.isEmpty()) return;
        String[] result = answer.split(" ", 2);
        int code = Integer.parseInt(result[0]);
        if (code != 0) {
            reportPurchase(code, result.length == 2 ? result[1] : "", "");
            return;
        }
        String product = new JSONObject().put("productId", order.get("IAPId")).toString().replace("}", ",");
        ownedPurchases().filter(purchase -> purchase.startsWith(product)).findFirst().ifPresentOrElse(
                purchase -> reportPurchase(7, "You already own this item.", purchase),
                () -> sell(order.get("IAPId"), order.get("IAPSecKey")));
    }

    private void sell(String product, String payload) {
        String purchase = new JSONObject().put("productId", product)
                .put("purchaseToken", UUID.randomUUID().toString())
                .put("developerPayload", payload).toString();
        saveOwnedPurchases(Stream.concat(ownedPurchases(), Stream.of(purchase)));
        reportPurchase(0, "", purchase);
    }

    private void reportPurchase(int code, String message, String purchase) {
        Device.runLater(() -> IAPWrapper.nativeOnPayResult(getClass().getName(), code, message, purchase,
                purchase.isEmpty() ? "" : "desktop"));
    }

    public void consumeProduct(Hashtable<String, String> purchase) {
        if (!Device.recordCall(purchase).orDefault("").isEmpty()) return;
        saveOwnedPurchases(ownedPurchases().filter(each -> !each.equals(purchase.get("originaljson"))));
    }

    private static Stream<String> ownedPurchases() {
        String saved = Settings.get(OWNED);
        return saved == null ? Stream.empty() : saved.lines();
    }

    private static void saveOwnedPurchases(Stream<String> purchases) {
        Settings.save(OWNED, purchases.collect(Collectors.joining("\n")));
    }
}
