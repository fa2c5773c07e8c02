package engine.desktop;

import java.io.IOException;
import java.net.InetAddress;
import java.net.InetSocketAddress;
import java.net.NetworkInterface;
import java.net.UnknownHostException;
import java.nio.channels.DatagramChannel;
import java.nio.channels.UnsupportedAddressTypeException;
import java.util.stream.Stream;

/**
 * Checks whether there is a network route to the game's server, which may run on this machine. Java has no event for a
 * change of the network, so this class checks regularly.
 */
public final class Network {
    private static final long CHECK_INTERVAL_MS = 2000;

    private static volatile boolean available = true;
    private static InetAddress[] serverAddresses = {};

    private Network() {}

    private static native String serverHost();

    public static boolean isAvailable() {
        return available;
    }

    public static void startWatching() {
        PeriodicTask.start("network", CHECK_INTERVAL_MS, Network::look);
    }

    private static void look() {
        boolean wasAvailable = available;
        available = isServerReachable();
        if (available != wasAvailable) Device.reportNetworkState();
    }

    /**
     * Looks up the server's addresses again as long as none can be reached, because they may differ in another network.
     */
    private static boolean isServerReachable() {
        try {
            if (serverAddresses.length == 0 || !available) serverAddresses = InetAddress.getAllByName(serverHost());
        } catch (UnknownHostException exception) {
            // The known addresses may still be reachable.
        }
        return Stream.of(serverAddresses).anyMatch(Network::hasRouteTo);
    }

    /** Connects a datagram socket. That sends no data, but fails if the system has no route to the address. */
    private static boolean hasRouteTo(InetAddress address) {
        try (DatagramChannel channel = DatagramChannel.open()) {
            channel.connect(new InetSocketAddress(address, 443));
            InetAddress localAddress = ((InetSocketAddress) channel.getLocalAddress()).getAddress();
            NetworkInterface networkInterface = NetworkInterface.getByInetAddress(localAddress);
            // The route may still exist after the cable was unplugged, so check the interface, too.
            return networkInterface == null || networkInterface.isUp();
        } catch (IOException | UnsupportedAddressTypeException exception) {
            return false;
        }
    }
}
