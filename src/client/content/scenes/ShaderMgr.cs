using Trelm.UI;

namespace Trelm.Content;

/// <summary>
/// Opens the bundles that contain shaders, and compiles shaders before they are needed. Also holds the IDs of shader properties that many
/// classes use.
/// </summary>
public sealed class ShaderMgr
{
    const string UIShaderAB = "assets/trelm/data/shaders_assetbundle";

    static readonly string[] otherShaderAB =
    [
        "assets/trelm/hotfixresources/shaders_assetbundle",
        "assets/trelm/hotfixresources/instancedunits/original/shaders_assetbundle",
        "assets/modules/terrainsystem/renderresources_assetbundle",
    ];

    static ShaderMgr? instance;

    [Exposed] public static int propIDAOSel { get; set; } = -1;
    [Exposed] public static int propIDStatusParam { get; set; } = -1;
    [Exposed] public static int propIDStatusLevel { get; set; } = -1;
    [Exposed] public static int propIDDestoryMin { get; set; } = -1;
    [Exposed] public static int propIDTintColor { get; set; } = -1;

    [Exposed] public static ShaderMgr Instance => instance ??= new();

    public string GetUIShaderAssetBundleName() => UIShaderAB;

    /// <summary>
    /// Loads the shaders of the UI. Called at program start and after each content update. <see cref="InitOthers"/> loads the shaders of
    /// maps and battles.
    /// </summary>
    [Exposed]
    public void Init()
    {
        if (ResourcesMgr.Instance.GetLoader() is AssetBundleLoader loader) LoadUIShaders(loader);
        InitPropID();
    }

    /// <summary>
    /// Compiles the shaders of maps and battles, one variant per frame. Call this when the first screen is visible, so that the screen does
    /// not have to wait for these shaders.
    /// </summary>
    public void InitOthers()
    {
        if (ResourcesMgr.Instance.GetLoader() is not AssetBundleLoader loader) return;
        foreach (var name in otherShaderAB)
        {
            if (Open(loader, name) is not { } bundle) continue;
            var request = bundle.assetBundle!.LoadAllAsync<ShaderVariants>();
            request.Completed += _ =>
            {
                // A content update may have closed the bundle in the meantime.
                if (!bundle.IsOpen) return;
                foreach (var variants in request.Result) Routine.Start(variants.WarmUpInSteps());
            };
        }
    }

    [Exposed] public void Reset() => KivuShaderLoader.Reset();

    /// <summary>Looks up the IDs of the shader properties.</summary>
    public static void InitPropID()
    {
        propIDAOSel = ShaderProperty.Id("_AOSel");
        propIDStatusParam = ShaderProperty.Id("_StatusParam");
        propIDStatusLevel = ShaderProperty.Id("_StatusLevel");
        propIDDestoryMin = ShaderProperty.Id("_DestorMin");
        propIDTintColor = ShaderProperty.Id("_TintColor");
    }

    /// <summary>Compiles all shaders of the UI at once, and makes them available by name.</summary>
    static void LoadUIShaders(AssetBundleLoader loader)
    {
        if (Open(loader, UIShaderAB) is not { } bundle) return;
        foreach (var variants in bundle.LoadAllAssets<ShaderVariants>()) variants.WarmUp();
        KivuShaderLoader.Init(bundle.assetBundle, [.. bundle.LoadAllAssets<Shader>()]);
    }

    /// <summary>Opens a bundle and adds a reference that is never released. Returns null if the bundle cannot be opened.</summary>
    static LoadedAssetBundle? Open(AssetBundleLoader loader, string name)
    {
        var bundle = loader.LoadAssetBundle(name);
        bundle.BindBundle(name);
        return bundle.IsOpen ? bundle : null;
    }
}
