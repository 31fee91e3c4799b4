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
    /// <summary>The sides of an army. They decide the badge of its sign.</summary>
    protected const int OwnSide = 0, EnemySide = 1, AllySide = 2;

    protected readonly HeadBarUpdateManager Manager = new GameObject("bars").Add<HeadBarUpdateManager>();
    protected readonly Camera View = new GameObject("camera").Add<Camera>();
    protected readonly UI3DPanelMgr TroopSigns = Root("troops"), FigureSigns = Root("figures"), Numbers = Root("numbers");

    /// <summary>Prepares what creates and updates the signs, and sets the camera to zoom level 2.</summary>
    protected SignFixture()
    {
        // The tests have no asset bundles. They add the templates of the signs themselves.
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        // The pools need this component to create signs from the templates.
        GameObjMarkerMgr.Create();
        BattleSigns.Register(Admin.objCache);
        Manager.Init();
        MapMgr.Instance.UI3DTroopHeadBarRoot = TroopSigns;
        MapMgr.Instance.UI3DArmyHpRoot = FigureSigns;
        MapMgr.Instance.UI3DDamageNumRoot = Numbers;
        DataCacheUtil.SetCurCtrlCamDatas(zoomLv: 2, View);
    }

    /// <summary>Sets the zoom level of the camera, from 1 (nearest) to 5.</summary>
    protected static void SetZoomLevel(int level) => EntityAdminUtil.MyEntityAdmin.dataCacheComp.zoomLv = level;

    /// <summary>Gives an army a sign, or shows new values in its sign.</summary>
    /// <param name="side">One of the sides above, for example <see cref="EnemySide"/>.</param>
    /// <param name="isNamed">True to show the name even if the army has no owner.</param>
    /// <param name="stars">Number of stars and, after a point, the steps towards the next star.</param>
    /// <param name="color">Colour of the name, or null for white.</param>
    /// <param name="updateDepth">True to update the depth of the sign, which decides the drawing order, when the army moves.</param>
    protected static void InitSign(
        BaseUnit army, string name, int side = OwnSide, int monsterLevel = 0, bool isNamed = false, int soldierLevel = 1, string stars = "",
        Color? color = null, bool updateDepth = false) =>
        army._bindedCombatTroop!.InitHeadBar(
            name, monsterLevel, "Kind", side, isNamed, soldierLevel, stars, color ?? Color.White, updateDepth);

    /// <summary>Adds the template of a sign, or of a part of a sign. It has a list of objects, which are images by default.</summary>
    /// <param name="count">Number of objects in the list.</param>
    /// <param name="entries">For each object that is no image, its index in the list and a function that creates it.</param>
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

    /// <summary>Returns an object of the visible sign with this template, or null while the sign is hidden.</summary>
    /// <param name="root">Parent of all signs of this kind, for example <see cref="TroopSigns"/>.</param>
    /// <param name="index">Index of the object in the list of the template.</param>
    protected static T? Shown<T>(UI3DPanelMgr root, string resId, int index) where T : Component =>
        root.Object.GetAllBelow<HeadBarDepth>().Find(sign => sign.Name.StartsWith(resId, StringComparison.Ordinal))?.infos[index].obj as T;

    static UI3DPanelMgr Root(string name) => new GameObject(name).Add<UI3DPanelMgr>();
}
