namespace Trelm.Sample.Tour;

/// <summary>What the tour does in a scene; without any it waits a moment and takes one picture.</summary>
sealed class TourStops : Component
{
    /// <summary>One step each: a word of <see cref="TourSteps"/> and what belongs to it.</summary>
    public List<string> steps = [];
}
