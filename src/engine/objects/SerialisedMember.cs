using System.Collections.Concurrent;
using System.Reflection;

namespace Trelm.Engine;

/// <summary>A field or property that templates can set and that copies take over.</summary>
public sealed class SerialisedMember
{
    /// <summary>The members of the types that have been asked for.</summary>
    static readonly ConcurrentDictionary<Type, SerialisedMember[]> known = new();

    readonly MemberInfo info;

    SerialisedMember(MemberInfo info)
    {
        this.info = info;
        Name = info.GetCustomAttribute<SerialisedAttribute>()?.Name ?? info.Name;
    }

    /// <summary>The name of the member in templates.</summary>
    public string Name { get; }
    public Type Type => info is FieldInfo fieldInfo ? fieldInfo.FieldType : ((PropertyInfo)info).PropertyType;

    public object? Get(object owner) => info is FieldInfo field ? field.GetValue(owner) : ((PropertyInfo)info).GetValue(owner);

    public void Set(object owner, object? value)
    {
        if (info is FieldInfo field) field.SetValue(owner, value);
        else ((PropertyInfo)info).SetValue(owner, value);
    }

    internal MemberInfo Info => info;

    /// <summary>Returns the serialised members of a type, those of its base types first.</summary>
    public static SerialisedMember[] Of(Type type) => known.GetOrAdd(type, static type =>
    {
        const BindingFlags declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var members = new List<SerialisedMember>();
        for (var current = type; current is not null; current = current.BaseType)
        {
            if (current == typeof(object) || current == typeof(EngineObject)) break;
            var fields = current.GetFields(declared).Where(IsSerialised);
            var properties = current.GetProperties(declared).Where(property => property.IsDefined(typeof(SerialisedAttribute)));
            members.InsertRange(0, fields.Concat<MemberInfo>(properties).Select(info => new SerialisedMember(info)));
        }
        return [.. members];
    });

    /// <summary>
    /// Returns true when the field is public or marked with [Serialised]. Read-only fields, [NonSerialized] fields and delegates are never
    /// serialised.
    /// </summary>
    static bool IsSerialised(FieldInfo field)
    {
        if (field.IsInitOnly || field.IsDefined(typeof(NonSerializedAttribute))) return false;
        if (typeof(Delegate).IsAssignableFrom(field.FieldType)) return false;
        return field.IsPublic || field.IsDefined(typeof(SerialisedAttribute));
    }
}
