namespace Trelm.Sample.Tour;

/// <summary>
/// Lists what the tour does in a scene. In a scene without this component, the tour waits a moment and takes one screenshot.
/// </summary>
sealed class TourStops : Component
{
    /// <summary>The steps, one per line: a command of <see cref="TourSteps"/> and its arguments.</summary>
    public List<string> steps = [];
}
