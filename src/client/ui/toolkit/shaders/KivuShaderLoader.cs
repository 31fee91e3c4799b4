namespace Trelm.UI;

/// <summary>Where the UI finds its shaders by name: those of the content first, then the engine's.</summary>
public static class KivuShaderLoader
{
    static readonly Dictionary<string, Shader?> shaderDict = [];
    static readonly HashSet<string> unknown = [];
    static EngineObject? uiShaderAB;

    static KivuShaderLoader() => App.RunEnded += Reset;

    /// <summary>Takes the shaders of the UI bundle in; a later one replaces an earlier one of its name.</summary>
    public static void Init(EngineObject? bundle, Shader[]? shaders)
    {
        uiShaderAB = bundle;
        if (bundle is null) return;
        foreach (var shader in shaders ?? [])
        {
            if (shaderDict.TryGetValue(shader.Name, out var known))
                Log.Error($"Shader Added: {shader.Name} {(known == null ? "NULL" : known.Name)} AB:{bundle.Name}");
            shaderDict[shader.Name] = shader;
        }
    }

    /// <summary>Null, and asked again next time, where nobody knows the name.</summary>
    public static Shader? LoadShader(string name)
    {
        if (shaderDict.TryGetValue(name, out var known) && known != null) return known;
        WidgetShaders.Register();
        var found = Shader.Find(name);
        if (found != null) shaderDict[name] = found;
        else if (unknown.Add(name)) Log.Warning($"No shader is named '{name}': the usual one stands in.");
        return found;
    }

    public static void Reset() => shaderDict.Clear();
}
