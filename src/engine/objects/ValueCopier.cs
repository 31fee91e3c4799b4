using System.Reflection;

namespace Trelm.Engine;

/// <summary>
/// Copies values of one type for the copy of a template. References to objects of the template lead to their copies, lists and records are
/// copied, and assets are shared.
/// </summary>
static class ValueCopier<T>
{
    static readonly Func<T, T> copy = Choose();

    public static T Copy(T value) => value is null ? value : copy(value);

    static Func<T, T> Choose()
    {
        var type = typeof(T);
        if (FieldCopier.IsPlain(type)) return static value => value;
        if (typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface)
            return static value => value is EngineObject { copy: T twin } ? twin : value;
        if (type.IsArray) return Bind(nameof(CopyArray), type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>)) return Bind(nameof(CopyList), type.GetGenericArguments()[0]);
        return type.IsValueType ? CopyStruct() : CopyRecord();
    }

    static Func<T, T> Bind(string method, Type element)
    {
        FieldCopier.CopyOf(element);
        return typeof(ValueCopier<T>).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(element).CreateDelegate<Func<T, T>>();
    }

    static TItem[] CopyArray<TItem>(TItem[] items) => Array.ConvertAll(items, ValueCopier<TItem>.Copy);

    static List<TItem> CopyList<TItem>(List<TItem> items)
    {
        var result = new List<TItem>(items.Count);
        foreach (var item in items) result.Add(ValueCopier<TItem>.Copy(item));
        return result;
    }

    static Func<T, T> CopyRecord()
    {
        var type = typeof(T);
        if (type.IsAbstract || type.GetConstructor([]) is null) return static value => value;
        var copyFields = FieldCopier.For<object>(type);
        return value =>
        {
            (value as ISerialised)?.BeforeCopy();
            var result = Activator.CreateInstance<T>();
            copyFields(value!, result!);
            (result as ISerialised)?.AfterCopy();
            return result;
        };
    }

    static Func<T, T> CopyStruct()
    {
        var fields = typeof(T).GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .Where(field => !FieldCopier.IsPlain(field.FieldType)).Select(field => (field, FieldCopier.CopyOf(field.FieldType))).ToArray();
        return value =>
        {
            object boxed = value!;
            foreach (var (field, copyField) in fields) field.SetValue(boxed, copyField.Invoke(null, [field.GetValue(boxed)]));
            return (T)boxed;
        };
    }
}
