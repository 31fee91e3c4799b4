namespace Trelm.Battle;

/// <summary>What the cameras of a frame see of the figures.</summary>
static class FigureSight
{
    /// <summary>Who falls or recoils leaves the bounds of the resting model; cameras may still move a little before they draw.</summary>
    const float Margin = 1.5f;

    static readonly List<Frustum> views = [];

    /// <summary>Once a frame, before the figures are drawn.</summary>
    public static void Update()
    {
        views.Clear();
        // counted, as the list behind its interface would make garbage
        for (var i = 0; i < Camera.All.Count; i++)
            if (Camera.All[i] is var camera && (camera.CullingMask & 1) != 0) views.Add(new(camera.Projection * camera.WorldToCamera));
    }

    public static float ReachOf(Mesh mesh) => (mesh.Bounds.Center.Length() + mesh.Bounds.Extents.Length()) * Margin;

    /// <param name="reach">The farthest point from the origin of the model.</param>
    public static bool Sees(in Matrix place, float reach)
    {
        var scale = new Vector3(place.Column0.X, place.Column0.Y, place.Column0.Z).Length();
        var box = new Bounds(place.Translation, new(reach * scale));
        foreach (var view in views)
            if (view.Sees(box)) return true;
        return false;
    }
}
