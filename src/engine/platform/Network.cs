using System.Net.NetworkInformation;

namespace Trelm.Engine;

/// <summary>Tells how the device is connected to a network.</summary>
public static class Network
{
    static Network() => App.RunEnded += static () => SimulatedReachability = null;

    /// <summary>
    /// If this is set, <see cref="Reachability"/> returns it instead of asking the system. Used by tests, and when the server runs on the
    /// same machine.
    /// </summary>
    public static NetworkReachability? SimulatedReachability { get; set; }

    /// <summary>The best kind of connection that the device has now.</summary>
    public static NetworkReachability Reachability => SimulatedReachability ?? CheckNetworkCards();

    /// <summary>Returns the best kind of connection that the network cards of the device have now.</summary>
    static NetworkReachability CheckNetworkCards()
    {
        var best = NetworkReachability.None;
        foreach (var card in NetworkInterface.GetAllNetworkInterfaces())
        {
            if (card.OperationalStatus != OperationalStatus.Up || card.NetworkInterfaceType == NetworkInterfaceType.Loopback) continue;
            var isMobile = card.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2;
            if (!isMobile) return NetworkReachability.Local;
            best = NetworkReachability.MobileData;
        }
        return best;
    }
}
