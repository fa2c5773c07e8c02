package engine.app;

import java.math.BigDecimal;
import java.math.RoundingMode;

import engine.desktop.Device;

/** Formats amounts in the Indian style: "12,34,567" or "12.34 Lakh". An invalid number becomes "0". */
public final class NumberFormatter {
    private static final BigDecimal LAKH = new BigDecimal(100_000);
    private static final BigDecimal CRORE = new BigDecimal(10_000_000);

    private NumberFormatter() {}

    public static String formatNumber(String number) {
        return Device.recordCall(number).orDefault(group(parse(number)));
    }

    public static String getNumInLakhOrCrore(String number) {
        return Device.recordCall(number).orDefault(shorten(parse(number)));
    }

    private static BigDecimal parse(String number) {
        try {
            return new BigDecimal(Long.parseLong(number));
        } catch (NumberFormatException exception) {
            return BigDecimal.ZERO;
        }
    }

    /** Inserts a comma before the last three digits, and before every two digits to the left of them. */
    private static String group(BigDecimal number) {
        return number.toPlainString().replaceAll("(?<=\\d)(?=(\\d{2})*\\d{3}$)", ",");
    }

    private static String shorten(BigDecimal number) {
        if (number.abs().compareTo(LAKH) < 0) return group(number);
        boolean isBelowCrore = number.abs().compareTo(CRORE) < 0;
        BigDecimal units = number.divide(isBelowCrore ? LAKH : CRORE, 2, RoundingMode.DOWN);
        return units.stripTrailingZeros().toPlainString() + (isBelowCrore ? " Lakh" : " Crore");
    }
}
