namespace Trelm.Foundation;

/// <summary>A dictionary that holds one value for each type.</summary>
public sealed class TypeDictionary<T>
{
    readonly Dictionary<Type, T> values = [];

    public Dictionary<Type, T>.ValueCollection Values => values.Values;

    public void Add<U>(T value) => values.Add(typeof(U), value);
    public T? Get<U>() => values.GetValueOrDefault(typeof(U));
    public void Remove<U>() => values.Remove(typeof(U));
}
