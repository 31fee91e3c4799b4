using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Battles whose figures have signs, hung into four roots. A template has a picture for each entry that nothing else is said of.</summary>
public abstract class SignFixture : BattleFixture
{
    protected readonly HeadBarUpdateManager Manager = new GameObject("bars").Add<HeadBarUpdateManager>();
    protected readonly Camera View = new GameObject("camera").Add<Camera>();
    protected readonly UI3DPanelMgr Troops = Root("troops"), FiguresRoot = Root("figures"), Numbers = Root("numbers");

    protected SignFixture()
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        GameObjMarkerMgr.Create();
        BattleSigns.Register(Admin.objCache);
        Manager.Init();
        (MapMgr.Instance.UI3DTroopHeadBarRoot, MapMgr.Instance.UI3DArmyHpRoot, MapMgr.Instance.UI3DDamageNumRoot) = (Troops, FiguresRoot, Numbers);
        DataCacheUtil.SetCurCtrlCamDatas(2, View);
    }

    protected static void SetLevel(int level) => EntityAdminUtil.MyEntityAdmin.dataCacheComp.zoomLv = level;

    /// <param name="entries">Makes what an entry is, where that is no picture.</param>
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

    /// <summary>The live copy of an entry, null while its sign is hidden.</summary>
    protected static T? Shown<T>(UI3DPanelMgr root, string resId, int index) where T : Component =>
        root.Object.GetAllBelow<HeadBarDepth>().Find(sign => sign.Name.StartsWith(resId, StringComparison.Ordinal))?.infos[index].obj as T;

    static UI3DPanelMgr Root(string name) => new GameObject(name).Add<UI3DPanelMgr>();
}
