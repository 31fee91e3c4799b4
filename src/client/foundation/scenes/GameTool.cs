using System.Text;

namespace Trelm.Foundation;

/// <summary>Finds and positions scene objects, and formats sizes and speeds for the download screens.</summary>
public static class GameTool
{
    const float KB = 1024f, MB = 1048576f;

    /// <summary>Returns true when the device uses a local network, and not a mobile one.</summary>
    public static bool IsWifi() => Network.Reachability == NetworkReachability.Local;

    /// <summary>
    /// Returns the first object below the parent that has this name, at any depth. All objects below a child are searched before the next
    /// child.
    /// </summary>
    public static GameObject? DfsFindObject(Transform parent, string name)
    {
        foreach (var child in parent.Children)
        {
            if (child.Name == name) return child.Object;
            if (DfsFindObject(child, name) is { } found) return found;
        }
        return null;
    }

    /// <summary>Works like <see cref="DfsFindObject"/>, but logs an error if there is no such object.</summary>
    public static GameObject? GetGameObject(string name, Transform findTrans, bool isLog = true)
    {
        var found = DfsFindObject(findTrans, name);
        if (found is null && isLog) DebugUtil.LogE("Find GemeObject Error: " + name);
        return found;
    }

    /// <summary>Moves an object below a new parent, and resets its local position, rotation and scale.</summary>
    /// <param name="selfRotation">Keeps the object's rotation instead of resetting it.</param>
    /// <param name="selfScale">Keeps the object's scale instead of resetting it.</param>
    public static void SetChild(GameObject child, GameObject parent, bool selfRotation = false, bool selfScale = false) =>
        SetChild(child.Transform, parent.Transform, selfRotation, selfScale);

    /// <inheritdoc cref="SetChild(GameObject, GameObject, bool, bool)"/>
    public static void SetChild(Transform child, Transform parent, bool selfRotation = false, bool selfScale = false)
    {
        child.SetParent(parent, keepWorld: false);
        ResetTransform(child, selfRotation, selfScale);
    }

    /// <summary>Resets the local position, rotation and scale of an object.</summary>
    /// <param name="selfRotation">Keeps the object's rotation instead of resetting it.</param>
    /// <param name="selfScale">Keeps the object's scale instead of resetting it.</param>
    public static void ResetTransform(Transform transform, bool selfRotation, bool selfScale)
    {
        transform.LocalPosition = Vector3.Zero;
        if (!selfRotation) transform.LocalRotation = Quaternion.Identity;
        if (!selfScale) transform.LocalScale = Vector3.One;
    }

    public static T? GetChildComponent<T>(string uri, Transform? findTrans, bool isLog = true) where T : class =>
        findTrans == null ? null : GetChildComponent<T>(findTrans, uri, isLog);

    public static T? GetChildComponent<T>(Transform findTrans, string uri, bool isLog = true) where T : class
    {
        var child = findTrans.Find(uri);
        if (child is null && isLog) DebugUtil.LogE("Get Child Error: " + uri);
        return child?.Get<T>();
    }

    /// <summary>Converts a name to a value of an enumeration. An unknown name throws an exception.</summary>
    public static T ToEnum<T>(string text) where T : struct, Enum => Enum.Parse<T>(text);

    /// <summary>Returns the names from a transform up to its root, with a slash before each: "/Button/Panel/Root".</summary>
    public static string GetRootPathName(Transform transform)
    {
        StringBuilder path = new();
        for (var current = transform; current is not null; current = current.Parent) path.Append('/').Append(current.Name);
        return path.ToString();
    }

    /// <summary>Returns a number of bytes in whole kilobytes or megabytes, such as "12MB".</summary>
    public static string GetSizeString(ulong size) =>
        size < MB ? $"{(long)MathF.Round(size / KB)}KB" : $"{(long)MathF.Round(size / MB)}MB";

    public static string GetDownloadTotalSize(ulong size) => GetSizeString(size);
    public static string GetDownloadSpeed(ulong speed) => GetSizeString(speed) + "/s";
}
