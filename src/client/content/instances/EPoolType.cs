namespace Trelm.Content;

/// <summary>Pools that scene objects can come from.</summary>
[Exposed]
public enum EPoolType
{
    /// <summary>No pool. The object is created when it is spawned and destroyed when it is released.</summary>
    None = 0,

    /// <summary>A separate pool for each template.</summary>
    GameObjPool = 1,

    /// <summary>Pools that many templates share: one for ordinary objects, one for effects, and one for UI objects.</summary>
    NormalLRU = 2, EffectLRU = 3, UILRU = 4,
}
