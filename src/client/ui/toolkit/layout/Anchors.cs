namespace Trelm.UI;

/// <summary>The rectangles that hold on to something, followed once a frame.</summary>
static class Anchors
{
    static readonly List<AnchoredRect> anchored = [];

    public static void Track(AnchoredRect rect)
    {
        if (rect.isAnchored && rect.IsLive && !anchored.Contains(rect)) anchored.Add(rect);
    }

    public static void Forget(AnchoredRect rect) => anchored.Remove(rect);

    public static void Follow()
    {
        for (var i = 0; i < anchored.Count; i++) anchored[i].FollowAnchors();
    }
}
