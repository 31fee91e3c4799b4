namespace Trelm.Engine;

/// <summary>How the device reaches a network, if at all.</summary>
public enum NetworkReachability { None = 0, MobileData = 1, Local = 2 }
