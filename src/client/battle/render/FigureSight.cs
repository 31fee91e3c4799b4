namespace Trelm.Battle;

/// <summary>Checks whether any camera sees a figure. Figures that no camera sees are not drawn.</summary>
static class FigureSight
{
    /// <summary>
    /// Factor by which the bounds of a mesh are enlarged. The bounds are those of the resting model, which a figure leaves when it falls or
    /// recoils. A camera may also move a little between this check and the drawing.
    /// </summary>
    const float Margin = 1.5f;

    /// <summary>Bit of the default layer, in which figures are drawn.</summary>
    const int FigureLayer = 1;

    /// <summary>The visible space of each camera that draws figures.</summary>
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

    /// <summary>Returns the largest distance between the origin of a figure and any of its points, before scaling.</summary>
    public static float ReachOf(Mesh mesh) => (mesh.Bounds.Center.Length() + mesh.Bounds.Extents.Length()) * Margin;

    /// <summary>Returns whether any camera sees a figure.</summary>
    /// <param name="place">The transform of the figure.</param>
    /// <param name="reach">The result of <see cref="ReachOf"/> for its mesh.</param>
    public static bool Sees(in Matrix place, float reach)
    {
        // The length of the first column is the scale along the x axis, and figures are scaled equally along all axes.
        var scale = new Vector3(place.Column0.X, place.Column0.Y, place.Column0.Z).Length();
        var box = new Bounds(place.Translation, Extents: new(reach * scale));
        foreach (var view in views)
            if (view.Sees(box)) return true;
        return false;
    }
}
