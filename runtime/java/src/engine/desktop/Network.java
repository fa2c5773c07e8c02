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

    /** In another network the server may have other addresses, so they are looked up while none can be reached. */
    private static boolean isThereAWay() {
        try {
            if (server.length == 0 || !available) server = InetAddress.getAllByName(serverHost());
        } catch (UnknownHostException silentNameServer) {
            // Those that are known may do.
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
