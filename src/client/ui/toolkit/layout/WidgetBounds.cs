namespace Trelm.UI;

/// <summary>Measures the space that the widgets on an object and below it take.</summary>
public static class WidgetBounds
{
    static readonly List<Widget> found = [];

    /// <summary>Returns the bounds of the widgets in the space of another transform. They are all zero if there is no widget.</summary>
    /// <param name="except">Returns true for the widgets to leave out.</param>
    public static Bounds Relative(Transform to, Transform content, bool includeInactive = false, Func<Widget, bool>? except = null) =>
        Measure(to.WorldToLocal, content, includeInactive, except);

    /// <summary>Returns the bounds of the widgets in world space.</summary>
    public static Bounds World(Transform content, bool includeInactive = false) =>
        Measure(Matrix.Identity, content, includeInactive, except: null);

    /// <summary>
    /// Returns the box around all widgets on and below an object. The matrix converts from world space to the space of the result.
    /// </summary>
    static Bounds Measure(in Matrix fromWorld, Transform content, bool includeInactive, Func<Widget, bool>? except)
    {
        found.Clear();
        content.Object.GetAllBelow(found, includeInactive);
        Bounds? sum = null;
        foreach (var widget in found)
        {
            if (!includeInactive && !widget.Enabled) continue;
            if (except?.Invoke(widget) == true) continue;
            var rect = widget.localRect;
            var localBounds = new Bounds(new(rect.Center, 0f), new(rect.Width * 0.5f, rect.Height * 0.5f, 0f));
            var bounds = localBounds.Transformed(fromWorld * widget.Transform.LocalToWorld);
            if (sum is { } sumSoFar) bounds.Encapsulate(sumSoFar);
            sum = bounds;
        }
        found.Clear();
        return sum ?? default;
    }
}
