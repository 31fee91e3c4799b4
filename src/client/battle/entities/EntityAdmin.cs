using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Net;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>Owns the services that live as long as the program, and the registries of all units on the map.</summary>
[Exposed]
public sealed class EntityAdmin
{
    public NetManager netMgr { get; } = new();
    public LuaMgr luaMgr { get; } = new();
    public ObjCache objCache { get; private set; } = null!;
    public DataCacheComponent dataCacheComp = null!;

    /// <summary>Updates the windows. Called in every frame, right after the network messages were handled.</summary>
    public static Action? UpdateWindows { get; set; }

    /// <summary>Units by owner id and unit id.</summary>
    [NotExposed] public Dictionary<uint, Dictionary<uint, BaseUnit>> mapUnits { get; } = [];

    /// <summary>Figures by owner id, unit id and figure id, in the order of their registration.</summary>
    [NotExposed] public Dictionary<uint, Dictionary<uint, OrderedDictionary<uint, InstancedCombatUnit>>> dicInstancedCombats { get; } = [];

    [ScriptName(nameof(mapUnits))] public ScriptRegistry ScriptMapUnits => field ??= new(mapUnits);
    [ScriptName(nameof(dicInstancedCombats))] public ScriptRegistry ScriptInstancedCombats => field ??= new(dicInstancedCombats);

    public ResidualBodySystem residualBodySys { get; private set; } = null!;
    public BulletSystem bulletSystem { get; private set; } = null!;

    [NotExposed] public EntityAdmin() { }

    /// <summary>
    /// Creates the services. Also tells the map and the loading of assets which functions of the battle they have to call, for example to
    /// find the path of a resource.
    /// </summary>
    public void Init()
    {
        objCache = new();
        netMgr.Init();
        luaMgr.Binding = () => luaMgr.CallEntryScript("BindNetMgr", netMgr);
        dataCacheComp = new();
        residualBodySys = new();
        bulletSystem = new();
        AssetPathQuery.ResourceProxies = DataCacheUtil.GetResourceProxy;
        World2D.CameraFound = static camera => FastShadowManager.Existing?.SetRenderCamera(camera);
        TerrainBlendRT.ShadowMapsWanted = static isWanted => FastShadowManager.Existing?.ToggleShadowMap(isWanted, force: false);
        World2D.BiomeChanged = InstancedCharacter.UpdateEnemyColor;
        World2D.GlobalMapOffset = () => dataCacheComp.GlobalMapOffset;
        CamLayerUtil.ReportedLayer = () => dataCacheComp.zoomLv;
        ResourcesUtil.AssetLoaded = (name, asset) => LuaFunctionCallUtil.Call(luaMgr.OnAssetLoad, name, asset);
    }

    /// <summary>Starts the scripts. Called once the content is up to date.</summary>
    /// <param name="mainLoop">The component that runs the update loop and the coroutines of the scripts.</param>
    [NotExposed] public void LateInit(Component mainLoop) => luaMgr.Start(mainLoop);

    /// <param name="dt">Not used: every service reads the clock itself.</param>
    public void Update(float dt)
    {
        netMgr.Update();
        UpdateWindows?.Invoke();
        residualBodySys.Update();
        bulletSystem.Update();
        GroundTrailsManager.instance.Update();
    }

    /// <summary>Clears everything that belongs to the game that was played until now.</summary>
    public void OnRestartGame()
    {
        MapUnitUtil.OnRestartGame();
        residualBodySys.OnRestartGame();
        bulletSystem.OnRestartGame();
        DataCacheUtil.OnRestartGame();
    }

    /// <summary>Clears everything that belongs to the current map. The connection and the scripts stay.</summary>
    public void OnChangeMap()
    {
        MapUnitUtil.OnChangeMap();
        residualBodySys.OnChangeMap();
        bulletSystem.OnChangeMap();
        DataCacheUtil.OnChangeMap();
    }
}
