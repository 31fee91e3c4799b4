namespace Trelm.Content;

/// <summary>The build channels. Each has its own remote configuration. Configuration files contain the name of a value.</summary>
public enum BackdoorMode { None = 0, Backdoor = 1, TestBackdoor = 2, ChannelBackdoor = 3, PtrBackdoor = 4, TestBackdoorWithoutHotfix = 5 }
