namespace Trelm.UI;

/// <summary>Measures the space that the widgets on an object and below it take.</summary>
public static class WidgetBounds
{
    static readonly List<Widget> found = [];

    /// <summary>Returns the bounds of the widgets in the space of another transform. They are all zero if there is no widget.</summary>
    /// <param name="except">Returns true for the widgets to leave out.</param>
    public static Bounds Relative(Transform to, Transform content, bool includeInactive = false, Func<Widget, bool>? except = null) =>
        Measure(to.WorldToLocal, content, includeInactive, except);

    public static Bounds World(Transform content, bool includeInactive = false) => Measure(Matrix.Identity, content, includeInactive, except: null);

    static Bounds Measure(in Matrix fromWorld, Transform content, bool includeInactive, Func<Widget, bool>? except)
    {
        found.Clear();
        content.Object.GetAllBelow(found, includeInactive);
        Bounds? all = null;
        foreach (var widget in found)
        {
            if (!includeInactive && !widget.Enabled || except?.Invoke(widget) == true) continue;
            var rect = widget.localRect;
            var own = new Bounds(new(rect.Center, 0f), new(rect.Width * 0.5f, rect.Height * 0.5f, 0f)).Transformed(fromWorld * widget.Transform.LocalToWorld);
            if (all is { } sum)
            {
                sum.Encapsulate(own);
                all = sum;
            }
            else all = own;
        }
        found.Clear();
        return all ?? default;
    }
}
