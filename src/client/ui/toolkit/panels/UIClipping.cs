namespace Trelm.UI;

/// <summary>How a panel cuts what lies outside its region.</summary>
public enum UIClipping { None = 0, TextureMask = 1, SoftClip = 3, ConstrainButDontClip = 4 }
