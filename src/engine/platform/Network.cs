using System.Net.NetworkInformation;

namespace Trelm.Engine;

/// <summary>Tells how the device is connected to a network.</summary>
public static class Network
{
    static Network() => App.RunEnded += static () => Assumed = null;

    /// <summary>Replaces the answer of the device, for tests and for games whose server runs on the same machine.</summary>
    public static NetworkReachability? Assumed { get; set; }

    public static NetworkReachability Reachability => Assumed ?? Ask();

    static NetworkReachability Ask()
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
