using System.Text;

namespace Trelm.UI;

/// <summary>
/// The built-in shaders of the toolkit. They are variants of one source file, Widget.shader: for a single texture or for pictures and texts
/// together, and each of them with and without clipping.
/// </summary>
static class WidgetShaders
{
    public const string Picture = "Unlit/Transparent Colored", Batch = "Unlit/BatchImageAndText";

    /// <summary>Number of nested clipping regions for which shaders are created in advance. Panels are rarely nested deeper.</summary>
    const int UsualClips = 3;

    /// <summary>Greatest number of clipping regions for which shaders exist, or -1 before the first ones are created.</summary>
    static int createdClips = -1;

    /// <summary>
    /// Returns the variant of a shader that clips by the given number of regions.
    /// With byMask, it also applies the mask texture of the innermost region.
    /// </summary>
    public static Shader? FindClipped(string name, int clips, bool byMask)
    {
        Register(clips);
        return KivuShaderLoader.LoadShader(ClippedName(name, clips, byMask));
    }

    /// <summary>Creates the shaders for up to the given number of clipping regions, unless they exist already.</summary>
    public static void Register(int clips = UsualClips)
    {
        if (clips <= createdClips) return;
        using var stream = typeof(WidgetShaders).Assembly.GetManifestResourceStream("Widget.shader")!;
        using var reader = new StreamReader(stream);
        var source = reader.ReadToEnd();
        while (createdClips < clips)
        {
            createdClips++;
            LoadVariants(Picture, "PICTURE", createdClips);
            LoadVariants(Batch, "BATCH", createdClips);
        }

        void LoadVariants(string name, string kind, int regionCount)
        {
            // A shader that clips by this number of regions has two variants, with and without a mask texture.
            // A shader that does not clip has only one.
            if (regionCount == 0) LoadVariant(name, kind);
            else
            {
                LoadVariant(ClippedName(name, regionCount, byMask: false), kind, $"CLIPS {regionCount}");
                LoadVariant(ClippedName(name, regionCount, byMask: true), kind, $"CLIPS {regionCount}", "TEXTURE_CLIP");
            }
        }

        void LoadVariant(string name, params string[] defines)
        {
            var defineLines = string.Join('\n', defines.Select(define => "#define " + define));
            var text = source.Replace("%NAME%", name).Replace("%DEFINES%", defineLines);
            Shader.Load(Encoding.UTF8.GetBytes(text), "Widget.shader");
        }
    }

    /// <summary>Returns the name of a shader's variant that clips by a number of regions.</summary>
    static string ClippedName(string name, int clips, bool byMask)
    {
        var clipping = byMask ? "TextureClip" : "SoftClip";
        return $"Hidden/{name} {clips} ({clipping})";
    }
}
