namespace Trelm.Engine;

/// <summary>How one member of one object moves in a clip.</summary>
public sealed class ClipTrack
{
    /// <summary>From the animated object down; empty for itself.</summary>
    [Serialised] public string Path { get; set; } = "";

    /// <summary>"position", "rotation" or "scale", or a component's member as "TexturePicture.alpha".</summary>
    [Serialised] public string Member { get; set; } = "";

    /// <summary>One for each number of the member. A rotation has three angles or the four numbers of a quaternion.</summary>
    [Serialised] public Curve[] Curves { get; set; } = [];

    /// <summary>Null where the object has nothing of this path and name.</summary>
    internal ClipBinding? Bind(GameObject target)
    {
        var place = Path == "" ? target.Transform : target.Transform.Find(Path);
        if (place == null) return null;
        var dot = Member.LastIndexOf('.');
        if (dot < 0) return ClipMember.Find(typeof(Transform), Member, Curves.Length) is { } own ? new(place, own, Curves) : null;
        foreach (var component in place.Object.Components)
        {
            // the component may be of a derived type
            for (var type = component.GetType(); type != typeof(Component); type = type.BaseType!)
                if (Member.AsSpan(0, dot).SequenceEqual(type.Name) && ClipMember.Find(component.GetType(), Member[(dot + 1)..], Curves.Length) is { } found)
                    return new(component, found, Curves);
        }
        return null;
    }
}
