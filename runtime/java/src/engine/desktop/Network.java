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

/**
 * Checks whether there is a network route to the game's server, which may run on this machine. Java has no event for a
 * change of the network, so this class checks regularly.
 */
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

    /**
     * Looks up the server's addresses again as long as none can be reached, because they may differ in another network.
     */
    private static boolean isThereAWay() {
        try {
            if (server.length == 0 || !available) server = InetAddress.getAllByName(serverHost());
        } catch (UnknownHostException silentNameServer) {
            // The known addresses may still be reachable.
        }
        return Stream.of(server).anyMatch(Network::leadsTo);
    }

    /** Connects a datagram socket. That sends no data, but fails if the system has no route to the address. */
    private static boolean leadsTo(InetAddress address) {
        try (DatagramChannel line = DatagramChannel.open()) {
            line.connect(new InetSocketAddress(address, 443));
            InetAddress start = ((InetSocketAddress) line.getLocalAddress()).getAddress();
            NetworkInterface device = NetworkInterface.getByInetAddress(start);
            return device == null || device.isUp();  // The route may still exist after the cable was unplugged.
        } catch (IOException | UnsupportedAddressTypeException noWay) {
            return false;
        }
    }
}
