using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Trelm.Engine;

/// <summary>
/// Reads and writes objects as JSON. Only public fields are included, with their exact names and in the order of their declaration.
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
    /// Reads an object. Fields that are missing in the text keep their default value, and so do references that are null in the text.
    /// Unknown names are ignored. Throws if the text is invalid.
    /// </summary>
    public static T Read<T>(string text) =>
        JsonSerializer.Deserialize<T>(text, compact) ?? throw new JsonException($"The text contains no {typeof(T).Name}.");

    /// <summary>Returns an object as JSON text.</summary>
    public static string Write<T>(T value, bool indent = false) =>
        JsonSerializer.Serialize(value, indent ? indented : compact);

    /// <summary>
    /// Tells the serialiser to ignore properties. Where a text or an object is null in the JSON, the field keeps its default value, so that
    /// code need not expect null there.
    /// </summary>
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
