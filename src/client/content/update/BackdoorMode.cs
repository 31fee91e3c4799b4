namespace Trelm.Content;

/// <summary>Build channels. Configuration files contain the name of the value.</summary>
public enum BackdoorMode { None = 0, Backdoor = 1, TestBackdoor = 2, ChannelBackdoor = 3, PtrBackdoor = 4, TestBackdoorWithoutHotfix = 5 }
