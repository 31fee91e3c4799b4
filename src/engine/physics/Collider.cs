namespace Trelm.Engine;

/// <summary>A shape that rays can hit.</summary>
public abstract class Collider : Component
{
    internal static readonly List<Collider> All = [];

    int index = -1;

    /// <summary>Where the ray enters the shape, in world units along it; 0 from inside.</summary>
    internal abstract bool Hit(in Ray ray, out float distance);

    protected internal override void OnEnabled()
    {
        index = All.Count;
        All.Add(this);
    }

    protected internal override void OnDisabled()
    {
        // the last one takes the place
        var last = All[^1];
        All[index] = last;
        last.index = index;
        All.RemoveAt(All.Count - 1);
        index = -1;
    }
}
