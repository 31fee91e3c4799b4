namespace Trelm.Sample.Tour;

/// <summary>
/// Collects what went wrong on the tour: the faults that the tour itself finds, and every logged error that no step expected.
/// </summary>
sealed class TourFaults
{
    readonly List<string> found = [];

    /// <summary>Texts of the errors that a step expects. An error that contains such a text is no fault.</summary>
    readonly List<string> expected = [];

    /// <summary>Starts listening to the log.</summary>
    public TourFaults() => Log.Entry += (text, _, kind) =>
    {
        if (kind is LogKind.Info or LogKind.Warning) return;
        var index = expected.FindIndex(text.Contains);
        if (index >= 0) expected.RemoveAt(index);
        else Add(text);
    };

    public IReadOnlyList<string> Found => found;

    /// <summary>Adds a fault, unless the same fault is already in the list.</summary>
    public void Add(string fault)
    {
        var trimmed = fault.TrimEnd();
        if (!found.Contains(trimmed)) found.Add(trimmed);
    }

    /// <summary>Allows one logged error that contains this text.</summary>
    public void Expect(string text) => expected.Add(text);

    /// <summary>Adds a fault for every expected error that did not occur. Called at the end of a scene.</summary>
    public void AddMissingErrors()
    {
        foreach (var text in expected) Add($"the error '{text}' was expected, but did not occur");
        expected.Clear();
    }
}
