namespace Trelm.Engine;

/// <summary>A shape that rays hit, or that feels others as a trigger.</summary>
public abstract class Collider : Component
{
    /// <summary>Those that rays hit.</summary>
    internal static readonly List<Collider> All = [];

    int index = -1;

    /// <summary>Where the ray enters the shape, in world units along it; 0 from inside.</summary>
    internal abstract bool Hit(in Ray ray, out float distance);

    protected internal override void OnEnabled() => JoinAll();
    protected internal override void OnDisabled() => LeaveAll();

    internal void JoinAll()
    {
        index = All.Count;
        All.Add(this);
    }

    internal void LeaveAll()
    {
        // the last one takes the place
        var last = All[^1];
        All[index] = last;
        last.index = index;
        All.RemoveAt(All.Count - 1);
        index = -1;
    }
}
