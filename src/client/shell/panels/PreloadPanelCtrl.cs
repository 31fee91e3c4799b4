namespace Trelm.Shell;

/// <summary>The first screen: shows how the content update goes and asks what it needs to know.</summary>
public sealed class PreloadPanelCtrl : Component;
