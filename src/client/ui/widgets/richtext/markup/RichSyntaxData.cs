using System.Globalization;

namespace Trelm.UI;

/// <summary>
/// One tag of a markup, with its name and parameters. The methods that read a parameter as a number or boolean return the given default
/// value when the parameter is missing or unreadable.
/// </summary>
public sealed class RichSyntaxData
{
    readonly Dictionary<string, string> m_params = [];

    /// <summary>Name of the tag, or null when none was set.</summary>
    string? m_name;

    public string? GetName() => m_name;
    public void SetName(string name) => m_name = name;
    public bool IsValid() => m_name is not null;

    public bool HasParam(string name) => m_params.ContainsKey(name);
    public string? GetParam(string name) => m_params.GetValueOrDefault(name);
    public string? GetParamString(string name) => GetParam(name);

    /// <exception cref="ArgumentException">The tag already has this parameter.</exception>
    public void AddParam(string name, string value) => m_params.Add(name, value);

    public void SetParam(string name, string value) => m_params[name] = value;
    public void RemoveParam(string name) => m_params.Remove(name);
    public void ClearParams() => m_params.Clear();

    /// <summary>Sets all parameters of this tag in another one, too.</summary>
    public void CopyAllParams(RichSyntaxData dest)
    {
        foreach (var (name, value) in m_params) dest.SetParam(name, value);
    }

    public bool GetParamBoolean(string name, bool value) => bool.TryParse(GetParam(name), out var read) ? read : value;
    public int GetParamInt(string name, int value) => Read(name, value);
    public uint GetParamUInt(string name, uint value) => Read(name, value);
    public float GetParamFloat(string name, float value) => Read(name, value);
    public double GetParamDouble(string name, double value) => Read(name, value);

    /// <summary>Reads a vector whose numbers are separated by plus signs, as in "40+30". Returns zero when numbers are missing.</summary>
    public Vector2 GetParamVector2(string name) => Split(name, 2) is { } parts ? new(Number(parts[0]), Number(parts[1])) : default;

    /// <inheritdoc cref="GetParamVector2"/>
    public Vector3 GetParamVector3(string name) =>
        Split(name, 3) is { } parts ? new(Number(parts[0]), Number(parts[1]), Number(parts[2])) : default;

    /// <inheritdoc cref="GetParamVector2"/>
    public Vector4 GetParamVector4(string name) =>
        Split(name, 4) is { } parts ? new(Number(parts[0]), Number(parts[1]), Number(parts[2]), Number(parts[3])) : default;

    public override string ToString() => $"{m_name} = \n{{\n{string.Concat(m_params.Select(pair => $"    {pair.Key} = {pair.Value}\n"))}}}";

    /// <summary>Reads a number, or returns the given value when the parameter is missing or unreadable.</summary>
    T Read<T>(string name, T value) where T : ISpanParsable<T> =>
        T.TryParse(GetParam(name), CultureInfo.InvariantCulture, out var read) ? read : value;

    /// <summary>Returns the numbers of a vector as texts, or null when the parameter has fewer than the given count.</summary>
    string[]? Split(string name, int count)
    {
        if (GetParam(name) is not { Length: > 0 } value) return null;
        var parts = value.Split('+');
        if (parts.Length >= count) return parts;
        Log.Error($"[RichSyntaxParser]Error to get vector{count} param : {value}");
        return null;
    }

    static float Number(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : 0f;
}
