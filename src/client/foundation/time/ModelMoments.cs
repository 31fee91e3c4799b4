namespace Trelm.Foundation;

/// <summary>When the models of each named group change their looks, in Unix seconds. The moments outlive maps and models.</summary>
public static class ModelMoments
{
    static readonly Dictionary<string, int> moments = [];

    static ModelMoments() => App.RunEnded += static () =>
    {
        moments.Clear();
        Changed = null;
    };

    /// <summary>Tells the group whose moment was set.</summary>
    public static event Action<string>? Changed;

    public static void Set(string group, int unixTime)
    {
        moments[group] = unixTime;
        Changed?.Invoke(group);
    }

    /// <summary>The end of time for a group that has none.</summary>
    public static int Get(string group) => moments.GetValueOrDefault(group, int.MaxValue);
}
