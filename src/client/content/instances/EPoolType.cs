namespace Trelm.Content;

/// <summary>Where spawned scene objects come from and go to.</summary>
[Exposed]
public enum EPoolType
{
    /// <summary>Made anew and destroyed after use.</summary>
    None = 0,

    /// <summary>A pool of the template's own.</summary>
    GameObjPool = 1,

    /// <summary>Pools shared by many templates, which let go of what was unused the longest.</summary>
    NormalLRU = 2, EffectLRU = 3, UILRU = 4,
}
