namespace Trelm.UI;

/// <summary>The list of all anchored rectangles, which are updated once per frame.</summary>
static class Anchors
{
    static readonly List<AnchoredRect> followed = [];

    /// <summary>Updates a rectangle in every frame from now on, until it is disabled or no longer anchored.</summary>
    public static void Follow(AnchoredRect rect)
    {
        if (rect.isFollowing || !rect.IsLive || !rect.isAnchored) return;
        rect.isFollowing = true;
        followed.Add(rect);
    }

    /// <summary>Updates the rectangles whose targets have moved, and removes those that are disabled or no longer anchored.</summary>
    public static void Update()
    {
        // Move the rectangles that stay to the front of the list, and remove the rest of the list at the end.
        var keptCount = 0;
        for (var i = 0; i < followed.Count; i++)
        {
            var rect = followed[i];
            rect.isFollowing = rect.IsLive && rect.isAnchored;
            if (!rect.isFollowing) continue;
            rect.UpdateAnchorsIfOutdated();
            followed[keptCount++] = rect;
        }
        followed.RemoveRange(keptCount, followed.Count - keptCount);
    }
}
