using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>
/// Base of tests with signs over figures, troops and buildings. Each kind of sign has its own root object. The templates contain images,
/// unless a test defines other widgets.
/// </summary>
public abstract class SignFixture : BattleFixture
{
    protected readonly HeadBarUpdateManager Manager = new GameObject("bars").Add<HeadBarUpdateManager>();
    protected readonly Camera View = new GameObject("camera").Add<Camera>();
    protected readonly UI3DPanelMgr Troops = Root("troops"), FiguresRoot = Root("figures"), Numbers = Root("numbers");

    /// <summary>Prepares what creates and updates the signs, and sets the camera to zoom level 2.</summary>
    protected SignFixture()
    {
        // The tests have no asset bundles. They add the templates of the signs themselves.
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        // The pools need this component to create signs from the templates.
        GameObjMarkerMgr.Create();
        BattleSigns.Register(Admin.objCache);
        Manager.Init();
        MapMgr.Instance.UI3DTroopHeadBarRoot = Troops;
        MapMgr.Instance.UI3DArmyHpRoot = FiguresRoot;
        MapMgr.Instance.UI3DDamageNumRoot = Numbers;
        DataCacheUtil.SetCurCtrlCamDatas(zoomLv: 2, View);
    }

    /// <summary>Sets the zoom level of the camera, from 1 (nearest) to 5.</summary>
    protected static void SetZoomLevel(int level) => EntityAdminUtil.MyEntityAdmin.dataCacheComp.zoomLv = level;

    /// <summary>Gives an army a sign, or shows new values in its sign.</summary>
    /// <param name="side">0 for an army of the player, 1 for an enemy, and 2 for an ally.</param>
    /// <param name="isNamed">True to show the name even if the army has no owner.</param>
    /// <param name="stars">Number of stars and, after a point, the steps towards the next star.</param>
    /// <param name="color">Colour of the name, or null for white.</param>
    /// <param name="moves">True if the army moves, so that the depth of the sign depends on its position.</param>
    protected static void InitSign(
        BaseUnit army, string name, int side = 0, int monsterLevel = 0, bool isNamed = false, int soldierLevel = 1, string stars = "",
        Color? color = null, bool moves = false) =>
        army._bindedCombatTroop!.InitHeadBar(
            name, monsterLevel, "Kind", side, isNamed, soldierLevel, stars, color ?? Color.White, updateDepth: moves);

    /// <summary>Adds the template of a sign with this number of entries.</summary>
    /// <param name="entries">For each entry that is no image, its index and a function that creates it.</param>
    protected GameObject AddTemplate(string resId, int count, params (int Index, Func<GameObject, EngineObject> Make)[] entries)
    {
        var template = GameObject.Template(resId);
        template.Add<HeadBarDepth>(depths =>
        {
            for (var i = 0; i < count; i++)
            {
                var part = GameObject.Template($"{i}");
                part.Transform.SetParent(template.Transform, keepWorld: false);
                var special = Array.Find(entries, entry => entry.Index == i).Make;
                depths.infos.Add(new() { obj = special?.Invoke(part) ?? part.Add<UIImage>(), depth = i });
            }
        });
        AddTemplate(resId, template);
        return template;
    }

    /// <summary>Returns an entry of the visible sign with this template, or null while the sign is hidden.</summary>
    protected static T? Shown<T>(UI3DPanelMgr root, string resId, int index) where T : Component =>
        root.Object.GetAllBelow<HeadBarDepth>().Find(sign => sign.Name.StartsWith(resId, StringComparison.Ordinal))?.infos[index].obj as T;

    static UI3DPanelMgr Root(string name) => new GameObject(name).Add<UI3DPanelMgr>();
}
