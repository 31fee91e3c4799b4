namespace Trelm.Scripts;

/// <summary>Stores values for the scripts. They remain when the scripts are restarted, but are not saved to disk.</summary>
[Exposed]
public static class Cookie
{
    /// <summary>Converts the stored value to the one that <see cref="Get(string)"/> returns.</summary>
    [Exposed] public delegate object? CookieGetter(object? value);

    /// <summary>Replaces the way in which the value of a key is stored.</summary>
    [Exposed] public delegate void CookieSetter(string key, object? value);

    /// <summary>Returns the default for a key without a value.</summary>
    [Exposed] public delegate object? IfNullGetter();

    /// <summary>Called after the value of a key has been set.</summary>
    [Exposed] public delegate void CookieSetListener();

    /// <summary>The stored values, by key.</summary>
    static readonly Dictionary<string, object?> _hashtable = [];

    /// <summary>For each defined key, the function that reads its value, or null for the default way.</summary>
    static readonly Dictionary<string, CookieGetter?> _getters = [];

    /// <summary>For each defined key, the function that stores its value, or null for the default way.</summary>
    static readonly Dictionary<string, CookieSetter?> _setters = [];

    /// <summary>The functions to call when the value of a key is set.</summary>
    static readonly Dictionary<string, List<CookieSetListener>> _setListeners = [];

    static Cookie() => App.RunEnded += _hashtable.Clear;

    /// <summary>Defines how the value of a key is read and stored. Null stands for the default way.</summary>
    /// <exception cref="InvalidOperationException">This was already defined for the key.</exception>
    public static void Define(string key, CookieGetter? getter, CookieSetter? setter)
    {
        if (_getters.ContainsKey(key)) throw new InvalidOperationException("Duplicated getter of : " + key);
        if (_setters.ContainsKey(key)) throw new InvalidOperationException("Duplicated setter of : " + key);
        _getters[key] = getter;
        _setters[key] = setter;
    }

    /// <summary>Stores a value, and calls the listeners of its key.</summary>
    public static void Set(string key, object? value)
    {
        var setter = _setters.GetValueOrDefault(key) ?? DefaultSetter;
        setter(key, value);
        if (!_setListeners.TryGetValue(key, out var listeners)) return;
        foreach (var listener in listeners.ToArray()) listener();
    }

    /// <summary>Returns the value of a key, or null if it has none.</summary>
    public static object? Get(string key)
    {
        if (!_hashtable.TryGetValue(key, out var value)) return null;
        var getter = _getters.GetValueOrDefault(key) ?? DefaultGetter;
        return getter(value);
    }

    /// <summary>Returns the value of a key, or the result of the function if it has none.</summary>
    public static object? Get(string key, IfNullGetter getter) => _hashtable.ContainsKey(key) ? Get(key) : getter();

    /// <summary>Calls a function each time the value of a key is set.</summary>
    /// <exception cref="InvalidOperationException">The function is already a listener of this key.</exception>
    public static void AddSetListener(string key, CookieSetListener? listener)
    {
        if (listener is null) throw new ArgumentException("CookieSetListener cannot be null!");
        var listeners = ListenersOf(key);
        if (listeners.Contains(listener)) throw new InvalidOperationException("Duplicated set listner");
        listeners.Add(listener);
    }

    public static void RemoveSetListner(string key, CookieSetListener listener)
    {
        if (!ListenersOf(key).Remove(listener)) throw new InvalidOperationException("Not exist listener");
    }

    /// <summary>
    /// Called after the scripts have closed. Removes their functions and tables, which can no longer be used, and keeps all other values.
    /// </summary>
    internal static void RemoveScriptReferences()
    {
        _getters.Clear();
        _setters.Clear();
        _setListeners.Clear();
        foreach (var (key, value) in _hashtable)
            if (value is LuaReference) _hashtable.Remove(key);
    }

    static void DefaultSetter(string key, object? value) => _hashtable[key] = value;
    static object? DefaultGetter(object? value) => value;

    /// <summary>Returns the list of listeners of a key, and creates it on first use.</summary>
    static List<CookieSetListener> ListenersOf(string key)
    {
        if (_setListeners.TryGetValue(key, out var known)) return known;
        List<CookieSetListener> listeners = [];
        _setListeners[key] = listeners;
        return listeners;
    }
}
