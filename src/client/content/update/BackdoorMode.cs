namespace Trelm.Content;

/// <summary>
/// The build channels. Each has its own remote configuration. Do not rename the values, because configuration files contain their names.
/// </summary>
public enum BackdoorMode { None = 0, Backdoor = 1, TestBackdoor = 2, ChannelBackdoor = 3, PtrBackdoor = 4, TestBackdoorWithoutHotfix = 5 }
