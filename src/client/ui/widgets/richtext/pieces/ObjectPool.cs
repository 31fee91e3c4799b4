namespace Trelm.UI;

/// <summary>A pool of unused rich text pieces. The piece that was released last is used first.</summary>
public sealed class ObjectPool(Action<GameObject>? actionOnSpawn, Action<GameObject>? actionOnRelease)
{
    /// <summary>The unused rich text pieces.</summary>
    readonly Stack<GameObject> m_stack = new();

    /// <summary>The same pieces again, to find out quickly whether a piece was released already.</summary>
    readonly HashSet<GameObject> unusedPieces = [];

    /// <summary>Returns an unused piece, or a new copy of the template if there is none.</summary>
    public GameObject Spawn(GameObject template)
    {
        var piece = m_stack.TryPop(out var unused) ? unused : GameObject.Copy(template);
        unusedPieces.Remove(piece);
        actionOnSpawn?.Invoke(piece);
        return piece;
    }

    /// <summary>Returns a piece to the pool. Releasing the same piece twice is an error, because two texts would then use it.</summary>
    public void Release(GameObject piece)
    {
        if (!unusedPieces.Add(piece))
        {
            Log.Error("[ObjectPool]Internal error. Trying to destroy object that is already released to pool.");
            return;
        }
        actionOnRelease?.Invoke(piece);
        m_stack.Push(piece);
    }

    /// <summary>Destroys all unused pieces.</summary>
    public void Clear()
    {
        foreach (var piece in m_stack) EngineObject.Destroy(piece);
        m_stack.Clear();
        unusedPieces.Clear();
    }
}
