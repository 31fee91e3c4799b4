using System.Text;

namespace Trelm.UI;

/// <summary>The toolkit's own shaders, all made from one source: textures, or pictures and texts in one, and each of them clipped.</summary>
static class WidgetShaders
{
    public const string Picture = "Unlit/Transparent Colored", Batch = "Unlit/BatchImageAndText";

    const int MostClips = 3;

    static bool registered;

    /// <summary>The name under which a shader's clipped form is looked up.</summary>
    public static string ClippedName(string name, int clips, bool byTexture) => $"Hidden/{name} {clips}{(byTexture ? " (TextureClip)" : " (SoftClip)")}";

    /// <summary>Makes them known to the engine, once.</summary>
    public static void Register()
    {
        if (registered) return;
        registered = true;
        using var stream = typeof(WidgetShaders).Assembly.GetManifestResourceStream("Widget.shader")!;
        using var reader = new StreamReader(stream);
        var source = reader.ReadToEnd();
        foreach (var (name, kind) in (ReadOnlySpan<(string, string)>)[(Picture, "PICTURE"), (Batch, "BATCH")])
        {
            Add(name, kind);
            for (var clips = 1; clips <= MostClips; clips++)
            {
                Add(ClippedName(name, clips, byTexture: false), kind, $"CLIPS {clips}");
                Add(ClippedName(name, clips, byTexture: true), kind, $"CLIPS {clips}", "TEXTURE_CLIP");
            }
        }

        void Add(string name, params string[] defines)
        {
            var text = source.Replace("%NAME%", name).Replace("%DEFINES%", string.Join('\n', defines.Select(define => "#define " + define)));
            Shader.Load(Encoding.UTF8.GetBytes(text), "Widget.shader");
        }
    }
}
