using Trelm.Content;

namespace Trelm.Battle;

/// <summary>A mark on the ground that comes when it is first shown, and stays hidden in between.</summary>
public struct Halo(string resId)
{
    bool isShown;

    /// <summary>Null before it was first shown.</summary>
    public GameObject? Object { get; private set; }

    /// <summary>True where the mark has just been made.</summary>
    public bool Show(bool isWanted, Vector3 place, Quaternion rotation, Vector3 scale)
    {
        if (isShown == isWanted) return false;
        isShown = isWanted;
        var isNew = isWanted && Object is null;
        if (isNew) Object = ResourcesUtil.SpawnFromResId(resId, null, place, rotation, scale);
        if (Object.IsAlive()) Object.SetActive(isWanted);
        return isNew && Object is not null;
    }

    public readonly void Place(Vector3 place)
    {
        if (Object.IsAlive()) Object.Transform.Position = place;
    }

    public void Destroy()
    {
        ResourcesUtil.DespawnGameObj(Object, moveOutOfCamera: false, reparent: true);
        (Object, isShown) = (null, false);
    }
}
