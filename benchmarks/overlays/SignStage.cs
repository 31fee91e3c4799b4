using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>
/// Prepares a scene for the sample's signs without running its scripts: the parents of the signs, their templates, and a camera at a middle
/// height.
/// </summary>
sealed class SignStage : IDisposable
{
    const string Templates = "assets/trelm/hotfixresources/prefabs/signs/";

    readonly SampleGame sample = new();
    readonly EntityAdmin game = new();

    /// <summary>
    /// Starts the services that signs need, and registers the sample's templates of the signs in their place in the game's configuration.
    /// </summary>
    public SignStage()
    {
        DrawingScene.Open();
        Log.Output = null;
        sample.Install();
        Graphics.IsWatched = false;
        EntityAdminUtil.Running = game;
        game.Init();
        BattleSigns.Register(game.objCache);
        new GameObject("bars").Add<HeadBarUpdateManager>().Init();
        DataCacheUtil.SetCurCtrlCamDatas(CamLayerUtil.Layer2, Camera.All[0]);
        MapMgr.Instance.UI3DTroopHeadBarRoot = Root("troops", 3200);
        MapMgr.Instance.UI3DDamageNumRoot = Root("numbers", 3400);
        foreach (var resId in new[] { "TroopHeadBarRoot", "TroopHeadBarBattle", "TroopHeadBarName", "NumberNormal" })
        {
            game.dataCacheComp.gameResources[resId] = new()
            {
                resPath = $"{Templates}{resId.ToLowerInvariant()}.prefab",
                poolType = (int)EPoolType.GameObjPool,
                maxPoolSize = 300,
            };
        }
    }

    /// <summary>The zoom level of the camera.</summary>
    public int Level { set => game.dataCacheComp.zoomLv = value; }

    public void Dispose()
    {
        EntityAdminUtil.Running = null;
        sample.LeaveScene();
    }

    /// <summary>Makes the parent object of one kind of signs.</summary>
    /// <param name="queue">The render queue in which the signs are drawn.</param>
    static UI3DPanelMgr Root(string name, int queue)
    {
        var root = new GameObject(name).Add<UI3DPanelMgr>();
        root.Transform.LocalScale = new(0.03f);
        root.Init(inDepth: 1, inMaxCount: 500, inStartingRenderQueue: queue, customScale: false);
        return root;
    }
}
