using System.Text;

namespace Trelm.Foundation;

public static partial class MiscUtil
{
    const int AnyDepth = 10000;

    /// <summary>Returns a child by its name or path. Without a parent, returns any active object with this name or path.</summary>
    public static GameObject? FindGameObject(GameObject? parent, string name) =>
        parent == null ? Scenes.FindObject(name) : parent.Transform.Find(name)?.Object;

    /// <summary>Returns an object, and creates it if it does not exist. Component types that it lacks are added.</summary>
    public static GameObject FindOrCreatGameObject(GameObject? parent, string name, params ReadOnlySpan<Type> comps)
    {
        if (FindGameObject(parent, name) is { } found)
        {
            foreach (var type in comps)
                if (found.Get(type) is null) found.Add(type);
            return found;
        }
        GameObject made = new(name, comps);
        if (parent != null) made.Transform.SetParent(parent.Transform, keepWorld: false);
        return made;
    }

    /// <summary>
    /// Returns the name of an object after those of its ancestors, such as "Root->Panel->Button". The depth limits the number of ancestors;
    /// -1 includes all of them.
    /// </summary>
    public static string GetRouteString(GameObject go, int depth)
    {
        StringBuilder route = new(go.Name);
        var above = go.Transform.Parent;
        for (var left = depth == -1 ? AnyDepth : depth; left > 0 && above is not null; left--, above = above.Parent)
            route.Insert(0, $"{above.Object.Name}->");
        return route.ToString();
    }
}
