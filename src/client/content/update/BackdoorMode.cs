namespace Trelm.Content;

/// <summary>The build channels; configurations hold the name as text.</summary>
public enum BackdoorMode { None = 0, Backdoor = 1, TestBackdoor = 2, ChannelBackdoor = 3, PtrBackdoor = 4, TestBackdoorWithoutHotfix = 5 }
