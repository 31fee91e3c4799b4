namespace Trelm.Engine;

/// <summary>The curves that animate one member of one object in a clip.</summary>
public sealed class ClipTrack
{
    /// <summary>Path from the animated object to one of its children, or empty for the object itself.</summary>
    [Serialised] public string Path { get; set; } = "";

    /// <summary>
    /// The transform's "position", "rotation" or "scale", or a member of another component, such as "TexturePicture.alpha".
    /// </summary>
    [Serialised] public string Member { get; set; } = "";

    /// <summary>One curve for each number of the member. A rotation has three curves for Euler angles, or four for a quaternion.</summary>
    [Serialised] public Curve[] Curves { get; set; } = [];

    /// <summary>
    /// Finds the animated member in an object or its children. Returns null when there is no object with this path or no such member.
    /// </summary>
    internal ClipBinding? Bind(GameObject target)
    {
        var animated = Path == "" ? target.Transform : target.Transform.Find(Path);
        if (animated == null) return null;
        // A member of the transform has a plain name. All others begin with the type of their component, as in "TexturePicture.alpha".
        var dot = Member.LastIndexOf('.');
        if (dot < 0)
        {
            var transformSetter = ClipMember.Find(typeof(Transform), Member, Curves.Length);
            return transformSetter is null ? null : new(animated, transformSetter, Curves);
        }
        foreach (var component in animated.Object.Components)
        {
            // The clip may contain the name of a base type, so compare these names, too.
            for (var type = component.GetType(); type != typeof(Component); type = type.BaseType!)
            {
                if (!Member.AsSpan(0, dot).SequenceEqual(type.Name)) continue;
                var setter = ClipMember.Find(component.GetType(), Member[(dot + 1)..], Curves.Length);
                if (setter is not null) return new(component, setter, Curves);
            }
        }
        return null;
    }
}
