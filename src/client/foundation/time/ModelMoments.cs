namespace Trelm.Foundation;

/// <summary>
/// Stores the times at which groups of models change their appearance, in Unix seconds. The times stay valid when maps and models are
/// unloaded.
/// </summary>
public static class ModelMoments
{
    static readonly Dictionary<string, int> moments = [];

    static ModelMoments() => App.RunEnded += static () =>
    {
        moments.Clear();
        Changed = null;
    };

    /// <summary>Raised with the name of the group after its time was set.</summary>
    public static event Action<string>? Changed;

    /// <summary>Sets the time for a group, and informs the models that are loaded.</summary>
    public static void Set(string group, int unixTime)
    {
        moments[group] = unixTime;
        Changed?.Invoke(group);
    }

    /// <summary>Returns the time of a group, or the highest possible number if it has none.</summary>
    public static int Get(string group) => moments.GetValueOrDefault(group, int.MaxValue);
}
