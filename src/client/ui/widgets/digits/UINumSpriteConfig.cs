namespace Trelm.UI;

/// <summary>Defines which atlas picture is drawn for each digit. Many number widgets share one configuration.</summary>
public sealed class UINumSpriteConfig : Component
{
    /// <summary>The characters that have a picture, in the order of <see cref="newSpriteNames"/>.</summary>
    const string Characters = "0123456789,";

    /// <summary>The atlas that contains the pictures.</summary>
    public PictureAtlas? mAtlas;

    /// <summary>Picture names: entries 0 to 9 are the digits and entry 10 is the comma. The other entries are not used.</summary>
    public string[] newSpriteNames = [.. Enumerable.Repeat("", 20)];

    /// <summary>Name of the picture for a minus sign. Number widgets do not draw it, but other code can ask for it.</summary>
    public string mSpriteNameMinus = "";

    // PERF: The pictures are cached, because a number looks up each of its digits several times when it is drawn.
    readonly AtlasEntry?[] cachedSprites = new AtlasEntry?[Characters.Length];
    PictureAtlas? cachedAtlas;

    /// <summary>Returns the picture of a character. Characters other than digits and the comma get the picture of "0".</summary>
    public AtlasEntry? GetSprite(char character)
    {
        if (!mAtlas.IsAlive()) return null;
        if (!ReferenceEquals(cachedAtlas, mAtlas)) Array.Clear(cachedSprites);
        cachedAtlas = mAtlas;
        var isDigit = character is >= '0' and <= '9';
        var index = isDigit ? character - '0' : Math.Max(0, Characters.IndexOf(character));
        return cachedSprites[index] ??= mAtlas.GetSprite(GetSpriteName(index));
    }

    public string GetSpriteName(int index) => newSpriteNames[index];
    public string GetSpriteNameMinus() => mSpriteNameMinus;
}
