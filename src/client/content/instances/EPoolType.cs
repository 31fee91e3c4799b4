namespace Trelm.Content;

/// <summary>The kinds of pools from which scene objects can be spawned.</summary>
[Exposed]
public enum EPoolType
{
    /// <summary>No pool. The object is created when it is spawned and destroyed when it is released.</summary>
    None = 0,

    /// <summary>A separate pool for each template.</summary>
    GameObjPool = 1,

    /// <summary>The pool for ordinary objects, which many templates share.</summary>
    NormalLRU = 2,

    /// <summary>The pool for effects, which many templates share.</summary>
    EffectLRU = 3,

    /// <summary>The pool for UI objects, which many templates share.</summary>
    UILRU = 4,
}
