namespace Trelm.Scripts;

/// <summary>Stores values for the scripts. They remain when the scripts are restarted, but are not saved to disk.</summary>
[Exposed]
public static class Cookie
{
    /// <summary>Converts the stored value to the one that <see cref="Get(string)"/> returns.</summary>
    [Exposed] public delegate object? CookieGetter(object? value);

    /// <summary>Replaces the way in which the value of a key is stored.</summary>
    [Exposed] public delegate void CookieSetter(string key, object? value);

    /// <summary>Returns the value for a key that has none.</summary>
    [Exposed] public delegate object? IfNullGetter();

    [Exposed] public delegate void CookieSetListener();

    static readonly Dictionary<string, object?> _hashtable = [];
    static readonly Dictionary<string, CookieGetter?> _getters = [];
    static readonly Dictionary<string, CookieSetter?> _setters = [];
    static readonly Dictionary<string, List<CookieSetListener>> _setListeners = [];

    static Cookie() => App.RunEnded += _hashtable.Clear;

    public static void Define(string key, CookieGetter? getter, CookieSetter? setter)
    {
        if (_getters.ContainsKey(key)) throw new InvalidOperationException("Duplicated getter of : " + key);
        if (_setters.ContainsKey(key)) throw new InvalidOperationException("Duplicated setter of : " + key);
        _getters[key] = getter;
        _setters[key] = setter;
    }

    public static void Set(string key, object? value)
    {
        (_setters.GetValueOrDefault(key) ?? DefaultSetter)(key, value);
        if (!_setListeners.TryGetValue(key, out var listeners)) return;
        foreach (var listener in listeners.ToArray()) listener();
    }

    public static object? Get(string key) =>
        _hashtable.TryGetValue(key, out var value) ? (_getters.GetValueOrDefault(key) ?? DefaultGetter)(value) : null;

    public static object? Get(string key, IfNullGetter getter) => _hashtable.ContainsKey(key) ? Get(key) : getter();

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
    internal static void ForgetScripts()
    {
        _getters.Clear();
        _setters.Clear();
        _setListeners.Clear();
        foreach (var (key, value) in _hashtable)
            if (value is LuaReference) _hashtable.Remove(key);
    }

    static void DefaultSetter(string key, object? value) => _hashtable[key] = value;
    static object? DefaultGetter(object? value) => value;

    static List<CookieSetListener> ListenersOf(string key) =>
        _setListeners.TryGetValue(key, out var listeners) ? listeners : _setListeners[key] = [];
}
