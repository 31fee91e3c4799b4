namespace Trelm.Sample.Server;

/// <summary>
/// The faults with which the server answers requests, to test how the client reacts. For each path, there is the kind of fault and the
/// number of requests that get it. Can be changed while the server runs.
/// </summary>
public sealed class Faults
{
    readonly Dictionary<string, (Fault Kind, int Left)> byPath = [];
    readonly Lock guard = new();

    /// <param name="path">Path in the URL, such as "/serverlist.txt".</param>
    /// <param name="times">Number of requests that fail. Later ones are answered normally.</param>
    public void Set(string path, Fault kind, int times = int.MaxValue)
    {
        lock (guard) byPath[path] = (kind, times);
    }

    /// <summary>Sets a fault that is written as "KIND:PATH" or "KIND:PATH:TIMES".</summary>
    public void Set(string text)
    {
        var parts = text.Split(':');
        if (parts.Length is not (2 or 3) || !Enum.TryParse<Fault>(parts[0], ignoreCase: true, out var kind))
        {
            var kinds = string.Join(", ", Enum.GetNames<Fault>());
            throw new ArgumentException($"\"{text}\" is no fault. Write KIND:PATH or KIND:PATH:TIMES, KIND being one of {kinds}.");
        }
        var times = parts.Length == 3 ? int.Parse(parts[2]) : int.MaxValue;
        Set(parts[1], kind, times);
    }

    public void Clear()
    {
        lock (guard) byPath.Clear();
    }

    public bool Has(string path, Fault kind)
    {
        lock (guard) return byPath.TryGetValue(path, out var fault) && fault.Kind == kind;
    }

    /// <summary>Returns the fault for a request to the path, or null, and counts the request.</summary>
    internal Fault? Take(string path)
    {
        lock (guard)
        {
            if (!byPath.TryGetValue(path, out var fault)) return null;
            if (fault.Left > 1) byPath[path] = (fault.Kind, fault.Left - 1);
            else byPath.Remove(path);
            return fault.Kind;
        }
    }
}
