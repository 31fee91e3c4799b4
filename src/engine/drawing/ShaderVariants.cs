namespace Trelm.Engine;

/// <summary>A list of shader variants to compile in advance, so that their first use does not delay a frame.</summary>
public sealed class ShaderVariants : EngineObject
{
    /// <summary>The name of a shader, the keywords to enable, and whether the variant draws instances.</summary>
    public readonly record struct Variant(string Shader, string[] Keywords, bool Instanced);

    public List<Variant> Variants { get; } = [];

    /// <summary>True as soon as the warm-up has started. It may not be complete yet.</summary>
    public bool IsWarmedUp { get; private set; }

    /// <summary>Compiles all variants now.</summary>
    public void WarmUp()
    {
        for (var steps = WarmUpInSteps(); steps.MoveNext();) { }
    }

    /// <summary>Returns a routine that compiles one variant in each frame.</summary>
    public IEnumerator<Wait> WarmUpInSteps()
    {
        IsWarmedUp = true;
        if (GlDevice.Current is not { } device) yield break;
        foreach (var variant in Variants)
        {
            if (Shader.Find(variant.Shader) is not { } shader)
            {
                Log.Warning($"The shader variants '{Name}' list the shader '{variant.Shader}', which does not exist.");
                continue;
            }
            var mask = shader.MaskOf(new HashSet<string>(variant.Keywords ?? [])) | (variant.Instanced ? Shader.Instanced : 0);
            foreach (var pass in shader.Passes) shader.Program(device, pass, mask);
            yield return Wait.Frame;
        }
    }
}
