namespace Trelm.Tools;

/// <summary>Where the designers' project lies: the fixed paths of all tools begin here.</summary>
public static class ProjectFolder
{
    static ProjectFolder() => App.RunEnded += static () => Path = "";

    /// <summary>Empty is the working directory.</summary>
    public static string Path { get; set; } = "";

    public static string Find(string path) => System.IO.Path.Combine(Path, path);

    /// <summary>Writes what somebody has tuned, and says where. Its folder must be there.</summary>
    internal static void Save(string path, string text)
    {
        File.WriteAllText(Find(path), text);
        Log.Info("Written: " + System.IO.Path.GetFullPath(Find(path)));
    }
}
