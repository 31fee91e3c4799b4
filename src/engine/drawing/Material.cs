namespace Trelm.Engine;

/// <summary>A shader with values for its properties. Changes affect everything that is drawn with the same material.</summary>
public sealed class Material : EngineObject
{
    static readonly int mainTexture = ShaderProperty.Id("_MainTex"), color = ShaderProperty.Id("_Color");

    internal readonly PropertyTable Table = new();

    readonly HashSet<string> keywords = [];

    /// <summary>The bit mask of the keywords for the current shader, or null when it has to be computed again.</summary>
    ulong? keywordMask;

    /// <summary>The render queue that was set, or null to use that of the shader.</summary>
    int? renderQueue;

    public Material(Shader? shader) => Shader = shader;

    /// <summary>Creates a copy with the same shader, render queue, values and keywords.</summary>
    public Material(Material source)
    {
        Name = source.Name;
        CopyFrom(source);
    }

    /// <summary>The shader, or null to draw nothing. The property values are kept when the shader changes.</summary>
    public Shader? Shader
    {
        // A destroyed object equals null, but operators such as ?? do not know that. So return a real null.
        get => field == null ? null : field;
        set
        {
            field = value;
            keywordMask = null;
        }
    }

    /// <summary>
    /// The render queue of the shader, until another one is set. Setting a negative value selects that of the shader again.
    /// </summary>
    public int RenderQueue
    {
        get => renderQueue ?? Shader?.RenderQueue ?? Engine.RenderQueue.Opaque;
        set => renderQueue = value < 0 ? null : value;
    }

    public Texture? MainTexture
    {
        get => GetTexture(mainTexture);
        set => SetTexture(mainTexture, value);
    }

    public Color Color
    {
        get => GetColor(color);
        set => SetColor(color, value);
    }

    public IReadOnlySet<string> Keywords => keywords;

    /// <summary>The enabled keywords as a bit mask, which selects the variant of the shader.</summary>
    internal ulong KeywordMask => keywordMask ??= Shader?.MaskOf(keywords) ?? 0;

    public void SetFloat(ShaderProperty property, float value) => Table.Set(property.Number, new Vector4(value, 0f, 0f, 0f));
    public void SetInt(ShaderProperty property, int value) => SetFloat(property, value);
    public void SetColor(ShaderProperty property, Color value) => Table.Set(property.Number, (Vector4)value);
    public void SetVector(ShaderProperty property, Vector4 value) => Table.Set(property.Number, value);
    public void SetTexture(ShaderProperty property, Texture? value) => Table.Set(property.Number, value);

    /// <summary>Sets an array property.</summary>
    public void SetVectors(ShaderProperty property, ReadOnlySpan<Vector4> values) => Table.Set(property.Number, values);

    public float GetFloat(ShaderProperty property) => GetVector(property).X;
    public Color GetColor(ShaderProperty property) => GetVector(property);

    /// <summary>Returns the value of a property, or the shader's default when it was not set on this material.</summary>
    public Vector4 GetVector(ShaderProperty property)
    {
        if (Table.TryGet(property.Number, out Vector4 value)) return value;
        return Shader is { } shader && shader.Defaults.TryGet(property.Number, out value) ? value : default;
    }

    /// <summary>Returns the texture that was set on this material, or null when none was set or when it was destroyed.</summary>
    public Texture? GetTexture(ShaderProperty property)
    {
        var isSet = Table.TryGet(property.Number, out Texture? texture) && texture != null;
        return isSet ? texture : null;
    }

    /// <summary>Returns true when the shader declares the property or when it was set on this material.</summary>
    public bool Has(ShaderProperty property) =>
        Table.Contains(property.Number) || Shader is { } shader && shader.Defaults.Contains(property.Number);

    /// <summary>
    /// Enables a keyword, which selects another variant of the shader. Keywords that the shader does not declare have no effect.
    /// </summary>
    public void EnableKeyword(string keyword) => SetKeyword(keyword, true);
    public void DisableKeyword(string keyword) => SetKeyword(keyword, false);
    public bool IsKeywordEnabled(string keyword) => keywords.Contains(keyword);

    /// <summary>Enables or disables a keyword, see <see cref="EnableKeyword"/>.</summary>
    public void SetKeyword(string keyword, bool on)
    {
        var hasChanged = on ? keywords.Add(keyword) : keywords.Remove(keyword);
        if (hasChanged) keywordMask = null;
    }

    /// <summary>Takes over the shader, render queue, keywords and property values of another material.</summary>
    public void CopyFrom(Material source)
    {
        Shader = source.Shader;
        renderQueue = source.renderQueue;
        keywords.Clear();
        keywords.UnionWith(source.keywords);
        CopyValuesFrom(source);
    }

    /// <summary>Copies the property values of another material, but not its shader, render queue and keywords.</summary>
    public void CopyValuesFrom(Material source) => Table.CopyFrom(source.Table);
}
