namespace Trelm.UI;

/// <summary>Which sprite of an atlas stands for which digit; shared by many number widgets.</summary>
public sealed class UINumSpriteConfig : Component
{
    const string Characters = "0123456789,";

    public PictureAtlas? mAtlas;

    /// <summary>Places 0 to 9 are the digits, 10 is the comma; the others are not used.</summary>
    public string[] newSpriteNames = [.. Enumerable.Repeat("", 20)];
    public string mSpriteNameMinus = "";

    // PERF: numbers ask for every digit several times
    readonly AtlasEntry?[] found = new AtlasEntry?[Characters.Length];
    PictureAtlas? foundIn;

    /// <summary>The picture of a character; that of "0" for one without a picture of its own.</summary>
    public AtlasEntry? GetSprite(char character)
    {
        if (!mAtlas.IsAlive()) return null;
        if (!ReferenceEquals(foundIn, mAtlas)) Array.Clear(found);
        foundIn = mAtlas;
        var index = character is >= '0' and <= '9' ? character - '0' : Math.Max(0, Characters.IndexOf(character));
        return found[index] ??= mAtlas.GetSprite(GetSpriteName(index));
    }

    public string GetSpriteName(int index) => newSpriteNames[index];
    public string GetSpriteNameMinus() => mSpriteNameMinus;
}
