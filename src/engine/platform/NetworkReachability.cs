namespace Trelm.Engine;

/// <summary>How the device is connected: not at all, by mobile data, or by a local network such as Wi-Fi or a cable.</summary>
public enum NetworkReachability { None = 0, MobileData = 1, Local = 2 }
