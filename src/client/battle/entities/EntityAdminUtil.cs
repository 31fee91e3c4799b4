using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>Gives access to the services of the running game.</summary>
public static class EntityAdminUtil
{
    static EntityAdminUtil() => App.RunEnded += static () =>
    {
        Running?.luaMgr.Close();
        Running = null;
    };

    /// <summary>The running game, or null until the main scene is loaded.</summary>
    public static EntityAdmin? Running
    {
        get;
        set
        {
            field = value;
            LuaMgr.Running = value?.luaMgr;
        }
    }

    /// <summary>The pool of unused objects. It does not reset them, so code that takes an object has to set every field.</summary>
    internal static ObjCache Cache => MyEntityAdmin.objCache;

    /// <summary>
    /// Returns an object to the pool at the end of the frame. Scripts that react to a death may create the next army at once. If this army
    /// got the same object, code that is still working on the old army would change the new one.
    /// </summary>
    internal static void PushLater<T>(T obj) where T : class
    {
        var cache = Cache;
        MainThread.Post(() => cache.Push(obj));
    }

    /// <summary>The running game. Throws when the main scene is not loaded yet.</summary>
    public static EntityAdmin MyEntityAdmin =>
        Running ?? throw new InvalidOperationException(
            "The services of the game do not exist before the main scene is loaded. Check Running first.");
}
