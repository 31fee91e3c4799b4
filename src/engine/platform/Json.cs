using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Trelm.Engine;

/// <summary>
/// Reads and writes objects as JSON. Only their public fields count, with their exact names and in the order in which they are declared.
/// </summary>
public static class Json
{
    static readonly JsonSerializerOptions compact = new()
    {
        IncludeFields = true,
        // Do not escape characters that are only dangerous in web pages, because the texts are only used in files and requests.
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { UseFieldsOnly } },
    };

    static readonly JsonSerializerOptions indented = new(compact) { WriteIndented = true };

    /// <summary>
    /// Reads an object. A field keeps its default value when the text does not have it, or has null for a reference. Unknown names are
    /// ignored, and invalid text throws.
    /// </summary>
    public static T Read<T>(string text) =>
        JsonSerializer.Deserialize<T>(text, compact) ?? throw new JsonException($"The text holds no {typeof(T).Name}.");

    public static string Write<T>(T value, bool indent = false) =>
        JsonSerializer.Serialize(value, indent ? indented : compact);

    static void UseFieldsOnly(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Object) return;
        for (var i = type.Properties.Count - 1; i >= 0; i--)
        {
            var member = type.Properties[i];
            if (member.AttributeProvider is not FieldInfo) type.Properties.RemoveAt(i);
            else if (!member.PropertyType.IsValueType && member.Set is { } set)
                member.Set = (target, value) => { if (value is not null) set(target, value); };
        }
    }
}
