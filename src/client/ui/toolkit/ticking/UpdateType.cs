namespace Trelm.UI.Kivu;

/// <summary>The phases in which a group of UI components is ticked.</summary>
[Flags]
public enum UpdateType { None = 0, Update = 1, LateUpdate = 2 }
