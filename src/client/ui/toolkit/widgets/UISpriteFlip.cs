namespace Trelm.UI;

/// <summary>Along which axes a sprite is mirrored.</summary>
public enum UISpriteFlip { Nothing, Horizontally, Vertically, Both }
