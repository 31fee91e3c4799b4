namespace Trelm.Sample.Tour;

/// <summary>What went wrong on the tour: its own findings, and every error entry that no step expected.</summary>
sealed class TourFaults
{
    readonly List<string> found = [], expected = [];

    public TourFaults() => Log.Entry += (text, _, kind) =>
    {
        if (kind is LogKind.Info or LogKind.Warning) return;
        if (expected.FindIndex(text.Contains) is >= 0 and var index) expected.RemoveAt(index);
        else Add(text);
    };

    public IReadOnlyList<string> Found => found;

    /// <summary>What comes again and again is one fault.</summary>
    public void Add(string fault)
    {
        if (!found.Contains(fault.TrimEnd())) found.Add(fault.TrimEnd());
    }

    /// <summary>One entry with this text is part of the scene.</summary>
    public void Expect(string text) => expected.Add(text);

    /// <summary>Ends a scene: what it expected must have come.</summary>
    public void Settle()
    {
        foreach (var text in expected) Add($"the error '{text}' was expected and did not come");
        expected.Clear();
    }
}
