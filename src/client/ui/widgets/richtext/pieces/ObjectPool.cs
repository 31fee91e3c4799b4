namespace Trelm.UI;

/// <summary>Keeps the pieces that no text shows, the last one given back on top.</summary>
public sealed class ObjectPool(Action<GameObject>? actionOnSpawn, Action<GameObject>? actionOnRelease)
{
    readonly Stack<GameObject> m_stack = new();
    readonly HashSet<GameObject> idle = [];

    public GameObject Spawn(GameObject template)
    {
        var piece = m_stack.TryPop(out var used) ? used : GameObject.Copy(template);
        idle.Remove(piece);
        actionOnSpawn?.Invoke(piece);
        return piece;
    }

    /// <summary>A second time would let two texts show the same piece.</summary>
    public void Release(GameObject piece)
    {
        if (!idle.Add(piece))
        {
            Log.Error("[ObjectPool]Internal error. Trying to destroy object that is already released to pool.");
            return;
        }
        actionOnRelease?.Invoke(piece);
        m_stack.Push(piece);
    }

    public void Clear()
    {
        foreach (var piece in m_stack) EngineObject.Destroy(piece);
        m_stack.Clear();
        idle.Clear();
    }
}
