using System.Text.Json;

namespace Trelm.Engine;

/// <summary>
/// Reads materials: {"shader": name or path, "queue": 3000, "keywords": [...], "_Color": "#FFFFFF", "_MainTex": "./picture.png",
/// "_Size": 2, ...}.
/// </summary>
sealed class MaterialImporter : IImporter
{
    public string Kind => "material";
    public IReadOnlyList<string> Extensions => [".mat"];

    /// <summary>Parses the JSON, and returns the function that makes the material from it on the main thread.</summary>
    public Func<EngineObject?> Read(AssetFile file)
    {
        var root = file.Json;
        return () =>
        {
            var material = new Material((Shader?)null);
            foreach (var member in root.EnumerateObject())
            {
                if (member.NameEquals("shader")) material.Shader = file.Read<Shader>(member.Value);
                else if (member.NameEquals("queue")) material.RenderQueue = file.Read<int>(member.Value);
                else if (member.NameEquals("keywords"))
                {
                    foreach (var keyword in file.Read<string[]>(member.Value)!) material.EnableKeyword(keyword);
                }
                else if (member.Name.StartsWith('_')) SetValue(file, material, member);
                else throw file.Fault(member.Value, $"\"{member.Name}\" is unknown. The names of shader properties start with _");
            }
            return material;
        };
    }

    /// <summary>Sets a shader property. The JSON type of the value decides what it is: a number, a colour, a texture or a vector.</summary>
    static void SetValue(AssetFile file, Material material, JsonProperty member)
    {
        ShaderProperty property = member.Name;
        var value = member.Value;
        switch (value.ValueKind)
        {
            case JsonValueKind.Number: material.SetFloat(property, value.GetSingle()); break;
            case JsonValueKind.String when value.GetString()!.StartsWith('#'): material.SetColor(property, file.Read<Color>(value)); break;
            case JsonValueKind.String: material.SetTexture(property, file.Read<Texture>(value)); break;
            default: material.SetVector(property, ReadVector(file, value)); break;
        }
    }

    /// <summary>Reads a vector of up to four numbers. Missing numbers are 0.</summary>
    static Vector4 ReadVector(AssetFile file, JsonElement value)
    {
        var numbers = file.Read<float[]>(value)!;
        if (numbers.Length > 4) throw file.Fault(value, "a vector has at most four numbers");
        var vector = Vector4.Zero;
        for (var i = 0; i < numbers.Length; i++) vector[i] = numbers[i];
        return vector;
    }
}
