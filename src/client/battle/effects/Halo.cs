using Trelm.Content;

namespace Trelm.Battle;

/// <summary>
/// A marker on the ground, such as a ring around a selected unit. Its object is created when the marker is first shown. Hiding the marker
/// only deactivates the object.
/// </summary>
public struct Halo(string resId)
{
    bool isShown;

    /// <summary>The object of the marker, or null before it is first shown.</summary>
    public GameObject? Object { get; private set; }

    /// <summary>Shows or hides the marker. The place, rotation and scale are only used when its object is created.</summary>
    /// <returns>True when this call has created the object.</returns>
    public bool Show(bool isWanted, Vector3 place, Quaternion rotation, Vector3 scale)
    {
        if (isShown == isWanted) return false;
        isShown = isWanted;
        var isNew = isWanted && Object is null;
        if (isNew) Object = ResourcesUtil.SpawnFromResId(resId, parent: null, place, rotation, scale);
        if (Object.IsAlive()) Object.SetActive(isWanted);
        return isNew && Object is not null;
    }

    /// <summary>Moves the marker.</summary>
    public readonly void Place(Vector3 place)
    {
        if (Object.IsAlive()) Object.Transform.Position = place;
    }

    public void Destroy()
    {
        ResourcesUtil.DespawnGameObj(Object, moveOutOfCamera: false, reparent: true);
        Object = null;
        isShown = false;
    }
}
