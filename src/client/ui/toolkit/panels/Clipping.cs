namespace Trelm.UI;

/// <summary>How a panel cuts what lies outside its region.</summary>
public enum Clipping { None = 0, TextureClip = 1, SoftClip = 3, RegionOnly = 4 }
