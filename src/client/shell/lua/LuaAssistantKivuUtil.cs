using Trelm.UI;

namespace Trelm.Shell;

/// <summary>The toolkit's small services for the scripts.</summary>
[Exposed]
public static partial class LuaAssistantKivuUtil
{
    /// <summary>Places the cells of the object's grid or table anew.</summary>
    public static void GridReposition(GameObject? obj)
    {
        if (obj == null) return;
        if (obj!.Get<UILayoutGroup>() is { } group) group.Reposition();
    }
}
