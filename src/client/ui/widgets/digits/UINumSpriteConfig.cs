namespace Trelm.UI;

/// <summary>Which sprite of an atlas stands for which digit; shared by many number widgets.</summary>
public sealed class UINumSpriteConfig : Component
{
    public PictureAtlas? mAtlas;

    /// <summary>Places 0 to 9 are the digits, 10 is the comma; the others are not used.</summary>
    public string[] newSpriteNames = [.. Enumerable.Repeat("", 20)];
    public string mSpriteNameMinus = "";

    public string GetSpriteName(int index) => newSpriteNames[index];
    public string GetSpriteNameMinus() => mSpriteNameMinus;
}
