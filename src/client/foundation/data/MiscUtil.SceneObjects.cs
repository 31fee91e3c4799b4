using System.Text;

namespace Trelm.Foundation;

public static partial class MiscUtil
{
    /// <summary>Number that is larger than the depth of any object below its root.</summary>
    const int AnyDepth = 10000;

    /// <summary>Returns a child by its name or path. Without a parent, returns any active object with this name or path.</summary>
    public static GameObject? FindGameObject(GameObject? parent, string name) =>
        parent == null ? Scenes.FindObject(name) : parent.Transform.Find(name)?.Object;

    /// <summary>
    /// Returns the object with this name, or creates it if it does not exist. Component types that the object lacks are added.
    /// </summary>
    public static GameObject FindOrCreatGameObject(GameObject? parent, string name, params ReadOnlySpan<Type> comps)
    {
        if (FindGameObject(parent, name) is { } found)
        {
            foreach (var type in comps)
            {
                if (found.Get(type) is null) found.Add(type);
            }
            return found;
        }
        GameObject created = new(name, comps);
        if (parent != null) created.Transform.SetParent(parent.Transform, keepWorld: false);
        return created;
    }

    /// <summary>
    /// Returns the name of an object after those of its ancestors, such as "Root->Panel->Button". The depth limits the number of ancestors;
    /// -1 includes all of them.
    /// </summary>
    public static string GetRouteString(GameObject go, int depth)
    {
        StringBuilder route = new(go.Name);
        var maxCount = depth == -1 ? AnyDepth : depth;
        var ancestor = go.Transform.Parent;
        for (var count = 0; count < maxCount && ancestor is not null; count++)
        {
            route.Insert(0, $"{ancestor.Object.Name}->");
            ancestor = ancestor.Parent;
        }
        return route.ToString();
    }
}
