using System.Text;

namespace Trelm.UI;

/// <summary>The toolkit's own shaders, all made from one source: textures, or pictures and texts in one, and each of them clipped.</summary>
static class WidgetShaders
{
    public const string Picture = "Unlit/Transparent Colored", Batch = "Unlit/BatchImageAndText";

    /// <summary>Panels rarely lie deeper within one another.</summary>
    const int UsualClips = 3;

    static int madeClips = -1;

    /// <summary>The form of a shader that cuts by so many regions, the innermost by its mask if asked.</summary>
    public static Shader? FindClipped(string name, int clips, bool byMask)
    {
        Register(clips);
        return KivuShaderLoader.LoadShader(ClippedName(name, clips, byMask));
    }

    /// <summary>Makes them known to the engine, once, for up to so many regions.</summary>
    public static void Register(int clips = UsualClips)
    {
        if (clips <= madeClips) return;
        using var stream = typeof(WidgetShaders).Assembly.GetManifestResourceStream("Widget.shader")!;
        using var reader = new StreamReader(stream);
        var source = reader.ReadToEnd();
        while (madeClips < clips)
        {
            madeClips++;
            Add(Picture, "PICTURE");
            Add(Batch, "BATCH");
        }

        void Add(string name, string kind)
        {
            if (madeClips == 0) Load(name, kind);
            else
            {
                Load(ClippedName(name, madeClips, byMask: false), kind, $"CLIPS {madeClips}");
                Load(ClippedName(name, madeClips, byMask: true), kind, $"CLIPS {madeClips}", "TEXTURE_CLIP");
            }
        }

        void Load(string name, params string[] defines)
        {
            var text = source.Replace("%NAME%", name).Replace("%DEFINES%", string.Join('\n', defines.Select(define => "#define " + define)));
            Shader.Load(Encoding.UTF8.GetBytes(text), "Widget.shader");
        }
    }

    static string ClippedName(string name, int clips, bool byMask) => $"Hidden/{name} {clips}{(byMask ? " (TextureClip)" : " (SoftClip)")}";
}
