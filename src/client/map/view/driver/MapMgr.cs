using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Map;

/// <summary>Holds the roots of the map's scene objects, its camera and the running world map.</summary>
public sealed class MapMgr : SingletonT<MapMgr>
{
    public Transform? MapObjRoot { get; private set; }
    public Transform? UIRoot3D { get; private set; }

    /// <summary>The camera that shows the map.</summary>
    public Camera? MainCamera { get; private set; }

    /// <summary>Null while no world map is loaded.</summary>
    public World2D? hexWorld => World2D.Instance;

    /// <summary>Finds the roots and the camera under the main loop's object.</summary>
    public void Init(Transform mainLoop)
    {
        MapObjRoot = mainLoop.Find("MapObjRoot");
        UIRoot3D = mainLoop.Find("3D UI Root");
        MainCamera = mainLoop.Find("Main Camera")?.Get<Camera>();
    }

    /// <summary>Hands the scene's world map to the scripts.</summary>
    public void CreateMapArea()
    {
        using var setWorld = LuaMgr.Running?.MapUtil?.GetFunction("SetHexWorld");
        LuaFunctionCallUtil.Call(setWorld, Scenes.Find<World2D>());
    }
}
