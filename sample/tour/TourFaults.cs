namespace Trelm.Sample.Tour;

/// <summary>
/// Collects what went wrong on the tour: the faults that the tour itself finds, and every logged error that no step expected.
/// </summary>
sealed class TourFaults
{
    readonly List<string> found = [], expected = [];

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

    /// <summary>Ends a scene: every expected error that did not occur becomes a fault.</summary>
    public void Settle()
    {
        foreach (var text in expected) Add($"the error '{text}' was expected and did not come");
        expected.Clear();
    }
}
