namespace Trelm.UI;

/// <summary>The axes along which a picture is mirrored.</summary>
public enum PictureFlip { Nothing, Horizontally, Vertically, Both }
