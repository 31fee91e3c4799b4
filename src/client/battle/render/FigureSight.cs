namespace Trelm.Battle;

/// <summary>Tells whether a camera sees a figure, so that figures outside of all views need not be drawn.</summary>
static class FigureSight
{
    /// <summary>
    /// Factor by which the bounds of a resting model are enlarged. A figure that falls or recoils leaves these bounds, and a camera may
    /// still move a little before it draws.
    /// </summary>
    const float Margin = 1.5f;

    /// <summary>Bit of the default layer, in which figures are drawn.</summary>
    const int FigureLayer = 1;

    static readonly List<Frustum> views = [];

    /// <summary>Collects the views of all cameras that can draw figures. Call this once per frame, before the figures are drawn.</summary>
    public static void Update()
    {
        views.Clear();
        // PERF: A foreach loop over this interface would allocate an enumerator in every frame.
        for (var i = 0; i < Camera.All.Count; i++)
        {
            var camera = Camera.All[i];
            var drawsFigures = (camera.CullingMask & FigureLayer) != 0;
            if (drawsFigures) views.Add(new(camera.Projection * camera.WorldToCamera));
        }
    }

    /// <summary>Returns how far the figures of a mesh can reach from their origin, in the space of the model.</summary>
    public static float ReachOf(Mesh mesh) => (mesh.Bounds.Center.Length() + mesh.Bounds.Extents.Length()) * Margin;

    /// <summary>Returns whether any camera sees a figure.</summary>
    /// <param name="place">The transform of the figure.</param>
    /// <param name="reach">The largest distance of the figure's points from its origin, in the space of the model.</param>
    public static bool Sees(in Matrix place, float reach)
    {
        var scale = new Vector3(place.Column0.X, place.Column0.Y, place.Column0.Z).Length();
        var box = new Bounds(place.Translation, new(reach * scale));
        foreach (var view in views)
            if (view.Sees(box)) return true;
        return false;
    }
}
