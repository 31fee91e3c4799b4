using System.Text;

namespace Trelm.Foundation;

public static partial class MiscUtil
{
    const int AnyDepth = 10000;

    /// <summary>A child by name or path; without a parent, an active object anywhere.</summary>
    public static GameObject? FindGameObject(GameObject? parent, string name) =>
        parent == null ? Scenes.FindObject(name) : parent.Transform.Find(name)?.Object;

    /// <summary>Makes the object where there is none, and adds the component types that it lacks.</summary>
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

    /// <summary>The object's name after those of its ancestors, as "Root->Panel->Button"; -1 means all of them.</summary>
    public static string GetRouteString(GameObject go, int depth)
    {
        StringBuilder route = new(go.Name);
        var above = go.Transform.Parent;
        for (var left = depth == -1 ? AnyDepth : depth; left > 0 && above is not null; left--, above = above.Parent)
            route.Insert(0, $"{above.Object.Name}->");
        return route.ToString();
    }
}
