using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>Reaches the running game's services from anywhere.</summary>
public static class EntityAdminUtil
{
    static EntityAdminUtil() => App.RunEnded += static () =>
    {
        Running?.luaMgr.Close();
        Running = null;
    };

    /// <summary>Null before the main scene is up.</summary>
    public static EntityAdmin? Running
    {
        get;
        set
        {
            field = value;
            LuaMgr.Running = value?.luaMgr;
        }
    }

    /// <summary>The battle's free objects: who takes one sets every field.</summary>
    internal static ObjCache Cache => MyEntityAdmin.objCache;

    /// <summary>
    /// Frees an object for others once the frame is over. Scripts that hear of a death may send the next army at once: who is still at work on the last one
    /// must find it empty, not in the service of the next.
    /// </summary>
    internal static void PushLater<T>(T obj) where T : class
    {
        var cache = Cache;
        MainThread.Post(() => cache.Push(obj));
    }

    /// <summary>For those that run only once the main scene is up.</summary>
    public static EntityAdmin MyEntityAdmin =>
        Running ?? throw new InvalidOperationException("The game's services are asked for before the main scene is up.");
}
