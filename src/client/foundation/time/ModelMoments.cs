namespace Trelm.Foundation;

/// <summary>
/// Stores when models on the map are replaced by other models. Each model names its group, and all models of a group are replaced at the
/// same time. The times stay valid when maps and models are unloaded.
/// </summary>
public static class ModelMoments
{
    static readonly Dictionary<string, int> moments = [];

    static ModelMoments() => App.RunEnded += static () =>
    {
        moments.Clear();
        Changed = null;
    };

    /// <summary>
    /// Raised when <see cref="Set"/> has set the time at which the models of a group are replaced. The parameter is the name of the group.
    /// </summary>
    public static event Action<string>? Changed;

    /// <summary>Sets the time at which the models of a group are replaced, and informs those that are loaded.</summary>
    /// <param name="unixTime">The time in Unix seconds.</param>
    public static void Set(string group, int unixTime)
    {
        moments[group] = unixTime;
        Changed?.Invoke(group);
    }

    /// <summary>
    /// Returns the time at which the models of a group are replaced, in Unix seconds. Without such a time, returns the highest possible
    /// number.
    /// </summary>
    public static int Get(string group) => moments.GetValueOrDefault(group, int.MaxValue);
}
