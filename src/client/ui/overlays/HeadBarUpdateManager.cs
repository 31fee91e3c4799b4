namespace Trelm.UI;

/// <summary>Moves the bars above troops and buildings. The place of that manager in the start; there are no bars yet.</summary>
public sealed class HeadBarUpdateManager : Component
{
    public static HeadBarUpdateManager? Instance { get; private set; }

    /// <summary>Takes the manager from among the main loop's children.</summary>
    public static void Init(GameObject mainLoop) => Instance = mainLoop.GetBelow<HeadBarUpdateManager>(includeInactive: true);
}
