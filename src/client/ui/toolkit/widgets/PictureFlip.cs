namespace Trelm.UI;

/// <summary>Along which axes a sprite is mirrored.</summary>
public enum PictureFlip { Nothing, Horizontally, Vertically, Both }
