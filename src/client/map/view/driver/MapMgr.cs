using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Map;

/// <summary>Gives access to the root objects of the map's scene, to the camera that shows the map, and to the running world map.</summary>
[Exposed]
public sealed class MapMgr : SingletonT<MapMgr>
{
    World2D? world;
    Transform? mainLoop;

    /// <summary>Parent of the objects that stand on the map.</summary>
    public Transform? MapObjRoot { get; private set; }

    /// <summary>Parent of all labels and signs that are placed in the world.</summary>
    public Transform? UI3DRoot { get; private set; }

    /// <summary>The camera that shows the map.</summary>
    public Camera? MainCamera { get; private set; }

    /// <summary>Panel for the signs above troops and buildings. The scripts create this panel.</summary>
    public Component? UI3DTroopHeadBarRoot { get; set; }

    /// <summary>Panel for the signs above single figures. The scripts create this panel.</summary>
    public Component? UI3DArmyHpRoot { get; set; }

    /// <summary>Panel for the numbers that show damage. The scripts create this panel.</summary>
    public Component? UI3DDamageNumRoot { get; set; }

    /// <summary>Panel for effects that are played on signs in the world. The scripts create this panel.</summary>
    public Component? UI3DCommonRoot { get; set; }

    /// <summary>The world map that <see cref="CreateMapArea"/> found last, or null when there is none or its scene is gone.</summary>
    public World2D? hexWorld => world.IsAlive() ? world : null;

    /// <summary>The scene object of the running world map, or null.</summary>
    public GameObject? terrainObject => hexWorld?.Object;

    /// <summary>Sets the main loop's object, and finds the root objects and the camera below it.</summary>
    [NotExposed]
    public void Init(Transform mainLoop)
    {
        this.mainLoop = mainLoop;
        Init();
    }

    /// <summary>Finds <see cref="MapObjRoot"/>, <see cref="UI3DRoot"/> and the camera below the main loop's object.</summary>
    public void Init()
    {
        if (mainLoop == null) return;
        MapObjRoot = mainLoop.Find("MapObjRoot");
        UI3DRoot = mainLoop.Find("3D UI Root");
        MainCamera = mainLoop.Find("Main Camera")?.Get<Camera>();
        DebugUtil.Viewer = MainCamera;
    }

    /// <summary>Finds the world map in the loaded scene and passes it to the scripts.</summary>
    public void CreateMapArea()
    {
        if (Scenes.Find<World2D>() is not { } found) return;
        world = found;
        using var setWorld = LuaMgr.Running?.MapUtil?.GetFunction("SetHexWorld");
        LuaFunctionCallUtil.Call(setWorld, found);
    }

    public void DestroyObj(IDelayDestroyed target) => target.OnDelayDestroyed();
}
