namespace Trelm.Tools;

/// <summary>Where the designers' project lies: the fixed paths of all tools begin here.</summary>
public static class ProjectFolder
{
    static ProjectFolder() => App.RunEnded += static () => Path = "";

    /// <summary>Empty is the working directory.</summary>
    public static string Path { get; set; } = "";

    public static string Find(string path) => System.IO.Path.Combine(Path, path);
}
