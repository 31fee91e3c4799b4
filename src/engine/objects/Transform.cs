namespace Trelm.Engine;

/// <summary>
/// Position, rotation and scale of a game object, and its place in the tree of objects. Values without "Local" in their name are those in
/// the world, and local values are relative to the parent.
/// </summary>
public sealed class Transform : Component, ISibling
{
    readonly Siblings<Transform> children = new();
    Vector3 localPosition;
    Quaternion localRotation = Quaternion.Identity;
    Vector3 localScale = Vector3.One;
    Matrix localToWorld = Matrix.Identity;

    /// <summary>True if <see cref="localToWorld"/> has to be computed again.</summary>
    bool isMatrixOutdated;

    int ISibling.Index { get; set; }

    public Transform? Parent { get; private set; }
    public IReadOnlyList<Transform> Children => children;
    public int ChildCount => children.Count;

    /// <summary>A number that grows whenever a child is added, removed or moved among the others.</summary>
    internal int ChildChanges => children.Changes;

    /// <summary>
    /// A number that grows whenever this transform or one of its parents changes. Code that remembers the number can see later whether the
    /// object may have moved.
    /// </summary>
    public int Version { get; private set; }

    /// <summary>Like <see cref="Version"/>, but does not grow when only a parent changes.</summary>
    public int OwnVersion { get; private set; }

    public Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            if (localPosition == value) return;
            localPosition = value;
            MarkAsChanged();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            if (localRotation == value) return;
            localRotation = value;
            MarkAsChanged();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value) return;
            localScale = value;
            MarkAsChanged();
        }
    }

    /// <summary>The local rotation as angles in degrees, see <see cref="Engine.Rotation"/>.</summary>
    public Vector3 LocalEuler
    {
        get => Engine.Rotation.ToEuler(localRotation);
        set => LocalRotation = Engine.Rotation.Euler(value);
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = Parent is null ? value : Parent.ToLocalPoint(value);
    }

    public Quaternion Rotation
    {
        get
        {
            var rotation = localRotation;
            for (var above = Parent; above is not null; above = above.Parent) rotation = above.localRotation * rotation;
            return rotation;
        }
        set => LocalRotation = Parent is null ? value : Quaternion.Normalize(Quaternion.Conjugate(Parent.Rotation) * value);
    }

    /// <summary>The rotation in the world as angles in degrees, see <see cref="Engine.Rotation"/>.</summary>
    public Vector3 Euler
    {
        get => Engine.Rotation.ToEuler(Rotation);
        set => Rotation = Engine.Rotation.Euler(value);
    }

    /// <summary>
    /// The scale along the object's own axes in the world, negative where the object is mirrored. This is only exact if no parent is both
    /// rotated and scaled unevenly.
    /// </summary>
    public Vector3 WorldScale
    {
        get
        {
            if (Parent is null) return localScale;
            // The matrix turns each axis into a vector that is as long as the scale. Measure this vector along the rotated axis.
            var matrix = LocalToWorld;
            var rotation = Rotation;
            return new(
                Vector3.Dot(matrix.Direction(Vector3.UnitX), rotation.Right()),
                Vector3.Dot(matrix.Direction(Vector3.UnitY), rotation.Up()),
                Vector3.Dot(matrix.Direction(Vector3.UnitZ), rotation.Forward()));
        }
    }

    public Vector3 Forward => Rotation.Forward();
    public Vector3 Up => Rotation.Up();
    public Vector3 Right => Rotation.Right();

    public Matrix LocalToWorld
    {
        get
        {
            if (!isMatrixOutdated) return localToWorld;
            isMatrixOutdated = false;
            var localToParent = Matrix.Place(localPosition, localRotation, localScale);
            localToWorld = Parent is null ? localToParent : Parent.LocalToWorld * localToParent;
            return localToWorld;
        }
    }

    public Matrix WorldToLocal => LocalToWorld.Inverse();

    public Vector3 ToWorldPoint(Vector3 local) => LocalToWorld.Point(local);
    public Vector3 ToLocalPoint(Vector3 world) => WorldToLocal.Point(world);

    /// <summary>Rotates a direction from the world into the space of this object. The scale has no effect.</summary>
    public Vector3 ToLocalDirection(Vector3 world) => Vector3.Transform(world, Quaternion.Conjugate(Rotation));

    /// <summary>Sets the position and rotation in the world.</summary>
    public void SetPlace(Vector3 position, Quaternion rotation)
    {
        Position = position;
        Rotation = rotation;
    }

    /// <summary>Moves the object to another parent, or to the top level of the scene if the parent is null.</summary>
    /// <param name="keepWorld">True to keep position, rotation and scale in the world, false to keep the local values.</param>
    public void SetParent(Transform? parent, bool keepWorld = true)
    {
        // A destroyed parent equals null only for the operator ==. Replace it with null, so that the checks below recognise it as well.
        if (parent == null) parent = null;
        if (isEnding || ReferenceEquals(parent, Parent)) return;
        if (parent is not null && parent.IsBelow(this)) throw new InvalidOperationException($"'{Name}' cannot become a child of itself.");

        Vector3 worldPosition = default, worldScale = default;
        Quaternion worldRotation = default;
        if (keepWorld)
        {
            worldPosition = Position;
            worldRotation = Rotation;
            worldScale = WorldScale;
        }

        if (Parent is null) Object.LeaveRoots();
        else Parent.children.Remove(this);
        Parent = parent;
        if (parent is null) Object.JoinRoots();
        else parent.children.Add(this);
        MarkAsChanged();

        if (keepWorld)
        {
            Position = worldPosition;
            Rotation = worldRotation;
            var parentScale = parent is null ? Vector3.One : parent.WorldScale;
            LocalScale = new(
                Ratio(worldScale.X, parentScale.X), Ratio(worldScale.Y, parentScale.Y), Ratio(worldScale.Z, parentScale.Z));
        }
        Object.OnMoved(parent?.Object);

        static float Ratio(float a, float b) => b == 0f ? 0f : a / b;
    }

    public Transform Child(int index) => children[index];

    /// <summary>The index of this object among the children of its parent. Always 0 at the top level of a scene.</summary>
    public int SiblingIndex
    {
        get => Parent is null ? 0 : Parent.children.IndexOf(this);
        set => Parent?.children.Move(this, value);
    }

    /// <summary>Returns true when the other transform is this one or one of its parents at any height.</summary>
    public bool IsBelow(Transform other)
    {
        for (var current = this; current is not null; current = current.Parent)
            if (ReferenceEquals(current, other)) return true;
        return false;
    }

    /// <summary>
    /// Returns the child with this name, or with a path such as "Child/Grandchild" an object farther below. Inactive objects are found as
    /// well. Null if there is none.
    /// </summary>
    public Transform? Find(ReadOnlySpan<char> path)
    {
        var slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        for (var i = 0; i < children.Count; i++)
        {
            var child = children[i];
            if (!name.SequenceEqual(child.Object.Name)) continue;
            if (slash < 0) return child;
            if (child.Find(path[(slash + 1)..]) is { } found) return found;
        }
        return null;
    }

    /// <summary>Removes this transform from the children of its parent.</summary>
    internal void Detach() => Parent?.children.Remove(this);

    /// <summary>Takes over the local position, rotation and scale.</summary>
    internal void CopyPlace(Transform source)
    {
        localPosition = source.localPosition;
        localRotation = source.localRotation;
        localScale = source.localScale;
        isMatrixOutdated = true;
    }

    /// <summary>
    /// Adds a child that has just been made as a copy. Unlike SetParent, this runs no callback and does not mark the child as changed.
    /// </summary>
    internal void Adopt(Transform child)
    {
        child.Parent = this;
        children.Add(child);
    }

    /// <summary>Called after the local values or the parent have changed, to update the versions and matrices.</summary>
    void MarkAsChanged()
    {
        MainThread.Check(nameof(Transform));
        OwnVersion++;
        InvalidateMatrices();
    }

    /// <summary>Marks the matrices of this transform and all transforms below it as outdated.</summary>
    void InvalidateMatrices()
    {
        isMatrixOutdated = true;
        Version++;
        for (var i = 0; i < children.Count; i++) children[i].InvalidateMatrices();
    }
}
