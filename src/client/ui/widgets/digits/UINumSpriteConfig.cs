namespace Trelm.UI;

/// <summary>Defines which atlas picture is drawn for each digit. Many number widgets share one configuration.</summary>
public sealed class UINumSpriteConfig : Component
{
    const string Characters = "0123456789,";

    public PictureAtlas? mAtlas;

    /// <summary>Picture names: entries 0 to 9 are the digits and entry 10 is the comma. The other entries are not used.</summary>
    public string[] newSpriteNames = [.. Enumerable.Repeat("", 20)];
    public string mSpriteNameMinus = "";

    // PERF: The pictures are cached, because a number looks up each of its digits several times when it is drawn.
    readonly AtlasEntry?[] found = new AtlasEntry?[Characters.Length];
    PictureAtlas? foundIn;

    /// <summary>Returns the picture of a character. Characters other than digits and the comma get the picture of "0".</summary>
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
