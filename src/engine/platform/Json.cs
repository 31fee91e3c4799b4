using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Trelm.Engine;

/// <summary>Reads and writes records as JSON by their public fields, with the fields' exact names in declared order.</summary>
public static class Json
{
    static readonly JsonSerializerOptions compact = new()
    {
        IncludeFields = true,
        // the texts are files and requests, never parts of a web page
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { UseFieldsOnly } },
    };

    static readonly JsonSerializerOptions indented = new(compact) { WriteIndented = true };

    /// <summary>A missing or null value keeps the field's default, unknown keys are ignored; invalid text throws.</summary>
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
