using System.Reflection;

namespace Trelm.Engine;

/// <summary>
/// Copies the field values of type T while <see cref="ObjectCopier"/> copies a tree of objects. A reference to an object of the tree
/// becomes a reference to the copy of that object. Lists and records are copied, and assets are shared.
/// </summary>
static class ValueCopier<T>
{
    static readonly Func<T, T> copy = ChooseCopyMethod();

    /// <summary>Returns a copy of the value, or the value itself if the original and the copied tree can share it.</summary>
    public static T Copy(T value) => value is null ? value : copy(value);

    /// <summary>Returns the function that copies a value of type T.</summary>
    static Func<T, T> ChooseCopyMethod()
    {
        var type = typeof(T);
        if (FieldCopier.IsPlain(type)) return static value => value;
        // While a tree is being copied, each of its objects refers to its copy. Objects outside of the tree, such as assets, have no copy
        // and are shared.
        if (typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface)
            return static value => value is EngineObject { copy: T copyOfValue } ? copyOfValue : value;
        if (type.IsArray) return BindItemType(nameof(CopyArray), type.GetElementType()!);
        var isList = type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>);
        if (isList) return BindItemType(nameof(CopyList), type.GetGenericArguments()[0]);
        return type.IsValueType ? CopyStruct() : CopyRecord();
    }

    /// <summary>Returns the method CopyArray or CopyList for the given type of items, and prepares the copying of such items.</summary>
    static Func<T, T> BindItemType(string method, Type itemType)
    {
        FieldCopier.PrepareCopyMethod(itemType);
        var genericMethod = typeof(ValueCopier<T>).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!;
        return genericMethod.MakeGenericMethod(itemType).CreateDelegate<Func<T, T>>();
    }

    static TItem[] CopyArray<TItem>(TItem[] items) => Array.ConvertAll(items, ValueCopier<TItem>.Copy);

    static List<TItem> CopyList<TItem>(List<TItem> items)
    {
        var result = new List<TItem>(items.Count);
        foreach (var item in items) result.Add(ValueCopier<TItem>.Copy(item));
        return result;
    }

    /// <summary>
    /// Returns a function that makes a new object and copies all serialised members to it. Objects of a type without a public constructor
    /// that takes no parameters are shared instead.
    /// </summary>
    static Func<T, T> CopyRecord()
    {
        var type = typeof(T);
        var canBeMade = !type.IsAbstract && type.GetConstructor([]) is not null;
        if (!canBeMade) return static value => value;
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

    /// <summary>Returns a function that copies a struct, including the contents of fields that cannot simply be assigned.</summary>
    static Func<T, T> CopyStruct()
    {
        var fields = typeof(T).GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .Where(field => !FieldCopier.IsPlain(field.FieldType))
            .Select(field => (field, FieldCopier.PrepareCopyMethod(field.FieldType)))
            .ToArray();
        return value =>
        {
            object boxed = value!;
            foreach (var (field, copyValue) in fields)
            {
                var fieldCopy = copyValue.Invoke(null, [field.GetValue(boxed)]);
                field.SetValue(boxed, fieldCopy);
            }
            return (T)boxed;
        };
    }
}
