package engine.desktop;

import java.io.IOException;
import java.net.InetAddress;
import java.net.InetSocketAddress;
import java.net.NetworkInterface;
import java.net.UnknownHostException;
import java.nio.channels.DatagramChannel;
import java.nio.channels.UnsupportedAddressTypeException;
import java.util.Timer;
import java.util.TimerTask;
import java.util.stream.Stream;

/** Whether there is a way to the game's server, which may be on this machine. Java has no event for it, so it looks. */
public final class Network {
    private static final long LOOK_EVERY_MS = 2000;

    private static volatile boolean available = true;
    private static InetAddress[] server = {};

    private Network() {}

    private static native String serverHost();

    public static boolean isAvailable() {
        return available;
    }

    public static void watch() {
        new Timer("network", true).schedule(new TimerTask() {
            @Override
            public void run() {
                look();
            }
        }, 0, LOOK_EVERY_MS);
    }

    private static void look() {
        boolean before = available;
        available = isThereAWay();
        if (available != before) Device.reportNetwork();
    }

    /** Once its addresses are known, a name server that is silent for a while cuts nobody off. */
    private static boolean isThereAWay() {
        try {
            if (server.length == 0) server = InetAddress.getAllByName(serverHost());
        } catch (UnknownHostException noNetwork) {
            return false;
        }
        return Stream.of(server).anyMatch(Network::leadsTo);
    }

    /** Connecting a datagram socket sends nothing; it only asks the system for the way. */
    private static boolean leadsTo(InetAddress address) {
        try (DatagramChannel line = DatagramChannel.open()) {
            line.connect(new InetSocketAddress(address, 443));
            InetAddress start = ((InetSocketAddress) line.getLocalAddress()).getAddress();
            NetworkInterface device = NetworkInterface.getByInetAddress(start);
            return device == null || device.isUp();  // a way may outlast its unplugged cable
        } catch (IOException | UnsupportedAddressTypeException noWay) {
            return false;
        }
    }
}
